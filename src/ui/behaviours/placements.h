#pragma once

#include "platform/ui/layout/rect_transform.h"

// Places that follow the screen or other objects.
namespace Vestra {

// Stays in the middle of the screen, whatever its parent does.
class FullScreenRectTransform final : public platform::Component {
 public:
  static void Describe(platform::Description<FullScreenRectTransform>);

 private:
  void OnLateUpdate() override;
  platform::Ref<platform::RectTransform> _rectTransform, _parentRectTransform;
};

// Places between two objects: 0 is the first, 1 the other.
class RatePosBetweenObjView final : public platform::Component {
 public:
  static void Describe(platform::Description<RatePosBetweenObjView>);
  float GetPosX(float rate) const;
  float GetPosY(float rate) const;

 private:
  platform::Ref<platform::SceneObject> _goA, _goB;
};

// Its place as a share of the canvas.
class SetRelativeScreenPosition : public platform::Component {
 public:
  static void Describe(platform::Description<SetRelativeScreenPosition>);
  void Test_SetPos();  // takes the shares from where it stands

 private:
  void OnStart() override;
  float xRate = 0, yRate = 0;
};

class SetRelativeScreenSize final : public SetRelativeScreenPosition {
 public:
  static void Describe(platform::Description<SetRelativeScreenSize>);
};

}  // namespace Vestra
