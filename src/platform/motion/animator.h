#pragma once

#include "platform/loop/waits.h"
#include "platform/motion/animation.h"
#include "platform/scenes/component.h"
#include "platform/stream/event.h"

namespace platform {

// Moves its object and what is below it by the states of its controller. Every activation of the object
// begins with the entry state; a disabled animator holds its pose. It costs nothing while nothing moves.
//
// A trigger that no switch of the controller asks for leads to the state of its own name, and a flag to the
// state "opened" or "not opened". A template that only needs the calls names them itself:
//   "Animator": {"controller": "window", "calls": {"Open": "OnAppeared", "Close": "OnCloseAnimationEvent"}}
// A state that only stands there is a rest of half a second, unless it looks like another one:
//   "like": {"StartForOne": "Open"}
class Animator : public Component, private Waiter {
 public:
  static void Describe(Description<Animator>);

  // Waits until a switch takes it. One that leads nowhere is logged once.
  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  void SetFlag(std::string_view name, bool on);
  bool Flag(std::string_view name) const;
  void SetNumber(std::string_view name, float number);
  float Number(std::string_view name) const;

  void Play(std::string_view state);             // from its start; an unknown one changes nothing
  void Play();                                   // the entry state
  void Play(std::string_view state, bool loop);  // for figures: once or for ever, whatever the state says
  void Advance(float seconds);                   // now; by 0 it shows the first pose at once
  void DestroyObject();                          // for clips that end with their object

  const std::string& State() const { return state_; }
  bool IsIn(std::string_view state) const { return state_ == state; }
  float NormalizedTime() const;  // rounds of the state; goes on beyond 1, also when nothing moves any more
  bool IsInTransition() const { return switchLeft_ >= 0; }  // for one frame at least

  float Speed() const { return speed; }
  void SetSpeed(float value);
  float LengthOf(std::string_view state) const;  // in seconds, of one round; 0 for an unknown one
  const Ptr<AnimationController>& GetController() const { return controller; }
  void SetController(Ptr<AnimationController> value);
  void SetCall(std::string_view state, std::string_view operation);  // at its end
  const auto& Calls() const { return calls; }                        // by state, without the controller's own

  Event<std::string_view> OnStateEntered, OnStateLeft;
  Event<std::string_view, float> OnStateStep;  // every frame, with the normalized time

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnTurn() override;

  void Restart();
  void Enter(std::string_view state, float switchSeconds);
  void Step(float seconds);
  bool TakeSwitch();
  bool TakeTrigger();
  bool Holds(const AnimationSwitch& way) const;
  void DropTriggersOf(const AnimationSwitch& way);
  bool IsAsked(std::string_view name) const;
  bool HasState(std::string_view name) const;
  const AnimationState* FindState(std::string_view name) const;
  std::string Entry() const;
  void AddCall(float at, const std::string& operation);
  bool CanSleep() const;
  void Wake();
  double Time() const;

  Ptr<AnimationController> controller;
  float speed = 1;
  std::string entry;                                      // in place of the controller's
  std::map<std::string, std::string, std::less<>> calls;  // at the end of these states
  std::map<std::string, std::string, std::less<>> like;   // which state of the controller they look like

  std::string state_;
  Ptr<internal::SequenceMovement> clip_;
  float length_ = 1;
  std::string then_;
  double time_ = 0;          // in the state, up to the last step
  double asleepSince_ = -1;  // game time; below 0 while it takes part in the frames
  float switchLeft_ = -1;    // below 0: no switch is going on
  bool isFresh_ = false;     // the state has not been shown yet
  bool mustRestart_ = true;
  std::vector<std::string> triggers_;
  std::map<std::string, float, std::less<>> numbers_;  // flags are 0 or 1
  Shifts shifts_;
};

}  // namespace platform
