/*
 * Plays the states of a controller on an object, one at a time, as a clip that is moved to the
 * time reached. Triggers, flags and numbers are only noted and wake the animator; the next Step
 * acts on them, while Play enters a state at once. Step looks for a switch, then a trigger, then
 * the follower of a finished state, and Enter builds the new clip. With nothing left to do the
 * animator stays out of the frames, and Time works out from the game clock how far it would be, so
 * a change of time or speed has to settle the time slept first.
 */
#include "platform/motion/animator.h"

#include <algorithm>
#include <set>

#include "platform/loop/frame.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

// DestroyObject is an operation so that a call in a clip can reach it by name.
DESCRIBE(Animator) {
  BASE(Component);
  FIELDS(controller, speed, entry, calls, like);
  OPERATIONS(DestroyObject);
}

namespace {

constexpr float kRest = 0.5f;  // the length of a state without moves

// Made at first use and kept for good; its Pass joins the animations phase once, in the same
// function.
Row& MovingAnimators() {
  static Row& row = *MakeForGood([] {
    auto* const made = new Row;
    During(Phase::Animations).Add(Platform(), [made] { made->Pass(); });
    return made;
  });
  return row;
}

// The whole text is the key, so animators that share a controller warn once between them about the
// same trigger.
void ReportLostTrigger(const Animator& animator, std::string_view trigger) {
  static auto& reported = *new std::set<std::string>;
  const auto& controller = animator.GetController();
  const std::string text = Format("the animator {} has no way for the trigger \"{}\"",
                                  controller ? controller->Name() : animator.LogName(), trigger);
  if (reported.insert(text).second) LogWarning("{}", text);
}

}  // namespace

// Setting asleepSince_ to now lets Wake do its work with no time gone by; at -1 it would return at
// once and never join the row.
void Animator::OnEnable() {
  if (std::exchange(mustRestart_, false)) Restart();
  asleepSince_ = GameTime();
  Wake();
}

// The time slept must go into time_ before asleepSince_ is cleared, or it is lost. At -1 Wake does
// nothing, so triggers just gather until OnEnable. An object that went inactive starts anew; if
// only the animator was disabled, it goes on where it stopped.
void Animator::OnDisable() {
  time_ = Time();
  asleepSince_ = -1;
  Waiter::Leave();
  mustRestart_ = !Object().IsActive();
}

void Animator::Restart() {
  triggers_.clear();
  numbers_.clear();
  switchLeft_ = -1;
  Enter(Entry(), -1);
}

void Animator::SetController(Ptr<AnimationController> value) {
  controller = std::move(value);
  if (IsActive()) {
    Restart();
    Wake();
  } else {
    mustRestart_ = true;
  }
}

void Animator::SetCall(std::string_view state, std::string_view operation) {
  calls[std::string(state)] = operation;
}

// Wakes first, so that the time slept until now still counts at the old speed.
void Animator::SetSpeed(float value) {
  Wake();
  speed = value;
}

void Animator::SetTrigger(std::string_view name) {
  if (!IsAsked(name) && !HasState(name)) return ReportLostTrigger(*this, name);
  if (std::ranges::find(triggers_, name) == triggers_.end()) triggers_.emplace_back(name);
  Wake();
}

void Animator::ResetTrigger(std::string_view name) { std::erase(triggers_, name); }

// A flag that was never set counts as off, so a first SetFlag("opened", false) changes nothing and
// does not lead to "not opened".
void Animator::SetFlag(std::string_view name, bool on) {
  if (Flag(name) == on) return;
  SetNumber(name, on ? 1 : 0);
  const std::string state = Format("{}{}", on ? "" : "not ", name);
  if (!IsAsked(name) && HasState(state)) triggers_.push_back(state);
}

bool Animator::Flag(std::string_view name) const { return Number(name) != 0; }

void Animator::SetNumber(std::string_view name, float number) {
  numbers_[std::string(name)] = number;
  Wake();
}

