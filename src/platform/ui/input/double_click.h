#pragma once

#include "platform/object/math.h"

namespace platform {

class SceneObject;

// The second half of a double click is meant for what was there at its first half, not for what has come up
// under the finger since: that might buy, sell or end something.
class DoubleClick {
 public:
  // Whether a press there would be such a second half. What lies behind all controls, as a map does, asks for
  // itself.
  static bool IsMeantForAnother(Vector2 position);

  // What the click that is being heard has done is done once, as paying is: the same control doesn't hear its
  // second half either.
  static void CountsOnce();

  // The two ends of a press that is heard, which may become the first half.
  static void BeginsAt(Vector2 position, SceneObject* hit);  // none: on no canvas
  static void EndsAt(Vector2 position);
};

}  // namespace platform
