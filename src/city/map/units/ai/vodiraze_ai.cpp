/*
 * Steers a unit that keeps off cells held by cars, breaks into antics and sends others fleeing.
 * Decide picks a direction, may put an interaction in place of the requested stop, and hands both
 * to Move with the cell locker. An antic's callback can scare everybody near, and the end of an
 * animation or an interruption puts the toys away. Spawn has to find the behaviour first, because
 * decisions and toys use it unchecked. Update and the tickle both end a sleep through sleepTime
 * and the animator's flag.
 */
#include "city/map/units/ai/vodiraze_ai.h"

#include <algorithm>

#include "city/entities/entity.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/map.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/ai/cell_lockers.h"
#include "city/map/units/model_units.h"
#include "core/helpers/debug.h"
#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/object/random.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using namespace Streets;
using Vestra::Vector2i;

namespace {

constexpr float kMonsterSpeed = 2;
constexpr float kSleepSeconds = 100;
constexpr int kDecisionsBetweenAntics = 5;
constexpr int kBakery = 39;

constexpr float kScareRadius = 12;
constexpr int kFlightDecisions = 20;
constexpr float kFlightHaste = 3;

enum class AnticKind { Scary, Harmless, WithButterfly, WithPlane, Nap };
struct Antic {
  float upTo;  // of a number drawn between 0 and 1
  const char* animation;
  AnticKind kind;
};
// The bounds are running totals and must ascend, as the binary search in PickAntic needs. A draw
// of .05 is past .03 and below .08, so it picks Searching; one of .12 or more picks nothing.
constexpr Antic kAntics[] = {
    {.0075f, "Aping2", AnticKind::Scary},     {.015f, "Aping3", AnticKind::Scary},
    {.0225f, "Aping4", AnticKind::Scary},     {.03f, "Aping", AnticKind::Scary},
    {.08f, "Searching", AnticKind::Harmless}, {.09f, "Butterfly", AnticKind::WithButterfly},
    {.11f, "Airplane", AnticKind::WithPlane}, {.12f, "Sleep", AnticKind::Nap},
};

[[noreturn]] void RaiseMissingAtInterrupt(std::string_view what) {
  Raise(" PathMapAIVodiraze: OnInterrupt() : {} == null", what);
}

}  // namespace

PathMapAIVodiraze::PathMapAIVodiraze() : locker(New<GodzillaCellLocker>(*map)) {}

void PathMapAIVodiraze::Destroy() {
  PathMapAIPedestrian::Destroy();
  locker->Dispose();
}

void PathMapAIVodiraze::Spawn(bool) {
  kidBehaviour = dynamic_cast<VodirazeBehaviour*>(behaviour.Get());
  if (!kidBehaviour) {
    Raise("attempt to Spawn vodiraze with wrong behaviour. Behavior name: {}", behaviour->Object().Name());
  }
  auto& pressed = kidBehaviour->InputHandler()->OnDown;
  // Taken off before it is added, so that spawning again does not leave two subscriptions.
  pressed.Remove(this, &PathMapAIVodiraze::OnVodirazeTickled);
  pressed.Add(this, &PathMapAIVodiraze::OnVodirazeTickled);

  // The base finds a place when there is no preferred entity or its building cannot be used.
  if (!PreferredEntity || !TrySpawnFromBuilding(*PreferredEntity)) PathMapAIPedestrian::Spawn(false);
  // Comes last, so that a speed set during the spawning does not stay.
  maxSpeed = kMonsterSpeed;
}

UnitProcess PathMapAIVodiraze::FadeIn() {
  return PlayCustomAnim("Appear", AnimType::Anim, {this, &PathMapAIVodiraze::DoScarePeople});
}

void PathMapAIVodiraze::Update() {
  PathMapAIPedestrian::Update();
  Animator& animator = *behaviour->UnitAnimator();
  // The walk keeps pace with the ground covered: speed 2 plays it at 1, and below speed 1 it stays
  // at .5. Other animations play at 1.
  animator.SetSpeed(animator.IsIn("Walk") ? std::max(.5f, curSpeed() / 2) : 1);
  // Cut off at exactly 0, which the comparison below relies on.
  sleepTime = std::max(0.f, sleepTime - FrameStep());
  if (sleepTime == 0) animator.SetFlag("Sleep", false);
}

// --- Decisions

UnitProcess PathMapAIVodiraze::Decide(UnitProcess requestStop) {
  if (HasWalkedIn()) return Despawn();

  Directions allowed = WaysWithoutCars();
  // Counts the decisions that get this far. From 100, the hundredth leaves 0 and the next one is
  // the first to be tired.
  const bool isTired = --runForCells < 0;
  // A tired one takes a door if one is among the allowed ways; otherwise it walks on and looks
  // again at the next decision.
  if (const Directions home = allowed & Here().Doors(); isTired && home != 0) allowed = home;
  const int turn = GetTurnDirection(allowed);
  if (turn == NOWHERE_TO_GO) return Despawn();

  const int direction = Turned(moveDirection(), turn);
  // During the cooldown a requested stop goes through untouched. After it an interaction replaces
  // the stop, and either of them starts the cooldown anew, since it is requestStop that is tested.
  if (interactionCooldown <= 0) {
    if (UnitProcess interaction = PickInteraction(direction)) requestStop = std::move(interaction);
    if (requestStop) interactionCooldown = kDecisionsBetweenAntics;
  }
  return Move(direction, locker, std::move(requestStop));
}

