/*
 * Keeps one list of launched movements and moves them in two phases of a frame, the ordinary and
 * the late one. Tween handles set options on the movement they share, or stop, pause and restart
 * it. A movement enters the list by Launch and leaves it at the end of a step, once it is over or
 * has become part of a sequence.
 */
#include "platform/motion/tweens/tween.h"

#include <algorithm>

#include "platform/loop/frame.h"
#include "platform/loop/task.h"

namespace platform {

namespace {

using internal::Movement;

void Step(bool late);

// In order of their making: of two that change one thing, the later one has the last word.
std::vector<Ptr<Movement>>& Moving() {
  // The first use also hooks both steps into the frame; as the variable is static, this happens
  // once.
  static auto& moving = *MakeForGood([] {
    During(Phase::Tweens).Add(Platform(), [] { Step(false); });
    During(Phase::LateTweens).Add(Platform(), [] { Step(true); });
    return new std::vector<Ptr<Movement>>;
  });
  return moving;
}

bool HasLeft(const Ptr<Movement>& movement) {
  if (!movement->IsOver() && !movement->IsInSequence()) return false;
  // Without this, Launch would take a restarted tween for one still in the list and not add it
  // again.
  movement->isLaunched = false;
  return true;
}

// What starts during a step waits for the next one.
void Step(bool late) {
  auto& moving = Moving();
  const std::size_t count = moving.size();
  for (std::size_t i = 0; i < count; ++i) {
    // A copy, since a callback may launch a tween and so make the vector move its elements.
    const Ptr<Movement> movement = moving[i];
    if (movement->options.late != late || movement->IsInSequence()) continue;
    // Stands before the check for a pause, so that an abandoned movement is killed even while
    // paused.
    if (movement->IsAbandoned()) movement->Kill();
    if (movement->isPaused) continue;
    const float time = movement->options.unscaled ? UnscaledFrameStep() : FrameStep();
    if (!Fence([&] { movement->Advance(time); })) movement->Kill();
  }
  std::erase_if(moving, HasLeft);
}

class Moment final : public Movement {
  void Begin() override {}
  void Go(double, bool) override {}
};

Task<> EndOf(Ptr<Movement> movement) {
  // The parameter is the coroutine's own pointer, so the movement stays while it is awaited, even
  // if the handle goes.
  if (movement && !movement->IsReleased()) co_await movement->waiting.Next();
}

}  // namespace

void internal::Launch(Movement& movement) {
  if (std::exchange(movement.isLaunched, true)) return;
  Moving().emplace_back(movement);
}

Ptr<Movement> internal::MakeMoment(Counted& subject) {
  const auto moment = New<Moment>();
  moment->options.subject = subject;
  return moment;
}

void StopTweens(const Ref<Counted>& target, bool complete) {
  // Goes through a copy, because callbacks of Kill may launch new tweens; those are not stopped.
  const auto moving = Moving();
  for (const auto& movement : moving) {
    if (movement->IsInSequence() || !movement->Concerns(target)) continue;
    Tween(movement).Kill(complete);
  }
}

void StopAllTweens() {
  const auto moving = Moving();
  for (const auto& movement : moving) movement->Kill();
}

Tween Tween::Eased(Ease ease, float strength) const {
  if (!movement_) return *this;
  movement_->options.ease = ease;
  movement_->options.strength = strength;
  movement_->options.curve = {};
  return *this;
}

Tween Tween::Eased(Curve curve) const {
  if (movement_) movement_->options.curve = std::move(curve);
  return *this;
}

Tween Tween::Delayed(float seconds) const {
  if (movement_) movement_->options.delay = seconds;
  return *this;
}

Tween Tween::Repeated(int ways, Loop loop) const {
  if (!movement_) return *this;
  // Zero ways count as one; negative numbers pass, as kEndless needs.
  movement_->options.ways = ways == 0 ? 1 : ways;
  movement_->options.loop = loop;
  return *this;
}

Tween Tween::Late() const {
  if (movement_) movement_->options.late = true;
  return *this;
}

Tween Tween::Unscaled() const {
  if (movement_) movement_->options.unscaled = true;
  return *this;
}

Tween Tween::Kept() const {
  if (movement_) movement_->options.kept = true;
  return *this;
}

Tween Tween::For(const Ref<Counted>& target) const {
  if (movement_) movement_->options.target = target;
  return *this;
}

Tween Tween::OwnedBy(const Ref<Counted>& owner) const {
  if (movement_) movement_->options.owner = owner;
  return *this;
}

bool Tween::IsActive() const { return movement_ && !movement_->IsOver(); }
bool Tween::IsPlaying() const { return IsActive() && !movement_->isPaused; }
bool Tween::IsComplete() const { return movement_ && movement_->IsComplete(); }
float Tween::Share() const { return movement_ ? movement_->Share() : 0; }

Task<> Tween::Ended() const { return EndOf(movement_); }

void Tween::Kill(bool complete) const {
  if (!movement_) return;
  if (complete) movement_->Complete();
  // Needed after completing too: an endless movement has no end to jump to and is killed where it
  // stands.
  movement_->Kill();
}

void Tween::Pause() const {
  if (movement_) movement_->isPaused = true;
}

void Tween::Play() const {
  if (movement_) movement_->isPaused = false;
}

void Tween::Restart() const {
  if (!movement_ || movement_->IsReleased()) return;
  movement_->Rewind();
  movement_->isPaused = false;
  internal::Launch(*movement_);
}

Sequence::Sequence() : Tween(New<internal::SequenceMovement>()) { internal::Launch(*movement_); }

// The end counts inserted parts as well: with parts up to 3 seconds and one inserted at 2 that
// takes 2, the next begins at 4.
Sequence& Sequence::Append(const Tween& tween) { return Insert(static_cast<float>(Parts().End()), tween); }

Sequence& Sequence::AppendPause(float seconds) {
  Parts().AddPause(seconds);
  return *this;
}

Sequence& Sequence::Insert(float at, const Tween& tween) {
  if (tween.GetMovement()) Parts().Add(at, tween.GetMovement());
  return *this;
}

}  // namespace platform
