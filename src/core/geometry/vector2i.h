#pragma once

#include <bit>
#include <compare>
#include <cstdint>
#include <string>

#include "platform/object/enum.h"
#include "platform/object/math.h"

namespace Vestra {

// A cell: a column and a row. Sums wrap around.
struct Vector2i {
  int x = 0, y = 0;

  static const Vector2i zero, one, up, down, right, left;
  static const Vector2i invalid;  // no cell

  static void Describe(platform::Description<Vector2i>);

  constexpr Vector2i() = default;
  constexpr Vector2i(int x, int y) : x(x), y(y) {}
  // Parts of a cell are cut off, toward zero.
  explicit constexpr Vector2i(platform::Vector2 v) : x(static_cast<int>(v.x)), y(static_cast<int>(v.y)) {}

  constexpr bool operator==(const Vector2i&) const = default;
  friend constexpr Vector2i operator+(Vector2i a, Vector2i b) {
    return Wrapped(Wide(a.x) + b.x, Wide(a.y) + b.y);
  }
  friend constexpr Vector2i operator-(Vector2i a, Vector2i b) {
    return Wrapped(Wide(a.x) - b.x, Wide(a.y) - b.y);
  }
  constexpr Vector2i operator-() const { return Vector2i() - *this; }
  constexpr Vector2i& operator+=(Vector2i other) { return *this = *this + other; }
  constexpr Vector2i& operator-=(Vector2i other) { return *this = *this - other; }
  friend constexpr Vector2i operator*(Vector2i v, int factor) {
    return Wrapped(Wide(v.x) * factor, Wide(v.y) * factor);
  }
  // By 0 gives 0.
  friend constexpr Vector2i operator/(Vector2i v, int divisor) {
    return divisor == 0 ? Vector2i() : Wrapped(Wide(v.x) / divisor, Wide(v.y) / divisor);
  }

  constexpr float sqrMagnitude() const {
    return static_cast<float>(Narrow(Wide(Narrow(Wide(x) * x)) + Narrow(Wide(y) * y)));
  }
  float Magnitude() const { return __builtin_sqrtf(sqrMagnitude()); }
  constexpr platform::Vector2 ToVector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
  std::string ToString() const;  // "{ 3, -4 }"

  static int Distance(Vector2i first, Vector2i second);  // rounded down
  // By the chance that all share; the second corner is left out.
  static Vector2i RandomRange(Vector2i first, Vector2i second);

 private:
  using Wide = std::int64_t;
  static constexpr int Narrow(Wide value) { return static_cast<int>(static_cast<std::uint32_t>(value)); }
  static constexpr Vector2i Wrapped(Wide x, Wide y) { return {Narrow(x), Narrow(y)}; }
};

inline constexpr Vector2i Vector2i::zero{0, 0}, Vector2i::one{1, 1}, Vector2i::up{0, 1},
    Vector2i::down{0, -1}, Vector2i::right{1, 0}, Vector2i::left{-1, 0},
    Vector2i::invalid{INT32_MIN, INT32_MIN};

// Cells between two corners, both inside.
struct IntRect {
  int xmin = 0, ymin = 0, xmax = 0, ymax = 0;

  constexpr int width() const { return xmax - xmin + 1; }
  constexpr int height() const { return ymax - ymin + 1; }
  constexpr bool operator==(const IntRect&) const = default;

  // The cells that an entity of this size covers. One of even size reaches further toward the smaller
  // numbers.
  static constexpr IntRect EntityRect(Vector2i size, Vector2i position) {
    const Vector2i min = position - size / 2;
    return {min.x, min.y, min.x + size.x - 1, min.y + size.y - 1};
  }
  constexpr IntRect Offset(int dx, int dy) const { return {xmin + dx, ymin + dy, xmax + dx, ymax + dy}; }
  // Its columns in the rows y to y + h; its rows in the columns x to x + w.
  constexpr IntRect EdgeX(int y, int h) const { return {xmin, y, xmax, y + h}; }
  constexpr IntRect EdgeY(int x, int w) const { return {x, ymin, x + w, ymax}; }
};

}  // namespace Vestra

template <>
struct std::hash<Vestra::Vector2i> {
  std::size_t operator()(Vestra::Vector2i cell) const {
    return (static_cast<std::uint32_t>(cell.x) << 16) + static_cast<std::uint32_t>(cell.y);
  }
};
