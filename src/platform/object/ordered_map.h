#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace platform {

// A map that is walked in the order in which its keys came. References to values are good until the next key
// comes or goes.
template <class K, class V>
class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<K, V>;

  std::size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  auto begin(this auto&& self) { return self.entries_.begin(); }
  auto end(this auto&& self) { return self.entries_.end(); }

  template <class Key>
  auto find(this auto&& self, const Key& key) {
    const auto place = self.Place(key);
    return self.IsAt(place, key) ? self.begin() + *place : self.end();
  }
  template <class Key>
  bool contains(const Key& key) const {
    return IsAt(Place(key), key);
  }
  // Makes it when it is missing.
  template <class Key>
  V& operator[](Key&& key) {
    const auto place = Place(key);
    if (IsAt(place, key)) return entries_[*place].second;
    byKey_.insert(place, static_cast<std::uint32_t>(entries_.size()));
    return entries_.emplace_back(std::forward<Key>(key), V()).second;
  }
  template <class Key>
  bool erase(const Key& key) {
    const auto place = Place(key);
    if (!IsAt(place, key)) return false;
    const std::uint32_t index = *place;
    byKey_.erase(place);
    entries_.erase(entries_.begin() + index);
    for (std::uint32_t& other : byKey_) other -= other > index;
    return true;
  }
  void clear() {
    entries_.clear();
    byKey_.clear();
  }
  bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

 private:
  template <class Key>
  auto Place(const Key& key) const {
    return std::ranges::lower_bound(byKey_, key, std::less<>(), [this](std::uint32_t index) -> const K& {
      return entries_[index].first;
    });
  }
  template <class Key>
  bool IsAt(std::vector<std::uint32_t>::const_iterator place, const Key& key) const {
    return place != byKey_.end() && !(key < entries_[*place].first);
  }

  std::vector<value_type> entries_;
  std::vector<std::uint32_t> byKey_;  // the places of the entries, sorted by their keys
};

}  // namespace platform
