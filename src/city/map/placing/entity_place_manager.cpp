#include "city/map/placing/entity_place_manager.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/settings_tables.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/economy/population.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/decor_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/isometric_data_kinds.h"
#include "city/entities/surroundings.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_finder.h"
#include "city/net/requests/map_requests.h"
#include "city/profile/award_controller.h"
#include "city/windows/widgets/map_award_element.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "core/time/time_manager.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using Vestra::Vector2i;

namespace {

constexpr int kWalkOffWhenFinished[] = {3013, 3014};  // the saucer and the monster

Vector2i ScreenCenterCell() { return TheCamera().IsometricPosition(); }

bool IsConnectedPiece(const Entity& entity) { return entity.Data->MapData.SmartConnectionId.has_value(); }

Ref<Entity> FindStored(int entityId, const Entity* except = nullptr) {
  for (const auto& entity : OwnCity().Entities) {
    if (entity->Stored() && entity->Id() == entityId && entity.Get() != except) return entity;
  }
  return {};
}

// The player was faster than its flight to the warehouse. Its old view must not hear of what comes now.
void TurnBack(Entity& entity) {
  const Ptr<EntityBehaviour> flying = entity.EntityBehaviour;
  entity.DestroyView();
  flying->Untie();
}

void MoveToTarget(Entity& entity) {
  if (auto* special = dynamic_cast<SpecZoneIsometricData*>(entity.IsometricData.Get()))
    special->MoveToTarget();
}

bool HavePopulationSpaceForBuild(const EntityData& entityData) {
  if (!entityData.BuildingData || TheProfile().Population->CheckMaxPopulationIsEnoughFor(entityData))
    return true;
  TheWindows().OpenWindowOnTop("Prefabs/UI/Windows/PopulationWindow", true);
  return false;
}

// The handler hears whether the entity's action was applied; only of the next end.
template <class Handler>
void WhenActionEnds(Entity& entity, Counted& owner, Handler handler) {
  entity.IsometricData->MoveFinishObservable()
      .First()
      .Map([](MoveFinishEvent end) { return end.IsApplied; })
      .Subscribe(owner, std::move(handler));
}

}  // namespace

EntityPlaceShopOffer::EntityPlaceShopOffer(Ostrel::EntityData& entityData) : data_(entityData) {}

Resources EntityPlaceShopOffer::Price() const {
  return data_->ShopData ? data_->ShopData->Price.value_or(Resources()) : Resources();
}

void EntityPlaceShopOffer::Buy(Entity& entity, OnBought callback) {
  Send(NetworkRequests::BuyEntityRequest(
      entity.OnMap(), {TheProfile(), [callback](int sceneId, const std::optional<Resources>& awards) {
                         callback(sceneId, awards.value_or(Resources()));
                       }}));
}

EntityPlaceManager::EntityPlaceManager(Map& map)
    : EntityPlaceFinder(New<Ostrel::EntityPlaceFinder>(map)), map(map) {}

std::optional<Resources> EntityPlaceManager::CurrentPrice() const {
  return shopOffer ? std::optional(shopOffer->Price()) : std::nullopt;
}

// --- Into the player's hand

Ptr<Entity> EntityPlaceManager::CreateEntity(int entityId, Vector2i position, Direction direction,
                                             bool stored) const {
  return Entity::CreateEntity({.Location = map->CurrentLocation->Id,
                               .Position = position,
                               .Direction = direction,
                               .SceneId = TheProfile().SceneIDGenerator->GetNew(),
                               .EntityId = entityId,
                               .Stored = stored});
}

EntityBehaviour& EntityPlaceManager::CreateNewBehaviour(Entity& entity, MoveEntityAction action, bool visible,
                                                        bool subLocation) const {
  const Ptr<Template> original =
      ResourcesManager::Instance->LoadAsset<Template>(EntityBehaviour::Template, true);
  EntityBehaviour& behaviour = *Instantiate(*original, &map->Object()).Find<EntityBehaviour>();
  behaviour.Initialize(entity, action, visible, subLocation);
  return behaviour;
}

EntityBehaviour& EntityPlaceManager::InitNewBehaviour(Entity& entity) {
  return CreateNewBehaviour(entity, MoveEntityAction::None);
}

