#pragma once

#include <limits>

namespace platform {

// The next value on the way to a target, as a spring without swing pulls it. It takes about the smooth time,
// and never goes beyond the target. The velocity goes in and comes out: keep it between the steps.
float SmoothDamp(float value, float target, float& velocity, float smoothTime, float step,
                 float maxSpeed = std::numeric_limits<float>::infinity());

}  // namespace platform
