#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <ranges>
#include <span>
#include <utility>
#include <vector>

// Chance that comes out the same whenever it is asked for the same thing: what a generator yields must not
// change when the game starts anew. All figures are fixed by saves.
namespace Vestra::Random {

// Knuth's subtractive generator.
class SeededGenerator {
 public:
  SeededGenerator();  // another sequence each time
  explicit SeededGenerator(int seed) { SetSeed(seed); }
  void SetSeed(int seed);

  int InternalSample();  // 0 to 2147483646
  double NextDouble();   // from 0 up to, but never, 1
  int Next(int minValue, int maxValue);

 private:
  double GetSampleForLargeRange();

  std::int32_t seedArray_[56];  // the first one is not used
  int inext_ = 0, inextp_ = 0;
};

namespace RandomSeedMath {

inline constexpr int ListBreakpoint = 26;  // from so many entries on, the search halves them

// Makes of weights the shares up to and with each of them; the last is exactly 1.
void BuildCumulativeDistribution(std::span<float> weights);
// The first entry that is at least the value. Beyond the last one it raises.
std::size_t SelectIndexLinearSearch(std::span<const float> cumulative, float randomValue);
std::size_t SelectIndexBinarySearch(std::span<const float> cumulative, float randomValue);
// One of the two, by the number of entries.
std::size_t SelectIndex(std::span<const float> cumulative, float randomValue);

std::vector<float> IdentityList(int length);                            // 0, 1, 2, ...
void RandomWeights(std::span<float> list, SeededGenerator& generator);  // none of them 0

}  // namespace RandomSeedMath

// Each call depends on its seed alone.
namespace RandomSeedTools {

double NextDouble(int seed);
int Next(int seed);
int Next(int seed, int minValue, int maxValue);  // below maxValue

namespace internal {
std::vector<float>& EmptyWeights();  // shared: a choice allocates nothing
std::size_t SelectByWeight(std::vector<float>& weights, int seed);
}  // namespace internal

// A default value for an empty sequence.
template <std::ranges::forward_range Sequence>
auto RandomSelect(const Sequence& sequence, int seed) {
  using T = std::ranges::range_value_t<Sequence>;
  const auto count = static_cast<int>(std::ranges::distance(sequence));
  if (count == 0) return T();
  return T(*std::next(std::ranges::begin(sequence), Next(seed, 0, count)));
}

// Of pairs of an element and its weight, a float or int. Without any weight it raises.
template <std::ranges::forward_range Sequence>
auto RandomSelectByWeight(const Sequence& sequence, int seed) {
  std::vector<float>& weights = internal::EmptyWeights();
  for (const auto& [element, weight] : sequence) {
    if (weight != 0) weights.push_back(static_cast<float>(weight));
  }
  std::size_t left = internal::SelectByWeight(weights, seed);
  auto at = std::ranges::begin(sequence);
  while (std::get<1>(*at) == 0 || left-- > 0) ++at;
  return std::get<0>(*at);
}

}  // namespace RandomSeedTools

// Chooses among items by their weights, again and again. Changes count from the next Build on.
template <class T>
class RandomSeedSelector {
 public:
  explicit RandomSeedSelector(int seed = -1)
      : random_(seed == -1 ? SeededGenerator() : SeededGenerator(seed)) {}
  RandomSeedSelector(const std::vector<T>& items, const std::vector<float>& weights, int seed = -1)
      : RandomSeedSelector(seed) {
    for (std::size_t i = 0; i < items.size(); ++i) Add(items[i], weights.at(i));
    Build();
  }

  int Count() const { return static_cast<int>(items_.size()); }
  void Clear() {
    items_.clear();
    weights_.clear();
    cumulative_.clear();
  }
  void Add(T item, float weight) {
    if (weight == 0) return;
    items_.push_back(std::move(item));
    weights_.push_back(weight);
  }
  void Remove(const T& item) {
    const auto found = std::ranges::find(items_, item);
    if (found == items_.end()) return;
    weights_.erase(weights_.begin() + (found - items_.begin()));
    items_.erase(found);
  }

  // -1 goes on with the present sequence, -2 begins one that follows from it.
  RandomSeedSelector& Build(int seed = -1) {
    cumulative_ = Distribution(weights_);
    if (seed == -2) seed = random_.InternalSample();
    if (seed != -1) random_.SetSeed(seed);
    return *this;
  }
  RandomSeedSelector& BuildBySeed(int seed) {
    cumulative_ = Distribution(weights_);
    random_.SetSeed(seed);
    return *this;
  }

  const T& SelectRandomItem() { return SelectRandomItem(static_cast<float>(random_.NextDouble())); }
  const T& SelectRandomItem(float randomValue) const {
    return items_.at(RandomSeedMath::SelectIndex(cumulative_, randomValue));
  }
  // Different ones, at least one.
  std::vector<T> SelectRandomItemCount(int count);

 private:
  static std::vector<float> Distribution(std::vector<float> weights) {
    RandomSeedMath::BuildCumulativeDistribution(weights);
    return weights;
  }

  SeededGenerator random_;
  std::vector<T> items_;
  std::vector<float> weights_, cumulative_;
};

[[noreturn]] void RaiseTooFewItems();

template <class T>
std::vector<T> RandomSeedSelector<T>::SelectRandomItemCount(int count) {
  if (Count() < count) RaiseTooFewItems();
  const auto select = Count() < RandomSeedMath::ListBreakpoint ? &RandomSeedMath::SelectIndexLinearSearch
                                                               : &RandomSeedMath::SelectIndexBinarySearch;
  std::vector<T> items = items_, selected;
  std::vector<float> weights = weights_, cumulative = cumulative_;
  do {
    const std::size_t index = select(cumulative, static_cast<float>(random_.NextDouble()));
    selected.push_back(items.at(index));
    items.erase(items.begin() + index);
    weights.erase(weights.begin() + index);
    if (!items.empty()) cumulative = Distribution(weights);
  } while (static_cast<int>(selected.size()) < count);
  return selected;
}

}  // namespace Vestra::Random
