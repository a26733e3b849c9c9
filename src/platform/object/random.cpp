/*
 * Draws random numbers from one shared 64-bit state, which each draw moves on.
 */
#include "platform/object/random.h"

#include <random>

namespace platform {

namespace {

Random& Shared() {
  static Random random;
  return random;
}

}  // namespace

Random::Random() {
  std::random_device device;
  state_ = static_cast<std::uint64_t>(device()) << 32 | device();
}

// SplitMix: passes the common tests of randomness, and every seed is a good one.
std::uint64_t Random::Bits() {
  std::uint64_t bits = state_ += 0x9E3779B97F4A7C15;
  bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
  bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
  return bits ^ bits >> 31;
}

// Keeps the upper 53 bits, as many as a double holds exactly, so the largest result is 1 - 2^-53.
double Random::Next() { return static_cast<double>(Bits() >> 11) * 0x1p-53; }

void SeedRandom(std::uint64_t seed) { Shared() = Random(seed); }

int RandomInt(int min, int end) {
  if (end <= min) return min;
  const auto room = static_cast<std::uint64_t>(static_cast<std::int64_t>(end) - min);
  // Scales 32 random bits to the room: with room 3, the half 0x80000000 gives 1. The room is below
  // 2^32, so the product fits into 64 bits.
  return static_cast<int>(min + static_cast<std::int64_t>((Shared().Bits() >> 32) * room >> 32));
}

float RandomFloat(float min, float max) { return min + (max - min) * RandomShare(); }

// 24 bits fit a float exactly, and dividing by their largest value lets 1 occur.
float RandomShare() { return static_cast<float>(Shared().Bits() >> 40) / 0xFFFFFF; }

}  // namespace platform
