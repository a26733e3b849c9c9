#pragma once

#include "platform/ui/graphics/graphic.h"

namespace platform {

class Camera;

// Shows what a camera sees, among the things of a canvas: over all that lies behind it, under all before it.
// It is meant to fill the screen. The camera's object is switched on only while the picture is shown, and
// touches on the picture are for that camera's world alone.
class CameraPicture final : public Graphic {
 public:
  static void Describe(Description<CameraPicture>);

  void SetCamera(Ref<Camera> camera);
  bool Shows(SceneObject& object) const;  // it belongs to the same tree as the camera
  // False when the user interface takes a touch there for itself.
  static bool Reaches(const Camera& camera, Vector2 pixel);

  void Draw(DrawList& list, const Rect& rect) const override;

 private:
  void OnEnable() override { SwitchCamera(true); }
  void OnDisable() override { SwitchCamera(false); }
  void OnLateUpdate() override { Changed(); }
  void SwitchCamera(bool on) const;

  Ref<Camera> camera_;
};

}  // namespace platform
