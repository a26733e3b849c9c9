#pragma once

#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/object/math.h"
#include "platform/scenes/component.h"
#include "platform/shapes/collider_touch.h"

namespace Vestra {

ENUM(InteractionType, None = 0, PressInteraction = 10, AnimationInteraction = 20, RewardAdsInteraction = 30,
     PopupInteraction = 40, ItemInteraction = 50, PackageInteraction = 60, EventEntranceArrow = 70,
     QuestArrow = 80, DialogueInteraction = 90, MapDownloadInteraction = 100);

// Something in the garden that answers a tap on the collider beside it.
class InteractionObj : public platform::Component, public platform::IColliderTouch {
 public:
  static void Describe(platform::Description<InteractionObj>);

  virtual InteractionType interactionType() const { return InteractionType::None; }
  void TouchDown() override;
  void TouchDrag() override;
  void TouchUpAsClick() override;

  // --- What the touch controller asks, in this order, before it lets the object react
  virtual bool InteractableForceFunc() const { return false; }  // it reacts whatever else holds
  virtual bool InteractableFunc() const { return true; }
  virtual platform::Task<bool> InteractableFuncAsync() { co_return true; }
  virtual void OnClicked() {}

  bool onClick = false;  // a finger is down, and has stayed where it came down
  int order = 0;

 protected:
  void HandOver();  // to the touch controller
  virtual void CancelPress() { onClick = false; }
  void OnDisable() override { CancelPress(); }

 private:
  platform::Vector2 onClickPos;
};

// One that answers a finger that stays on it.
class PressInteractionObj : public InteractionObj {
 public:
  static void Describe(platform::Description<PressInteractionObj>);

  InteractionType interactionType() const override { return InteractionType::PressInteraction; }
  void TouchDown() override;
  void TouchUpAsClick() override { DisposeTimer(); }

  void StartTimer();  // the finger must stay for pressDuration more
  void DisposeTimer();
  virtual bool IsDialogueProgress() const;
  virtual bool IsCanChange() const { return true; }
  virtual void ChangeFailed() {}
  virtual void OnPressed() {}

  platform::DateTime PressTime;

 protected:
  void StartTimerSoon();  // so that the beginning of a drag shows nothing

  float defaultPressDuration = 0.2f, pressDuration = 1;

 private:
  void CancelPress() override { DisposeTimer(); }

  platform::Ref<platform::SceneObject> tr_PressFX;
  platform::Ptr<platform::Tie> timer;
};

// Decides whether a touch on the garden counts.
class ColliderTouchController final : public platform::Counted {
 public:
  static inline platform::Ref<ColliderTouchController> Instance;
  ColliderTouchController() { Instance = *this; }

  static bool IsPointerOnGarden();
  platform::Task<bool> CheckTouch(platform::Ref<InteractionObj> touched);  // true: it has reacted

 private:
  bool isAsking_ = false;  // a film may be running
};

}  // namespace Vestra