// It appears at a free place near its own, and the camera goes there. From out in the forest that is back to
// the town.
EntityBehaviour& EntityPlaceManager::HandOver(Entity& entity, MoveEntityAction action) {
  Vector2i place = EntityPlaceFinder->Search(entity, entity.IsometricData->Position());
  if (!map->CanBePlacedHere(entity, place)) {
    entity.IsometricData->SetPosition(EntityPlaceFinder->NearestFree(entity, place));
    place = EntityPlaceFinder->Search(entity, entity.IsometricData->Position());
  }
  placeFinderMethod(entity, place);
  entity.IsometricData->MoveWithCam(place);
  currentBehaviourUnderAction = CreateNewBehaviour(entity, action);
  return *currentBehaviourUnderAction;
}

void EntityPlaceManager::CheckCurrentAction() {
  const Ref<EntityBehaviour> current = std::exchange(currentBehaviourUnderAction, nullptr);
  if (current && !current->Object().IsDoomed()) current->Entity->IsometricData->CancelAction();
}

// Once this one has been put down, the next is picked up beside it.
void EntityPlaceManager::AddRemainBuildActions(Entity& entity, Vestra::Callback<> next) {
  WhenActionEnds(entity, *this, [finder = EntityPlaceFinder, entity = Ref(entity), next](bool applied) {
    if (!applied) return;
    finder->SetPos(entity->IsometricData->Position());
    TheCamera().ScrollCameraTo(entity->IsometricData->Position(), 0);
    next();
  });
}

void EntityPlaceManager::ForgetOfferAfter(Entity& entity) {
  entity.IsometricData->MoveFinishObservable().First().Subscribe(this, [this] { shopOffer = nullptr; });
}

void EntityPlaceManager::PlaceEntityFromShop(EntityData& entityData) {
  PlaceEntityFromShop(New<EntityPlaceShopOffer>(entityData));
}

void EntityPlaceManager::PlaceEntityFromShop(Ptr<IEntityPlaceShopOffer> offer) {
  CheckCurrentAction();
  const EntityData& data = offer->EntityData();
  Direction direction = Direction::se;
  rotationFinderMethod(direction);
  const Ptr<Entity> entity = CreateEntity(data.Id, ScreenCenterCell(), direction, false);
  if (!entity) return;
  if (map->IsExpedition()) {
    BuyIntoWarehouse(entity, offer).OwnedBy(this);
    return;
  }
  shopOffer = offer;
  ForgetOfferAfter(*entity);
  OnPlaceEntityFromShop(HandOver(*entity, MoveEntityAction::Placing), offer->Type());
  const bool comesInSeries = data.Type == EntityType::Decor && !(data.ShopData && data.ShopData->Unique) &&
                             !offer->IsLimited() && !IsConnectedPiece(*entity);
  const auto next = [this, offer] {
    if (!TheWindows().IsAnyWindowInQueueOrOpen()) PlaceEntityFromShop(offer);  // it would come between them
  };
  if (comesInSeries) AddRemainBuildActions(*entity, {this, next});
  MoveToTarget(*entity);
}

// Nothing is built on an expedition.
Task<> EntityPlaceManager::BuyIntoWarehouse(Ptr<Entity> entity, Ptr<IEntityPlaceShopOffer> offer) {
  if (!co_await PayInShop(offer->Price(), offer->Ends())) co_return;
  offer->Buy(*entity, {});
  OwnCity().ApplyBuildToWarehouse(*entity, true);
  const std::optional<int> itemId = TheDataBase().ItemsDB->GetItemWithEntity(entity->Id());
  if (!itemId) co_return;
  TheWindows().OpenWindowOnTop(RewardWindow::PromotionData(
      {New<ItemResource>(*itemId, 1)}, {.SubtitleText = LocParams{"#BINGO_TUTORIAL_6", {}}}));
}

Task<bool> EntityPlaceManager::PayInShop(Resources price, SignalStream priceEnds) {
  const auto payment = TheCurrencies().TryToUseResources(
      price, {.Purpose = PaymentPurpose::Shop, .CancelObservable = std::move(priceEnds)});
  co_return co_await *payment == PayResult::Success;
}

