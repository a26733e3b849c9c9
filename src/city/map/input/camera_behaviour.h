#pragma once

#include "core/geometry/vector2i.h"
#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace platform {
class Camera;
}

namespace Ostrel {

// Moves and zooms the view of the map, and keeps it over the ground. A size is half the visible height in
// pixels of the world; a zoom is how many of those one pixel of the screen shows.
class CameraBehaviour final : public platform::Component {
 public:
  using Vector2i = Vestra::Vector2i;
  using Done = Vestra::Callback<>;
  static void Describe(platform::Description<CameraBehaviour>);

  void Initialise();  // for each location, once its ground is known
  platform::Camera& Camera() const { return *m_camera; }

  platform::Event<float> OnZoomChanged;
  platform::Event<> OnPositionChanged, OnScrollComplete;
  platform::Event<bool> OnCameraOversized;  // whether it is as far away as it goes

  // --- Place
  platform::Vector3 LocalPosition() const;
  void SetLocalPosition(const platform::Vector3& position);  // as near as the edges allow
  Vector2i IsometricPosition() const;
  bool IsVisibleByCam(Vector2i position) const;
  void CheckLimits() { SetLocalPosition(LocalPosition()); }

  // A duration of 0 is a jump; any other takes a second at least.
  void ScrollCameraTo(float x, float y, float duration, Done callback = {});
  void ScrollCameraTo(Vector2i position, float duration, Done callback = {});
  platform::Task<> ScrollCameraToRoutine(float x, float y, float duration);
  platform::Task<> ScrollCameraToRoutine(Vector2i position, float duration);
  void ConstSpeedScrollCameraTo(float x, float y, Done callback = {});
  void ConstSpeedScrollCameraTo(Vector2i position, Done callback = {});
  bool IsScrolling() const { return curMoveTween.IsActive(); }
  void SetAttachmentObject(platform::Ref<platform::SceneObject> object);  // it follows that; none: no more
  void Stop();

  // --- Fingers
  bool canDrag = true, LockZoom = false;
  void OnDragBegin();
  void Drag(float dx, float dy, bool force);
  void OnDragEnd();  // it glides on
  // It gives way a little beyond its limits. False when even that is over.
  bool ZoomByTaps(float value, bool& overZoomed);
  void TweenZoomBack(Done callback);
  void ZoomByScroll(float value);

  // --- Size
  float CameraSizeMin = 0, CameraSizeMax = 0, CameraRubberSizeMin = 0, CameraRubberSizeMax = 0;
  float ZoomSmallPoint = 0;
  bool ZoomSmall() const { return m_zoomSmall; }  // far away
  float ScaleFactor() const;                      // 1 as the location was first seen
  float GetCurrentZoom() const;
  float GetMiddleZoom(int neededHeight) const { return ZoomOf(static_cast<float>(neededHeight)); }
  platform::Vector2 GetZoomMinMax() const { return {ZoomOf(CameraSizeMin), ZoomOf(CameraSizeMax)}; }
  static float GetScreenFactor();

  void SetOrthographicSize(float size);  // whatever the limits are
  void SetOrthographicSizeWithCheckBorder(float size);
  platform::Tween ZoomCameraToMiddle(float duration);
  platform::Task<> ZoomCameraToMiddleRoutine(float duration);
  platform::Tween ZoomCameraToMin(Vector2i position, float duration);

 private:
  void OnWake() override;
  void OnLateUpdate() override;
  void MeasureScreen();
  void OnResize();
  float ZoomOf(float size) const;
  void SetAndCheckZoom(float zoom);
  platform::Tween ZoomTo(float size, float duration);
  platform::Vector2 GetClampPosition(platform::Vector2 position) const;
  void CullingDrag();
  platform::Task<> Follow();

  float DecelerationRate = .135f;  // of the glide's speed, so much is left after a second
  platform::Ref<platform::Camera> attachedPerspectiveCamera, attachedCamera;

  platform::Ref<platform::Camera> m_camera;
  bool m_zoomSmall = false, m_dragging = false;
  platform::Vector2 m_prevPosition, m_velocity;
  platform::Vector2 chosenPlace_;  // apart from where the shape of the window has pushed it
  platform::Tween curMoveTween;
  platform::Ref<platform::SceneObject> attachmentObject;
  platform::Ptr<platform::Job> following_;
  float middleOrthographicSize = 600;
};

CameraBehaviour& TheCamera();

}  // namespace Ostrel
