/*
 * Turns a share of time into a share of the way, either by a named formula or by a curve with
 * keys. Eased settles the ends and the default strength, then picks a formula; most of these are
 * built from an easing in, which is mirrored for the easing out and halved and joined for both.
 * Curve::At stands apart from them and blends the two keys around a time.
 */
#include "platform/motion/tweens/ease.h"

#include <algorithm>
#include <cmath>

#include "platform/object/described.h"
#include "platform/object/math.h"

namespace platform {

DESCRIBE(CurveKey) { FIELDS(time, value, in, out); }
DESCRIBE(Curve) { FIELDS(keys); }

namespace {

constexpr float kOvershoot = 1.70158f;
// One swing takes this share of the whole time.
constexpr float kElasticPeriod = 0.3f;

float Power(float base, int exponent) {
  float result = 1;
  for (; exponent > 0; --exponent) result *= base;
  return result;
}

float In(float t, int power) { return Power(t, power); }
// The easing in, turned about: at 0.25 with power 2 it is 1 - 0.75 * 0.75 = 0.4375.
float Out(float t, int power) { return 1 - Power(1 - t, power); }
// Two halves that meet at 0.5: with power 2, 0.25 gives 0.125 and 0.75 gives 0.875.
float InOut(float t, int power) { return t < 0.5f ? In(2 * t, power) / 2 : 0.5f + Out(2 * t - 1, power) / 2; }

// Below zero until t reaches overshoot / (overshoot + 1), about 0.63 for the usual value, and
// exactly 1 at the end.
float InBack(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }
float OutBack(float t, float overshoot) { return 1 - InBack(1 - t, overshoot); }

// Four arcs of one parabola, each raised so that it meets the next at 1. The steepness is the
// square of 2.75, so the first arc gets to 1 at 1 / 2.75.
float OutBounce(float t) {
  constexpr float kSteepness = 7.5625f, kBounce = 2.75f;
  struct Arc {
    float end, middle, floor;
  };
  for (const Arc arc : {Arc{1, 0, 0}, Arc{2, 1.5f, 0.75f}, Arc{2.5f, 2.25f, 0.9375f}}) {
    const float fromMiddle = t - arc.middle / kBounce;
    if (t < arc.end / kBounce) return kSteepness * fromMiddle * fromMiddle + arc.floor;
  }
  const float fromMiddle = t - 2.625f / kBounce;
  return kSteepness * fromMiddle * fromMiddle + 0.984375f;
}

float OutElastic(float t, float amplitude) {
  // The arcsine below has no value for more than 1. This also turns a strength of 0 into an
  // amplitude of 1.
  amplitude = std::max(amplitude, 1.0f);
  // Moves the wave so that it begins at 0: there the sine is -1 / amplitude, and the 1 added
  // cancels it.
  const float shift = kElasticPeriod / (2 * kPi) * std::asin(1 / amplitude);
  return amplitude * std::exp2(-10 * t) * std::sin((t - shift) * 2 * kPi / kElasticPeriod) + 1;
}

}  // namespace

float Eased(Ease ease, float share, float strength) {
  // The ends are exact here, since a formula may miss them a little: the elastic one has not fully
  // died down at 1.
  if (share <= 0) return 0;
  if (share >= 1) return 1;
  const float overshoot = strength > 0 ? strength : kOvershoot;
  switch (ease) {
    case Ease::Linear:
      return share;
    case Ease::InQuad:
      return In(share, 2);
    case Ease::OutQuad:
      return Out(share, 2);
    case Ease::InOutQuad:
      return InOut(share, 2);
    case Ease::InCubic:
      return In(share, 3);
    case Ease::OutCubic:
      return Out(share, 3);
    case Ease::InOutCubic:
      return InOut(share, 3);
    case Ease::InQuart:
      return In(share, 4);
    case Ease::OutQuart:
      return Out(share, 4);
    case Ease::InOutQuart:
      return InOut(share, 4);
    case Ease::InSine:
      return 1 - std::cos(share * kPi / 2);
    case Ease::OutSine:
      return std::sin(share * kPi / 2);
    case Ease::InOutSine:
      return (1 - std::cos(share * kPi)) / 2;
    case Ease::InBack:
      return InBack(share, overshoot);
    case Ease::OutBack:
      return OutBack(share, overshoot);
    case Ease::InOutBack:
      return share < 0.5f ? InBack(2 * share, overshoot) / 2 : 0.5f + OutBack(2 * share - 1, overshoot) / 2;
    case Ease::OutBounce:
      return OutBounce(share);
    case Ease::OutElastic:
      return OutElastic(share, strength);
  }
  return share;
}

float Curve::At(float time) const {
  if (keys.empty()) return time;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // The checks above leave a key on both sides. The one before is not later than the time and the
  // one after is, so the length is above zero even if keys share a time.
  const auto after = std::upper_bound(keys.begin(), keys.end(), time,
                                      [](float t, const CurveKey& key) { return t < key.time; });
  const CurveKey &a = *(after - 1), &b = *after;
  const float length = b.time - a.time;
  const float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
  // The slopes are per unit of time while t runs from 0 to 1, hence the factor of the length.
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * length * b.in;
}

}  // namespace platform
