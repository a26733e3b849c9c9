#pragma once

#include <cstdint>

namespace platform {

// A source of chance of its own.
class Random {
 public:
  Random();  // another sequence at every start
  explicit Random(std::uint64_t seed) : state_(seed) {}

  std::uint64_t Bits();
  double Next();  // from 0 up to, but never, 1

 private:
  std::uint64_t state_;
};

// The source that all share. Seed it to repeat a run.
void SeedRandom(std::uint64_t seed);
int RandomInt(int min, int end);          // min to end - 1; min when there is nothing between
float RandomFloat(float min, float max);  // both ends included
float RandomShare();                      // 0 to 1, both included

}  // namespace platform
