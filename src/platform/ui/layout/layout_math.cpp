/*
 * Plain arithmetic for dividing room among lengths, finding rows in a long stack and steering
 * scrolled content. Apart from the row stack, which keeps its starts and sizes between calls, the
 * functions hold no state. The stack must be set before it is asked about its rows, since its
 * lookups search the starts computed then.
 */
#include "platform/ui/layout/layout_math.h"

#include <algorithm>
#include <cmath>

namespace platform {

SizeWish& SizeWish::operator+=(const SizeWish& other) {
  minimum += other.minimum;
  preferred += other.preferred;
  flexible += other.flexible;
  return *this;
}

void SizeWish::Cover(const SizeWish& other) {
  minimum = std::max(minimum, other.minimum);
  preferred = std::max(preferred, other.preferred);
  flexible = std::max(flexible, other.flexible);
}

std::vector<float> ShareRoom(std::span<const SizeWish> wishes, float room) {
  SizeWish all;
  for (const auto& wish : wishes) all += wish;
  // With the test's wishes the minimums sum to 30 and the preferred lengths to 90, so a room of 60
  // grows everyone by half.
  const float grown = InverseLerp(all.minimum, all.preferred, room);
  // A room of 130 leaves 40 beyond the preferred 90; over 4 flexible shares that is 10 for each.
  const float spare = all.flexible > 0 ? std::max(0.0f, room - all.preferred) / all.flexible : 0;

  std::vector<float> lengths;
  lengths.reserve(wishes.size());
  for (const auto& wish : wishes) {
    // Equal ends make InverseLerp 0, and both lengths are the same then.
    lengths.push_back(Lerp(wish.minimum, wish.preferred, grown) + wish.flexible * spare);
  }
  return lengths;
}

int CellsThatFit(float room, float cell, float spacing) {
  if (cell + spacing <= 0) return 1;
  // Keeps a room that rounding left a hair too short from losing a whole cell.
  constexpr float rounding = 0.001f;
  // The last cell needs no spacing after it, so the room is lent one: (320 + 10) / (100 + 10)
  // gives 3.
  return std::max(1, static_cast<int>(std::floor((room + spacing + rounding) / (cell + spacing))));
}

void RowStack::Set(std::vector<float> sizes, float spacing, float before, float after) {
  sizes_ = std::move(sizes);
  starts_.clear();
  starts_.reserve(sizes_.size());
  float place = before;
  for (const float size : sizes_) {
    starts_.push_back(place);
    place += size + spacing;
  }
  // The loop leaves one spacing too many after the last row. Without rows there is none to take
  // back.
  length_ = (sizes_.empty() ? before : place - spacing) + after;
}

float RowStack::StartOf(int row) const { return starts_.at(row); }
float RowStack::EndOf(int row) const { return starts_.at(row) + sizes_.at(row); }

std::pair<int, int> RowStack::Between(float from, float to) const {
  // The binary searches need rising starts, so a size plus spacing must not be negative.
  int first = static_cast<int>(std::upper_bound(starts_.begin(), starts_.end(), from) - starts_.begin());
  // The row before may have begun earlier and still reach in; one that ends exactly at the
  // stretch's start stays out.
  if (first > 0 && EndOf(first - 1) > from) --first;
  const int end = static_cast<int>(std::lower_bound(starts_.begin(), starts_.end(), to) - starts_.begin());
  return {first, std::max(first, end)};
}

int NearestOf(std::span<const float> places, float place) {
  int nearest = -1;
  for (int i = 0; i < static_cast<int>(places.size()); ++i) {
    // Of two equally near places the earlier one stays.
    if (nearest < 0 || std::abs(places[i] - place) < std::abs(places[nearest] - place)) nearest = i;
  }
  return nearest;
}

float PullBeyondEnd(float beyond, float view) {
  if (view <= 0) return 0;
  // The fraction approaches 1 but does not reach it: pulled 20 beyond a view of 200, the content
  // follows by about 10.4.
  const float followed = (1 - 1 / (std::abs(beyond) * 0.55f / view + 1)) * view;
  return std::copysign(followed, beyond);
}

float WayBackIntoView(float contentMin, float contentMax, float viewMin, float viewMax, bool fromTop) {
  const float toMin = viewMin - contentMin, toMax = viewMax - contentMax;
  if (contentMax - contentMin <= viewMax - viewMin) return fromTop ? toMax : toMin;
  // The content is longer than the view here, so at most one end can have come inside.
  if (toMin < 0) return toMin;
  if (toMax > 0) return toMax;
  return 0;
}

}  // namespace platform
