#pragma once

#include <deque>

#include "city/windows/base_window.h"

namespace platform {
class Template;
}

namespace Ostrel {

class PartAwardElement;

// Its awards appear one after the other, and then the rest of it. Before that he can't close it, neither with
// a click beside it nor with a button that he doesn't see yet.
class AppearingAwardsWindow : public BaseWindow {
 public:
  static void Describe(platform::Description<AppearingAwardsWindow>);

  void PlayUE();  // the next award; the first comes when the window has opened
  void FadeOut();

 protected:
  void OnWake() override;
  void OnEnable() override;
  PartAwardElement& AddElement(const platform::Template& prefab);
  template <class Element>
  void Appears(Element& award) {
    _effects.emplace_back(award, &Element::PlayUE);
  }

 private:
  void OnAwardAppeared();

  platform::Ref<platform::SceneObject> Layout;
  platform::Ref<platform::CanvasGroup> revealed;              // may be empty
  std::deque<Vestra::Callback<Vestra::Callback<>>> _effects;  // that are still to appear, or just do
  bool closesOnClickFree_ = true;
};

}  // namespace Ostrel
