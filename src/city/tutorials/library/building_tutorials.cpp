/*
 * Turns a wish about a building, such as show it, buy it, collect from it or set it to work, into
 * the steps that lead the player there. The choice is made in the constructors, from what the city
 * holds at that moment: a tutorial adds steps to CurrentSteps, takes the result of an entity
 * search as its steps, or hands over to another tutorial through ReplaceTutorial. They chain this
 * way, so StartProduction relies on ShowBuildingTutorial, which turns to the warehouse for a
 * stored building and to BuildBuildingTutorial for one that isn't owned. An early return leaves
 * the tutorial without further steps.
 */
#include "city/tutorials/library/building_tutorials.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/feature_windows/production/production_window.h"
#include "city/feature_windows/shop/shop_rules.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/feature_windows/warehouse/warehouse_window.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/tutorials/entity_search_engine.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/tooltip_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"

namespace Ostrel {

using namespace platform;
using TutorialLibraryHelper::AddTravelStepsIfNeeded;
using TutorialLibraryHelper::NearestWorkplace;

namespace {

// Leads to the entity's place in the warehouse, with travel first where it is needed. buttonEnd
// settles when the step on the HUD button counts as done, which is the one point where the two
// callers differ.
void AddWarehouseSteps(BaseTutorial& tutorial, int entityId, EndCallbackType buttonEnd) {
  AddTravelStepsIfNeeded(*tutorial.CurrentSteps, NearestWorkplace());
  tutorial.Step(New<HudTutorialStep>(
      HudPath::Warehouse, HudStepOptions{.endCallbackType = buttonEnd, .isBuildingModeSupported = true}));
  tutorial.Step(New<WarehouseWindow::Step>(entityId, false, TutorialStepOptions{}));
}

Ptr<TutorialStep> ProductStep(int productId) {
  return New<WindowedTutorialStep>(ProductionWindow::PREFAB_PATH, TutorialStepOptions{}, productId);
}

// Id 0 becomes an empty filter, so 0 matches any building, while 376 would match that one alone.
// The closing true limits the search to buildings that exist already; BuyForMoney lifts that
// limit.
EntityTutorEngine NearestBuilding(int entityId) {
  return {{.entityId = entityId != 0 ? std::optional(entityId) : std::nullopt,
           .entityType = EntityType::Building,
           .nearest = true},
          true};
}

// The fallback when no existing building will do. The search is taken by value, so dropping the
// limit to existing ones and adding the price condition leaves the caller's copy as it was.
Ptr<TutorialSteps> BuyForMoney(EntityTutorEngine search) {
  search.existing = {};
  search.query.dataCondition = &TutorialLibraryHelper::CostsOnlyMoney;
  return search.Run();
}

// The default branch stands for EntityClass::Simple. A class added to the enum without a case here
// would be treated as Simple.
bool IsOfClass(const Entity& entity, EntityClass type) {
  switch (type) {
    case EntityClass::Business:
      return entity.As<BusinessEntity>();
    case EntityClass::Club:
      return entity.As<ClubEntity>();
    case EntityClass::Production:
      return entity.As<ProductionEntity>();
    default:
      return entity.As<SimpleEntity>();
  }
}

}  // namespace

// --- Buying

bool BaseBuildingTutorial::TryFindInPromotions(int entityId) {
  // Comes before the shop in BuildBuildingTutorial and before BuyForMoney in
  // CollectFromBuildingTutorial. On false nothing has been changed, so the caller can go on with
  // its next choice.
  const Ptr<Promotion> seller = ThePromotions().GetActivePromotionWithEntityOffer(entityId);
  if (!seller) return false;
  // CollectFromBuildingTutorial calls this when its search has left CurrentSteps null, and Step
  // needs a list to add to.
  CurrentSteps = New<Steps>();
  if (seller->Type != PromotionType::bingoShop) {
    // The step runs later, so it holds the promotion by Ptr.
    Step(New<TStepDelayed>([seller] { seller->ShowWindow(); }));
    return true;
  }
  const auto offer = New<BingoShopOfferTutorial>(*seller, OfferType::Entity, entityId);
  ReplaceTutorial(*offer);
  // The offer decides for itself whether open windows are closed, and that choice has to come
  // along with its steps.
  CloseWindowsAutomaticly = offer->CloseWindowsAutomaticly;
  return true;
}

// Without an entityId the steps end once the category is open, as
// ShowBuildingsForPopulationTutorial wants. With one, a further step points at that item in the
// shop window.
void BaseBuildingTutorial::AddShopSteps(ShopPage page, std::optional<int> entityId) {
  AddTravelStepsIfNeeded(*CurrentSteps, NearestWorkplace());
  Step(New<TStepDelayed>([page] { TutorialLibraryHelper::OpenShopCategory(page); }));
  if (!entityId) return;
  Step(New<WindowedTutorialStep>(ShopWindow::PREFAB_PATH, TutorialStepOptions{}, *entityId,
                                 TutorialStepInfo::shopInsideCategory));
}

// The order of the checks matters: an upgrade is reached through the building it grows from, a
// unique building already owned is shown rather than sold again, and a promotion goes before the
// shop. Unknown ids and buildings without ShopData get no steps.
BuildBuildingTutorial::BuildBuildingTutorial(int entityId, bool canCheckUpgradesFrom) {
  const Ptr<EntityData> data = TheDataBase().GetEntityData(entityId);
  if (!data) return;
  // This can walk down a chain. Say C upgrades from B and B from A, and only A is owned: C asks to
  // show B, B isn't owned and so comes back here with the flag set, and A is shown.
  if (canCheckUpgradesFrom && data->BuildingData && data->BuildingData->UpgradesFrom) {
    ReplaceTutorial(*New<ShowBuildingTutorial>(*data->BuildingData->UpgradesFrom));
    return;
  }
  if (!data->ShopData) return;
  if (const auto owned = OwnCity().GetEntityByEntityId(entityId, true); owned && data->ShopData->Unique) {
    ReplaceTutorial(*New<ShowBuildingTutorial>(owned));
    return;
  }
  if (TryFindInPromotions(entityId)) return;
  if (ShopWindow::HavePageInShop(data->ShopData->ShopPage)) {
    if (!ShopRules::IsListed(*data)) return;  // it comes with an event
    AddShopSteps(data->ShopData->ShopPage, entityId);
    return;
  }
  // The shop has no page for it, so no item could be pointed at. Placing starts directly from the
  // map instead.
  Step(New<TStepDelayed>([data] { TheMap().EntityPlaceManager->PlaceEntityFromShop(*data); }));
}

ShowBuildingsForPopulationTutorial::ShowBuildingsForPopulationTutorial() {
  AddShopSteps(ShopPage::houses, {});
}

// Finished buildings are passed over unless they are themselves upgrades. Of two plain copies, one
// finished and one under construction, the second is shown whatever their order. If none fits, the
// way to get one is shown.
BuildPlacedBuildingTutorial::BuildPlacedBuildingTutorial(int entityId) {
  for (const Ptr<Entity>& entity : OwnCity().Entities.GetEntitiesById(entityId)) {
    const auto* building = entity->As<BuildingEntity>();
    if (!building || (building->IsBuildingFinished() && !entity->Data->BuildingData->UpgradesFrom)) continue;
    ReplaceTutorial(*New<BuildPlacedBuildingTutorial>(*entity));
    return;
  }
  ReplaceTutorial(*New<BuildBuildingTutorial>(entityId, true));
}

BuildPlacedBuildingTutorial::BuildPlacedBuildingTutorial(Entity& entity) {
  ReplaceTutorial(*New<ShowBuildingTutorial>(Ptr<Entity>(entity)));
}

// --- Showing

ShowBuildingTutorial::ShowBuildingTutorial(const Ptr<Entity>& entity, bool mergeHandClick) {
  if (!entity) return;
  // A stored building has no spot on the map to click, so the warehouse takes over before any
  // travel step is added.
  if (entity->Stored()) {
    ReplaceTutorial(*New<ShowInWarehouseTutorial>(*entity));
    return;
  }
  AddTravelStepsIfNeeded(*CurrentSteps, *entity);
  // On an expedition the click step comes with a direction hint, and mergeHandClick has no effect
  // there.
  if (TheDataBase().GetLocationData(entity->Location)->IsExpedition)
    Step(New<TStepToClickBuilding>(*entity), RemoveObstacleStep::DirectionHint());
  else
    Step(New<TStepToClickBuilding>(*entity, ClickBuildingOptions{.mergeHandClick = mergeHandClick}));
}

// An owned building goes first. A map object can't be bought, so the player is only taken towards
// it: the loop stops at the first location for which AddTravelStepsIfNeeded returns true.
// Everything else goes to BuildBuildingTutorial, which also deals with an unknown id by adding no
// steps.
ShowBuildingTutorial::ShowBuildingTutorial(int entityId) {
  const Ptr<EntityData> data = TheDataBase().GetEntityData(entityId);
  if (const Ptr<Entity> owned = OwnCity().GetEntityByEntityId(entityId)) {
    ReplaceTutorial(*New<ShowBuildingTutorial>(owned));
  } else if (data && data->BuildingData && data->BuildingData->IsMapObject) {
    for (const std::string& location : data->MapData.GetAvailableLocations())
      if (AddTravelStepsIfNeeded(*CurrentSteps, location)) break;
  } else {
    ReplaceTutorial(*New<BuildBuildingTutorial>(entityId, true));
  }
}

ShowInWarehouseTutorial::ShowInWarehouseTutorial(const Entity& entity) {
  if (!entity.Stored()) return;
  AddWarehouseSteps(*this, entity.Id(), EndCallbackType::onWindowOpen);
}

// Starts from the data rather than an owned entity, so unlike ShowInWarehouseTutorial it doesn't
// check that anything is stored.
GetEntityFromWarehouseTutorial::GetEntityFromWarehouseTutorial(const EntityData& entityData) {
  AddWarehouseSteps(*this, entityData.Id, EndCallbackType::individually);
}

EntityShowTutorial::EntityShowTutorial(int id, std::optional<bool> existing,
                                       std::optional<std::string> location, bool mergeHandClick) {
  CurrentSteps = EntityTutorEngine{{.entityId = id, .location = location}, existing, mergeHandClick}.Run();
}

// Looks only at the nearest workplace. If no building of the class is left there after filtering,
// the matching shop page opens instead.
ShowAnyEntityTutorial::ShowAnyEntityTutorial(EntityClass type, bool finished, bool canBeMapObject) {
  std::vector<Ptr<Entity>> candidates = OwnCity().Entities.Where(
      [place = NearestWorkplace()](const Entity& entity) { return entity.Location == place; });
  std::erase_if(candidates, [&](const Ptr<Entity>& entity) {
    // The class is tested first, so BuildingData is read only for entities that passed as
    // buildings of that class.
    if (!IsOfClass(*entity, type) || (entity->Data->BuildingData->IsMapObject && !canBeMapObject))
      return true;
    // Stored buildings are kept even when finished is asked for; only those standing unfinished
    // drop out.
    return finished && !entity->Stored() && !entity->As<BuildingEntity>()->IsBuildingFinished();
  });
  if (!candidates.empty()) {
    // False sorts before true, and the first field weighs more. A placed idle building gives
    // (false, false), a placed busy one (false, true) and a stored idle one (true, false), so min
    // takes them in that order.
    const auto idleOnesFirstAndStoredOnesLast = [](const Ptr<Entity>& entity) {
      return std::pair(entity->Stored(), !entity->IsIn(EntityStateType::Waiting));
    };
    ReplaceTutorial(
        *New<ShowBuildingTutorial>(std::ranges::min(candidates, {}, idleOnesFirstAndStoredOnesLast)));
    return;
  }
  // Indexed by EntityClass, so the order must follow Simple, Business, Club, Production.
  // Reordering the enum alone would open the wrong page.
  constexpr ShopPage pageOfClass[] = {ShopPage::houses, ShopPage::business, ShopPage::entertainment,
                                      ShopPage::productions};
  const ShopPage page = pageOfClass[static_cast<int>(type)];
  // Picks an item to point at: the first in the database on this page that has a price and is
  // visible in the shop. If there is none, just the category opens.
  const Ptr<EntityData> first = EntitySearchEngine{.dataCondition = [page](const EntityData& data) {
                                  return data.ShopData->ShopPage == page && data.ShopData->Price &&
                                         TutorialLibraryHelper::VisibleInShop(data);
                                }}.FindInDB();
  AddShopSteps(page, first ? std::optional(first->Id) : std::nullopt);
}

// --- Collecting

CollectFromBuildingTutorial::CollectFromBuildingTutorial(int entityId) {
  using enum EntityStateType;
  // The state groups run from loot that is ready, through work in progress, to idle buildings. A
  // null result means that no building fits. Then a promotion gets its chance, which only an id
  // can sensibly use, and buying for money comes last.
  EntityTutorEngine search = NearestBuilding(entityId);
  CurrentSteps = search.RunInStates({{Loot}, {ProductionQueue, Timer}, {Waiting}});
  if (!CurrentSteps && !TryFindInPromotions(entityId)) CurrentSteps = BuyForMoney(search);
}

CollectFromHousesTutorial::CollectFromHousesTutorial(int id) {
  using enum EntityStateType;
  EntityTutorEngine search = NearestBuilding(id);
  // Narrows the search to simple buildings, which also holds for BuyForMoney below, since it gets
  // the same query. Promotions aren't asked here.
  search.query.buildingType = BuildingType::Simple;
  CurrentSteps = search.RunInStates({{Loot}, {Timer}, {Waiting}});
  if (!CurrentSteps) CurrentSteps = BuyForMoney(search);
}

// --- Producing

ProduceEarnTutorial::ProduceEarnTutorial(AwardType type) {
  // This overload goes by kind of award and demands a finished building. The one for an item id
  // makes no such demand. When the search gives no steps, both fall back on ResourceTutorial, here
  // with -1 in place of an item id.
  const auto produces = [type](const EntityData& data) {
    return TutorialLibraryHelper::ProducesItem(data, type);
  };
  CurrentSteps =
      EntityTutorEngine{
          {.entityType = EntityType::Building, .finished = true, .unlocked = true, .dataCondition = produces}}
          .Run();
  if (!CurrentSteps) ReplaceTutorial(*New<ResourceTutorial>(type, -1, false));
}

ProduceEarnTutorial::ProduceEarnTutorial(int id) {
  const auto produces = [id](const EntityData& data) {
    return TutorialLibraryHelper::ProducesItem(data, id);
  };
  CurrentSteps =
      EntityTutorEngine{{.entityType = EntityType::Building, .unlocked = true, .dataCondition = produces}}
          .Run();
  if (!CurrentSteps) ReplaceTutorial(*New<ResourceTutorial>(AwardType::item, id, false));
}

ProductionWithHelpTutorial::ProductionWithHelpTutorial(int entityId, int productId) {
  // Needs a copy that is placed and enabled. Without one the tutorial stays empty and doesn't
  // offer to buy the building.
  const Ptr<Entity> factory = OwnCity().Entities.FirstOrDefault(
      [&](const Entity& entity) { return entity.Id() == entityId && !entity.Stored() && entity.Enabled(); });
  if (!factory || !factory->As<BuildingEntity>()) return;
  const auto hint = [](AssistDataPosition place) { return Bubble("#MOBILE_PRODUCTION_TUTORIAL_2", {place}); };
  AddTravelStepsIfNeeded(*CurrentSteps, *factory);
  Step(New<TStepToClickBuilding>(*factory, ClickBuildingOptions{.offsetCam = {-8, -8}}),
       hint(AssistDataPosition::Top));
  Step(ProductStep(productId), hint(AssistDataPosition::Bottom));  // below the window's title and its tiles
}

// Tries buildings in order: with isComplete, one already busy with the product; then an idle one;
// then one that isn't on a timer. Only when all of these fail does it look at stored buildings and
// ones still to be had.
StartProduction::StartProduction(int entityId, int productId, bool isComplete) {
  EntityTutorEngine search = NearestBuilding(entityId);
  search.query.stored = false;
  const auto find = [&](std::optional<int> atWorkOn, SearchCondition<Entity> condition) {
    // Each attempt works on a fresh copy, so the product id and condition of one attempt don't
    // narrow the next.
    EntitySearchEngine query = search.query;
    query.productionId = atWorkOn;
    query.entityCondition = std::move(condition);
    return query.FindExisting();
  };
  const auto isIn = [](EntityStateType state, bool is) {
    // An entity without a state matches neither form, whether the state is wanted or ruled out.
    return [state, is](const Entity& entity) { return entity.State() && entity.IsIn(state) == is; };
  };

  const Ptr<Entity> atWork = isComplete ? find(productId, isIn(EntityStateType::Waiting, false)) : nullptr;
  Ptr<Entity> factory = atWork ? atWork : find({}, isIn(EntityStateType::Waiting, true));
  if (!factory) factory = find({}, isIn(EntityStateType::Timer, false));
  if (!factory) {
    // Lifts both limits, on stored and on existing, so that the search may lead to the warehouse
    // or to a purchase. No product step follows, because no building is ready for work yet.
    search.query.stored = {};
    search.existing = {};
    CurrentSteps = search.Run();
    return;
  }
  ReplaceTutorial(*New<ShowBuildingTutorial>(factory));
  if (factory->Stored()) return;
  // A busy building gets the speed-up step and an idle one the choice of product. One found by the
  // last attempt, for example with loot still in it, ends with the click on the building.
  if (atWork)
    Step(New<ClickSpeedUpStep>(Always(factory), TutorialStepOptions{}));
  else if (factory->IsIn(EntityStateType::Waiting))
    Step(ProductStep(productId));
}

}  // namespace Ostrel
