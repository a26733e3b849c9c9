/*
 * Draws random numbers, strings and indices from one shared generator. Whole numbers that must
 * avoid some values are drawn once among the free ones and then shifted past the taken ones, which
 * needs no retries; floats are drawn again until one fits.
 */
#include "scene/chance.h"

#include <cmath>
#include <set>

#include "platform/device/service_memory.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

namespace {

// One draw among the free numbers, which then steps over the taken ones below it.
int DrawFree(int min, int max, const std::vector<int>& excluded) {
  // The set sorts the numbers and drops repeats and those out of range; the count and the steps
  // below rely on all three.
  std::set<int> taken;
  std::ranges::copy_if(excluded, std::inserter(taken, taken.end()),
                       [&](int i) { return i >= min && i < max; });
  // Counted in 64 bits, as max - min can exceed an int.
  const std::int64_t free = static_cast<std::int64_t>(max) - min - static_cast<std::int64_t>(taken.size());
  if (free <= 0) return min;
  int drawn = AppUtils::RandomRange(min, static_cast<int>(min + free));
  // Must go upwards. From 0 to 5 with 1 and 3 taken, three are free: a drawn 0 stays, 1 becomes 2,
  // and 2 becomes 3 and then 4.
  for (const int other : taken) drawn += other <= drawn;
  return drawn;
}

}  // namespace

Random& AppUtils::SysRand() {
  static Random random;
  return random;
}

int AppUtils::RandomRange(int min, int max) {
  // The width is taken as a double, so that a range across most of the ints does not overflow.
  return static_cast<int>(min + std::trunc(SysRand().Next() * (static_cast<double>(max) - min)));
}
float AppUtils::RandomRange(float min, float max) {
  return min + static_cast<float>(SysRand().Next()) * (max - min);
}

// The comparison includes equality, so a ratio of 0 can still be true if exactly 0 is drawn.
bool AppUtils::RandomBoolFromPercent(float ratio) { return SysRand().Next() <= ratio; }

std::string AppUtils::GetRandomString(int length) {
  constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyz0123456789";
  std::string text;
  for (int i = 0; i < length; ++i) text += RandomItem(letters);
  return text;
}

std::string AppUtils::GenerateUniqueID() {
  std::string id = NewGuid();
  std::erase(id, '-');
  return id;
}

int AppUtils::GetNewIndex(int range, const std::vector<int>& excluded) {
  return static_cast<int>(excluded.size()) == range ? 0 : DrawFree(0, range, excluded);
}
int AppUtils::GetNewIndex(int min, int max, const std::vector<int>& excluded) {
  return static_cast<std::int64_t>(excluded.size()) >= static_cast<std::int64_t>(max) - min
             ? min
             : DrawFree(min, max, excluded);
}

float AppUtils::GetNewIndex(float min, float max, const std::vector<float>& excluded) {
  if (static_cast<float>(excluded.size()) >= max - min) return min;
  float drawn;
  do {
    drawn = RandomFloat(min, max);
  } while (std::ranges::find(excluded, drawn) != excluded.end());
  return drawn;
}

void AppUtils::TellOfEmptyPool(std::size_t excluded, std::size_t pool) {
  Error(Fill("GetNewIndex NotThisIndex Error {0} >= {1}", excluded, pool));
}

std::vector<int> AppUtils::GetRandomList(int range) {
  std::vector<int> list;
  // Each draw excludes the list so far, so no number comes twice. A range of 0 or less gives an
  // empty list.
  for (int i = 0; i < range; ++i) list.push_back(GetNewIndex(range, list));
  return list;
}

}  // namespace Vestra
