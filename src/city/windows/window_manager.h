#pragma once

#include "platform/scenes/component.h"

namespace Ostrel {

// Gives the device's back key to whoever is in front.
class WindowManager final : public platform::Component {
 public:
  static void Describe(platform::Description<WindowManager>);
  void Init();  // from now on

  static bool IsPopLastByBackButton();  // a popup of the merge game has used the key,
  static bool IsAnyScreenTransition();  // or one of its screens

 private:
  void OnBackButton();
};

}  // namespace Ostrel