void EntityPlaceManager::PlaceEntityFromItem(int itemId) {
  CheckCurrentAction();
  const int entityId = TheDataBase().GetItemData(itemId)->EntityId.value();
  const Ptr<EntityData> data = TheDataBase().GetEntityData(entityId);
  if (data && !HavePopulationSpaceForBuild(*data)) return;
  const Ptr<Entity> entity = CreateEntity(entityId, ScreenCenterCell(), Direction::se, true);
  if (!entity) return;
  FromItemId = itemId;
  OnPlaceEntityFromItem(HandOver(*entity, MoveEntityAction::FromItem));
  if (TheInventory().GetItemCount(itemId) > 1) {
    AddRemainBuildActions(*entity, {this, [this, itemId] { PlaceEntityFromItem(itemId); }});
  } else if (const Ref<Entity> stored = FindStored(entityId)) {
    AddRemainBuildActions(*entity, {this, [this, stored] { PlaceEntityFromWarehouse(stored); }});
  }
  MoveToTarget(*entity);
}

void EntityPlaceManager::PlaceEntityFromItemOneByOne(std::vector<int> itemIdsChain) {
  PlaceEntityFromItemOneByOneRoutine(std::move(itemIdsChain)).OwnedBy(this);
}

Task<> EntityPlaceManager::PlaceEntityFromItemOneByOneRoutine(std::vector<int> itemIdsChain) {
  for (const int itemId : itemIdsChain) {
    PlaceEntityFromItem(itemId);
    if (!currentBehaviourUnderAction) break;
    const auto ends = currentBehaviourUnderAction->Entity->IsometricData->MoveFinishObservable();
    if (!(co_await NextOf(ends)).IsApplied) break;
  }
  oneByOneCompleteSubject.Send({});
}

void EntityPlaceManager::PlaceEntityFromWarehouse(int id, bool isNext) {
  PlaceEntityFromWarehouse(FindStored(id), isNext);
}

void EntityPlaceManager::PlaceEntityFromWarehouse(Ref<Entity> entity, bool isNext) {
  if (!entity) return;
  CheckCurrentAction();
  isNext_ = isNext;
  if (!TheProfile().Population->CheckMaxPopulationIsEnoughFor(*entity->Data)) return EndBuildSequence();
  ForgetOfferAfter(*entity);
  if (entity->IsFlyingToWarehouse) TurnBack(*entity);
  entity->IsometricData->SetPosition(ScreenCenterCell());
  OnPlaceEntityFromWarehouse(HandOver(*entity, MoveEntityAction::MovingFromWarehouse));
  const bool isLast = !ChainFromWarehouse(*entity);
  WhenActionEnds(*entity, *this, [self = Ref(*this), isLast](bool applied) {
    if (!applied || isLast) self->EndBuildSequence();
  });
}

// Whether another of its kind follows it: a stored one, or one from an item.
bool EntityPlaceManager::ChainFromWarehouse(Entity& entity) {
  if (IsConnectedPiece(entity)) return false;
  if (const Ref<Entity> next = FindStored(entity.Id(), &entity)) {
    AddRemainBuildActions(entity, {this, [this, next] { PlaceEntityFromWarehouse(next, true); }});
    return true;
  }
  for (const auto& item : TheInventory().Items()) {
    if (item.Data->EntityId != entity.Id()) continue;
    AddRemainBuildActions(entity, {this, [this, itemId = item.Data->Id] { PlaceEntityFromItem(itemId); }});
    return true;
  }
  return false;
}

void EntityPlaceManager::EndBuildSequence() {
  isNext_ = false;
  OnEndBuildSequence();
}

// --- Onto the map

void EntityPlaceManager::PlaceEntity(Entity& entity, bool fromWarehouse) {
  TryShowEntity(entity, true);
  PlaceEntityOnMap(entity);
  ActionFinished(entity, fromWarehouse);
}

void EntityPlaceManager::PlaceEntityOnMap(Entity& entity) { PlaceEntityOnMap(entity, *map->Grid); }

void EntityPlaceManager::PlaceEntityOnMap(Entity& entity, Grid& grid) {
  map->SetOnMap(entity, entity.IsometricData->Position(), grid);
}

void EntityPlaceManager::TryShowEntity(Entity& entity, bool visible, bool subLocation) {
  if (std::ranges::count(kWalkOffWhenFinished, entity.Id())) {
    const auto* building = entity.As<BuildingEntity>();
    if (!building) Raise("EntityPlaceManager: entity {} must be a building", entity.Id());
    if (building->IsBuildingFinished()) return;
  }
  if (!entity.EntityBehaviour) CreateNewBehaviour(entity, MoveEntityAction::None, visible, subLocation);
  if (entity.IsometricData->Action != MoveEntityAction::Moving) map->AddEntity(*entity.EntityBehaviour);
}

