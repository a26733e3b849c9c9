/*
 * Moves and zooms the camera over the map. Scrolling, following, dragging and gliding all end in
 * SetLocalPosition, which keeps the view on the ground, and zooming ends in SetOrthographicSize;
 * both then update culling and tell the listeners. A size is half the visible height, so a smaller
 * one is closer. MeasureScreen derives the near limits from the window on waking and on each
 * resize, while Initialise takes the far ones from the background and so needs a loaded map.
 */
#include "city/map/input/camera_behaviour.h"

#include <algorithm>
#include <cmath>

#include "city/map/grid/culling.h"
#include "city/map/ground/background.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(CameraBehaviour) {
  BASE(Component);
  FIELDS(DecelerationRate, attachedPerspectiveCamera, attachedCamera);
}

namespace {

constexpr float RubberRatio = 1.5f;
constexpr float CAMERA_VIEW_RATIO = .25f;  // it never shows more than half of the ground's height
constexpr float minimalScrollDuration = 1, kScrollSpeed = 1400, kZoomBackSeconds = .3f;

// A view that is wider than the range keeps to its lower end.
float KeepWithin(float middle, float half, float from, float to) {
  // With a range of 0 to 100 and a half of 10, a middle of 95 becomes 90. With a half of 60 the
  // lower end wins and gives 60, so the view begins at 0 and runs past 100.
  return std::max(std::min(middle, to - half), from + half);
}

}  // namespace

void CameraBehaviour::OnWake() {
  m_camera = Object().Find<platform::Camera>();
  MeasureScreen();
  Window::OnResize().Add(this, &CameraBehaviour::OnResize);
}

// 1 at 264 dots per inch. At 132 it is .5, which doubles the sizes that are divided by it. A
// window that reports no density counts as 1.
float CameraBehaviour::GetScreenFactor() {
  const float factor = Window::DotsPerInch() / 264;
  return factor > 0 ? factor : 1;
}

// For a window 1000 high and a factor of 1 the nearest size is 500, taps may stretch it to about
// 357, and the small view begins above 1000.
void CameraBehaviour::MeasureScreen() {
  const Vector2 screen = Window::Size();
  CameraSizeMin = screen.y / 2 / GetScreenFactor();
  CameraRubberSizeMin = screen.y / 2.8f / GetScreenFactor();
  ZoomSmallPoint = screen.y / GetScreenFactor();
  if (!attachedCamera) return;
  constexpr int kWidth = 512;
  attachedCamera->SetTarget(New<Texture>(kWidth, static_cast<int>(std::lrint(screen.y / screen.x * kWidth))));
}

// A narrow strip of a window may push the view far aside. The next one shows again what the player looked at.
void CameraBehaviour::OnResize() {
  MeasureScreen();
  // Placing the camera needs the background, which is there only with a loaded map.
  if (!TheMap().IsLoaded) return;
  const Vector2 chosen = chosenPlace_;
  // The size stays the same, but the zoom depends on the window's height, so cameras and listeners
  // have to hear of it again.
  SetOrthographicSize(m_camera->Size());
  SetLocalPosition(chosen);
  chosenPlace_ = chosen;
}

void CameraBehaviour::Initialise() {
  // A scroll that is still running would go on moving the camera over the new map.
  Stop();
  // A background 4000 high allows a size of 1000. The outer max keeps the upper limit from falling
  // below the lower one, which the clamps rely on.
  CameraSizeMax = std::max(TheMap().Background->Rect.height * CAMERA_VIEW_RATIO, CameraSizeMin);
  CameraRubberSizeMax = CameraSizeMax * RubberRatio;
  SetOrthographicSize(std::clamp(m_camera->Size(), CameraSizeMin, CameraSizeMax));
  middleOrthographicSize = m_camera->Size();
}

void CameraBehaviour::CullingDrag() {
  if (const Ptr<Culling>& culling = TheMap().Culling) culling->Drag();
}

// --- Place

Vector3 CameraBehaviour::LocalPosition() const { return Object().LocalPosition(); }

void CameraBehaviour::SetLocalPosition(const Vector3& position) {
  Object().SetLocalPosition(GetClampPosition(position.XY()));
  // Read back after clamping, so this is where the camera really went and not what was asked for.
  chosenPlace_ = LocalPosition().XY();
  CullingDrag();
  OnPositionChanged();
}

Vector2 CameraBehaviour::GetClampPosition(Vector2 position) const {
  const Rect& ground = TheMap().Background->Rect;
  // The room to move depends on the present size, so whoever changes both must set the size first.
  const Vector2 half = m_camera->VisibleWorld().Size() / 2;
  return {KeepWithin(position.x, half.x, ground.x, ground.Right()),
          KeepWithin(position.y, half.y, ground.y, ground.Top())};
}

Vector2i CameraBehaviour::IsometricPosition() const {
  return MapUtils::MakeIsometricFromPixels(LocalPosition().XY());
}

