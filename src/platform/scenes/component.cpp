/*
 * Leads a component through its life, from Stored over Waking and Awake to Gone, and calls its
 * callbacks on the way. FollowActivity is the hub: it compares what the component was last told
 * with what holds now, and then joins or leaves the turns and calls OnEnable or OnDisable. Whoever
 * changes something that activity depends on must call it afterwards. Most callbacks are fenced
 * here, but OnStart is not.
 */
#include "platform/scenes/component.h"

#include <typeinfo>

#include "platform/container/need.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/triggers.h"
#include "platform/scenes/turns.h"

namespace platform {

DESCRIBE(Component) { FIELD(enabled_).Named("enabled"); }

Component::Component() { Needs::Begin(*this); }

SceneObject& Component::Object() const {
  if (!object_) Raise("{} has no scene object: it was destroyed, or is being constructed", LogName());
  return *object_;
}

std::string Component::LogName() const {
  // typeid of *this names the class of the actual object, not Component. The name of the object
  // stays empty when there is none.
  return Format("{} ({})", object_ ? object_->Name() : "", ReadableName(typeid(*this).name()));
}

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (object_) object_->MarkChanged();
  FollowActivity();
}

bool Component::IsActive() const { return enabled_ && object_ && object_->IsActive(); }

void Component::Inject() {
  if (life_ == Life::Stored) Fence([this] { OnInjected(); });
}

void Component::Wake() {
  if (life_ != Life::Stored) return;
  // While OnWake runs the component does not count as active, so OnEnable cannot come before
  // OnWake is done.
  life_ = Life::Waking;
  Fence([this] { OnWake(); });
  // OnWake may have destroyed the component; then it is Gone and must not come back to life.
  if (life_ == Life::Waking) life_ = Life::Awake;
}

void Component::Start() {
  TurnRows::Of(Turn::Start).Leave(*this);
  started_ = true;
  // Joins before OnStart, so an error there does not cost the component its updates. If OnStart
  // disables it, LeaveTurns takes it out again.
  JoinTurns();
  OnStart();
}

Counted& Component::TiesWhileActive() {
  struct Ties final : Counted {};
  if (!object_ || !object_->IsActive()) {
    LogError("{} is not active, so this cannot run on it", LogName());
    const Ptr<Counted> ended = New<Ties>();
    platform::End(*ended);
    return *ended;
  }
  if (!tiesWhileActive_) tiesWhileActive_ = New<Ties>();
  return *tiesWhileActive_;
}

ComponentTriggers* Component::Triggers() {
  if (!object_ || life_ == Life::Gone) return nullptr;
  if (!triggers_) triggers_ = New<ComponentTriggers>();
  return triggers_.Get();
}

void Component::FollowActivity() {
  CallOnChange();
  // Asks for the object's activity only: disabling just the component leaves its ties alone. The
  // same Ties object serves again when the object is switched back on.
  if (tiesWhileActive_ && object_ && !object_->IsActive()) tiesWhileActive_->Untie();
}

void Component::CallOnChange() {
  const bool active = life_ == Life::Awake && IsActive();
  if (active == active_) return;
  // What is about to be destroyed is not switched on any more, but it can still be switched off.
  if (active && (doomed_ || object_->IsDoomed())) return;
  // Stored before the callbacks, because they may call back in: SetEnabled(false) inside OnEnable
  // then sees a change from active to inactive, and OnDisable runs at once.
  active_ = active;
  if (active) {
    JoinTurns();
    Fence([this] { OnEnable(); });
    if (triggers_) triggers_->enabled.RaiseFenced();
  } else {
    LeaveTurns();
    Fence([this] { OnDisable(); });
    if (triggers_) triggers_->disabled.RaiseFenced();
  }
}

void Component::JoinTurns() {
  if (!active_) return;
  // Until it has started it waits in the Start row alone, so no update can come before OnStart.
  if (!started_) return TurnRows::Of(Turn::Start).Join(*this);
  for (const Turn turn : {Turn::FixedStep, Turn::Update, Turn::LateUpdate}) TurnRows::Of(turn).Join(*this);
}

void Component::LeaveTurns() {
  for (int turn = 0; turn < kTurns; ++turn) TurnRows::Of(static_cast<Turn>(turn)).Leave(*this);
}

void Component::SayGoodbye() {
  if (life_ == Life::Gone) return;
  // Read before life_ is overwritten. A component that never woke gets no OnDestroy.
  const bool woke = life_ != Life::Stored;
  // Gone makes CallOnChange see it as inactive, so OnDisable comes before OnDestroy, and a second
  // goodbye from inside a callback returns at once.
  life_ = Life::Gone;
  FollowActivity();
  if (woke) Fence([this] { OnDestroy(); });
  if (triggers_) triggers_->destroyed.RaiseFenced();
}

void Component::Release() {
  object_ = nullptr;
  if (tiesWhileActive_) platform::End(*tiesWhileActive_);
  platform::End(*this);
}

void Component::DestroyNow() {
  if (!object_ || life_ == Life::Gone) return;
  SayGoodbye();
  if (!object_) return;  // its callback destroyed the whole object
  std::erase(object_->components_, Ptr<Component>(*this));
  ++object_->componentVersion_;
  object_->MarkChanged();
  Release();
}

// Whoever gets here inherits the callback from Component, so its class has none of its own: it leaves the
// turn for good.
void Component::OnFixedStep() { TurnRows::Of(Turn::FixedStep).Lack(*this); }
// An override must not call this one, or its component would drop out of the turn. The mark is
// kept in each component, not in its class.
void Component::OnUpdate() { TurnRows::Of(Turn::Update).Lack(*this); }
void Component::OnLateUpdate() { TurnRows::Of(Turn::LateUpdate).Lack(*this); }

}  // namespace platform
