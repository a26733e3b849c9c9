#pragma once

#include "platform/scenes/component.h"

namespace platform {

// On a canvas that fills the window and lets nothing shine through. While it is active, what lies behind that
// canvas is not drawn: neither the world nor other canvases. All of it goes on, and can still be rendered
// into textures.
class Curtain final : public Component {
 public:
  static void Describe(Description<Curtain>);

  static bool IsAnyClosed();
  static bool IsClosedOn(const SceneObject& canvas);

 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace platform
