/*
 * Carries movements through time: MoveTo goes forwards and tells the handlers what it passes,
 * while ShowAt displays a moment silently. A movement waits out its delay, begins, runs its ways
 * and completes, unless it is killed before. Release then tells of the end, drops the handlers and
 * lets those who wait go on. Sequences pass the same calls to their children in their own local
 * time. Handlers may kill a movement while it moves, so the state is checked again after they were
 * called.
 */
#include "platform/motion/movement.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

#include "platform/object/errors.h"

namespace platform::internal {

namespace {

constexpr double kRounding = 1e-5;  // frames of a tenth add up to a whole in spite of their rounding

// A reference that was left empty has no Counts and so does not pass for an ended object.
bool HasEnded(const Ref<Counted>& object) { return object.Counts() && !object; }

}  // namespace

bool Movement::IsAbandoned() const { return HasEnded(options.subject) || HasEnded(options.owner); }

bool Movement::Concerns(const Ref<Counted>& target) const {
  return options.target.Counts() && options.target.Counts() == target.Counts();
}

double Movement::Length() const {
  if (options.ways < 0) return std::numeric_limits<double>::infinity();
  return options.delay + WayLength() * options.ways;
}

float Movement::Share() const {
  if (IsComplete()) return 1;
  const double passed = std::max(0.0, time_ - options.delay), way = WayLength();
  if (way <= 0) return 0;
  // An endless movement has no whole to measure by, so this is the share of its present way: 5 s
  // into ways of 2 s gives 0.5, where three such ways would give 5/6.
  if (options.ways < 0) return static_cast<float>(std::fmod(passed, way) / way);
  return static_cast<float>(std::min(1.0, passed / (way * options.ways)));
}

void Movement::MoveTo(double time) {
  time_ = time;
  const double passed = time - options.delay;
  if (IsOver() || passed < -kRounding) return;
  if (IsAbandoned()) return Kill();
  if (state_ == State::Waiting) {
    // hasBegun_ outlives Rewind, so a replay starts from the values read the first time and not
    // from where the last run left them.
    if (!hasBegun_) Begin();
    hasBegun_ = true;
    state_ = State::Running;
    Tell(deeds.started);
  }
  const double way = WayLength();
  // One long step may cover several ways. With endless ways of 1 s, a step to 2.5 s goes to the
  // end of two ways, telling wayEnded each time, and then to 0.5 of the third, where it tells
  // updated.
  while (state_ == State::Running) {
    const double sinceTurn = passed - Ways(waysDone_);
    const bool arrives = sinceTurn >= way - kRounding;
    const double place = arrives ? way : std::max(0.0, sinceTurn);
    const bool isBack = IsWayBack(waysDone_), isLast = waysDone_ + 1 == options.ways;
    Go(isBack ? way - place : place, isBack);
    if (!arrives || isLast || way <= 0) Tell(deeds.updated);
    if (!arrives || state_ != State::Running) return;

    ++waysDone_;
    // Set before the handlers are told, so that they find the movement complete, and a Kill from
    // one of them leaves it so.
    if (isLast) state_ = State::Completed;
    Tell(deeds.wayEnded);
    if (isLast) return Finish();
    if (way <= 0) return;  // an endless one without length goes one way a frame
    // The parts start afresh before a way forwards; a way back needs them as they stand at their
    // ends.
    if (!IsWayBack(waysDone_)) RewindParts();
  }
}

void Movement::Finish() {
  Tell(deeds.completed);
  if (!isInSequence_ && !options.kept) Release();
}

void Movement::ShowAt(double time) {
  if (!hasBegun_) return;
  const double way = WayLength();
  const double passed = std::clamp(time, static_cast<double>(options.delay), Length()) - options.delay;
  int ways = way > 0 ? static_cast<int>(passed / way) : 0;
  // The very end belongs to the last way: at 2 s of two 1 s ways, this gives way 1 at place 1 and
  // not the start of a third.
  if (ways > 0 && ways == options.ways) --ways;
  const double place = passed - Ways(ways);
  Go(IsWayBack(ways) ? way - place : place, true);
}

void Movement::Rewind() {
  ShowAt(0);
  RewindParts();
  time_ = 0;
  waysDone_ = 0;
  if (state_ != State::Killed) state_ = State::Waiting;
}

void Movement::Complete() {
  if (IsOver() || isCompleting_) return;
  if (std::isinf(Length())) return Kill();
  // Keeps a handler that calls Complete during this move from entering it again.
  isCompleting_ = true;
  MoveTo(Length());
  isCompleting_ = false;
}

void Movement::Kill() {
  if (!IsComplete()) state_ = State::Killed;
  Release();
}

void Movement::Release() {
  if (isReleased_) return;
  // Set before telling, since the handler may call Kill, which leads back here.
  isReleased_ = true;
  Tell(deeds.killed);
  deeds = {};
  waiting.Pass();
}

void Movement::Tell(const Deed& deed) {
  if (!deed.owner) return;
  const Ptr<Handler<>> handler = deed.handler;  // it may replace itself
  if (!Fence([&] { handler->Call(); })) Kill();
}

void EasedMovement::Go(double time, bool) {
  const float share = options.seconds > 0 ? static_cast<float>(time / options.seconds) : 1;
  Show(options.curve.keys.empty() ? Eased(options.ease, share, options.strength) : options.curve.At(share));
}

void SequenceMovement::Add(double at, const Ptr<Movement>& child) {
  child->JoinSequence();
  // Children with equal times keep the order in which they were added.
  const auto place = std::ranges::upper_bound(children_, at, {}, &Child::at);
  children_.insert(place, {at, child});
  // The length of the child is read only here, so its options have to be final by now; an endless
  // child makes the sequence infinite.
  end_ = std::max(end_, at + child->Length());
}

// As long as one of its parts has something to change, it goes on.
bool SequenceMovement::IsAbandoned() const {
  if (Movement::IsAbandoned()) return true;
  return !children_.empty() &&
         std::ranges::all_of(children_, [](const Child& child) { return child.movement->IsAbandoned(); });
}

bool SequenceMovement::Concerns(const Ref<Counted>& target) const {
  return Movement::Concerns(target) ||
         std::ranges::any_of(children_, [&](const Child& child) { return child.movement->Concerns(target); });
}

// Backwards the last one goes first, so that those before it have the last word.
void SequenceMovement::Go(double time, bool isBack) {
  if (isBack) {
    for (const Child& child : children_ | std::views::reverse) {
      // Children that end at or before this time are left at their end.
      if (time < child.at + child.movement->Length()) child.movement->ShowAt(time - child.at);
    }
    return;
  }
  for (std::size_t i = 0; i < children_.size() && !IsOver(); ++i) {
    // The copy holds the child while its handlers run, for they may kill the sequence and so empty
    // the list.
    const Child child = children_[i];
    if (child.at > time + kRounding) break;
    child.movement->MoveTo(time - child.at);
  }
}

void SequenceMovement::RewindParts() {
  // When two children change the same value, the start of the earlier one is put back last and
  // stays.
  for (const Child& child : children_ | std::views::reverse) child.movement->Rewind();
}

void SequenceMovement::Release() {
  // Taken out first, because handlers of the killed children may reach this sequence again.
  const std::vector<Child> children = std::move(children_);
  children_.clear();
  for (const Child& child : children) child.movement->Kill();
  Movement::Release();
}

}  // namespace platform::internal