bool CameraBehaviour::IsVisibleByCam(Vector2i position) const {
  const Vector3 point = MapUtils::MakePixelsFromIsometric(position);
  const Rect view = m_camera->VisibleWorld();
  // Tests the one point that the cell's position maps to. Something large may still reach into
  // view when this is false.
  return view.x < point.x && point.x < view.Right() && view.y < point.y && point.y < view.Top();
}

void CameraBehaviour::ScrollCameraTo(float x, float y, float duration, Done callback) {
  // While an object is attached the request is dropped and the callback is not called.
  if (attachmentObject) return;
  m_velocity = {};
  if (duration == 0) {
    SetLocalPosition({x, y});
    callback();
    return OnScrollComplete();
  }
  // A duration other than 0 lasts at least a second, so .2 becomes 1.
  curMoveTween = Animate(this, LocalPosition().XY(), Vector2(x, y), std::max(duration, minimalScrollDuration),
                         [this](Vector2 position) { SetLocalPosition(position); })
                     .Eased(Ease::InOutQuad)
                     .OnCompleted(this, [this, callback] {
                       callback();
                       OnScrollComplete();
                     });
}

void CameraBehaviour::ScrollCameraTo(Vector2i position, float duration, Done callback) {
  const Vector3 point = MapUtils::MakePixelsFromIsometric(position);
  ScrollCameraTo(point.x, point.y, duration, std::move(callback));
}

Task<> CameraBehaviour::ScrollCameraToRoutine(float x, float y, float duration) {
  // A duration of 0 starts no tween, so the wait below is then on whatever curMoveTween already
  // holds.
  ScrollCameraTo(x, y, duration);
  co_await curMoveTween.Ended();
}

Task<> CameraBehaviour::ScrollCameraToRoutine(Vector2i position, float duration) {
  ScrollCameraTo(position, duration);
  co_await curMoveTween.Ended();
}

void CameraBehaviour::ConstSpeedScrollCameraTo(float x, float y, Done callback) {
  // 2800 pixels take 2 seconds. 700 would take half a second but are stretched to the minimum of
  // one, and a distance of 0 jumps at once.
  ScrollCameraTo(x, y, Distance(LocalPosition().XY(), Vector2(x, y)) / kScrollSpeed, std::move(callback));
}

void CameraBehaviour::ConstSpeedScrollCameraTo(Vector2i position, Done callback) {
  const Vector3 point = MapUtils::MakePixelsFromIsometric(position);
  ConstSpeedScrollCameraTo(point.x, point.y, std::move(callback));
}

void CameraBehaviour::SetAttachmentObject(Ref<SceneObject> object) {
  attachmentObject = object;
  // The old task has to end first, or two of them would move the camera in the same frame.
  // Attaching null ends the new one at once and lets scrolls through again.
  if (following_) following_->Stop();
  following_ = Follow().WhileActive(this);
}

Task<> CameraBehaviour::Follow() {
  while (attachmentObject) {
    const Vector2 here = LocalPosition().XY(), there = attachmentObject->Position().XY();
    // Arriving ends the task but leaves the object attached, so scrolls stay blocked until another
    // call clears it.
    if ((there - here).SquaredLength() < 1e-10f) co_return;
    // Each frame covers a share of the remaining way equal to its length in seconds, 2% at .02, so
    // the camera slows down as it gets near.
    SetLocalPosition(Lerp(here, there, FrameStep()));
    co_await EndOfFrame();
  }
}

// Ends a scroll, a drag or a glide. Following an object is not affected.
void CameraBehaviour::Stop() {
  m_velocity = {};
  m_dragging = false;
  std::exchange(curMoveTween, {}).Kill();
}

// --- Dragging and gliding

void CameraBehaviour::OnDragBegin() {
  if (IsScrolling() || !canDrag) return;
  m_dragging = true;
  m_prevPosition = LocalPosition().XY();
  m_velocity = {};
}

void CameraBehaviour::Drag(float dx, float dy, bool force) {
  if (!m_dragging && !force) return;
  // Holds the place before this one step, so that OnDragEnd can tell how fast the last movement
  // was.
  m_prevPosition = LocalPosition().XY();
  SetLocalPosition(m_prevPosition + Vector2(dx, dy));
}

void CameraBehaviour::OnDragEnd() {
  // The drag is over even if no time has passed; only the glide is left out, as there is nothing
  // to divide by.
  if (!std::exchange(m_dragging, false) || FrameStep() <= 0) return;
  // 10 pixels in .02 seconds give 500 a second. Both places are already clamped, so pushing
  // against an edge gives no speed in that direction.
  m_velocity = (LocalPosition().XY() - m_prevPosition) / FrameStep();
}

