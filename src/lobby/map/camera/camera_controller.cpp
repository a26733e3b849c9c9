/*
 * Steers the garden's camera by way of mapCamera. To look elsewhere it moves or reparents the
 * targets that mapCamera follows, and the smoothness decides how softly the camera comes after
 * them. Zoom is set as a factor of the size the camera had at the start, which OnStart records
 * together with its smoothness. Panning and zooming by hand are free while nobody holds them in
 * panStack, and the letterbox opens and closes through one shared tween.
 */
#include "lobby/map/camera/camera_controller.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/map/camera/pan_and_zoom_extension.h"
#include "platform/draw/world/camera.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "scene/helpers/visibility.h"
#include "scene/scene_game.h"
#include "ui/popups/interactable_controller.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CameraController) {
  BASE(Component);
  FIELDS(mapCamera, cameraLetterbox, CameraOffset, MoveSmoothness, MoveDuration, DefaultCameraValue);
}

// While this is on, MoveTo and UpdateScreen do nothing.
static bool IsCameraHeld() { return SceneGame::Exist() && SceneGame::Instance()->Test_CameraOff; }

void CameraController::OnWake() { Instance = *this; }

void CameraController::OnStart() {
  // Must be read before a move changes it, since every timed SetSmoothness eases back to this
  // value.
  _baseSmoothness = mapCamera->HorizontalSmoothness();
  // The size at the start replaces whatever the described field held.
  DefaultCameraValue = CameraSize();
  if (const auto extension = Extension())
    extension->OnUpdateZoom.Add(this, [this](float size) { ZoomValue.Set(size); });
  if (const auto locks = InteractableController::Instance) {
    // The lock holds under a name of its own, so releasing it doesn't free what others still hold.
    locks->InteractablePanAndZoom().Subscribe(this, [this](bool isFree) { AllowPanAndZoom("Lock", isFree); });
  }
}

void CameraController::OnUpdate() {
  // In the other update modes the camera isn't moved from here, so it doesn't take two steps a
  // frame.
  if (mapCamera->UpdateMode() != CameraUpdate::Manual) return;
  mapCamera->Move(mapCamera->IgnoresTimeScale() ? UnscaledFrameStep() : FrameStep());
}

Ref<Camera> CameraController::Main() {
  // Null without a controller and also while its camera is inactive, so callers have to check.
  return Instance && Instance->mapCamera->IsActive() ? Ref(Instance->Camera()) : nullptr;
}

bool CameraController::IsGardenInFront() {
  const auto lobby = LobbyUIController::Instance;
  return Main() && !DialogueController::IsProgress() && !(lobby && lobby->GetCount() > 0);
}

float CameraController::GetScreenSize() { return Instance ? Instance->CameraSize() : 7; }
Camera& CameraController::Camera() const { return mapCamera->GetCamera(); }
float CameraController::CameraHeight() const { return Camera().PixelHeight(); }
float CameraController::CameraSize() const { return Camera().Size(); }
Vector3 CameraController::WorldToScreenPoint(const Vector3& pos) const { return Camera().WorldToScreen(pos); }

Ref<PanAndZoomExtension> CameraController::Extension() const {
  return mapCamera->Object().Find<PanAndZoomExtension>();
}

bool CameraController::IsVisible(const SceneObject& target) const {
  if (const auto sprite = target.Find<SpriteRenderer>())
    return AppCommonUtils::CheckVisible(Camera(), sprite);
  // Without a sprite the position alone counts, as a rectangle without size.
  return AppCommonUtils::CheckVisible(Camera(), Rect::Around(target.Position().XY(), {}));
}

// --- Where it looks

void CameraController::MoveTo(const Ref<SceneObject>& target, const Vector3& offset) {
  if (!target || IsCameraHeld()) return;
  SetSmoothness(MoveSmoothness, MoveDuration);
  // A target beyond the bounds would have to be dragged back before the garden moves again.
  const Vector2 place = mapCamera->Inside((target->Position() + offset).XY());
  for (const Ref<SceneObject>& followed : mapCamera->Targets()) {
    if (followed) followed->SetPosition(place);
  }
}

