#pragma once

#include "platform/scenes/component.h"

namespace Ostrel {

// The red "!" of a button of the HUD. Where several would call the player at once, he sees the newest alone.
class CallingMark final : public platform::Component {
 public:
  static void Describe(platform::Description<CallingMark>);

 private:
  void OnEnable() override;
  void OnDisable() override;

  bool alone = true;  // else it may stand beside others: a number, or letters that bring gifts
};

}  // namespace Ostrel
