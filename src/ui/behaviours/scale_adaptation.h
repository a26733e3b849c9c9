#pragma once

#include "platform/ui/layout/rect_transform.h"

namespace Vestra {

// Stretches its object as far as the screen differs from the one for which it was drawn.
class Scale_Adaptation final : public platform::Component {
 public:
  static void Describe(platform::Description<Scale_Adaptation>);
  void Adaptive();

 private:
  void OnWake() override { originalScale = Object().LocalScale(); }
  void FindCanvas();

  platform::Vector2 standard{1080, 1920};
  platform::Vector3 originalScale;
  platform::Ref<platform::RectTransform> parentRect;
};

}  // namespace Vestra
