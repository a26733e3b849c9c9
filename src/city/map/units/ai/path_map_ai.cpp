/*
 * Runs the life of a unit as nested processes that Update advances once a frame. MainLoop spawns
 * the unit, then plays either a waiting custom behaviour or the next decision of the derived
 * class. Decisions are built from Move, which carries the unit from position_ to nextPosition_
 * while moveProgress goes from 0 to 1. A respawn or SetPosition changes the place and breaks off
 * the processes under way.
 */
#include "city/map/units/ai/path_map_ai.h"

#include <algorithm>
#include <cstdlib>

#include "city/map/map.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/ai/cell_lockers.h"
#include "city/map/units/unit_behaviour_base.h"
#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;
using namespace Streets;
using Vestra::Vector2i;

namespace {

constexpr float kAcceleration = 3;    // cells a second, each second
constexpr float kHaltAt = .45f;       // of a step: just before the border of the next cell
constexpr float kPatience = 8;        // seconds, until one who waits tries somewhere else
constexpr float kLongestFrame = .1f;  // a hitch must not carry anybody past the halt
constexpr float kWhimPerSide = .05f;

std::vector<Ref<PathMapAI>>& LivingAIs() {
  static std::vector<Ref<PathMapAI>> living;
  return living;
}

}  // namespace

const std::vector<Ref<PathMapAI>>& PathMapAI::all() { return LivingAIs(); }

// MainLoop uses the behaviour that Init sets, so Init has to come before the first Update.
PathMapAI::PathMapAI() : map(TheMap().PathMap) { processStack.Push(MainLoop()); }

void PathMapAI::Init(UnitBehaviourBase& unit) {
  behaviour = unit;
  unit.OnAnimationComplete.Add(this, &PathMapAI::OnAnimationComplete);
  unit.OnAnimationMiddle.Add(this, &PathMapAI::OnAnimationMiddle);
  unit.OnInterrupt.Add(this, &PathMapAI::OnInterrupt);
  LivingAIs().emplace_back(this);
}

void PathMapAI::Update() {
  unspentTime = std::min(FrameStep(), kLongestFrame);
  processStack.Advance();
}

void PathMapAI::Destroy() {
  Untie();
  std::erase(LivingAIs(), this);
  processStack.Clear();
  map->ClearInteraction(nextPosition_, *this);
}

UnitProcess PathMapAI::MainLoop() {
  Spawn(initialSpawn);
  if (processStack.IsEmpty()) co_return;  // it has found no place
  if (!initialSpawn) co_yield FadeIn();
  initialSpawn = false;

  while (true) {
    if (customBehaviour) {
      // The process is moved out when it starts, so this flag keeps free() false while it runs. A
      // behaviour set meanwhile is dropped by the reset below; ask free() first.
      isInCustomBehaviour = true;
      co_yield std::move(customBehaviour);
      isInCustomBehaviour = false;
      customBehaviour = {};
    } else {
      if (interactionCooldown > 0) --interactionCooldown;
      co_yield Decide({});
    }
  }
}

// Clears the marks of a custom behaviour as well, so that free() does not stay false for one that
// was broken off. One that has not begun is dropped too.
void PathMapAI::Break() {
  processStack.Break();
  isInCustomBehaviour = false;
  customBehaviour = {};
}

// --- Coming and going

void PathMapAI::SpawnAtPos(Vector2i pos, int direction) {
  prevPosition_ = position_ = pos + map->Indent();
  moveDirection_ = direction;
  wantedTurn = MOVE_FORWARD;
  moveProgress = 0;
  behaviour->CellChanged(position_, direction);
  behaviour->OnSpawn(position_);
}

void PathMapAI::SetPosition(Vector2i pos, int direction) {
  SpawnAtPos(pos, direction);
  Break();
}

UnitProcess PathMapAI::FadeIn() { return behaviour->OnFadeIn(); }
UnitProcess PathMapAI::FadeOut() { return behaviour->OnFadeOut(); }

UnitProcess PathMapAI::Respawn() {
  co_yield FadeOut();
  Spawn(false);
  Break();
  co_yield FadeIn();
}

UnitProcess PathMapAI::Despawn() {
  co_yield FadeOut();
  behaviour->Despawn();
}

// --- Steps

UnitProcess PathMapAI::Move(int direction, Ptr<ICellLocker> cellLocker, UnitProcess requestStop) {
  BeginStep(direction);
  // An empty pointer means that the cell is won or none was needed. The reservation itself lasts
  // until the locker's owner gives it back.
  const auto tryToLock = [&] {
    if (cellLocker && cellLocker->Lock(nextPosition_)) cellLocker = nullptr;
  };
  tryToLock();

  for (float waited = 0;; co_yield UnitProcess::Wait()) {
    // A frame in which one step ends and the next begins counts once.
    const float seconds = std::exchange(unspentTime, 0);
    if (!cellLocker && !requestStop) {
      curSpeed_ = MoveTowards(curSpeed_, maxSpeed, kAcceleration * seconds);
    } else if (waited += seconds; waited >= kPatience) {
      co_yield Respawn();
      co_return;
    } else {
      const bool halts = moveProgress >= kHaltAt;
      // Speed falls with the way left to the middle: half of maxSpeed at .25, a tenth just before
      // .45. It would only creep towards .5, hence the cut to 0 at kHaltAt. With frames of at most
      // .1 seconds, nobody overshoots the middle as long as maxSpeed stays below 5.
      curSpeed_ = halts ? 0 : (1 - 2 * moveProgress) * maxSpeed;
      if (halts && requestStop) co_yield std::move(requestStop);
      tryToLock();
    }
    if (AdvanceStep(seconds)) co_return;
  }
}

