#pragma once

#include <span>
#include <utility>
#include <vector>

#include "platform/object/math.h"

// The arithmetic behind layout groups, lists and pages, on plain numbers.
namespace platform {

// How long something wants to be along one axis. Flexible is its share of what is left over.
struct SizeWish {
  float minimum = 0, preferred = 0, flexible = 0;

  SizeWish& operator+=(const SizeWish& other);
  void Cover(const SizeWish& other);  // asks for at least as much as the other
  bool operator==(const SizeWish&) const = default;
};

// Gives everyone the minimum, then evenly as much of the preferred length as there is room for, then the rest
// by flexible shares. Without flexible ones the rest stays free.
std::vector<float> ShareRoom(std::span<const SizeWish> wishes, float room);

// How many cells of this length fit side by side; at least one.
int CellsThatFit(float room, float cell, float spacing);

// The rows of a long list, of which only those in view exist.
class RowStack {
 public:
  void Set(std::vector<float> sizes, float spacing, float before, float after);

  int Count() const { return static_cast<int>(starts_.size()); }
  float Length() const { return length_; }
  float StartOf(int row) const;
  float EndOf(int row) const;
  // The rows that touch the stretch, as first and one past the last.
  std::pair<int, int> Between(float from, float to) const;

 private:
  std::vector<float> starts_, sizes_;
  float length_ = 0;
};

// Index of the nearest value; -1 for none.
int NearestOf(std::span<const float> places, float place);

// How far something follows a finger that pulls it beyond its end: less and less, and never a whole view.
float PullBeyondEnd(float beyond, float view);

// How far the content must move so that it covers the view along one axis, or stands at the view's start when
// it is shorter. fromTop: the start of the axis is its upper end.
float WayBackIntoView(float contentMin, float contentMax, float viewMin, float viewMax, bool fromTop);

}  // namespace platform
