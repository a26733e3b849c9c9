/*
 * Supplies the value types for placing, turning and colouring things, each a plain group of floats
 * that can be copied freely. Short operations are constexpr and stand here, while the longer ones
 * are declared here and worked out in math.cpp. Euler, Look, About or FromTo make a rotation,
 * Matrix::Of joins it with a place and a scale, and products of matrices set one frame inside
 * another. In products of quaternions and of matrices alike, the right-hand factor acts first.
 */
#pragma once
#include <string>
#include <string_view>

// Places, sizes and colours. x runs to the right, y upwards and z away from the eye; angles are in degrees.
namespace platform {

inline constexpr float kPi = 3.14159265358979f;

// Arithmetic between two vectors goes component by component: {2, 3} * {4, 5} is {8, 15}. Dot is
// the one that adds up.
struct Vector2 {
  float x = 0, y = 0;

  // Only declared here, because the type is not complete inside its own body; the values follow
  // below Vector3.
  static const Vector2 Zero, One, Up, Down, Left, Right;

  constexpr Vector2() = default;
  constexpr Vector2(float x, float y) : x(x), y(y) {}

  constexpr Vector2 operator-() const { return {-x, -y}; }
  // The commas do both sums and then yield the vector itself, so the binary operators below can
  // change their own copy of a and return it.
  constexpr Vector2& operator+=(Vector2 o) { return x += o.x, y += o.y, *this; }
  constexpr Vector2& operator-=(Vector2 o) { return x -= o.x, y -= o.y, *this; }
  constexpr Vector2& operator*=(float f) { return x *= f, y *= f, *this; }
  // A divisor of zero is not caught here, which is why Normalized tests the length first.
  constexpr Vector2& operator/=(float f) { return x /= f, y /= f, *this; }
  friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return a += b; }
  friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return a -= b; }
  friend constexpr Vector2 operator*(Vector2 a, float f) { return a *= f; }
  friend constexpr Vector2 operator*(float f, Vector2 a) { return a *= f; }
  friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vector2 operator/(Vector2 a, float f) { return a /= f; }
  friend constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
  // Exact, number by number; for results that went through rounding use Near.
  constexpr bool operator==(const Vector2&) const = default;

  constexpr float SquaredLength() const { return x * x + y * y; }
  float Length() const { return __builtin_sqrtf(SquaredLength()); }
  Vector2 Normalized() const;  // zero stays zero

  // Content has it as a list of numbers.
  constexpr auto* begin(this auto&& self) { return &self.x; }
  // The end and the index count onwards from x, so the floats have to stay in this order with
  // nothing between them, and size() has to agree with them. A const vector gives const access.
  constexpr auto* end(this auto&& self) { return &self.x + 2; }
  // The axis is not checked: 0 is x and 1 is y.
  constexpr auto& operator[](this auto&& self, std::size_t axis) { return (&self.x)[axis]; }
  static constexpr std::size_t size() { return 2; }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  static const Vector3 Zero, One, Up, Down, Left, Right, Forward, Back;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Not explicit, so a Vector2 can be passed where a Vector3 is asked for and then lies at z = 0.
  constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  constexpr Vector2 XY() const { return {x, y}; }

  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3& operator+=(const Vector3& o) { return x += o.x, y += o.y, z += o.z, *this; }
  constexpr Vector3& operator-=(const Vector3& o) { return x -= o.x, y -= o.y, z -= o.z, *this; }
  constexpr Vector3& operator*=(float f) { return x *= f, y *= f, z *= f, *this; }
  constexpr Vector3& operator/=(float f) { return x /= f, y /= f, z /= f, *this; }
  friend constexpr Vector3 operator+(Vector3 a, const Vector3& b) { return a += b; }
  friend constexpr Vector3 operator-(Vector3 a, const Vector3& b) { return a -= b; }
  friend constexpr Vector3 operator*(Vector3 a, float f) { return a *= f; }
  friend constexpr Vector3 operator*(float f, Vector3 a) { return a *= f; }
  friend constexpr Vector3 operator*(const Vector3& a, const Vector3& b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
  }
  friend constexpr Vector3 operator/(Vector3 a, float f) { return a /= f; }
  friend constexpr Vector3 operator/(const Vector3& a, const Vector3& b) {
    return {a.x / b.x, a.y / b.y, a.z / b.z};
  }
  constexpr bool operator==(const Vector3&) const = default;

  constexpr float SquaredLength() const { return x * x + y * y + z * z; }
  float Length() const { return __builtin_sqrtf(SquaredLength()); }
  Vector3 Normalized() const;  // zero stays zero

  // Content has it as a list of numbers.
  constexpr auto* begin(this auto&& self) { return &self.x; }
  // Depends on x, y and z following one another, as in Vector2.
  constexpr auto* end(this auto&& self) { return &self.x + 3; }
  constexpr auto& operator[](this auto&& self, std::size_t axis) { return (&self.x)[axis]; }
  static constexpr std::size_t size() { return 3; }
};

