#pragma once

#include "platform/object/ordered_map.h"
#include "platform/stream/stream.h"

namespace platform {

enum class Notice : std::uint8_t { Added, Replaced, Removed, Moved, Reset, Count };

template <class T>
struct ListChange {
  Notice kind;
  int index = -1;  // where the value stands now, or stood when it was removed
  int from = -1;   // where it stood, when it was moved
  T value{};
  T previous{};  // what was replaced
};

template <class K, class V>
struct MapChange {
  Notice kind;
  K key{};
  V value{};
  V previous{};
};

namespace internal {

// What lists and maps have in common: shared content behind a handle, which tells its changes after they have
// been made, the new size last.
template <class Items, class Change>
class ReactiveItems {
 public:
  std::size_t Size() const { return Get().size(); }
  bool IsEmpty() const { return Get().empty(); }
  const Items& Get() const { return cell_->items; }
  auto begin() const { return Get().begin(); }
  auto end() const { return Get().end(); }

  Stream<Change> Changes() const {
    return Stream<Change>::Make(
        [cell = cell_](Receiver<Change>& to) { cell->changed.Add(to, PassOn<Change>{&to}); });
  }
  Stream<Change> Changes(Notice kind) const {
    return Changes().Filter([kind](const Change& change) { return change.kind == kind; });
  }
  Stream<Change> Additions() const { return Changes(Notice::Added); }
  // The new size after every change of it; tellPresent: also the present one, at once.
  Stream<int> SizeChanges(bool tellPresent = false) const {
    const auto size = [cell = cell_] { return static_cast<int>(cell->items.size()); };
    const Stream<int> changes = Changes(Notice::Count).Map([size](const Change&) { return size(); });
    return tellPresent ? changes.StartWith(size) : changes;
  }

  void Clear() {
    const Ptr<Cell> cell = cell_;
    const bool wasEmpty = cell->items.empty();
    cell->items.clear();
    cell->Tell({.kind = Notice::Reset});
    if (!wasEmpty) cell->Tell({.kind = Notice::Count});
  }

  // For descriptions: the bare content stands in texts, and reading makes a fresh start without the old
  // handlers.
  const Items& Content() const { return Get(); }
  Items& Renew() {
    cell_ = New<Cell>();
    return cell_->items;
  }

 protected:
  struct Cell final : Counted {
    void Tell(const Change& change) { changed.Raise(change); }
    void TellWithSize(const Change& change) {
      Tell(change);
      Tell({.kind = Notice::Count});
    }
    Items items;
    Event<Change> changed;
  };

  ReactiveItems() = default;
  explicit ReactiveItems(Ptr<Cell> cell) : cell_(std::move(cell)) {}

  Ptr<Cell> cell_ = New<Cell>();
};

}  // namespace internal

// A list that tells its changes.
template <class T>
class ReactiveList : public internal::ReactiveItems<std::vector<T>, ListChange<T>> {
  using Base = internal::ReactiveItems<std::vector<T>, ListChange<T>>;
  using Cell = typename Base::Cell;

 public:
  ReactiveList() = default;
  explicit ReactiveList(std::vector<T> items) { this->cell_->items = std::move(items); }
  ReactiveList(ReactiveList&&) noexcept = default;
  ReactiveList& operator=(ReactiveList&&) noexcept = default;
  ReactiveList Share() const { return ReactiveList(this->cell_); }  // a second handle to the same list

  const T& operator[](std::size_t index) const {
    if (index >= this->Size()) Raise("there is no item {} in a list of {}", index, this->Size());
    return this->Get()[index];
  }
  int IndexOf(const T& value) const {  // -1 when it is not there
    const auto found = std::ranges::find(this->Get(), value);
    return found == this->end() ? -1 : static_cast<int>(found - this->begin());
  }
  bool Contains(const T& value) const { return IndexOf(value) >= 0; }

  void Add(T value) { Insert(this->Size(), std::move(value)); }
  void Insert(std::size_t index, T value) {
    if (index > this->Size()) Raise("there is no place {} in a list of {}", index, this->Size());
    const Ptr<Cell> cell = this->cell_;
    cell->items.insert(cell->items.begin() + index, value);
    cell->TellWithSize({.kind = Notice::Added, .index = static_cast<int>(index), .value = std::move(value)});
  }
  void Set(std::size_t index, T value) {
    T previous = (*this)[index];
    const Ptr<Cell> cell = this->cell_;
    cell->items[index] = value;
    cell->Tell({.kind = Notice::Replaced,
                .index = static_cast<int>(index),
                .value = std::move(value),
                .previous = std::move(previous)});
  }
  void RemoveAt(std::size_t index) {
    T value = (*this)[index];
    const Ptr<Cell> cell = this->cell_;
    cell->items.erase(cell->items.begin() + index);
    cell->TellWithSize(
        {.kind = Notice::Removed, .index = static_cast<int>(index), .value = std::move(value)});
  }
  bool Remove(const T& value) {  // the first one that is equal
    const int index = IndexOf(value);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void Move(std::size_t from, std::size_t to) {
    T value = (*this)[from];
    if (to >= this->Size()) Raise("there is no place {} in a list of {}", to, this->Size());
    const Ptr<Cell> cell = this->cell_;
    cell->items.erase(cell->items.begin() + from);
    cell->items.insert(cell->items.begin() + to, value);
    cell->Tell({.kind = Notice::Moved,
                .index = static_cast<int>(to),
                .from = static_cast<int>(from),
                .value = std::move(value)});
  }

 private:
  explicit ReactiveList(Ptr<Cell> cell) : Base(std::move(cell)) {}
};

// A map that tells its changes and is walked in the order in which its keys came.
template <class K, class V>
class ReactiveMap : public internal::ReactiveItems<OrderedMap<K, V>, MapChange<K, V>> {
  using Base = internal::ReactiveItems<OrderedMap<K, V>, MapChange<K, V>>;
  using Cell = typename Base::Cell;

 public:
  ReactiveMap() = default;
  ReactiveMap(ReactiveMap&&) noexcept = default;
  ReactiveMap& operator=(ReactiveMap&&) noexcept = default;
  ReactiveMap Share() const { return ReactiveMap(this->cell_); }

  template <class Key>
  const V* Find(const Key& key) const {  // null when it is missing; good until the next change
    const auto found = this->Get().find(key);
    return found == this->end() ? nullptr : &found->second;
  }
  template <class Key>
  bool Contains(const Key& key) const {
    return this->Get().contains(key);
  }

  void Set(K key, V value) {
    const Ptr<Cell> cell = this->cell_;
    const bool isNew = !cell->items.contains(key);
    V previous = std::exchange(cell->items[key], value);
    const MapChange<K, V> change{.kind = isNew ? Notice::Added : Notice::Replaced,
                                 .key = std::move(key),
                                 .value = std::move(value),
                                 .previous = std::move(previous)};
    if (isNew) {
      cell->TellWithSize(change);
    } else {
      cell->Tell(change);
    }
  }
  template <class Key>
  bool Remove(const Key& key) {
    const Ptr<Cell> cell = this->cell_;
    const auto found = cell->items.find(key);
    if (found == cell->items.end()) return false;
    const MapChange<K, V> change{.kind = Notice::Removed, .key = found->first, .value = found->second};
    cell->items.erase(change.key);
    cell->TellWithSize(change);
    return true;
  }

 private:
  explicit ReactiveMap(Ptr<Cell> cell) : Base(std::move(cell)) {}
};

}  // namespace platform