void PathMapAI::BeginStep(int direction) {
  moveDirection_ = direction;
  // nextPosition_ still names the end of the previous step, or after a spawn that of the step
  // broken off, so the old entry must go before the new cell is set.
  map->ClearInteraction(nextPosition_, *this);
  nextPosition_ = position_ + DeltaPos[direction];
  map->SetInteraction(nextPosition_, *this);
  behaviour->CellChanged(nextPosition_, direction);
}

// True at the end of the step; what goes beyond it belongs to the next.
bool PathMapAI::AdvanceStep(float seconds) {
  // At .97, a gain of .06 ends the step and leaves .03 for the next. One call can finish only one
  // step.
  moveProgress += curSpeed_ * seconds;
  if (moveProgress < 1) return false;
  moveProgress -= 1;
  prevPosition_ = std::exchange(position_, nextPosition_);
  return true;
}

PathMapAI::PrecisePosition PathMapAI::GetPrecisePosition() const {
  // After a spawn nextPosition_ is out of date, but with moveProgress at 0 it has no weight.
  const Vector2 between = Lerp(position_.ToVector2(), nextPosition_.ToVector2(), moveProgress);
  return {between + map->CenterShift(), customAnim ? 0 : moveProgress};
}

PathValue PathMapAI::Here() const { return (*map)[position_]; }

// --- Turns

int PathMapAI::GetTurnDirection(Directions allowed) {
  const auto may = [&](int turn) { return Has(allowed, Turned(moveDirection_, turn)); };

  const float whim = RandomShare();
  if (whim < 2 * kWhimPerSide) wantedTurn = whim < kWhimPerSide ? TURN_LEFT : TURN_RIGHT;

  // A wish that is not allowed here is kept for later decisions; one that is fulfilled gives way
  // to straight on.
  if (may(wantedTurn)) return std::exchange(wantedTurn, MOVE_FORWARD);
  if (may(MOVE_FORWARD)) return MOVE_FORWARD;
  if (may(TURN_RIGHT) || may(TURN_LEFT)) {
    const bool goesRight = may(TURN_RIGHT) && (!may(TURN_LEFT) || RandomShare() < .5f);
    // Heading +x with only +y and -x allowed, it turns right and then wants left, which leads back
    // to +x.
    wantedTurn = goesRight ? TURN_LEFT : TURN_RIGHT;  // to get back on its old course
    return goesRight ? TURN_RIGHT : TURN_LEFT;
  }
  if (!may(TURN_BACK)) return NOWHERE_TO_GO;
  wantedTurn = Turned(0, -wantedTurn);  // right and left change places
  return TURN_BACK;
}

// Heading +y (1) and wanting +x (0) gives -1 & 3 = 3, a left turn. A whim may still replace the
// wish.
void PathMapAI::TryTurnToDirection(int direction) { wantedTurn = Turned(direction, -moveDirection_); }

// Ties go to y: (2,2) gives +y, and the zero vector -y.
int PathMapAI::CalcDirectionFromVector(Vector2i vec) {
  if (std::abs(vec.x) > std::abs(vec.y)) return vec.x > 0 ? DIR_XP : DIR_XN;
  return vec.y > 0 ? DIR_YP : DIR_YN;
}

// --- Animations

UnitProcess PathMapAI::PlayCustomAnim(std::string anim, AnimType type, Vestra::Callback<> middleAction) {
  currentMiddleAction = std::move(middleAction);
  customAnim = animInProgress = true;
  // Also runs when the process is broken off; otherwise the unit would stay on picture 0.
  const Finally over([&] { customAnim = false; });

  const Ref<Animator> animator = behaviour->UnitAnimator();
  if (type == AnimType::Anim) animator->Play(anim);
  if (type == AnimType::Condition) animator->SetFlag(anim, true);
  if (type == AnimType::Trigger) animator->SetTrigger(anim);
  while (animInProgress) co_yield UnitProcess::Wait();
}

void PathMapAI::OnAnimationComplete() { animInProgress = false; }

bool PathMapAI::IsInterrupted() const { return behaviour->UnitAnimator()->IsIn("Interruptor"); }

void PathMapAI::OnInterrupt() {
  if (IsInterrupted()) customAnim = animInProgress = false;
}

// A respawn breaks it off, and has chosen a new speed by then.
UnitProcess TemporaryBehaviours::MoveFasterFor(PathMapAI& ai, int cycles, float speedModifier) {
  const float usual = std::exchange(ai.maxSpeed, ai.maxSpeed * speedModifier);
  // A cycle is a whole decision, which may take several steps.
  for (int i = 0; i < cycles; ++i) co_yield ai.Decide({});
  ai.maxSpeed = usual;
}

}  // namespace Ostrel