void CameraBehaviour::OnLateUpdate() {
  if (m_dragging || m_velocity == Vector2::Zero) return;
  // The rate is the share of speed left after a whole second, whatever the frame rate: with .1, a
  // speed of 500 falls to 50.
  m_velocity *= std::pow(DecelerationRate, FrameStep());
  for (float& speed : m_velocity) {
    // Decay alone would never quite reach zero, and the glide would go on moving the camera for no
    // visible gain.
    if (std::abs(speed) < 1) speed = 0;
  }
  const Vector2 before = LocalPosition().XY();
  SetLocalPosition(before + m_velocity * FrameStep());
  // Each axis stops by itself, so a slanting glide that meets an edge slides on along it.
  for (const std::size_t axis : {0uz, 1uz}) {
    if (Near(LocalPosition()[axis], before[axis])) m_velocity[axis] = 0;  // it has met an edge
  }
}

// --- Size

float CameraBehaviour::ZoomOf(float size) const { return size / (m_camera->PixelHeight() / 2); }
float CameraBehaviour::GetCurrentZoom() const { return ZoomOf(m_camera->Size()); }
// 1 at the size that Initialise settled on, and 2 when the camera is twice as close.
float CameraBehaviour::ScaleFactor() const { return middleOrthographicSize / m_camera->Size(); }

// Applies the size without limiting it, so callers clamp it beforehand. The position is not
// corrected here either.
void CameraBehaviour::SetOrthographicSize(float size) {
  m_camera->SetSize(size);
  if (attachedPerspectiveCamera) attachedPerspectiveCamera->Object().SetLocalPosition({0, 0, -size});
  if (attachedCamera) attachedCamera->SetSize(size);
  // Exactly at the point the former state stays.
  if (size != ZoomSmallPoint) m_zoomSmall = size > ZoomSmallPoint;
  CullingDrag();
  OnZoomChanged(GetCurrentZoom());
}

void CameraBehaviour::SetOrthographicSizeWithCheckBorder(float size) {
  SetOrthographicSize(size);
  CheckLimits();
}

void CameraBehaviour::ZoomByScroll(float value) {
  constexpr float kSizePerUnit = -500;
  if (LockZoom) return;
  // A scroll of .1 takes 50 off the size and so brings the view closer.
  SetAndCheckZoom(m_camera->Size() + value * kSizePerUnit);
  CheckLimits();
}

// The argument is a camera size, unlike the ratio that GetCurrentZoom returns.
void CameraBehaviour::SetAndCheckZoom(float zoom) {
  if (!canDrag) return;
  OnCameraOversized(m_camera->Size() >= CameraSizeMax);
  if (m_camera->Size() != zoom) SetOrthographicSize(std::clamp(zoom, CameraSizeMin, CameraSizeMax));
}

bool CameraBehaviour::ZoomByTaps(float value, bool& overZoomed) {
  if (LockZoom) return false;
  // Taps may go past the normal limits up to the rubber ones, and TweenZoomBack brings the size
  // back. With limits of 500 and 357, a value of 400 is used and reported as over-zoomed, while
  // 300 becomes 357 and returns false.
  const float size = std::clamp(value, CameraRubberSizeMin, CameraRubberSizeMax);
  overZoomed = size < CameraSizeMin || size > CameraSizeMax;
  SetOrthographicSize(size);
  OnCameraOversized(size >= CameraSizeMax);
  CheckLimits();
  return size == value;
}

void CameraBehaviour::TweenZoomBack(Done callback) {
  const float size = m_camera->Size(), allowed = std::clamp(size, CameraSizeMin, CameraSizeMax);
  // Nothing to undo, so the callback runs at once, before this method returns.
  if (size == allowed) return callback();
  if (size > allowed) OnCameraOversized(true);
  ZoomTo(allowed, kZoomBackSeconds).OnCompleted(this, [callback] { callback(); });
}

Tween CameraBehaviour::ZoomTo(float size, float duration) {
  return Animate(this, m_camera->Size(), size, duration,
                 [this](float step) { SetOrthographicSizeWithCheckBorder(step); })
      .Eased(Ease::InOutCubic);
}

Tween CameraBehaviour::ZoomCameraToMiddle(float duration) {
  return ZoomTo((CameraSizeMin + CameraSizeMax) / 2, duration);
}

Task<> CameraBehaviour::ZoomCameraToMiddleRoutine(float duration) {
  co_await ZoomCameraToMiddle(duration).Ended();
}

Tween CameraBehaviour::ZoomCameraToMin(Vector2i position, float duration) {
  return Animate(this, m_camera->Size(), CameraSizeMin, duration,
                 [this, position](float step) {
                   // The size goes first because the clamp depends on it. The place is set again
                   // at each step, as a shrinking view can get closer to a cell near the edge.
                   SetOrthographicSize(step);
                   SetLocalPosition(MapUtils::MakePixelsFromIsometric(position));
                 })
      .Eased(Ease::InOutCubic);
}

CameraBehaviour& TheCamera() { return *MapController::Instance->CameraBehaviour; }

}  // namespace Ostrel
