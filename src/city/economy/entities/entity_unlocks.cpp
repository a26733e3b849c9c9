#include <cstdlib>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/quests/quests_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/population.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/map.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "devtools/debug_controller.h"
#include "platform/files/key_value_file.h"
#include "telemetry/analytics/events/currency_events.h"

// What the player may build, and how many of it.
namespace Ostrel {

using namespace platform;

namespace {

std::optional<int> UpgradesFrom(const EntityData& data) {
  return data.BuildingData ? data.BuildingData->UpgradesFrom : std::nullopt;
}

bool IsOpenedByItsQuest(const EntityData& data) {
  const std::optional<int> holder = TheDataBase().QuestsDB->GetQuestHolderIdByEntityId(data.Id);
  return holder && (TheQuests().IsQuestActive(*holder) || TheQuests().IsQuestFinished(*holder));
}

bool CanVisit(std::string_view location) {
  return TheProfile().LocationsController->GetLocationModel(location).State() == LocationState::CanBeVisited;
}

// How many expansions one more copy calls for; 0 when it is not bound to them.
int ExpansionsForNextCopy(const EntityData& data) {
  if (!data.BuildingData) return 0;
  const int copies = OwnCity().GetEntityCount(data.Id);
  return data.BuildingData->NeedExpansionsPerHouse.value_or(0) * (copies + 1);
}

std::string NotifierKey(const EntityData& data) {
  return Format("NEWENTITYDATA_NOTIFIER_KEY_{}_{}", data.Id, TheProfile().PlayerId.value());
}

}  // namespace

// --- The rule

bool EntityController::IsEntityUnlocked(const EntityData& entityData, bool checkPopulation) const {
  if (entityData.MapData.IsLocked) return false;
  if (unlockedByCashEntities.contains(entityData.Id)) return true;
  const std::optional<int> earlierForm = UpgradesFrom(entityData);
  if (earlierForm && !HaveEntity(*earlierForm, true) && !HaveEntity(entityData.Id)) return false;
  if (IsOpenedByItsQuest(entityData)) return true;

  const EntityUnlockData& needs = entityData.UnlockData;
  if (!needs.NeedLocation.empty() && !CanVisit(needs.NeedLocation)) return false;
  if (needs.Level && TheProfile().Level->Value.Get() < *needs.Level) return false;
  if (needs.NeedBuilding) return HasNeededBuilding(*needs.NeedBuilding);
  if (checkPopulation && needs.NeedPopulation &&
      !TheProfile().Population->HavePopulation(*needs.NeedPopulation)) {
    return false;
  }
  return !needs.Quest || TheQuests().IsQuestFinished(*needs.Quest);
}

// Finished, or turned into something better, which need not be finished itself.
bool EntityController::HasNeededBuilding(int entityId) const {
  return HaveEntity(entityId, true) || GetEntityCount(entityId, false, true) > GetEntityCount(entityId);
}

bool EntityController::IsEntityUnlocked(int entityId, bool checkPopulation) const {
  const Ptr<EntityData> data = TheDataBase().GetEntityData(entityId);
  return data && IsEntityUnlocked(*data, checkPopulation);
}

// What the player has put there himself stays his.
bool EntityController::IsSceneEntityUnlocked(const Entity& entity, bool checkPopulation) const {
  const std::optional<EntityBuildingData>& building = entity.Data->BuildingData;
  const bool isOrdinary = building && !building->IsMapObject && building->Type != BuildingType::NewResidence;
  return (isOrdinary && Entities.HasEntityWithSceneId(entity.SceneId)) ||
         IsEntityUnlocked(*entity.Data, checkPopulation);
}

// --- Telling of it

void EntityController::Init() {
  TheProfile().Level->OnLevelChanged.Add(this, &EntityController::OnLevelChanged);
  TheQuests().OnQuestFinished.Add(this, &EntityController::OnQuestFinished);
  TheEvents().OnBuildingFinished.Add(this, &EntityController::OnBuildingFinished);
  TheProfile().LocationsController->OnLocationStateChanged.Add(this,
                                                               &EntityController::OnLocationStateChanged);
}

template <class Test>
void EntityController::AnnounceUnlocked(Test dependsOnChange) {
  for (const auto& [id, data] : TheDataBase().EntitiesDB) {
    if (dependsOnChange(*data) && IsEntityUnlocked(*data, false)) OnEntityUnlocked(id);
  }
}

void EntityController::OnLevelChanged(int level, int oldLevel) {
  for (int passed = oldLevel + 1; passed <= level; ++passed) {
    AnnounceUnlocked([&](const EntityData& data) { return data.UnlockData.Level == passed; });
  }
}

void EntityController::OnQuestFinished(int questId) {
  AnnounceUnlocked([&](const EntityData& data) { return data.UnlockData.Quest == questId; });
}

void EntityController::OnBuildingFinished(BuildingEntity& building) {
  AnnounceUnlocked([id = building.Id()](const EntityData& data) {
    return data.UnlockData.NeedBuilding == id || UpgradesFrom(data) == id;
  });
}

void EntityController::OnLocationStateChanged(LocationLockModel& location) {
  if (location.State() != LocationState::CanBeVisited) return;
  AnnounceUnlocked([&](const EntityData& data) { return data.UnlockData.NeedLocation == location.Data->Id; });
}

SignalStream EntityController::ObserveEntityUnlocked(int entityId, bool checkPopulation) {
  return SignalStream::Make([city = Ref(*this), entityId, checkPopulation](Receiver<Nothing>& to) {
    const auto tell = [to = &to, entityId](int unlocked) {
      if (unlocked != entityId) return;
      to->Next({});
      to->Complete();
    };
    if (city->IsEntityUnlocked(entityId, checkPopulation)) return tell(entityId);
    city->OnEntityUnlocked.Add(to, tell);
  });
}

// --- Before its time

void EntityController::TryToUnlockEntityByCash(int entityId, Vestra::Callback<PayResult> callback,
                                               PaymentPurpose purpose, PayConfirmType confirmType) {
  const std::optional<int> cost = TheDataBase().EntitiesDB.Get(entityId).UnlockData.UnlockCost;
  if (!cost || unlockedByCashEntities.contains(entityId)) return callback(PayResult::Cancelled);

  const auto onPaid = [this, entityId, cash = *cost, callback](PayResult result) {
    if (result == PayResult::Success) {
      CityServer().UnlockBuilding(entityId);
      ForceEntityUnlock(entityId);
      Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(
          cash, std::to_string(entityId), Vestra::AnalyticsController::JewelSpent::EntityBuyUnlock);
    }
    callback(result);
  };
  const SignalStream unlocked =
      ValuesOf(OnEntityUnlocked, *this).Filter([entityId](int id) { return id == entityId; }).Signal();
  TheCurrencies().TryToUseResources({New<Resource>(AwardType::cash, *cost)}, {this, onPaid},
                                    {confirmType, purpose, unlocked});
}

void EntityController::ForceEntityUnlock(int entityId) {
  unlockedByCashEntities.insert(entityId);
  OnEntityUnlocked(entityId);
}

// --- Limits

bool EntityController::CanBuildMore(const EntityData& entityData) const {
  const std::optional<int> limit = entityData.BuildingCountLimit;
  return !limit || GetEntityCountIncludingItems(entityData.Id, true) < *limit;
}

bool EntityController::IsLimitedByCount(const EntityData& entityData) {
  const std::optional<int> limit = entityData.BuildingCountLimit;
  return entityData.BuildingData && limit && OwnCity().GetEntityCount(entityData.Id) >= *limit;
}

bool EntityController::IsLimitedByExpansionsCount(const EntityData& entityData) {
  return TheExpansions().GetUnlockedExpansionsCount() < ExpansionsForNextCopy(entityData);
}

int EntityController::GetNeedExpansionsToUnlockCount(const EntityData& entityData) {
  return std::abs(TheExpansions().GetUnlockedExpansionsCount() - ExpansionsForNextCopy(entityData));
}

bool EntityController::IsTotalExpansionLimitReached(const EntityData& entityData) {
  return TheExpansions().GetExpansionsCount() < ExpansionsForNextCopy(entityData);
}

// --- Offers

bool EntityController::CheckNewEntityUnlock(const EntityData& newEntityData) {
  const Ptr<LocationData>& here = TheMap().CurrentLocation;
  const EntityController& city = OwnCity();
  const bool canBeOffered =
      here && !TheProfile().LocationsController->GetLocationModel(here->Id).LockObject() &&
      city.IsEntityUnlocked(newEntityData, true) && city.CanBuildMore(newEntityData) &&
      TheProfile().Population->CheckMaxPopulationIsEnoughFor(newEntityData) &&
      newEntityData.MapData.IsAllowedInLocation(here->Id) && !IsLimitedByExpansionsCount(newEntityData);
  return !canBeOffered;
}

std::vector<Ptr<EntityData>> EntityController::GetEntityShowInQuest() {
  if (TheProfile().Level->Value.Get() < MIN_SHOW_IN_QUEST_LEVEL) return {};
  const bool wantsHidden = DebugController::Instance && DebugController::Instance->HiddenShopOnly;
  const auto isOffered = [&](const EntityData& data) {
    const bool isForSale = data.ShopData && data.ShopData->Price && !UpgradesFrom(data) &&
                           (data.ShopData->ShopView == ShopView::hidden) == wantsHidden;
    return isForSale && data.ShowInQuest && TheQuests().IsQuestFinished(data.ShowForQuest) &&
           OwnCity().GetEntityCount(data.Id) < MAX_SHOW_IN_QUEST_ENTITY_COUNT && !CheckNewEntityUnlock(data);
  };
  std::vector<Ptr<EntityData>> offered = TheDataBase().Entities();
  std::erase_if(offered, [&](const Ptr<EntityData>& data) { return !isOffered(*data); });
  return offered;
}

bool EntityController::CheckNewEntityNotifier(const EntityData& newEntityData) {
  return Preferences().GetInt(NotifierKey(newEntityData)) == 0;
}

void EntityController::SetNewEntityNotifier(const EntityData& newEntityData) {
  Preferences().Set(NotifierKey(newEntityData), 1);
}

}  // namespace Ostrel