// Being inline, these can be defined in a header that many source files include.
inline constexpr Vector2 Vector2::Zero{0, 0}, Vector2::One{1, 1}, Vector2::Up{0, 1}, Vector2::Down{0, -1},
    Vector2::Left{-1, 0}, Vector2::Right{1, 0};
inline constexpr Vector3 Vector3::Zero{0, 0, 0}, Vector3::One{1, 1, 1}, Vector3::Up{0, 1, 0},
    Vector3::Down{0, -1, 0}, Vector3::Left{-1, 0, 0}, Vector3::Right{1, 0, 0}, Vector3::Forward{0, 0, 1},
    Vector3::Back{0, 0, -1};

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The order counts: Cross(Up, Forward) is Right, and swapped it is Left. Parallel vectors give
// zero, which Look takes as the sign that up is of no use.
constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
// Taken per component, so the result may be neither of the two: Min of {1, 5} and {3, 2} is {1,
// 2}.
constexpr Vector2 Min(Vector2 a, Vector2 b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y}; }
constexpr Vector2 Max(Vector2 a, Vector2 b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y}; }
float Angle(Vector2 from, Vector2 to);        // 0 to 180
float SignedAngle(Vector2 from, Vector2 to);  // -180 to 180, positive against the clock

constexpr float Clamp01(float t) { return t > 0 ? (t < 1 ? t : 1) : 0; }  // also for "not a number": 0

// Lerp keeps within both ends; LerpFree goes on beyond them, as tweens that swing over need it.
template <class T>
constexpr T LerpFree(T from, T to, float t) {
  // Works for types with +, - and a product with a float, so for colours as well as vectors. At t
  // = 1 rounding can miss the end: from 1e8 to 1 it can give 0.
  return from + (to - from) * t;
}
template <class T>
constexpr T Lerp(T from, T to, float t) {
  return LerpFree(from, to, Clamp01(t));
}
// Equal ends give 0 instead of a division by zero. The ends may also fall: from 10 to 0, the value
// 4 gives -6 / -10 = 0.6.
constexpr float InverseLerp(float from, float to, float value) {
  return from == to ? 0 : Clamp01((value - from) / (to - from));
}
float MoveTowards(float from, float to, float step);
Vector2 MoveTowards(Vector2 from, Vector2 to, float step);
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float step);
float Repeat(float value, float length);  // into [0, length)
float DeltaAngle(float from, float to);   // the short way round, -180 to 180
bool Near(float a, float b);              // equal but for rounding
// Here the tolerance is a fixed distance of 1e-5 and does not grow with the coordinates, so far
// from the origin it comes close to plain equality.
bool Near(const Vector3& a, const Vector3& b);

