/*
 * Keeps a fog over a location until one building is finished, then blows it away. Init creates the
 * fog and, unless the city is a friend's, listens to the building's steps; the finished step
 * starts RemoveCurse, which waits, animates the fog and raises OnNeedRemove. CleanUp may come in
 * the meantime: it clears fog_, which the running task checks.
 */
#include "city/map/expeditions/valley_curse.h"

#include <cmath>

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/surroundings.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/frame.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

constexpr float RemovalDelay = 7, RemovalAnimLength = 10;
constexpr Vector3 blownAway{15, 15, 10};

}  // namespace

void ValleyCurse::Init(SceneObject& parent, bool isFriend) {
  fog_ = ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance,
                                                "Prefabs/Map/MapBackgrounds/valley/valley_curse", &parent);
  // Set for a friend's valley too, though the building is not followed there.
  CurseBuilding = TheDataBase().GetLocationData(LocationData::valley)->ObjectUnlockBuildingMode.value_or(0);
  if (isFriend) return;
  if (const Ptr<Entity> keeper = OwnCity().GetEntityByEntityId(CurseBuilding))
    valleyKeeperEntity = keeper->As<BuildingEntity>();
  if (valleyKeeperEntity) valleyKeeperEntity->OnBuildStepFinished.Add(this, &ValleyCurse::OnBuildingStep);
}

void ValleyCurse::CleanUp() {
  valleyKeeperEntity = nullptr;
  if (const auto fog = std::exchange(fog_, nullptr)) fog->Destroy();
}

void ValleyCurse::OnBuildingStep() {
  if (valleyKeeperEntity && valleyKeeperEntity->IsBuildingFinished()) RemoveCurse().OwnedBy(this);
}

Task<> ValleyCurse::RemoveCurse() {
  co_await Seconds(RemovalDelay);
  for (float time = 0; time < RemovalAnimLength && fog_; co_await NextFrame()) {
    time += FrameStep();
    // A share of the way still left, applied anew each frame, so the steps compound. At 5 of 10
    // seconds it is 1 - cos(45°), about 0.29; past 10 the clamp holds it at 1, which puts the
    // scale at blownAway and alpha at 0.
    const float share = std::clamp(1 - std::cos(time / RemovalAnimLength * kPi / 2), 0.0f, 1.0f);
    fog_->SetLocalScale(fog_->LocalScale() + (blownAway - fog_->LocalScale()) * share);
    for (const Ref<SpriteRenderer>& layer : fog_->FindAllBelow<SpriteRenderer>())
      layer->SetAlpha(layer->GetColor().a * (1 - share));
  }
  if (!fog_) co_return;  // the valley was left
  CleanUp();
  OnNeedRemove();
}

}  // namespace Ostrel