void EntityPlaceManager::ActionFinished(Entity& entity, bool fromWarehouse) {
  const MoveEntityAction action = entity.IsometricData->Action;
  const bool isPlaced = action == MoveEntityAction::Placing || IsContinuousPlacingAction(action);
  if (action == MoveEntityAction::Moving) {
    CityServer().SaveEntity(entity.OnMap());
  } else if (action == MoveEntityAction::MovingFromWarehouse || (isPlaced && fromWarehouse)) {
    MovingFromWarehouseFinished(entity);
  } else if (isPlaced) {
    PurchaseFinished(entity);
  } else if (action == MoveEntityAction::FromItem) {
    ItemFinished(entity);
  }
  currentBehaviourUnderAction = nullptr;
}

void EntityPlaceManager::MovingFromWarehouseFinished(Entity& entity) {
  entity.SetStored(false);
  entity.Location = map->CurrentLocation->Id;
  CityServer().SaveEntity(entity.OnMap());
}

void EntityPlaceManager::PurchaseFinished(Entity& entity) {
  const Ptr<IEntityPlaceShopOffer> offer =
      shopOffer ? shopOffer : Ptr<IEntityPlaceShopOffer>(New<EntityPlaceShopOffer>(*entity.Data));
  offer->Buy(entity, {this, &EntityPlaceManager::OnBuyResponse});
  if (auto* building = entity.As<BuildingEntity>()) {
    Analytics::Instance->TrackBuyBuilding(*building, offer->Price());
    building->InitBuilding();
  }
}

void EntityPlaceManager::OnBuyResponse(int sceneId, const Resources& awards) {
  GiveBuildingAwards(awards, sceneId, false);
}

void EntityPlaceManager::ItemFinished(Entity& entity) {
  const int itemId = std::exchange(FromItemId, std::nullopt).value();
  TheInventory().AddItem(itemId, -1);
  if (auto* building = entity.As<BuildingEntity>()) building->InitBuilding();
  auto* decor = entity.As<DecorEntity>();
  if (decor && decor->Data->DecorData->Type == DecorType::Hogvard) {
    // Its time goes out with it: without one it would have withered at the next start.
    const DateTime end = DateTime::Now() + ConstantsDB::DecorLifetime;
    TheClientVars().SaveVar(DecorEntity::DieTimeVar(entity.SceneId),
                            Vestra::TheTime().ClientTimeToServerTimestampSec(end));
    decor->SetDieTime(end);
  }
  CityServer().UseItem(itemId, entity.OnMap());
  entity.SetStored(false);
}

// --- Into the warehouse

void EntityPlaceManager::PlaceEntityFromShopToWarehouse(Entity& entity) {
  ActionFinished(entity, false);
  PutEntityToWarehouse(entity, false, false);
}

void EntityPlaceManager::TakeAway(Entity& entity) {
  entity.SetStored(true);
  OnPlaceEntityToWarehouse(entity);
  CityServer().SaveEntity(entity.OnMap());
}

void EntityPlaceManager::PutEntityToWarehouse(Entity& entity, bool animate, bool removeFromMap) {
  if (entity.Stored()) return;
  entity.SetStored(true);
  if (animate) {
    const Ptr<Entity> flying = entity;
    flying->IsFlyingToWarehouse = true;
    const auto lift = [self = Ref(*this), flying, removeFromMap] {
      self->PutEntityToWarehouseInternal(*flying, removeFromMap);
    };
    const auto land = [flying] {
      if (flying->IsFlyingToWarehouse) flying->DestroyView();
    };
    SceneObject::Make("ScaleElement", &map->Object())
        .Add<EntityScaleElement>()
        .StartFly(entity, {this, lift}, {this, land});
  } else {
    PutEntityToWarehouseInternal(entity, removeFromMap);
    entity.DestroyView();
  }
  OnPlaceEntityToWarehouse(entity);
  TheProfile().AddLastWarehouseEntityId(entity.Id());
}

void EntityPlaceManager::PutEntityToWarehouseInternal(Entity& entity, bool removeFromMap) {
  entity.IsometricData->CancelAction();
  CityServer().SaveEntity(entity.OnMap());
  if (!removeFromMap) return;
  map->RemoveFromMap(entity);
  TheEntityActions().UpdateNearestView(entity.EntityBehaviour);
}

}  // namespace Ostrel
