/*
 * Turns calls by name into commands for two animators, one for the mother and one for the child.
 * Each component starts its animator by its Emotion, the mother in OnEnable and the child in
 * OnStart. After that the methods only set triggers, flags or a speed, and the animator decides
 * what is played, save for the mother's two walks, which play a clip directly.
 */
#include "city/entities/monster/superzilla_animations.h"

#include "platform/motion/animator.h"
#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(SuperzillaAnimations) {
  BASE(Component);
  // Emotion and the animator are set from outside through these descriptions; no method here
  // assigns them.
  FIELDS(MomzillaAnimator, Emotion);
  OPERATIONS(Walk, SadWalking, StartCrying, StopCrying, LookLeft, LookRight, StopLooking, CallChildLeft,
             CallChildRight, TurnLeft, TurnRight, StopTurning);
}

DESCRIBE(SuperzillaKidAnimations) {
  BASE(Component);
  FIELDS(VodirazeAnimator, Emotion);
  OPERATIONS(Walk, Stop, Run, TurnLeft, TurnRight, StopTurning, WalkLookLeft, WalkLookRight, StopLookingSide);
}

// --- The mother

void SuperzillaAnimations::OnEnable() {
  // Indexed by Emotion, so the order must be that of EmotionalState: Normal is 0 and gives walk,
  // HappyThank is 4 and gives happy_thank.
  constexpr std::string_view openings[] = {"walk",        "sad_walk_heavy", "stop_cry",
                                           "police_talk", "happy_thank",    "wanna_eat"};
  // Sad needs the SadMode flag besides its clip. Its entry in the table is not played from there,
  // but it keeps the later ones in their places.
  if (Emotion == EmotionalState::Sad) return SadWalking();
  MomzillaAnimator->Play(openings[static_cast<int>(Emotion)]);
}

void SuperzillaAnimations::Walk() { MomzillaAnimator->Play("walk"); }

void SuperzillaAnimations::SadWalking() {
  // No method here clears the flag, Walk included.
  MomzillaAnimator->SetFlag("SadMode", true);
  MomzillaAnimator->Play("sad_walk_heavy");
}

// Crying and calling are triggers, fired once; looking and turning are flags, which hold until the
// matching stop method.
void SuperzillaAnimations::StartCrying() { MomzillaAnimator->SetTrigger("Crying"); }
void SuperzillaAnimations::StopCrying() { MomzillaAnimator->SetTrigger("StopCrying"); }
void SuperzillaAnimations::CallChildLeft() { MomzillaAnimator->SetTrigger("CallChildLeft"); }
void SuperzillaAnimations::CallChildRight() { MomzillaAnimator->SetTrigger("CallChildRight"); }
void SuperzillaAnimations::LookLeft() { MomzillaAnimator->SetFlag("LookLeft", true); }
void SuperzillaAnimations::LookRight() { MomzillaAnimator->SetFlag("LookRight", true); }
void SuperzillaAnimations::TurnLeft() { MomzillaAnimator->SetFlag("TurnLeft", true); }
void SuperzillaAnimations::TurnRight() { MomzillaAnimator->SetFlag("TurnRight", true); }

void SuperzillaAnimations::StopLooking() {
  // Clears both sides, so the caller need not know which one was set.
  for (const char* flag : {"LookLeft", "LookRight"}) MomzillaAnimator->SetFlag(flag, false);
}

void SuperzillaAnimations::StopTurning() {
  for (const char* flag : {"TurnLeft", "TurnRight"}) MomzillaAnimator->SetFlag(flag, false);
}

// --- The child

void SuperzillaKidAnimations::OnStart() {
  // A happy child stands, with Speed -1, in the Happy clip; otherwise it walks with Speed 1.
  const bool isHappy = Emotion == EmotionalState::Happy;
  VodirazeAnimator->Play(isHappy ? "Happy" : "Walk");
  if (isHappy) return Stop();
  Walk();
}

// Speed alone tells the animator the gait: -1 stands, 1 walks, 2 runs.
void SuperzillaKidAnimations::Stop() { VodirazeAnimator->SetNumber("Speed", -1); }
void SuperzillaKidAnimations::Walk() { VodirazeAnimator->SetNumber("Speed", 1); }
void SuperzillaKidAnimations::Run() { VodirazeAnimator->SetNumber("Speed", 2); }
void SuperzillaKidAnimations::TurnLeft() { VodirazeAnimator->SetFlag("TurnLeft", true); }
void SuperzillaKidAnimations::TurnRight() { VodirazeAnimator->SetFlag("TurnRight", true); }
void SuperzillaKidAnimations::WalkLookLeft() { VodirazeAnimator->SetFlag("WalkLookLeft", true); }
void SuperzillaKidAnimations::WalkLookRight() { VodirazeAnimator->SetFlag("WalkLookRight", true); }

void SuperzillaKidAnimations::StopTurning() {
  for (const char* flag : {"TurnLeft", "TurnRight"}) VodirazeAnimator->SetFlag(flag, false);
}

void SuperzillaKidAnimations::StopLookingSide() {
  // Turning has flags of its own and goes on.
  for (const char* flag : {"WalkLookLeft", "WalkLookRight"}) VodirazeAnimator->SetFlag(flag, false);
}

}  // namespace Ostrel
