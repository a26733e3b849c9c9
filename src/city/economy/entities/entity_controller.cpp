#include "city/economy/entities/entity_controller.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/economy/inventory.h"
#include "city/economy/population.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/map_requests.h"
#include "city/profile/profile_controller.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

// The row that this one is turned into.
std::optional<int> UpgradeOf(int entityId) {
  const Ptr<EntityData> data = TheDataBase().GetEntityData(entityId);
  if (!data || !data->BuildingData || !data->BuildingData->Upgrade) return {};
  return data->BuildingData->Upgrade->ToEntityId;
}

bool IsUnderConstruction(const Entity& entity) {
  const auto* const building = entity.As<BuildingEntity>();
  return building && !building->IsBuildingFinished();
}

void BeginConstruction(Entity& entity) {
  if (auto* const building = entity.As<BuildingEntity>()) building->InitBuilding();
}

}  // namespace

// --- Lookups

EntitiesDictionary::List EntityController::EntitiesOnCurLoc() const {
  const Ptr<LocationData>& shown = TheMap().CurrentLocation;
  return Entities.Where([&](const Entity& entity) { return shown && entity.Location == shown->Id; });
}

Ptr<Entity> EntityController::GetEntityByEntityId(int entityId, bool upgrades) const {
  const Ptr<Entity> first = Entities.TryGetFirstOrDefaultEntityById(entityId);
  if (first || !upgrades) return first;
  const std::optional<int> next = UpgradeOf(entityId);
  return next ? GetEntityByEntityId(*next, true) : nullptr;
}

Ptr<Entity> EntityController::GetEntityByUniqueId(int uniqueId) const {
  return Entities.FirstOrDefault([&](const Entity& entity) {
    const auto& shop = entity.Data->ShopData;
    return shop && shop->Unique && shop->UniqueId == uniqueId;
  });
}

Ptr<Entity> EntityController::GetEntityBuildingByType(BuildingType entityType) const {
  const EntitiesDictionary::List found = Entities.Where([&](const Entity& entity) {
    return entity.Data->BuildingData && entity.Data->BuildingData->Type == entityType;
  });
  if (found.size() > 1) {
    Vestra::Report::Error(
        Format("EntityController: GetEntityByType: {} returns more than one entity", ToText(entityType)));
  }
  return found.empty() ? nullptr : found.front();
}

int EntityController::GetEntityCount(ShopPage page, bool finished) const {
  return int(std::ranges::count_if(Entities, [&](const Ptr<Entity>& entity) {
    const std::optional<EntityShopData>& shop = entity->Data->ShopData;
    return shop && shop->ShopPage == page && !(finished && IsUnderConstruction(*entity));
  }));
}

int EntityController::GetEntityCount(int entityId, bool finished, bool upgrades) const {
  const auto counts = [&](const Ptr<Entity>& entity) { return !(finished && IsUnderConstruction(*entity)); };
  const int count = int(std::ranges::count_if(Entities.GetEntitiesById(entityId), counts));
  const std::optional<int> next = upgrades ? UpgradeOf(entityId) : std::nullopt;
  return next ? count + GetEntityCount(*next, finished, true) : count;
}

int EntityController::GetEntityCountIncludingItems(int entityId, bool upgrades) const {
  const std::optional<int> item = TheDataBase().ItemsDB->GetItemWithEntity(entityId);
  const int asItems = item ? TheInventory().GetItemCount(*item) : 0;
  return GetEntityCount(entityId, false, upgrades) + asItems;
}

int EntityController::CountEntitiesAtWarehouse(int entityId) const {
  const auto isStored = [](const Ptr<Entity>& entity) { return entity->Stored(); };
  return int(std::ranges::count_if(Entities.GetEntitiesById(entityId), isStored)) +
         CountEntitiesAtInventory(entityId);
}

int EntityController::CountEntitiesAtInventory(int entityId) const {
  int count = 0;
  for (const ItemContainer& item : TheInventory().GetItemsByType(ItemType::ExteriorItem)) {
    if (item.Data->EntityId == entityId) count += item.Count;
  }
  return count;
}

// --- Changes

void EntityController::AddEntity(Entity& entity) {
  if (Entities.HasEntityWithSceneId(entity.SceneId)) return;
  Entities.Add(entity);
  TheProfile().SceneIDGenerator->Check(entity.SceneId);
  entity.OnDestroyEventView.Add(this, [this](Entity& unseen) { OnEntityRemove(unseen); });
}

void EntityController::DestroyEntity(Entity& entity) {
  entity.IsometricData->CancelAction();  // later it would put the entity back onto its cells
  Entities.RemoveBySceneId(entity.SceneId);
  // The cells of one that is stored or stands elsewhere belong to others.
  Map& map = TheMap();
  if (map.Grid->GetEntity(entity.IsometricData->Position()) == &entity) map.RemoveFromMap(entity);
  entity.Destroy();
  OnEntityRemoved(entity);
}

void EntityController::ApplyBuild(Entity& entity) {
  AddEntity(entity);
  TheMap().EntityPlaceManager->PlaceEntity(entity);
  OnEntityAdd(entity);
}

void EntityController::ApplyBuildToWarehouse(Entity& entity, bool initBuilding) {
  AddEntity(entity);
  if (initBuilding) BeginConstruction(entity);
  TheMap().EntityPlaceManager->PlaceEntityFromShopToWarehouse(entity);
  OnEntityAdd(entity);
}

void EntityController::ApplyBuildFromWarehouse(Entity& entity) {
  if (!entity.Stored()) return Vestra::Report::Error(Format("Entity {} not in Warehouse!", entity.Id()));
  entity.SetStored(false);
  if (entity.IsometricData->Action == MoveEntityAction::FromItem) AddEntity(entity);
  TheMap().EntityPlaceManager->PlaceEntity(entity, true);
}

void EntityController::UpgradeEntity(int sceneId) {
  Entity& old = *Entities.TryGetEntityBySceneId(sceneId);
  const std::optional<int> next = UpgradeOf(old.Id());
  if (!next) Raise("{} has no upgrade", old.ToString());
  old.IsometricData->CancelAction();  // the new one stands where the old one stood, not where it is held
  // Its rent may have ripened while the player was making up his mind, and then it may have caught fire.
  if (auto* const building = old.As<BuildingEntity>()) {
    building->DisasterEndBySelf();
    if (building->IsIn(EntityStateType::Loot)) building->Loot();
  }
  Entity& upgraded = *Entity::CreateEntity(*next, old);
  NetworkController::Instance->SendRequest(NetworkRequests::UpgradeBuildingRequest(sceneId, *next));

  DestroyEntity(old);
  AddEntity(upgraded);
  const Ptr<LocationData>& shown = TheMap().CurrentLocation;
  if (!upgraded.Stored() && shown && upgraded.Location == shown->Id) {
    TheMap().EntityPlaceManager->PlaceEntity(upgraded);
    if (auto* const house = upgraded.As<SimpleEntity>()) house->UpdateBonus();
  }
  BeginConstruction(upgraded);
  TheProfile().Population->Recount();
}

Stream<Ref<Entity>> EntityController::EntityAddObservable() {
  return Stream<Ref<Entity>>::Make([city = Ref(*this)](Receiver<Ref<Entity>>& to) {
    if (!city) return to.Complete();
    city->OnEntityAdd.Add(to, [to = &to](Entity& entity) { to->Next(entity); });
  });
}

EntityController& OwnCity() { return *ProfileController::Instance->EntityController; }

}  // namespace Ostrel