float Animator::Number(std::string_view name) const {
  const auto found = numbers_.find(name);
  return found == numbers_.end() ? 0 : found->second;
}

void Animator::Play(std::string_view state) {
  if (!HasState(state)) return;
  Enter(state, -1);
  Wake();
}

void Animator::Play() { Play(Entry()); }

// A loop drops the follower too, since Step would leave for it when time_ reaches length_, after
// one round.
void Animator::Play(std::string_view state, bool loop) {
  if (!HasState(state)) return;
  Play(state);
  clip_->options.ways = loop ? kEndless : 1;
  if (loop) then_.clear();
}

void Animator::Advance(float seconds) {
  Wake();
  Step(seconds);
}

void Animator::DestroyObject() { Object().Destroy(); }

float Animator::NormalizedTime() const { return static_cast<float>(Time() / length_); }

// Asleep for 2 seconds at speed 1.5 from time 1 gives 1 + 2 * 1.5 = 4.
double Animator::Time() const {
  return asleepSince_ < 0 ? time_ : time_ + (GameTime() - asleepSince_) * static_cast<double>(speed);
}

std::string Animator::Entry() const { return entry.empty() && controller ? controller->Entry() : entry; }

// The controller comes first, asked by the name that like gives; a name found only in calls gets
// the shared rest. Null means there is no such state.
const AnimationState* Animator::FindState(std::string_view name) const {
  static const AnimationState rest{.seconds = kRest};
  const auto model = like.find(name);
  const auto* const known =
      controller ? controller->Find(model == like.end() ? name : model->second) : nullptr;
  return known ? known : calls.contains(name) ? &rest : nullptr;
}

bool Animator::HasState(std::string_view name) const { return FindState(name) != nullptr; }

float Animator::LengthOf(std::string_view name) const {
  const AnimationState* const state = FindState(name);
  return state ? state->Length() : 0;
}

bool Animator::IsAsked(std::string_view name) const {
  return controller && std::ranges::any_of(controller->Switches(),
                                           [&](const AnimationSwitch& way) { return way.Asks(name); });
}

// The name must not be a view into then_ or triggers_, which can change in here; Step and
// TakeTrigger pass copies. A switchSeconds of -1 means no transition, and 0 one that lasts until
// the next step.
void Animator::Enter(std::string_view name, float switchSeconds) {
  if (!state_.empty()) OnStateLeft(state_);
  if (clip_) clip_->Kill();
  state_ = name;
  time_ = 0;
  // Otherwise the next Wake would add the time slept in the old state to the new one.
  if (asleepSince_ >= 0) asleepSince_ = GameTime();
  switchLeft_ = switchSeconds;
  isFresh_ = true;

  static const AnimationState standing;
  const AnimationState* const known = FindState(name);
  const AnimationState& state = known ? *known : standing;
  // Kept above 0, because NormalizedTime divides by it.
  length_ = state.Length() > 0 ? state.Length() : kRest;
  then_ = state.loop ? "" : state.then;
  clip_ = New<internal::SequenceMovement>();
  for (const ClipMove& move : state.moves) {
    if (const auto movement = move.Make(Object(), *this, shifts_)) clip_->Add(0, movement);
  }
  for (const ClipCall& call : state.calls) AddCall(call.IsAtEnd() ? length_ : call.At(), call.Operation());
  if (const auto call = calls.find(name); call != calls.end()) AddCall(length_, call->second);
  // Fills the clip up to the length of the state, so that a loop whose moves end early waits
  // before its next round.
  clip_->AddPause(std::max(0.0, length_ - clip_->End()));
  if (state.loop) clip_->options.ways = kEndless;
  if (!state_.empty()) OnStateEntered(state_);
}

// A call is a moment in the clip that runs the operation when it starts. Activity is checked then,
// so after one call has switched the object off, the later ones are skipped without a warning.
void Animator::AddCall(float at, const std::string& operation) {
  const Tween call = Tween(internal::MakeMoment(*this)).OnStarted(this, [this, operation] {
    if (!IsActive() || CallByName(Object(), operation)) return;
    LogWarning("{} calls {}, which nothing there has", LogName(), operation);
  });
  clip_->Add(at, call.GetMovement());
}

