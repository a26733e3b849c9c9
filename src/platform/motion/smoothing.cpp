/*
 * Solves the movement of a critically damped spring over the step by formula, not by adding up
 * small parts.
 */
#include "platform/motion/smoothing.h"

#include <algorithm>
#include <cmath>

namespace platform {

float SmoothDamp(float value, float target, float& velocity, float smoothTime, float step, float maxSpeed) {
  if (step <= 0) return value;
  smoothTime = std::max(smoothTime, 1e-4f);
  const float pull = 2 / smoothTime, decay = std::exp(-pull * step);
  // A limited speed shortens the distance that pulls: with limit 5 and smooth time 1, a target 100
  // away pulls like one 5 away.
  const float longest = maxSpeed * smoothTime;
  const float away = std::clamp(value - target, -longest, longest);
  const float end = value - away;
  const float drift = (velocity + pull * away) * step;
  const float next = end + (away + drift) * decay;
  if ((target - value > 0) == (next > target) && next != target) {
    velocity = 0;
    return target;
  }
  velocity = (velocity - pull * drift) * decay;
  return next;
}

}  // namespace platform
