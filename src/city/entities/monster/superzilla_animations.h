/*
 * Declares two components, for the mother and the child, that pass simple commands on to an
 * animator and choose the opening animation by an emotion.
 */
#pragma once

#include "platform/object/enum.h"
#include "platform/scenes/component.h"

// What the monsters can do. Only their templates and animations call it.
namespace platform {
class Animator;
}

namespace Ostrel {

class SuperzillaAnimations final : public platform::Component {
 public:
  static void Describe(platform::Description<SuperzillaAnimations>);
  // The order matters: OnEnable uses the value as an index into its table of clips.
  INNER_ENUM(EmotionalState, Normal, Sad, Crying, PoliceTalk, HappyThank, WannaEat);

  void Walk();
  void SadWalking();
  void StartCrying();
  void StopCrying();
  void LookLeft();
  void LookRight();
  void StopLooking();
  void CallChildLeft();
  void CallChildRight();
  void TurnLeft();
  void TurnRight();
  void StopTurning();

 private:
  void OnEnable() override;

  platform::Ref<platform::Animator> MomzillaAnimator;
  // Read in OnEnable only, so a change shows when the component is next enabled.
  EmotionalState Emotion = EmotionalState::Normal;
};

class SuperzillaKidAnimations final : public platform::Component {
 public:
  static void Describe(platform::Description<SuperzillaKidAnimations>);
  // A separate enum from the mother's, with Happy as 1 here.
  INNER_ENUM(EmotionalState, Normal, Happy);

  void Walk();
  void Stop();
  void Run();
  void TurnLeft();
  void TurnRight();
  void StopTurning();
  void WalkLookLeft();
  void WalkLookRight();
  void StopLookingSide();

 private:
  void OnStart() override;

  platform::Ref<platform::Animator> VodirazeAnimator;
  // Read once, in OnStart; a later change does not alter the gait.
  EmotionalState Emotion = EmotionalState::Normal;
};

}  // namespace Ostrel