void Animator::OnTurn() {
  Step(FrameStep());
  // An operation may have disabled the animator during the step; it must not join the row again
  // then.
  if (!IsActive()) return;
  if (CanSleep()) {
    asleepSince_ = GameTime();
  } else {
    MovingAnimators().Join(*this);
  }
}

void Animator::Step(float seconds) {
  // Operations and listeners may release the animator or enter another state meanwhile, so it is
  // held here, and below the clip being moved.
  const Ptr<Animator> kept(*this);
  if (switchLeft_ >= 0) switchLeft_ = switchLeft_ > seconds ? switchLeft_ - seconds : -1;
  // Judged before the time moves on, so the end of a state is shown for a frame before its
  // follower begins.
  const bool isOver = !then_.empty() && time_ >= length_;
  if (!TakeSwitch() && !TakeTrigger() && isOver) Enter(std::string(then_), 0);
  // The step that enters a state shows it at time 0, however long the frame was.
  if (!std::exchange(isFresh_, false)) time_ += seconds * static_cast<double>(speed);
  const Ptr<internal::SequenceMovement> clip = clip_;
  clip->MoveTo(time_);
  if (!state_.empty()) OnStateStep(state_, NormalizedTime());
}

// The first way that fits wins, in the order of the controller, and a step takes one at most.
bool Animator::TakeSwitch() {
  if (!controller) return false;
  for (const AnimationSwitch& way : controller->Switches()) {
    if (!way.LeadsFrom(state_) || !Holds(way)) continue;
    // Before Enter, because its listeners may set the same trigger anew.
    DropTriggersOf(way);
    Enter(way.To(), way.Seconds());
    return true;
  }
  return false;
}

// On accepts a raised flag or a waiting trigger, Off looks at the flag alone. A number never set
// is 0, so "Speed < 0.5" holds from the start.
bool Animator::Holds(const AnimationSwitch& way) const {
  return std::ranges::all_of(way.Conditions(), [this](const AnimationSwitch::Condition& condition) {
    switch (condition.kind) {
      case AnimationSwitch::Condition::Kind::On:
        return Flag(condition.name) || std::ranges::find(triggers_, condition.name) != triggers_.end();
      case AnimationSwitch::Condition::Kind::Off:
        return !Flag(condition.name);
      case AnimationSwitch::Condition::Kind::Above:
        return Number(condition.name) > condition.limit;
      case AnimationSwitch::Condition::Kind::Below:
        return Number(condition.name) < condition.limit;
    }
    return false;
  });
}

void Animator::DropTriggersOf(const AnimationSwitch& way) {
  std::erase_if(triggers_, [&](const std::string& trigger) { return way.Asks(trigger); });
}

// Passes over triggers that a switch asks for, which stay waiting, and enters the state named by
// the oldest of the others.
bool Animator::TakeTrigger() {
  const auto trigger =
      std::ranges::find_if_not(triggers_, [this](const std::string& name) { return IsAsked(name); });
  if (trigger == triggers_.end()) return false;
  const std::string state = *trigger;
  triggers_.erase(trigger);
  Enter(state, 0);
  return true;
}

// A listener on OnStateStep keeps the animator awake, as it is to hear of every frame.
bool Animator::CanSleep() const {
  const bool hasWork =
      !clip_->IsOver() || !then_.empty() || switchLeft_ >= 0 || isFresh_ || !OnStateStep.IsEmpty();
  const bool isAsked =
      std::ranges::any_of(triggers_, [this](const std::string& name) { return !IsAsked(name); });
  return !hasWork && !isAsked;
}

// Back into the frames, from the time that it has reached.
void Animator::Wake() {
  if (asleepSince_ < 0) return;
  time_ = Time();
  asleepSince_ = -1;
  MovingAnimators().Join(*this);
}

}  // namespace platform
