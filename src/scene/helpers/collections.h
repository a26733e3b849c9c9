#pragma once

#include "core/helpers/enum_tool.h"
#include "platform/object/random.h"
#include "platform/stream/collections.h"
#include "scene/game_log.h"

// What the merge game does with its enumerations, lists and maps, also with those that tell their changes.
namespace Vestra::AppCommonUtils {

// --- Enumerations

// The value of that very name; another name raises.
template <platform::NamedEnum T>
T ToEnumString(std::string_view value) {
  if (const std::optional<T> found = EnumTool::Parse<T>(value, false)) return *found;
  platform::Raise("{} is no {}", value, platform::ReadableName(typeid(T).name()));
}
template <platform::NamedEnum T>
std::vector<T> ToEnumList() {
  std::vector<T> values = platform::ValuesOf<T>();
  std::ranges::sort(values);
  return values;
}
// One of those with a number from `from` to `to`; the value 0 when there is none.
template <platform::NamedEnum T>
T RandomRange(int from, int to) {
  std::vector<T> values = platform::ValuesOf<T>();
  std::erase_if(values,
                [=](T value) { return static_cast<int>(value) < from || static_cast<int>(value) > to; });
  return values.empty() ? T() : values[platform::RandomInt(0, static_cast<int>(values.size()))];
}

// --- Lists

template <class T, class Match>
int FindIndex(const platform::ReactiveList<T>& value, Match match) {
  const auto found = std::ranges::find_if(value, match);
  return found == value.end() ? -1 : static_cast<int>(found - value.begin());
}
// Null when there is none; good until the next change.
template <class T, class Match>
const T* Find(const platform::ReactiveList<T>& value, Match match) {
  const int index = FindIndex(value, match);
  return index < 0 ? nullptr : &value[index];
}
template <class T, class Match>
std::vector<T> FindAll(const platform::ReactiveList<T>& value, Match match) {
  std::vector<T> all;
  std::ranges::copy_if(value, std::back_inserter(all), match);
  return all;
}
// Tells each one that goes.
template <class T, class Match>
void RemoveAll(platform::ReactiveList<T>& value, Match match) {
  for (const T& item : FindAll(value, match)) value.Remove(item);
}
// False when the list has it already.
template <class T>
bool TryAdd(std::vector<T>& list, std::type_identity_t<T> item) {
  if (std::ranges::find(list, item) != list.end()) return false;
  list.push_back(std::move(item));
  return true;
}

// --- Maps

template <class K, class V>
void TryAdd(platform::ReactiveMap<K, V>& variable, std::type_identity_t<K> key,
            std::type_identity_t<V> value) {
  variable.Set(std::move(key), std::move(value));
}
// Numbers add up.
template <class K>
void TryAdd(platform::ReactiveMap<K, int>& variable, std::type_identity_t<K> key, int value) {
  const int* const present = variable.Find(key);
  variable.Set(std::move(key), (present ? *present : 0) + value);
}
template <class Map>
  requires std::is_same_v<typename Map::mapped_type, int>
void TryAddInt(Map& variable, const typename Map::key_type& key, int value) {
  variable[key] += value;
}
template <class Map>
  requires std::is_same_v<typename Map::mapped_type, std::pair<int, int>>
void TryAddInt(Map& variable, const typename Map::key_type& key, std::pair<int, int> value) {
  auto& [first, second] = variable[key];
  first += value.first;
  second += value.second;
}
template <class Map>
bool ContainsIndex(const Map& variable, int index) {
  return index >= 0 && index < static_cast<int>(variable.size());
}

namespace internal {
template <class Map, class K, class V>
bool AddNew(Map& variable, const K& key, const V& value) {
  if (variable.contains(key)) return false;
  variable[key] = value;
  return true;
}
template <class K, class V>
bool AddNew(platform::ReactiveMap<K, V>& variable, const K& key, const V& value) {
  if (variable.Contains(key)) return false;
  variable.Set(key, value);
  return true;
}
}  // namespace internal

// Adds all entries of the others, up to the first key that is there already: then false.
template <class Map>
bool Merge(Map& variable, const std::vector<Map>& target) {
  for (const Map& other : target) {
    for (const auto& [key, value] : other) {
      if (internal::AddNew(variable, key, value)) continue;
      AppUtils::Error(platform::Fill("Dictionary Merge failed, {0} already exists", key));
      return false;
    }
  }
  return true;
}

}  // namespace Vestra::AppCommonUtils
