#pragma once

#include <algorithm>
#include <numeric>
#include <ranges>
#include <string>
#include <vector>

#include "platform/object/random.h"

// Rewards, tasks, moves of characters: choices that nobody has to be able to repeat.
namespace Vestra::AppUtils {

platform::Random& SysRand();  // made at the first draw; it lasts as long as the program

// From min up to, but never, max; min when both are equal.
int RandomRange(int min, int max);
float RandomRange(float min, float max);

bool RandomBoolFromPercent(float ratio);  // a share: 1 is always true
inline bool RandomBool() { return RandomBoolFromPercent(0.5f); }

// The place of one of the weights: the larger, the likelier. The last one when all are 0.
template <class T>
int RandomWeightedList(const std::vector<T>& weights) {
  const T drawn = RandomRange(T(), std::accumulate(weights.begin(), weights.end(), T()));
  T sum = T();
  for (std::size_t i = 0; i < weights.size(); ++i) {
    sum += weights[i];
    if (sum > drawn) return static_cast<int>(i);
  }
  return static_cast<int>(weights.size()) - 1;
}

// A default value when there is nothing to choose from.
template <std::ranges::forward_range Sequence>
auto RandomItem(const Sequence& sequence) {
  using T = std::ranges::range_value_t<Sequence>;
  const auto count = static_cast<int>(std::ranges::distance(sequence));
  return count == 0 ? T() : T(*std::next(std::ranges::begin(sequence), RandomRange(0, count)));
}

std::string GetRandomString(int length);  // of small letters and digits
std::string GenerateUniqueID();           // 32 hexadecimal digits

// --- One that is not excluded

int GetNewIndex(int range, const std::vector<int>& excluded);         // from 0 on; 0 when all are excluded
int GetNewIndex(int min, int max, const std::vector<int>& excluded);  // min when all are excluded
float GetNewIndex(float min, float max, const std::vector<float>& excluded);

void TellOfEmptyPool(std::size_t excluded, std::size_t pool);

// The place of one of the values in their pool. 0, with an error in the log, when all are excluded.
template <class T>
int GetNewT(const std::vector<T>& pool, const std::vector<T>& excluded) {
  std::vector<T> allowed;
  std::ranges::copy_if(pool, std::back_inserter(allowed),
                       [&](const T& value) { return std::ranges::find(excluded, value) == excluded.end(); });
  if (allowed.empty()) return TellOfEmptyPool(excluded.size(), pool.size()), 0;
  return static_cast<int>(std::ranges::find(pool, RandomItem(allowed)) - pool.begin());
}
inline int GetNewIndex(const std::vector<int>& pool, const std::vector<int>& excluded) {
  return GetNewT(pool, excluded);
}

std::vector<int> GetRandomList(int range);  // 0 to range - 1, in another order

}  // namespace Vestra::AppUtils