// A rotation, by default none. Inverse and the product with a vector hold for length 1 only;
// Normalized restores it when many products have let it drift. All four numbers negated mean the
// same turn, yet == tells the two apart.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  static Quaternion Euler(const Vector3& degrees);  // about z, then x, then y
  static Quaternion About(const Vector3& axis, float degrees);
  // The up given is only a hint: it is bent to a right angle with forward. A forward of zero gives
  // no turn.
  static Quaternion Look(const Vector3& forward, const Vector3& up = Vector3::Up);
  static Quaternion FromTo(const Vector3& from, const Vector3& to);

  Vector3 EulerAngles() const;  // each 0 to 360
  // Turning the axis round undoes the rotation; no division is needed while the length is 1.
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  Quaternion Normalized() const;
  constexpr bool operator==(const Quaternion&) const = default;

  // a * b turns by b first and then by a, which is why Euler multiplies y, x and z from left to
  // right.
  friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
  }
  // Gives the same as q * v * inverse for a q of length 1, with two cross products in place of two
  // full products.
  friend constexpr Vector3 operator*(const Quaternion& q, const Vector3& v) {
    const Vector3 axis{q.x, q.y, q.z}, turn = Cross(axis, v) * 2;
    return v + turn * q.w + Cross(axis, turn);
  }
};
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float t);

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x and y are the lower left corner

  // Does not sort the corners: a max below min gives a negative size, so Common raises max
  // beforehand.
  static constexpr Rect Between(Vector2 min, Vector2 max) {
    return {min.x, min.y, max.x - min.x, max.y - min.y};
  }
  static constexpr Rect Around(Vector2 center, Vector2 size) {
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
  }

  constexpr Vector2 Min() const { return {x, y}; }
  constexpr Vector2 Max() const { return {x + width, y + height}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  // The part is a share of the size, not a distance: {0.5f, 0.5f} is the center. It is not
  // clamped.
  constexpr Vector2 At(Vector2 part) const { return {x + width * part.x, y + height * part.y}; }
  // The left and lower edges belong to the rectangle, the right and upper ones do not, so a point
  // on the border of two neighbours lies in just one of them.
  constexpr bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < Right() && p.y < Top(); }
  // Strict on each side, so rectangles that merely touch do not overlap, such as {0, 0, 4, 4} and
  // {4, 0, 4, 4}.
  constexpr bool Overlaps(const Rect& o) const {
    return o.x < Right() && x < o.Right() && o.y < Top() && y < o.Top();
  }
  constexpr Rect Moved(Vector2 by) const { return {x + by.x, y + by.y, width, height}; }
  // A negative amount shrinks: {0, 0, 4, 4} grown by -1 is {1, 1, 2, 2}. By more than half the
  // size, the size turns negative.
  constexpr Rect Grown(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
  Rect Common(const Rect& other) const;  // without size where they do not overlap
  Rect Joined(const Rect& other) const;  // the smallest around both
  constexpr bool operator==(const Rect&) const = default;

  // Content has it as a list of numbers.
  constexpr auto* begin(this auto&& self) { return &self.x; }
  constexpr auto* end(this auto&& self) { return &self.x + 4; }
  constexpr auto& operator[](this auto&& self, std::size_t axis) { return (&self.x)[axis]; }
  static constexpr std::size_t size() { return 4; }
};

// Channels are meant for 0 to 1 but not held to it: sums and products may go beyond, and Spell
// clamps them when it writes.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static const Color White, Black, Clear;

  static constexpr Color Bytes(int r, int g, int b, int a = 255) {
    return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
  }
  // Shifts bind tighter than &, so each channel is moved down first and then cut to eight bits:
  // 0x804020 gives 128, 64 and 32. Bits above the lowest 24 are ignored.
  static constexpr Color Hex(unsigned rgb, float alpha = 1) {
    return Bytes(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255).WithAlpha(alpha);
  }
  static Color Hsv(float hue, float saturation, float value);  // each 0 to 1

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  // The weights add up to 1, so a grey is as bright as its channels.
  constexpr float Brightness() const { return 0.213f * r + 0.715f * g + 0.072f * b; }
  Color HueTurned(float degrees) const;  // round the circle of colours, as bright as before
  friend constexpr Color operator+(const Color& a, const Color& b) {
    return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
  }
  friend constexpr Color operator-(const Color& a, const Color& b) {
    return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
  }
  friend constexpr Color operator*(const Color& a, const Color& b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
  }
  // Scales the alpha too; WithAlpha sets it back where only the light should change.
  friend constexpr Color operator*(const Color& c, float f) { return {c.r * f, c.g * f, c.b * f, c.a * f}; }
  constexpr bool operator==(const Color&) const = default;

  void Spell(std::string& text) const;  // adds "#RRGGBB", and the alpha unless it is full
  // "#RGB", "#RRGGBB", "#RRGGBBAA" or a name; else false and no change.
  bool Unspell(std::string_view text);
  // Who knows the names of colours.
  static void SetNames(bool (*find)(std::string_view name, Color& color));
};

inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0};

// Turns, scales, slants and moves points: the images of the three axes and of the origin.
struct Matrix {
  // By default points stay where they are. Scale has no field of its own: it shows in the lengths
  // of the three axes.
  Vector3 right = Vector3::Right, up = Vector3::Up, forward = Vector3::Forward, origin;

  static Matrix Of(const Vector3& position, const Quaternion& rotation, const Vector3& scale);

  // For directions and distances between points: the origin is left out, so moving the matrix does
  // not change the result.
  constexpr Vector3 Direction(const Vector3& v) const { return right * v.x + up * v.y + forward * v.z; }
  constexpr Vector3 Point(const Vector3& p) const { return Direction(p) + origin; }
  Matrix Inverse() const;  // of one that flattens everything: all zero
  constexpr bool operator==(const Matrix&) const = default;

  // The result takes a point through inner first and then through outer, so a parent stands to the
  // left of its child.
  friend constexpr Matrix operator*(const Matrix& outer, const Matrix& inner) {
    return {outer.Direction(inner.right), outer.Direction(inner.up), outer.Direction(inner.forward),
            outer.Point(inner.origin)};
  }
};

}  // namespace platform
