#pragma once

#include <deque>

#include "city/windows/base_window.h"

namespace platform {
class Template;
}

namespace Ostrel {

class PartAwardElement;

// Its awards appear one after the other, and then the rest of it.
class AppearingAwardsWindow : public BaseWindow {
 public:
  static void Describe(platform::Description<AppearingAwardsWindow>);

  void PlayUE();  // the next award; the first comes when the window has opened
  void FadeOut();

 protected:
  void OnWake() override;
  PartAwardElement& AddElement(const platform::Template& prefab);

 private:
  platform::Ref<platform::SceneObject> Layout;
  platform::Ref<platform::CanvasGroup> revealed;  // may be empty
  std::deque<platform::Ref<PartAwardElement>> _effects;
};

}  // namespace Ostrel