Directions PathMapAIVodiraze::WaysWithoutCars() const {
  const PathValue here = Here();
  // Roads count as ways too, so the loop below has to strike out the neighbouring cells that a car
  // holds.
  Directions ways = here.Pavements() | here.Of(PATHVAR_PEDESTRIAN_ROAD_ASIDE) |
                    here.Unblocked(PATHVAR_PEDESTRIAN_WALK_AROUND) | here.Unblocked(PATHVAR_CAR);
  for (int direction = 0; direction < kDirections; ++direction) {
    if (map->GetReservation(position() + DeltaPos[direction]) == PathMap::kHeldByCar)
      ways &= ~Only(direction);
  }
  return ways;
}

// The bakery goes before somebody in its way, and he before a whim.
UnitProcess PathMapAIVodiraze::PickInteraction(int direction) {
  const Ref<PathMapAI> ahead = map->GetInteraction(position() + DeltaPos[direction]);
  // This happens at once, even if the bakery then decides which animation is played.
  if (ahead) ScarePerson(*ahead);

  // Looks three cells to the side of the walk: from (10, 10) it tests (7, 10) when going along y,
  // and (10, 7) when going along x.
  const Vector2i aside = Has(YP | YN, direction) ? Vector2i(-3, 0) : Vector2i(0, -3);
  if (Here().Doors() != 0 && TestForBakery(position() + aside)) {
    return PlayCustomAnim("Donut", AnimType::Trigger);
  }
  return ahead ? PlayCustomAnim("Communicate", AnimType::Trigger) : PickAntic();
}

UnitProcess PathMapAIVodiraze::PickAntic() {
  const Antic* const antic = std::ranges::upper_bound(kAntics, RandomShare(), {}, &Antic::upTo);
  // An empty process makes Decide keep the stop that it was given.
  if (antic == std::end(kAntics)) return {};

  Vestra::Callback<> middle;
  switch (antic->kind) {
    case AnticKind::Nap:
      return Sleep();
    case AnticKind::Scary:
      middle = {this, &PathMapAIVodiraze::DoScarePeople};
      break;
    case AnticKind::WithButterfly:
      // The toys come out now, while the process returned below begins when the stack runs it.
      kidBehaviour->Butterfly->SetActive(true);
      kidBehaviour->ButterflyAnimator->Play("fly");
      break;
    case AnticKind::WithPlane:
      kidBehaviour->Plane->SetActive(true);
      break;
    case AnticKind::Harmless:
      break;
  }
  return PlayCustomAnim(antic->animation, AnimType::Trigger, std::move(middle));
}

// The time begins when it lies down: woken before that, it would wait for an end that never comes.
UnitProcess PathMapAIVodiraze::Sleep() {
  sleepTime = kSleepSeconds;
  co_yield PlayCustomAnim("Sleep", AnimType::Condition);
}

// Zeroing the time alone would wake it at the next Update; clearing the flag here does so at once.
void PathMapAIVodiraze::OnVodirazeTickled() {
  sleepTime = 0;
  behaviour->UnitAnimator()->SetFlag("Sleep", false);
}

bool PathMapAIVodiraze::TestForBakery(Vector2i pos) const {
  const Ref<Entity> entity = TheMap().Grid->GetEntityByPositionInfo(pos);
  return entity && entity->Id() == kBakery;
}

// --- Scaring

void PathMapAIVodiraze::DoScarePeople() {
  for (const Ref<PathMapAI>& ai : all()) {
    if (ai == this || !ai->free()) continue;
    // Compares squares and so needs no root: an offset of (7, 9) gives 130, within 144, while (9,
    // 9) gives 162 and is left in peace.
    if ((ai->position() - position()).sqrMagnitude() <= kScareRadius * kScareRadius) ScarePerson(*ai);
  }
}

// He runs away, and into the first door that he passes.
void PathMapAIVodiraze::ScarePerson(PathMapAI& ai) {
  // The vector leads from the monster to the other, so it points away from the monster.
  ai.TryTurnToDirection(CalcDirectionFromVector(ai.position() - position()));
  // Units of other kinds just turn and hurry.
  if (auto* const pedestrian = dynamic_cast<PathMapAIPedestrian*>(&ai)) pedestrian->enterBuildingChance = 1;
  ai.StartCustomBehaviour(TemporaryBehaviours::MoveFasterFor(ai, kFlightDecisions, kFlightHaste));
}

// --- Animations

void PathMapAIVodiraze::OnAnimationComplete() {
  PathMapAIPedestrian::OnAnimationComplete();
  PutToysAway();
}

void PathMapAIVodiraze::OnInterrupt() {
  if (!behaviour) RaiseMissingAtInterrupt("behaviour");
  if (!behaviour->UnitAnimator()) RaiseMissingAtInterrupt("behaviour.UnitAnimator");
  // The checks above come first, so a missing behaviour or animator raises even when nothing was
  // interrupted.
  if (!IsInterrupted()) return;
  PathMapAIPedestrian::OnInterrupt();

  if (!kidBehaviour) {
    // Without the behaviour there are no toys to put away: a debug build raises, another returns
    // quietly.
    if (Vestra::Debug::isDebugBuild) RaiseMissingAtInterrupt("kidBehaviour");
    return;
  }
  if (!kidBehaviour->Butterfly) RaiseMissingAtInterrupt("kidBehaviour.Butterfly");
  if (!kidBehaviour->Plane) RaiseMissingAtInterrupt("kidBehaviour.Plane");
  PutToysAway();
}

void PathMapAIVodiraze::PutToysAway() {
  kidBehaviour->Butterfly->SetActive(false);
  kidBehaviour->Plane->SetActive(false);
}

}  // namespace Ostrel
