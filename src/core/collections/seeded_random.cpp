/*
 * Produces numbers that repeat exactly for the same seed, and picks indices by weight with them.
 * SetSeed fills a table of 55 numbers, and InternalSample draws by subtracting one entry from
 * another. For a weighted choice the weights first become running shares up to 1, then a search
 * finds the share that a drawn number falls into. The order and number of draws are part of the
 * result.
 */
#include "core/collections/seeded_random.h"

#include <cstdlib>

#include "platform/object/errors.h"
#include "platform/object/random.h"

namespace Vestra::Random {

using platform::Raise;

namespace {

constexpr std::int32_t MBIG = 2147483647, MSEED = 161803398;

// Numbers of 32 bits that wrap around.
std::int32_t Minus(std::int32_t a, std::int32_t b) {
  // Signed overflow is undefined in C++, while unsigned numbers wrap around as needed here.
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) - static_cast<std::uint32_t>(b));
}
std::int32_t Positive(std::int32_t number) { return number < 0 ? number + MBIG : number; }

SeededGenerator& Shared(int seed) {
  static SeededGenerator generator(0);
  // There is one generator for all callers, seeded anew each time. Its sequence lasts only until
  // the next call.
  generator.SetSeed(seed);
  return generator;
}

}  // namespace

SeededGenerator::SeededGenerator() : SeededGenerator(platform::RandomInt(0, MBIG)) {}

void SeededGenerator::SetSeed(int seed) {
  // INT32_MIN has no positive counterpart, so abs would overflow. A seed and its negative, such as
  // 5 and -5, give the same sequence.
  std::int32_t mj = MSEED - (seed == INT32_MIN ? MBIG : std::abs(seed)), mk = 1;
  seedArray_[55] = mj;
  for (int i = 1; i < 55; ++i) {
    // 21 and 55 have no common factor, so the steps 21, 42, 8 and so on reach each place from 1 to
    // 54 once. Place 0 stays unused.
    const int ii = 21 * i % 55;
    seedArray_[ii] = mk;
    mk = Positive(Minus(mj, mk));
    mj = seedArray_[ii];
  }
  for (int round = 0; round < 4; ++round) {
    for (int i = 1; i < 56; ++i) {
      // The partner lies 31 places further on, round the table: 32 for 1, and 1 for 25. Later
      // entries use those already changed, so the direction of the loop matters.
      seedArray_[i] = Positive(Minus(seedArray_[i], seedArray_[1 + (i + 30) % 55]));
    }
  }
  // Both are raised before use, so the first draw takes the entries 1 and 22.
  inext_ = 0;
  inextp_ = 21;
}

int SeededGenerator::InternalSample() {
  if (++inext_ > 55) inext_ = 1;
  if (++inextp_ > 55) inextp_ = 1;
  std::int32_t result = Minus(seedArray_[inext_], seedArray_[inextp_]);
  // NextDouble divides by MBIG, and its result has to stay below 1.
  if (result == MBIG) --result;
  // The number drawn replaces its entry and so feeds later draws.
  return seedArray_[inext_] = Positive(result);
}

double SeededGenerator::NextDouble() { return InternalSample() * (1.0 / MBIG); }

double SeededGenerator::GetSampleForLargeRange() {
  double result = InternalSample();
  // A second draw decides the sign. The sum then lies between 0 and 4294967292, which the divisor
  // keeps below 1.
  if (InternalSample() % 2 == 0) result = -result;
  return (result + (MBIG - 1)) / 4294967293.0;
}

int SeededGenerator::Next(int minValue, int maxValue) {
  if (minValue > maxValue) Raise("minValue' cannot be greater than maxValue");
  // Needs 64 bits: from the lowest to the highest int the range is 4294967295.
  const std::int64_t range = std::int64_t{maxValue} - minValue;
  const double share = range <= MBIG ? NextDouble() : GetSampleForLargeRange();
  // maxValue is not reached: for 3 to 7 a share of 0.99 gives 3 + 3 = 6. When both are equal, the
  // result is that number, but a draw is still used up.
  return static_cast<int>(minValue + static_cast<std::int64_t>(share * static_cast<double>(range)));
}

