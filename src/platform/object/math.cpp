/*
 * Works out the longer operations of the math types: turns, angles, stepping, colour conversion
 * and the inverse of a matrix. Angles come in and go out in degrees and are radians only in
 * between. Look and FromTo build on normalized vectors, and Look ends in FromAxes or falls back to
 * FromTo. Input without a direction, such as a zero vector, mostly gives zero or no turn instead
 * of a division by zero. The one shared state is the finder of colour names, which has to be set
 * before Unspell can read names.
 */
#include "platform/object/math.h"

#include <algorithm>
#include <cmath>

namespace platform {

namespace {

// Degrees in one radian: multiplying by it leaves radians, dividing by it enters them.
constexpr float kDegrees = 180 / kPi;

// Vectors too short to divide by become exactly zero, so Look can compare with Vector3::Zero.
template <class Vector>
Vector WithoutLength(Vector v) {
  const float length = v.Length();
  return length > 1e-20f ? v / length : Vector{};
}

// A step that would reach or pass the target ends exactly on it, so repeated steps arrive and do
// not swing around it. The test for length zero keeps a negative step from dividing by zero.
template <class Vector>
Vector Step(const Vector& from, const Vector& to, float step) {
  const Vector way = to - from;
  const float length = way.Length();
  return length <= step || length == 0 ? to : from + way * (step / length);
}

// Expects three unit axes at right angles. Each branch takes s as four times one component and
// divides the others by it, and the choice keeps that component large, so s stays away from zero.
// Half a turn about Up has right.x = -1, up.y = 1 and forward.z = -1: the trace is -1, the third
// branch gives s = 4 and the result is {0, 1, 0, 0}.
Quaternion FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward) {
  const float trace = right.x + up.y + forward.z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
  }
  if (right.x > up.y && right.x > forward.z) {
    const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
    return {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
  }
  if (up.y > forward.z) {
    const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
    return {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
  }
  const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
  return {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
}

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

}  // namespace

Vector2 Vector2::Normalized() const { return WithoutLength(*this); }
Vector3 Vector3::Normalized() const { return WithoutLength(*this); }

// Both arguments of atan2 carry the same factor of the two lengths, so the vectors need not be
// normalized. Up to Right is atan2(-1, 0), which is -90.
float SignedAngle(Vector2 from, Vector2 to) {
  return std::atan2(from.x * to.y - from.y * to.x, Dot(from, to)) * kDegrees;
}
float Angle(Vector2 from, Vector2 to) { return std::abs(SignedAngle(from, to)); }

float MoveTowards(float from, float to, float step) {
  return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}
Vector2 MoveTowards(Vector2 from, Vector2 to, float step) { return Step(from, to, step); }
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float step) { return Step(from, to, step); }

// The floor makes negative values wrap upwards: -1 in 360 is -1 + 360 = 359. A length of zero
// yields "not a number", which fails both comparisons and gives 0.
float Repeat(float value, float length) {
  const float rest = value - std::floor(value / length) * length;
  return rest >= 0 && rest < length ? rest : 0;  // rounding may reach either end
}
// From 10 to 350 the turn is 340, so the answer is -20. Exactly half a turn stays 180.
float DeltaAngle(float from, float to) {
  const float turn = Repeat(to - from, 360);
  return turn > 180 ? turn - 360 : turn;
}

// The tolerance grows with the larger value but never falls below 1e-6, so values close to zero
// still compare as equal.
bool Near(float a, float b) {
  return std::abs(a - b) <= std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-6f);
}
bool Near(const Vector3& a, const Vector3& b) { return (a - b).SquaredLength() < 1e-10f; }

