#pragma once

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>
#include <string>
#include <utility>
#include <vector>

#include "platform/object/errors.h"
#include "platform/object/places.h"
#include "platform/object/random.h"

// What both games do with lists and maps, beyond the standard algorithms. Chance that must come out the same
// again has core/collections/seeded_random.h.
namespace Vestra {

template <class T>
void AddIfNotContained(std::vector<T>& list, T item) {
  if (std::ranges::find(list, item) == list.end()) list.push_back(std::move(item));
}
template <class T, std::ranges::range Items>
void AddRangeIfNotContained(std::vector<T>& list, const Items& items) {
  for (const T& item : items) AddIfNotContained(list, item);
}

// --- Chance

// A default value when there is nothing to choose from.
template <std::ranges::forward_range Sequence>
auto RandomOf(const Sequence& source) {
  using T = std::ranges::range_value_t<Sequence>;
  const auto count = static_cast<int>(std::ranges::distance(source));
  return count == 0 ? T() : T(*std::next(std::ranges::begin(source), platform::RandomInt(0, count)));
}
template <class T, class Predicate>
T RandomOrDefault(const std::vector<T>& array, Predicate predicate) {
  const auto start = array.begin() + platform::RandomInt(0, static_cast<int>(array.size()));
  auto found = std::find_if(start, array.end(), predicate);
  if (found != array.end()) return *found;
  found = std::find_if(array.begin(), start, predicate);
  return found == start ? T() : *found;
}
// Swaps two random ones, as often as there are items.
template <class T>
void Shuffle(std::vector<T>& list) {
  const int count = static_cast<int>(list.size());
  for (int i = 0; i < count; ++i) {
    const int a = platform::RandomInt(0, count), b = platform::RandomInt(0, count);
    std::swap(list[a], list[b]);
  }
}

// --- Searching and shaping

template <std::ranges::range Sequence, class T, class Projection = std::identity>
bool Contains(const Sequence& source, const T& value, Projection projection = {}) {
  return std::ranges::find(source, value, projection) != std::ranges::end(source);
}
template <std::ranges::range Sequence, class Predicate>
auto FirstOr(const Sequence& source, Predicate predicate, std::ranges::range_value_t<Sequence> otherwise) {
  const auto found = std::ranges::find_if(source, predicate);
  return found == std::ranges::end(source) ? std::move(otherwise) : *found;
}
template <std::ranges::range Sequence, class Predicate>
auto WhereOrFirstOrDefault(const Sequence& source, Predicate predicate) {
  using T = std::ranges::range_value_t<Sequence>;
  return FirstOr(source, predicate, std::ranges::empty(source) ? T() : T(*std::ranges::begin(source)));
}
// What the selector gives, without what is none.
template <std::ranges::range Sequence, class Selector>
auto SelectWhereNotNull(const Sequence& source, Selector selector) {
  std::vector<std::decay_t<decltype(selector(*std::ranges::begin(source)))>> selected;
  for (const auto& element : source) {
    if (auto value = selector(element)) selected.push_back(std::move(value));
  }
  return selected;
}
// Rows of this size; the last one may be shorter.
template <class T>
std::vector<std::vector<T>> Split(const std::vector<T>& source, int chunkSize) {
  std::vector<std::vector<T>> chunks;
  if (chunkSize <= 0) return chunks;
  for (const T& element : source) {
    if (chunks.empty() || static_cast<int>(chunks.back().size()) == chunkSize) chunks.emplace_back();
    chunks.back().push_back(element);
  }
  return chunks;
}
// From each value to its key, the first one of several.
template <class K, class V>
std::map<V, K> Reverse(const std::map<K, V>& dictionary) {
  std::map<V, K> reversed;
  for (const auto& [key, value] : dictionary) reversed.emplace(value, key);
  return reversed;
}

// For logs: "[ 1, 2, 3 ]".
template <std::ranges::range Sequence>
std::string ToHumanReadableString(const Sequence& source) {
  std::string text = "[ ";
  for (bool isFirst = true; const auto& element : source) {
    if (!std::exchange(isFirst, false)) text += ", ";
    platform::AppendValue(text, platform::PlaceValues(element)[0]);
  }
  return text + " ]";
}

}  // namespace Vestra
