#pragma once

#include <string>
#include <vector>

#include "core/constants/merge_game.h"
#include "platform/object/math.h"

namespace Vestra {

struct Offset {
  int x = 0, y = 0;
  Offset operator+(Offset other) const { return {x + other.x, y + other.y}; }
};

// A cell of a board: its column, and its row from the top.
struct Coord {
  int x = 0, y = 0;
  static const Coord Invalid, Zero;

  bool operator==(const Coord&) const = default;
  Coord operator+(Offset offset) const { return {x + offset.x, y + offset.y}; }
  static int SqrMagnitude(Coord a, Coord b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

  int GetHashCode() const { return y | x << 16; }
  static Coord FromHashCode(int hash) { return {hash >> 16, hash & 0xFFFF}; }
  static std::vector<Coord> FromArrayYX(const std::vector<int>& array);
  platform::Vector2 ToVector2() const { return platform::Vector2(x, y); }
  std::string ToString() const;

  // Other cells of a board of full size, the nearest first. Their order decides where new items land.
  using Cells = const std::vector<Coord>&;
  Cells GetNearHorizontalAndVertical() const;
  Cells GetNearRange(int range) const;
  Cells GetNear1x1() const { return GetNearRange(1); }
  Cells GetBoosterArea() const { return GetNearRange(1); }
  Cells GetNear3x3() const { return GetNearRange(3); }
  Cells GetNearAll() const { return GetNearRange(Define::BoardRowMax); }
  Cells GetNear(AreaType type) const;
};

inline constexpr Coord Coord::Invalid{-1, -1}, Coord::Zero{0, 0};

}  // namespace Vestra