// The axis may have any length but zero, as it is normalized here.
Quaternion Quaternion::About(const Vector3& axis, float degrees) {
  const float half = degrees / kDegrees / 2;
  const Vector3 v = axis.Normalized() * std::sin(half);
  return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::Euler(const Vector3& degrees) {
  if (degrees.x == 0 && degrees.y == 0)
    return degrees.z == 0 ? Quaternion{} : About(Vector3::Forward, degrees.z);
  return About(Vector3::Up, degrees.y) * About(Vector3::Right, degrees.x) *
         About(Vector3::Forward, degrees.z);
}

Quaternion Quaternion::Look(const Vector3& forward, const Vector3& up) {
  const Vector3 ahead = forward.Normalized();
  if (ahead == Vector3::Zero) return {};
  const Vector3 right = Cross(up, ahead).Normalized();
  // With up parallel to the view there is no right axis to build on, so the shortest turn from
  // Forward is taken.
  if (right == Vector3::Zero) return FromTo(Vector3::Forward, ahead);
  return FromAxes(right, Cross(ahead, right), ahead);
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to) {
  const Vector3 a = from.Normalized(), b = to.Normalized();
  const float cosine = Dot(a, b);
  if (cosine < -0.999999f) {  // straight back: about any axis at a right angle
    const Vector3 axis = Cross(Vector3::Up, a);
    return About(axis.SquaredLength() > 1e-6f ? axis : Vector3::Right, 180);
  }
  // The cross product and 1 + cosine are in the ratio of sine and cosine of half the angle. From
  // Right to Up this is {0, 0, 1, 1}, normalized a quarter turn about z.
  const Vector3 axis = Cross(a, b);
  return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(x * x + y * y + z * z + w * w);
  return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

// The x angle comes from an arcsine, so it lies within 90 degrees of level. Euler({100, 0, 0})
// therefore returns as about {80, 180, 180}, which is the same turn.
Vector3 Quaternion::EulerAngles() const {
  const float sine = 2 * (w * x - y * z);
  if (std::abs(sine) > 0.99999f) {  // looking straight up or down, y and z turn about the same axis
    // All the turning is given to y and none to z: Euler({90, 30, 10}) comes back as about {90,
    // 20, 0}.
    return {sine > 0 ? 90.0f : 270.0f, Repeat(2 * std::atan2(y, w) * kDegrees, 360), 0};
  }
  return {Repeat(std::asin(sine) * kDegrees, 360),
          Repeat(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * kDegrees, 360),
          Repeat(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * kDegrees, 360)};
}

Quaternion Slerp(const Quaternion& from, const Quaternion& to, float t) {
  t = Clamp01(t);
  float cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
  const float side = cosine < 0 ? -1.0f : 1.0f;  // the short way round
  cosine *= side;
  float a = 1 - t, b = t;
  // For nearly equal turns the sine would be close to zero, so the plain weights stay and the
  // final normalizing corrects the length.
  if (cosine < 0.9995f) {
    const float angle = std::acos(cosine), sine = std::sin(angle);
    a = std::sin(a * angle) / sine;
    b = std::sin(b * angle) / sine;
  }
  b *= side;
  return Quaternion{a * from.x + b * to.x, a * from.y + b * to.y, a * from.z + b * to.z,
                    a * from.w + b * to.w}
      .Normalized();
}

Rect Rect::Common(const Rect& other) const {
  const Vector2 min = platform::Max(Min(), other.Min()), max = platform::Min(Max(), other.Max());
  // Raising max to min keeps the size from going negative when the two lie apart.
  return Between(min, platform::Max(min, max));
}
Rect Rect::Joined(const Rect& other) const {
  return Between(platform::Min(Min(), other.Min()), platform::Max(Max(), other.Max()));
}

// Each channel is the same curve, shifted round a circle of six parts. For hue 1/3, green has k =
// 5 and loses nothing, while red with k = 1 and blue with k = 3 lose the full saturation.
Color Color::Hsv(float hue, float saturation, float value) {
  const auto channel = [&](float shift) {
    const float k = Repeat(shift + hue * 6, 6);
    return value - value * saturation * std::clamp(std::min(k, 4 - k), 0.0f, 1.0f);
  };
  return {channel(5), channel(3), channel(1), 1};
}

Color Color::HueTurned(float degrees) const {
  if (degrees == 0) return *this;
  const float angle = degrees * 0.017453292f, c = std::cos(angle), s = std::sin(angle);
  const float light = Brightness();
  // The factors in each sine term add up to zero, so greys stay as they are. The channels are not
  // clamped and may leave 0 to 1.
  return {light + c * (r - light) + s * (-0.213f * r - 0.715f * g + 0.928f * b),
          light + c * (g - light) + s * (0.143f * r + 0.14f * g - 0.283f * b),
          light + c * (b - light) + s * (-0.787f * r + 0.715f * g + 0.072f * b), a};
}

void Color::Spell(std::string& text) const {
  const auto add = [&](float channel) {
    const int byte = static_cast<int>(Clamp01(channel) * 255 + 0.5f);
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  };
  text += '#';
  add(r);
  add(g);
  add(b);
  if (a < 1) add(a);
}

namespace {
// Null until SetNames is called; until then a text without '#' fails in Unspell.
bool (*findColorByName)(std::string_view name, Color& color) = nullptr;
}
void Color::SetNames(bool (*find)(std::string_view, Color&)) { findColorByName = find; }

bool Color::Unspell(std::string_view text) {
  if (findColorByName && !text.empty() && text[0] != '#') return findColorByName(text, *this);
  // For an empty text this wraps round to a huge number, which does no harm because the test for
  // '#' comes first.
  const size_t digits = text.size() - 1;
  if (!text.starts_with('#') || (digits != 3 && digits != 6 && digits != 8)) return false;
  int bytes[4] = {0, 0, 0, 255};
  const size_t width = digits == 3 ? 1 : 2;
  for (size_t i = 0; i < digits; i += width) {
    // With three digits the width is 1, so high and low read the same character: "f" gives 15 * 16
    // + 15 = 255. The bytes are gathered first and stored after the loop, so a bad digit leaves
    // the colour unchanged.
    const int high = HexDigit(text[1 + i]), low = HexDigit(text[i + width]);
    if (high < 0 || low < 0) return false;
    bytes[i / width] = high * 16 + low;
  }
  *this = Bytes(bytes[0], bytes[1], bytes[2], bytes[3]);
  return true;
}

Matrix Matrix::Of(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
  if (rotation == Quaternion{}) return {{scale.x, 0}, {0, scale.y}, {0, 0, scale.z}, position};
  return {rotation * Vector3::Right * scale.x, rotation * Vector3::Up * scale.y,
          rotation * Vector3::Forward * scale.z, position};
}

// The cross products, divided by the volume that the axes span, are the rows of the inverse, so
// they are written in crosswise. The origin comes last because it has to pass through the finished
// inverse axes.
Matrix Matrix::Inverse() const {
  const Vector3 x = Cross(up, forward), y = Cross(forward, right), z = Cross(right, up);
  const float size = Dot(right, x);
  if (size == 0) return {{}, {}, {}, {}};
  const float f = 1 / size;
  Matrix inverse{{x.x * f, y.x * f, z.x * f}, {x.y * f, y.y * f, z.y * f}, {x.z * f, y.z * f, z.z * f}, {}};
  inverse.origin = -inverse.Direction(origin);
  return inverse;
}

}  // namespace platform