void RandomSeedMath::BuildCumulativeDistribution(std::span<float> weights) {
  if (weights.empty()) Raise("Cannot build with no items.");
  double sum = 0;
  for (const float weight : weights) sum += weight;
  const double share = 1 / sum;
  double running = 0;
  for (float& weight : weights) {
    running += share * weight;
    // Weights of 1 and 3 become 0.25 and 1. The sum runs in double, so that rounding doesn't add
    // up.
    weight = static_cast<float>(running);
  }
  // Rounding may leave the last share just under 1, and a value above it would find no entry.
  weights.back() = 1;
}

std::size_t RandomSeedMath::SelectIndexLinearSearch(std::span<const float> cumulative, float randomValue) {
  for (std::size_t i = 0; i < cumulative.size(); ++i) {
    if (cumulative[i] >= randomValue) return i;
  }
  Raise("{} lies beyond all {} shares", randomValue, cumulative.size());
}

// Step for step: where an entry meets the value exactly, the way decides which of several equal ones it is.
std::size_t RandomSeedMath::SelectIndexBinarySearch(std::span<const float> cumulative, float randomValue) {
  int low = 0, high = static_cast<int>(cumulative.size()) - 1;
  while (high >= low) {
    const int middle = low + ((high - low) >> 1);
    if (cumulative[middle] == randomValue) return middle;
    if (randomValue > cumulative[middle]) {
      low = middle + 1;
    } else {
      high = middle - 1;
    }
  }
  // The first entry above the value: for 0.3 in 0.1, 0.4, 1 the middle 0.4 is too high, then 0.1
  // too low, which leaves index 1.
  return low;
}

std::size_t RandomSeedMath::SelectIndex(std::span<const float> cumulative, float randomValue) {
  // Entries of weight 0 repeat the share before them. The linear search takes the first of such
  // equals, the binary one perhaps another, so moving the breakpoint can change results for a
  // known seed.
  return cumulative.size() < ListBreakpoint ? SelectIndexLinearSearch(cumulative, randomValue)
                                            : SelectIndexBinarySearch(cumulative, randomValue);
}

std::vector<float> RandomSeedMath::IdentityList(int length) {
  std::vector<float> list(static_cast<std::size_t>(length));
  for (int i = 0; i < length; ++i) list[static_cast<std::size_t>(i)] = static_cast<float>(i);
  return list;
}

void RandomSeedMath::RandomWeights(std::span<float> list, SeededGenerator& generator) {
  for (float& weight : list) {
    // A draw can be exactly 0, which would leave the entry without a share.
    do {
      weight = static_cast<float>(generator.NextDouble());
    } while (weight == 0);
  }
}

double RandomSeedTools::NextDouble(int seed) { return Shared(seed).NextDouble(); }
// The same seed gives the same number however often it is asked; callers vary the seed to get
// another.
int RandomSeedTools::Next(int seed) { return Shared(seed).InternalSample(); }
int RandomSeedTools::Next(int seed, int minValue, int maxValue) {
  return Shared(seed).Next(minValue, maxValue);
}

std::vector<float>& RandomSeedTools::internal::EmptyWeights() {
  // One list serves all calls, so its contents last only until the next call. Clearing keeps its
  // memory for reuse.
  static std::vector<float> weights;
  weights.clear();
  return weights;
}

std::size_t RandomSeedTools::internal::SelectByWeight(std::vector<float>& weights, int seed) {
  // Overwrites the caller's weights with running shares, and raises when there are none.
  RandomSeedMath::BuildCumulativeDistribution(weights);
  // As a float, the highest draw rounds up to 1, which the last share still covers.
  return RandomSeedMath::SelectIndex(weights, static_cast<float>(NextDouble(seed)));
}

void RaiseTooFewItems() { Raise("random list count < select count"); }

}  // namespace Vestra::Random
