#pragma once

#include <algorithm>
#include <vector>

namespace Vestra {

// One row of a grid in a recycling list. An empty entry leaves its cell free.
template <class T>
class EnhancedScrollerCellRow {
 public:
  float CurrentSize = 0;  // of all its entries, in cells

  T& operator[](int index) { return _data[index]; }
  const T& operator[](int index) const { return _data[index]; }
  int Count() const { return static_cast<int>(_data.size()); }
  auto begin() const { return _data.begin(); }
  auto end() const { return _data.end(); }

  void Add(T data, float size = 1) {
    _data.push_back(std::move(data));
    CurrentSize += size;
  }
  // -1 when there is none.
  template <class Condition>
  int FindIndex(Condition condition) const {
    const auto found = std::ranges::find_if(_data, condition);
    return found == _data.end() ? -1 : static_cast<int>(found - _data.begin());
  }
  // A default value when there is none.
  template <class Condition>
  T Find(Condition condition) const {
    const int index = FindIndex(condition);
    return index < 0 ? T() : _data[index];
  }

 private:
  std::vector<T> _data;
};

// Packs things of different widths into rows of so many cells.
template <class T>
class EnhancedScrollerCellDataSet {
 public:
  using Row = EnhancedScrollerCellRow<T>;

  explicit EnhancedScrollerCellDataSet(int rowCount) : _rowCount(rowCount) {}

  Row& operator[](int index) { return _datas[index]; }
  const Row& operator[](int index) const { return _datas[index]; }
  int Count() const { return static_cast<int>(_datas.size()); }
  void Clear() { _datas.clear(); }

  // A new row, with which a new section begins.
  void Add() { _datas.emplace_back(); }
  // The last row, or a new one when that is full. A row is full by the number of its entries: what comes
  // after a wide one pads its row first.
  Row& GetLastOrAdd() {
    const bool isOpen = !_datas.empty() && _datas.back().Count() != _rowCount;
    return isOpen ? _datas.back() : _datas.emplace_back();
  }
  void SetLastOrAdd(T data, float dataSize = 1) {
    Row* row = &GetLastOrAdd();
    if (row->CurrentSize + dataSize > static_cast<float>(_rowCount) && row->Count() > 0) {
      while (row->Count() < _rowCount) row->Add(T());
      row = &GetLastOrAdd();
    }
    row->Add(std::move(data), dataSize);
  }

 private:
  int _rowCount;
  std::vector<Row> _datas;
};

}  // namespace Vestra
