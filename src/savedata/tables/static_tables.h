#pragma once

#include "platform/content/content.h"
#include "platform/object/enum.h"
#include "platform/object/implements.h"

// The static tables of the merge game: one text, {"Item": {"31": {"Name": "Gold_01", ...}}}, with the rows of
// each table by their keys. The rows of the table "Item" are of the class GDEItemData, and so for all tables.
namespace Vestra {

namespace internal {

struct StaticTable;
StaticTable& TableOf(std::string_view rowClass);
platform::Counted* FindRow(const StaticTable& table, std::string_view key);
platform::Counted* FindRow(const StaticTable& table, int key);
const std::vector<platform::Ptr<platform::Counted>>& RowsOf(const StaticTable& table);

// Tables last as long as the program; only their rows change.
template <class Row>
StaticTable& TableOf() {
  static StaticTable& table = TableOf(platform::internal::NameOfType<Row>());
  return table;
}

}  // namespace internal

// All rows of a table, in the order of the text.
template <class Row>
class TableRows {
  using Place = std::vector<platform::Ptr<platform::Counted>>::const_iterator;

 public:
  class Iterator {
   public:
    using value_type = Row;
    using difference_type = std::ptrdiff_t;

    Iterator() = default;
    explicit Iterator(Place place) : place_(place) {}
    Row& operator*() const { return static_cast<Row&>(**place_); }
    Row* operator->() const { return &**this; }
    Iterator& operator++() { return ++place_, *this; }
    Iterator& operator--() { return --place_, *this; }
    Iterator operator++(int) { return Iterator(place_++); }
    Iterator operator--(int) { return Iterator(place_--); }
    bool operator==(const Iterator&) const = default;

   private:
    Place place_;
  };

  TableRows() : rows_(internal::RowsOf(internal::TableOf<Row>())) {}

  Iterator begin() const { return Iterator(rows_.begin()); }
  Iterator end() const { return Iterator(rows_.end()); }
  std::size_t size() const { return rows_.size(); }
  bool empty() const { return rows_.empty(); }
  Row& operator[](std::size_t index) const { return static_cast<Row&>(*rows_[index]); }

  // Empty without rows.
  platform::Ref<Row> First() const { return rows_.empty() ? platform::Ref<Row>() : (*this)[0]; }
  platform::Ref<Row> Last() const { return rows_.empty() ? platform::Ref<Row>() : (*this)[size() - 1]; }

 private:
  const std::vector<platform::Ptr<platform::Counted>>& rows_;
};

class GDEDataManager {
 public:
  // Replaces all rows. A text that is no JSON raises, and the rows stay. What does not fit in a row is logged
  // and keeps its default; with a list for problems, unknown tables and members are noted too.
  static void Load(std::string_view json, std::string_view file = {}, platform::Problems* problems = nullptr);
  static int LoadCount();

  template <class Row>
  static platform::Ref<Row> Get(std::string_view key) {
    return static_cast<Row*>(internal::FindRow(internal::TableOf<Row>(), key));
  }
  template <class Row>
  static platform::Ref<Row> Get(int key) {
    return static_cast<Row*>(internal::FindRow(internal::TableOf<Row>(), key));
  }
  template <class Row>
  static TableRows<Row> GetAllItems() {
    return {};
  }
};

// What is worked out from the tables: made when it is first needed, and anew after the tables were loaded.
template <auto make>
const auto& FromTables() {
  static int load = -1;
  static auto& made = *new decltype(make());
  if (load != GDEDataManager::LoadCount()) {
    made = make();
    load = GDEDataManager::LoadCount();
  }
  return made;
}

// A member of a row that names a row of another table by its key, or none.
template <class Row>
class RowLink {
 public:
  platform::Ref<Row> Get() const { return key_.empty() ? nullptr : GDEDataManager::Get<Row>(key_); }
  operator platform::Ref<Row>() const { return Get(); }
  explicit operator bool() const { return static_cast<bool>(Get()); }
  Row& operator*() const { return *Get(); }
  Row* operator->() const { return &*Get(); }

  void Spell(std::string& text) const { text += key_; }
  bool Unspell(std::string_view text) {
    key_ = text;
    return true;
  }

 private:
  std::string key_;
};

}  // namespace Vestra
