#include "city/economy/population.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/map/map.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/objects/player_data.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

int Residents(const EntityData& data) {
  return data.BuildingData ? data.BuildingData->PopulationIncrease.value_or(0) : 0;
}
int Room(const EntityData& data) {
  return data.BuildingData ? data.BuildingData->MaxPopulationIncrease.value_or(0) : 0;
}

bool IsMovedInto(const Entity& entity) {
  const auto* const building = entity.As<BuildingEntity>();
  return building && building->IsBuildingFinished();
}

}  // namespace

Population::Population(const PlayerInfoData& playerInfo) : max(playerInfo.MaxPopulation) {
  Recount();
  const ProfileController& profile = TheProfile();
  profile.EntityController->OnEntityAdd.Add(this, &Population::Recount);
  profile.EventManager->OnBuildingFinished.Add(this, &Population::OnBuildingFinished);
  TheMap().EntityPlaceManager->OnPlaceEntityToWarehouse.Add(this, &Population::OnStored);
  TheEntityActions().EntityEndMoveObservable().Subscribe(this, &Population::OnMoveFinished);
}

// Counted anew at each change, the numbers are those of the next start, whichever way a house came or went.
void Population::Recount() {
  const int before = std::exchange(current, 0);
  currentAndUnfinished = 0;
  for (const Ptr<Entity>& entity : OwnCity().Entities) {
    if (entity->Stored()) continue;
    currentAndUnfinished += Residents(*entity->Data);
    if (IsMovedInto(*entity)) current += Residents(*entity->Data);
  }
  if (current != before) OnCurrentPopulationChange(current);
}

void Population::AddMax(int change) {
  if (change != 0) OnMaxPopulationChange(max += change);
}

void Population::OnMoveFinished(const EntityFinishMoveData& move) {
  if (!move.IsApplied || !move.EntityBehaviour || !move.EntityBehaviour->Entity) return;
  const Entity& entity = *move.EntityBehaviour->Entity;
  if (!entity.As<BuildingEntity>()) return;
  Recount();
  if (move.MoveAction == MoveEntityAction::MovingFromWarehouse && IsMovedInto(entity))
    AddMax(Room(*entity.Data));
}

// One that is still being built has brought no room yet.
void Population::OnStored(Entity& entity) {
  Recount();
  if (IsMovedInto(entity)) AddMax(-Room(*entity.Data));
}

// The room of an earlier form has counted until now.
void Population::OnBuildingFinished(BuildingEntity& building) {
  Recount();
  const std::optional<int> earlier = building.Data->BuildingData->UpgradesFrom;
  AddMax(Room(*building.Data) - (earlier ? Room(TheDataBase().EntitiesDB.Get(*earlier)) : 0));
}

int Population::GetNeedLimit(const EntityData& entityData) {
  const bool housesPeople = entityData.BuildingData && entityData.BuildingData->PopulationIncrease;
  return housesPeople ? Residents(entityData) - Room(entityData) : 0;
}

bool Population::CheckMaxPopulationIsEnoughFor(const EntityData& entityData) const {
  const int need = GetNeedLimit(entityData);
  return need < 1 || max >= need + currentAndUnfinished;
}

bool Population::CheckMaxPopulationIsEnoughFor(const EntityData& entityData, int& needLimit) const {
  const int need = GetNeedLimit(entityData);
  needLimit = need == 0 ? 0 : need + currentAndUnfinished;
  return need == 0 || max >= needLimit;
}

bool Population::CheckPopulationIsEnoughFor(const EntityData& entityData, int& needCount) const {
  needCount = entityData.UnlockData.NeedPopulation.value_or(0);
  return current >= needCount;
}

}  // namespace Ostrel
