/*
 * Shows units that consist of one sprite. Show asks the AI for place and progress, and the
 * progress picks a picture from the current series. A car keeps one series, while a pedestrian
 * changes series and mirroring with his direction. When he is switched off, a coroutine plays his
 * idle pictures instead.
 */
#include "city/map/units/sprite_units.h"

#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "city/map/units/ai/car_ai.h"
#include "city/map/units/ai/pedestrian_ai.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/frame.h"
#include "platform/loop/task.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using namespace Streets;

DESCRIBE(UnitBehaviourBase2D) { BASE(UnitBehaviourBase); }
DESCRIBE(UnitBehaviourBase2D::AnimPair) { FIELDS(NorthMaterial, SouthMaterial, North, South, Idle); }
DESCRIBE(CarBehaviour) {
  BASE(UnitBehaviourBase2D);
  FIELDS(RotationAnim);
}
DESCRIBE(PedestrianBehaviour) {
  BASE(UnitBehaviourBase2D);
  FIELDS(Walk, allowCrossingRoad, allowEnteringBuildings, allowOffRoadMovement);
}

void UnitBehaviourBase2D::OnWake() {
  spriteRenderer = Object().Find<SpriteRenderer>();
  // Filled before the base wakes, so that its OnWake already finds the sprite there.
  Renderers = {spriteRenderer};
  UnitBehaviourBase::OnWake();
}

void UnitBehaviourBase2D::Show() {
  const float progress = SetPosAndSort();
  // Without pictures the sprite stays as it is, though the unit has still been moved.
  if (currentAnim && !currentAnim->IsEmpty()) spriteRenderer->SetSprite(currentAnim->At(progress));
}

float UnitBehaviourBase2D::SetPosAndSort() {
  const auto [position, progress] = AI->GetPrecisePosition();
  spriteRenderer->SetSortingOrder(MapSortingData::GetSimpleSortingOrder(position));
  Object().SetPosition(MapUtils::MakePixelsFromFloatIsometric(position, false));
  return progress;
}

void UnitBehaviourBase2D::SetAlpha(float alpha) { spriteRenderer->SetColor(Color::White.WithAlpha(alpha)); }

void UnitBehaviourBase2D::SetCurrentAnim(const AnimPair& animation, int direction) {
  // Two series serve four directions: YN shows North, XN North mirrored, YP South and XP South
  // mirrored.
  const bool looksAway = Has(XN | YN, direction);
  // Keeps a pointer, so the pair must outlive its use here; Walk is a field of the unit.
  currentAnim = looksAway ? &animation.North : &animation.South;
  spriteRenderer->SetFlipped(Has(XP | XN, direction));
  if (const Ptr<Material>& material = looksAway ? animation.NorthMaterial : animation.SouthMaterial) {
    spriteRenderer->SetSharedMaterial(material);
  }
}

Ptr<PathMapAI> CarBehaviour::CreateAI() {
  currentAnim = &RotationAnim;
  return New<PathMapAICar>();
}

Ptr<PathMapAI> PedestrianBehaviour::CreateAI() {
  const auto ai = New<PathMapAIPedestrian>();
  ai->allowCrossingRoad = allowCrossingRoad;
  ai->allowEnteringBuildings = allowEnteringBuildings;
  ai->allowOffRoadMovement = allowOffRoadMovement;
  return ai;
}

void PedestrianBehaviour::SetAllowEnteringBuildings(bool value) {
  allowEnteringBuildings = value;
  // The field serves an AI made later, this line the present one. The cast relies on CreateAI
  // making that type.
  if (AI) static_cast<PathMapAIPedestrian&>(*AI).allowEnteringBuildings = value;
}

void PedestrianBehaviour::SetEnabled(bool value) {
  if (!AI) return;
  UnitBehaviourBase2D::SetEnabled(value);
  // Sets place and sorting without choosing a picture, which Show would do.
  SetPosAndSort();
  // Stopped before another begins, or two would set the same sprite.
  if (idleAnimCoroutine) idleAnimCoroutine->Stop();
  // The check for pictures also keeps PlayIdleAnim from dividing by a length of 0.
  if (!value && !Walk.Idle.IsEmpty()) idleAnimCoroutine = PlayIdleAnim().OwnedBy(this);
}

Task<> PedestrianBehaviour::PlayIdleAnim() {
  constexpr float kFramesPerSecond = 25;
  // 50 pictures last 2 s, so a frame of .02 s adds .01 to the progress.
  const float length = float(Walk.Idle.Count()) / kFramesPerSecond;
  for (float progress = 0;; progress += FrameStep() / length) {
    if (progress >= 1) progress = 0;
    spriteRenderer->SetSprite(Walk.Idle.At(progress));
    co_await EndOfFrame();
  }
}

}  // namespace Ostrel
