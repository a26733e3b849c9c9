#include "city/feature_windows/inventory/use_item.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/events_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/decor_entity.h"
#include "city/entities/states/preparing_states.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "core/widgets/bubbleup_notice.h"

namespace Ostrel {

using namespace platform;

namespace {

Ptr<Entity> ClubOfEvent(int eventId) {
  const Ptr<ClubEvent> event = TheDataBase().GetEventDataById(eventId);
  const Ptr<Entity> club = event ? OwnCity().GetEntityByEntityId(event->EntityId) : Ptr<Entity>();
  return club && club->As<ClubEntity>() ? club : Ptr<Entity>();
}

// The last step of a site may still be under way here, when the server has finished the building already.
void FinishSite(const Entity& entity) {
  const auto* const site = entity.As<BuildingEntity>();
  if (!site || site->IsBuildingFinished()) return;
  if (const Ptr<PreparingState> step = site->StateAs<PreparingState>()) step->FinishTimer();
}

void parseAwards(const JsonObject& entry) {
  const Resources awards = Resource::DeserializeAwardsFromJsonObj(entry).value_or(Resources());
  const bool namesBuilding = entry.Contains("sceneId");
  const Ptr<Entity> building = namesBuilding
                                   ? OwnCity().Entities.TryGetEntityBySceneId(entry.GetNonNullInt("sceneId"))
                                   : ClubOfEvent(entry.GetInt("eventId", 0));
  if (awards.empty() || (!building && !namesBuilding)) return;
  if (building) FinishSite(*building);

  const int sceneId = building ? building->SceneId : entry.GetNonNullInt("sceneId");
  if (!entry.GetBool("free", false)) TheProfile().Energy->TryToUse(sceneId, 1);
  if (auto* emptied = building ? building->As<BuildingEntity>() : nullptr) emptied->Looted();
  AwardController::Instance->GiveBuildingAwards(awards, sceneId);
}

// The server has started it already.
void StartWithoutRequest(Entity& building, const Production& production) {
  if (auto* business = building.As<BusinessEntity>()) return business->StartBussines(true, production.Id);
  building.As<ProductionEntity>()->PrepareProduction(
      production.Id, production.Time,
      {building, [](const Entity::Answered& answered) { answered(JsonObject()); }});
}

void parseProductions(const JsonObject& entry) {
  if (!entry.Contains("sceneId") || !entry.Contains("productionId")) return;
  const Ptr<Entity> building = OwnCity().Entities.TryGetEntityBySceneId(entry.GetNonNullInt("sceneId"));
  if (!building || !(building->As<ProductionEntity>() || building->As<BusinessEntity>())) return;
  const Ptr<Production> production =
      building->Data->BuildingData->Productions.Find(entry.GetNonNullInt("productionId"));
  if (!production) return;
  FinishSite(*building);
  const Resources price = production->Incoming.value_or(Resources());
  if (entry.GetBool("free", false) || price.empty()) return StartWithoutRequest(*building, *production);

  const CurrencyManager::Paid onPaid{building,
                                     [started = Ref<Entity>(building), production](PayResult result) {
                                       if (result == PayResult::Success)
                                         StartWithoutRequest(*started, *production);
                                     }};
  CurrencyManager& purse = TheCurrencies();
  const PayData whileItWaits{.CancelObservable = building->EntityStateChangedObservable().Signal()};
  if (building->As<BusinessEntity>())
    return purse.TryToStartBusiness(price.front(), building->SceneId, onPaid, whileItWaits);
  purse.TryToUseResources(price, onPaid, whileItWaits);
}

// Only the game knows of fires, and whatever works on buildings passes over those.
JsonArray BurningBuildings() {
  const JsonArray burning;
  for (const Ptr<Entity>& one : OwnCity().Entities) {
    if (one->IsIn(EntityStateType::Disastering) || one->StateAs<ResolvingDisasterState>())
      burning.Add(one->SceneId);
  }
  return burning;
}

// Counted here, since a house knows its own only where he has been since the start.
int RentBonusOf(const SimpleEntity& house) {
  std::vector<Ref<DecorEntity>> decorations;
  for (const Ptr<Entity>& other : OwnCity().Entities) {
    auto* decor = other->As<DecorEntity>();
    if (decor && !decor->Stored() && decor->Location == house.Location && decor->GivesBonusTo(house))
      decorations.push_back(*decor);
  }
  return SimpleEntity::SumOfBonuses(decorations);
}

// Only the game knows what decorations add to the rent.
JsonObject RentBonuses() {
  const JsonObject bonuses;
  for (const Ptr<Entity>& one : OwnCity().Entities) {
    const auto* house = one->As<SimpleEntity>();
    if (!house || !house->CanGetBonusFromDecor()) continue;
    if (const int bonus = RentBonusOf(*house); bonus > 0) bonuses.Set(std::to_string(one->SceneId), bonus);
  }
  return bonuses;
}

}  // namespace

void ParseUseItemCollect::execute(const JsonArray& result) {
  for (const JsonValue& element : result) {
    const JsonObject entry = element.AsObject();
    if (entry.Contains("awards"))
      parseAwards(entry);
    else if (entry.Contains("timeleft"))
      parseProductions(entry);
  }
}

void UseInventoryItem(int itemId, Vestra::Callback<> onDone) {
  ProfileController& player = TheProfile();
  player.Inventory->AddItem(itemId, -1);
  const auto onAnswer = [itemId, onDone](const JsonObject& answer) {
    if (answer.GetBool("isKept", false)) {
      TheInventory().Receive(itemId, 1);
      Vestra::BubbleupNoticeView::Toast(Localization::Loc("#COLLECT_ITEM_IDLE"));
    }
    if (const auto result = answer.GetArray("result")) ParseUseItemCollect::execute(*result);
    onDone();
  };
  CityServer().UseItem(itemId, {player, onAnswer}, BurningBuildings(), RentBonuses());
}

}  // namespace Ostrel
