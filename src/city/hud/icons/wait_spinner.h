#pragma once

#include "core/results/callback.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace platform {
class Sprite;
}  // namespace platform

namespace Ostrel {

// Stands beside an image whose picture is on its way or missing, and lets an hourglass run in it.
class WaitSpinner final : public platform::Component {
 public:
  static void Describe(platform::Description<WaitSpinner>);

  void Spin();
  void Show(platform::Ptr<platform::Sprite> picture);  // in place of the hourglass
  bool IsSpinning() const { return spinning; }

  // Owns the newest load for the image; an earlier one falls silent.
  platform::Counted& BeginRequest();

 private:
  bool spinning = false;  // a copy of its object still knows
  platform::Tween turns_;
  platform::Ptr<platform::Counted> request_;
};

}  // namespace Ostrel