void CameraController::SetTarget(SceneObject* target) const {
  for (const Ref<SceneObject>& followed : mapCamera->Targets()) {
    if (!followed) continue;
    // Keeping the world placement leaves the targets where they are when target is null. With a
    // parent they are then set onto its origin.
    followed->SetParent(target, Keep::World);
    if (target) followed->SetLocalPosition({});
    // Keeping the world placement may have changed the local scale and rotation to make up for the
    // parent's, so both are reset.
    followed->SetLocalScale(Vector3::One);
    followed->SetLocalRotation({});
  }
}

Ref<SceneObject> CameraController::GetTarget() const {
  const auto& targets = mapCamera->Targets();
  // Entries of the target list can be null; the first that isn't stands for them all.
  const auto found = std::ranges::find_if(targets, [](const auto& target) { return bool(target); });
  return found == targets.end() ? nullptr : *found;
}

float CameraController::GetDistance(const Vector3& pos) const {
  const Ref<SceneObject> target = GetTarget();
  // Depth is left out, and without a target the distance is 0.
  return target ? Distance(target->Position().XY(), pos.XY()) : 0;
}

void CameraController::SetSmoothness(float value) const {
  mapCamera->SetHorizontalSmoothness(value);
  mapCamera->SetVerticalSmoothness(value);
}

void CameraController::SetSmoothness(float value, float duration) {
  // An older tween would go on writing its own values over the new one.
  _smoothnessTweener.Kill();
  SetSmoothness(value);
  // The ease is quick at first: from 0.8 to a base of 0.2, half the duration already brings it to
  // 0.275.
  _smoothnessTweener = Animate(this, value, _baseSmoothness, duration, [this](float now) {
                         SetSmoothness(now);
                       }).Eased(Ease::OutCubic);
}

void CameraController::SetBoundariesOff(float duration) {
  const Ref<CameraBounds> bounds = mapCamera->Object().Find<CameraBounds>();
  if (!bounds) return;
  bounds->SetEnabled(false);
  // The time counts from the latest call: 2 seconds asked for at 0 and again at 1 bring the bounds
  // back at 3, not at 2.
  if (boundariesTimer) boundariesTimer->Cut();
  boundariesTimer = InSeconds(duration, this, [bounds] { bounds->SetEnabled(true); });
}

// --- How much it sees

void CameraController::UpdateScreenToMin() { UpdateScreen(1 / Extension()->MaxZoomInAmount()); }
void CameraController::UpdateScreenToMax() { UpdateScreen(Extension()->MaxZoomOutAmount()); }

void CameraController::UpdateScreen(float factor) {
  if (IsCameraHeld()) return;
  mapCamera->UpdateScreenSize(DefaultCameraValue * factor, MoveDuration * 2 / 3, Ease::InQuad);
}

void CameraController::SetLetterBox(float duration) {
  // A second call while the bars are in place or on their way does nothing, so they don't start
  // again from 0.
  if (std::exchange(isLetterBox, true)) return;
  cameraLetterbox->SetEnabled(true);
  cameraLetterbox->SetAmount(0);
  MoveLetterBox(0.06f, duration);
}

void CameraController::ResetLetterBox(float duration) {
  if (!std::exchange(isLetterBox, false)) return;
  // The component stays on until the bars have closed, or they would vanish at once.
  MoveLetterBox(0, duration).OnCompleted(this, [this] { cameraLetterbox->SetEnabled(false); });
}

Tween CameraController::MoveLetterBox(float amount, float duration) {
  Tweener_LetterBox.Kill();
  // Starting from the present amount lets a reset in the middle of the opening close from there
  // without a jump.
  return Tweener_LetterBox = Animate(this, cameraLetterbox->Amount(), amount, duration,
                                     [this](float now) { cameraLetterbox->SetAmount(now); });
}

// Each holder uses its own name. If "Lock" and another name both hold, releasing "Lock" changes
// nothing until the other is released too. One release ends a hold however often it was set under
// that name.
void CameraController::AllowPanAndZoom(const std::string& value, bool onOff) {
  const Ref<PanAndZoomExtension> extension = Extension();
  // Without the extension nothing is recorded either.
  if (!extension) return;
  if (onOff) {
    panStack.erase(value);
  } else {
    panStack.insert(value);
  }
  extension->SetAllowPan(panStack.empty());
  extension->SetAllowZoom(panStack.empty());
}

}  // namespace Vestra
