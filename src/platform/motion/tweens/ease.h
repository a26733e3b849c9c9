#pragma once

#include <vector>

#include "platform/object/enum.h"

// How a movement spreads over its time.
namespace platform {

ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart,
     InSine, OutSine, InOutSine, InBack, OutBack, InOutBack, OutBounce, OutElastic);

inline constexpr Ease kDefaultEase = Ease::OutQuad;

// The share of the way that is done after this share of the time. The strength is how far the back eases
// swing beyond their end (1.7 is a tenth of the way) and the amplitude of the elastic one; 0 takes the usual
// value.
float Eased(Ease ease, float share, float strength = 0);

// A line through keys, for easings that a template draws itself.
struct CurveKey {
  static void Describe(Description<CurveKey>);

  float time = 0;
  float value = 0;
  float in = 0;   // slope before the key
  float out = 0;  // and after it
};

struct Curve {
  static void Describe(Description<Curve>);
  static Curve Straight() { return {{{0, 0, 1, 1}, {1, 1, 1, 1}}}; }
  static Curve Soft() { return {{{0, 0, 0, 0}, {1, 1, 0, 0}}}; }

  // Beyond its ends a curve keeps their values; without keys it is the time itself.
  float At(float time) const;

  std::vector<CurveKey> keys;  // in order of time
};

}  // namespace platform
