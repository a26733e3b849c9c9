/*
 * Leads a component through its life, from injection and waking over the start and the ticks to
 * its destruction. FollowActivity compares what life_, enabled_ and the object say with active_,
 * and on a change moves the component in or out of its PhaseRows and calls OnEnable or OnDisable.
 * Callbacks may disable or destroy the component, so state is set before they run and checked
 * again afterwards.
 */
#include "platform/object/component.h"

#include <typeinfo>

#include "platform/object/errors.h"
#include "platform/object/phases.h"
#include "platform/object/scene_object.h"

namespace platform {

SceneObject& Component::Object() const {
  if (!object_) Raise("{} has no scene object: it was destroyed, or is being constructed", Text());
  return *object_;
}

std::string Component::Text() const {
  return Format("{} ({})", object_ ? object_->Name() : "", ReadableName(typeid(*this).name()));
}

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  FollowActivity();
}

bool Component::IsActive() const { return enabled_ && object_ && object_->IsActive(); }

void Component::Inject() {
  if (life_ == Life::Stored) Fence([this] { OnInjected(); });
}

void Component::Wake() {
  if (life_ != Life::Stored) return;
  life_ = Life::Waking;
  Fence([this] { OnWake(); });
  // OnWake may have destroyed the component, and Gone must not turn back into Awake.
  if (life_ == Life::Waking) life_ = Life::Awake;
}

void Component::Start() {
  PhaseRows::Of(Phase::Start).Leave(*this);
  // Set before JoinPhases, which would otherwise put the component into the Start phase again.
  started_ = true;
  JoinPhases();
  OnStart();
}

void Component::FollowActivity() {
  const bool active = life_ == Life::Awake && IsActive();
  if (active == active_) return;
  // What is about to be destroyed is not enabled any more, but it can still be disabled.
  if (active && (doomed_ || object_->IsDoomed())) return;
  active_ = active;
  if (active) {
    // Joining comes first: if OnEnable disables the component, the nested call can take it out of
    // the phases again.
    JoinPhases();
    Fence([this] { OnEnable(); });
  } else {
    LeavePhases();
    Fence([this] { OnDisable(); });
  }
}

void Component::JoinPhases() {
  if (!active_) return;
  if (!started_) return PhaseRows::Of(Phase::Start).Join(*this);
  for (const Phase phase : {Phase::FixedTick, Phase::Update, Phase::LateUpdate})
    PhaseRows::Of(phase).Join(*this);
}

void Component::LeavePhases() {
  for (int phase = 0; phase < kPhases; ++phase) PhaseRows::Of(static_cast<Phase>(phase)).Leave(*this);
}

void Component::SayGoodbye() {
  if (life_ == Life::Gone) return;
  const bool woke = life_ != Life::Stored;
  // Gone makes FollowActivity see an inactive component, so OnDisable runs before OnDestroy, both
  // while object_ is still set. One that never woke gets no OnDestroy.
  life_ = Life::Gone;
  FollowActivity();
  if (woke) Fence([this] { OnDestroy(); });
}

void Component::Release() {
  object_ = nullptr;
  platform::End(*this);
}

void Component::DestroyNow() {
  if (!object_ || life_ == Life::Gone) return;
  SayGoodbye();
  if (!object_) return;  // its callback destroyed the whole object
  // Giving up this Ptr does not free the component at once: what nobody keeps waits for Sweep, so
  // Release can still use it.
  std::erase(object_->components_, Ptr<Component>(*this));
  Release();
}

// Whoever gets here inherits the callback from Component, so its class has none of its own: it leaves the
// phase for good.
void Component::OnFixedTick() { PhaseRows::Of(Phase::FixedTick).Lack(*this); }
void Component::OnUpdate() { PhaseRows::Of(Phase::Update).Lack(*this); }
void Component::OnLateUpdate() { PhaseRows::Of(Phase::LateUpdate).Lack(*this); }

}  // namespace platform
