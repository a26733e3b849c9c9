#include "lobby/map/interactions/interaction_obj.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/map/camera/camera_controller.h"
#include "merge/presses.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/camera_picture.h"
#include "scene/scene_game.h"

namespace Vestra {

using namespace platform;

DESCRIBE(InteractionObj) { BASE(Component); }
DESCRIBE(PressInteractionObj) { BASE(InteractionObj); }

// --- A tap

void InteractionObj::TouchDown() {
  if (onClick || !ColliderTouchController::IsPointerOnGarden()) return;
  onClick = true;
  onClickPos = Input::PointerPosition();
}

void InteractionObj::TouchDrag() {
  // Of fine pixels a resting finger rolls over more: about a millimetre.
  const float slack = std::max(10.f, Window::DotsPerInch() / 26.4f);
  if (onClick && Distance(onClickPos, Input::PointerPosition()) > slack) CancelPress();
}

void InteractionObj::TouchUpAsClick() {
  if (onClick) HandOver();
  onClick = false;
}

void InteractionObj::HandOver() { ColliderTouchController::Instance->CheckTouch(*this).OwnedBy(this); }

// --- A finger that stays

void PressInteractionObj::TouchDown() {
  if (onClick) return;
  InteractionObj::TouchDown();
  if (!onClick) return;
  PressTime = DateTime::Now();
  HandOver();
}

void PressInteractionObj::StartTimerSoon() {
  if (timer) timer->Cut();
  timer = InSeconds(defaultPressDuration, this, [this] {
    PlayClick();
    StartTimer();
  });
}

void PressInteractionObj::StartTimer() {
  if (timer) timer->Cut();
  const bool canChange = IsCanChange();
  if (canChange) tr_PressFX = SceneGame::Instance()->gamePools->Spawn("Flower_Change_Push", true, &Object());
  timer = InSeconds(pressDuration, this, [this, canChange] {
    if (IsDialogueProgress()) return;
    PlayClick();
    canChange ? OnPressed() : ChangeFailed();
    DisposeTimer();
  });
}

void PressInteractionObj::DisposeTimer() {
  if (timer) timer->Cut();
  onClick = false;
  // Once it is back in the pool, it may be another object's.
  const Ref<SceneObject> effect = std::exchange(tr_PressFX, {});
  if (effect && UIPoolsManager::Instance) UIPoolsManager::Instance->Despawn(effect);
}

bool PressInteractionObj::IsDialogueProgress() const { return DialogueController::IsProgress(); }

// --- Whether it counts

bool ColliderTouchController::IsPointerOnGarden() {
  const Ref<Camera> camera = CameraController::Main();
  return camera && CameraPicture::Reaches(*camera, Input::PointerPosition());
}

Task<bool> ColliderTouchController::CheckTouch(Ref<InteractionObj> touched) {
  if (isAsking_ || !touched || !IsPointerOnGarden()) co_return false;
  if (!touched->InteractableForceFunc()) {
    if (DialogueController::IsProgress() || !touched->InteractableFunc()) co_return false;
    isAsking_ = true;
    const Finally answered([this] { isAsking_ = false; });
    if (!co_await touched->InteractableFuncAsync() || !touched) co_return false;
  }
  touched->OnClicked();
  co_return true;
}

}  // namespace Vestra
