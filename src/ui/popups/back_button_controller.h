#pragma once

#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

// What the back key does in the merge game. The city's windows get the key and ask here first.
class BackButtonController final : public platform::Implements<platform::IInitialize, platform::IDispose> {
 public:
  static inline platform::Ref<BackButtonController> Instance;
  BackButtonController() { Instance = *this; }

  void Initialize() override {}
  void Dispose() override {}

  // True: the key was used.
  bool PopLastByBackButton();
  bool IsAnyScreenTransition();  // after the popups and windows: it leaves the board

 private:
  platform::Need<UIViewController> _uiViewManager;
  platform::Need<ScreenController> _screenManager;
};

}  // namespace Vestra
