#pragma once

#include <set>

#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"
#include "platform/stream/property.h"

namespace platform {
class Camera;
class CameraLetterbox;
class FollowCamera;
}  // namespace platform

namespace Vestra {

class PanAndZoomExtension;

// The eye on the garden, as the story and the popups move it. It is open only while the garden is shown.
class CameraController final : public platform::Component {
 public:
  static void Describe(platform::Description<CameraController>);
  static inline platform::Ref<CameraController> Instance;  // empty without the scene root
  static platform::Ref<platform::Camera> Main();           // none while the garden is not shown
  static float GetScreenSize();

  // --- The garden is laid over the city while somebody looks at it.
  platform::Property<bool> IsGardenShown;
  static bool IsGardenInFront();  // and no popup or dialogue lies over it

  platform::Camera& Camera() const;
  float CameraHeight() const;  // pixels
  float CameraSize() const;
  float CameraDefaultSize() const { return DefaultCameraValue; }
  platform::Ref<PanAndZoomExtension> Extension() const;
  bool IsVisible(const platform::SceneObject& target) const;
  platform::Vector3 WorldToScreenPoint(const platform::Vector3& pos) const;

  // --- Where it looks
  void MoveTo(const platform::Ref<platform::SceneObject>& target, const platform::Vector3& offset = {});
  void MoveTo(const platform::Vector3& offset) { MoveTo(GetTarget(), offset); }
  void SetTarget(platform::SceneObject* target) const;  // it goes along with that
  platform::Ref<platform::SceneObject> GetTarget() const;
  float GetDistance(const platform::Vector3& pos) const;
  void SetSmoothness(float value) const;
  void SetSmoothness(float value, float duration);  // and back to the usual one in that time
  void ResetSmoothness() const { SetSmoothness(_baseSmoothness); }
  void SetBoundariesOff(float duration);

  // --- How much it sees
  platform::Property<float> ZoomValue{7};
  void UpdateScreenToDefault() { UpdateScreen(1); }
  void UpdateScreenToMin();
  void UpdateScreenToMax();
  void SetLetterBox(float duration);
  void ResetLetterBox(float duration);

  // The player can drag and zoom again when all who forbade it have allowed it.
  void AllowPanAndZoom(const std::string& value, bool onOff);
  bool HasPanStack(const std::string& value) const { return panStack.contains(value); }
  void PushQuestArrow(const std::string& key) { markStack.insert(key); }
  void PopQuestArrow(const std::string& key) { markStack.erase(key); }
  void TryQuestArrow(bool /*onOff*/) const {}  // the arrows stand whoever looks

 private:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void UpdateScreen(float factor);
  platform::Tween MoveLetterBox(float amount, float duration);

  platform::Ref<platform::FollowCamera> mapCamera;
  platform::Ref<platform::CameraLetterbox> cameraLetterbox;
  platform::Vector2 CameraOffset;
  float MoveSmoothness = 1.5f, MoveDuration = 0.75f, DefaultCameraValue = 7;

  float _baseSmoothness = 0;
  platform::Tween _smoothnessTweener, Tweener_LetterBox;
  platform::Ptr<platform::Tie> boundariesTimer;
  std::set<std::string> panStack, markStack;
  bool isLetterBox = false;
};

}  // namespace Vestra
