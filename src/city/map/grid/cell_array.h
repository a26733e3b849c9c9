#pragma once

#include <vector>

#include "core/geometry/vector2i.h"

namespace Ostrel {

// Calls the visitor with each cell, row by row.
template <class Visit>
constexpr void ForEachCell(const Vestra::IntRect& rect, Visit visit) {
  for (int y = rect.ymin; y <= rect.ymax; ++y) {
    for (int x = rect.xmin; x <= rect.xmax; ++x) visit(Vestra::Vector2i(x, y));
  }
}

// Stops at the first cell that fails.
template <class Test>
constexpr bool AllCells(const Vestra::IntRect& rect, Test test) {
  for (int y = rect.ymin; y <= rect.ymax; ++y) {
    for (int x = rect.xmin; x <= rect.xmax; ++x) {
      if (!test(Vestra::Vector2i(x, y))) return false;
    }
  }
  return true;
}

// A square of values, one for each array cell. Land is a small part of a location's square, so only rows that
// have been written take memory.
template <class T>
class CellArray {
 public:
  CellArray() = default;
  explicit CellArray(int side, T blank = {})
      : rows_(static_cast<std::size_t>(side)), blank_(std::move(blank)) {}

  int Side() const { return static_cast<int>(rows_.size()); }
  bool Contains(Vestra::Vector2i cell) const {
    return cell.x >= 0 && cell.y >= 0 && cell.x < Side() && cell.y < Side();
  }

  // Cells beyond the square are blank, and stay so.
  const T& operator[](Vestra::Vector2i cell) const {
    if (!Contains(cell)) return blank_;
    const auto& row = rows_[static_cast<std::size_t>(cell.y)];
    return row.empty() ? blank_ : row[static_cast<std::size_t>(cell.x)].value;
  }
  void Set(Vestra::Vector2i cell, T value) {
    if (!Contains(cell)) return;
    auto& row = rows_[static_cast<std::size_t>(cell.y)];
    if (row.empty()) row.assign(rows_.size(), {blank_});
    row[static_cast<std::size_t>(cell.x)].value = std::move(value);
  }
  void Fill(const Vestra::IntRect& rect, const T& value) {
    ForEachCell(rect, [&](Vestra::Vector2i cell) { Set(cell, value); });
  }

  // With the cell and its value, for those that are not blank.
  template <class Visit>
  void ForEachSet(Visit visit) const {
    for (int y = 0; y < Side(); ++y) {
      int x = 0;
      for (const Slot& slot : rows_[static_cast<std::size_t>(y)]) {
        if (!(slot.value == blank_)) visit(Vestra::Vector2i(x, y), slot.value);
        ++x;
      }
    }
  }

 private:
  struct Slot {
    T value;  // a vector of plain flags would have no references to give
  };
  std::vector<std::vector<Slot>> rows_;
  T blank_{};
};

}  // namespace Ostrel
