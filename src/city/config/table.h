#pragma once

#include "platform/object/counted.h"
#include "platform/object/errors.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// The value of the key; an empty one when it is missing.
template <class Map>
const typename Map::mapped_type& FindOrEmpty(const Map& values, const auto& key) {
  static const typename Map::mapped_type none{};
  const auto found = values.find(key);
  return found == values.end() ? none : found->second;
}

// The rows of a configuration table by their keys, walked in the order of the file. Whoever needs a row for
// longer keeps it: the next load of the configuration makes new ones.
template <class Key, class Row>
class Table : public platform::OrderedMap<Key, platform::Ptr<Row>> {
 public:
  void Add(const Key& key, platform::Ptr<Row> row) {
    if (this->contains(key)) platform::Raise("two rows have the key {}", key);
    (*this)[key] = std::move(row);
  }
  // Empty when there is none.
  platform::Ptr<Row> Find(const auto& key) const {
    const auto found = this->find(key);
    return found == this->end() ? platform::Ptr<Row>() : found->second;
  }
  // A missing one raises.
  Row& Get(const auto& key) const {
    const auto found = this->find(key);
    if (found == this->end()) platform::Raise("no row has the key {}", key);
    return *found->second;
  }
};

}  // namespace Ostrel
