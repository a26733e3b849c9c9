/*
 * Works out where a missing resource can be got and builds the steps that lead the player there.
 * The constructor of ResourceTutorial tries one source after another and stops at the first that
 * answers, so the order of the tries is the order of preference. A source either hands over a
 * whole tutorial through ReplaceTutorial or leaves steps in CurrentSteps. The constructor for a
 * Resource goes on to quests and chests only while CurrentSteps is null. The smaller tutorials
 * further down lead to one kind of source each, several of them by opening a window and then
 * pointing inside it.
 */
#include "city/tutorials/library/resource_tutorials.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/progress/events_db.h"
#include "city/config/quests/quest_description.h"
#include "city/economy/entities/chest_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/craft/craft_window.h"
#include "city/feature_windows/production/production_window.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/map.h"
#include "city/profile/features/chests_manager.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/quests/bingo_shop/bingo_shop_window.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/events/orderboard_window.h"
#include "city/quests/quest.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/entity_search_engine.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/main_quest_tutorials.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/tooltip_steps.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

// An item is told apart by its id, so (item, 12) gives ItemResourceType(12). For another award
// type, or for an item with id -1, the type alone is looked for.
ResourceType WantedType(AwardType type, int id) {
  return type == AwardType::item && id >= 0 ? ItemResourceType(id) : ResourceType(type);
}

bool Holds(const Resources& resources, const ResourceType& wanted) {
  return std::ranges::any_of(resources,
                             [&](const Ptr<Resource>& one) { return one->ResourceType() == wanted; });
}

// Searches the whole own city, whatever the location; a caller that needs one place filters by
// Location afterwards. An obstacle may have no DestroyBonus, so that is tested before Holds reads
// it.
std::vector<Ptr<Entity>> ObstaclesThatDrop(const ResourceType& wanted) {
  return OwnCity().Entities.Where([&](const Entity& entity) {
    const auto* obstacle = entity.As<ObstacleEntity>();
    return obstacle && obstacle->DestroyBonus && Holds(*obstacle->DestroyBonus, wanted);
  });
}

// A window that is open already stays.
void AddWindowOf(BaseTutorial& tutorial, Promotion& promotion) {
  tutorial.CloseWindowsAutomaticly = !TheWindows().IsWindowOpen(promotion.WindowPrefabPath());
  // The closure holds the promotion itself, because the step runs long after this function has
  // returned.
  tutorial.Step(
      New<TStepDelayed>([shown = Ptr(promotion)] { TutorialLibraryHelper::QueueWindowOf(*shown); }));
}

// An idle factory opens its window, where the way goes on.
void AddProductStep(TutorialSteps& steps, const ResourceType& wanted) {
  // Only the last step counts. It has to be a click on a building, since that building is the one
  // whose tap would open the production window; otherwise factory stays null and nothing is added.
  const auto* click = steps.empty() ? nullptr : dynamic_cast<const TStepToClickBuilding*>(steps.back().Get());
  const Ptr<Entity> factory = click ? click->Entity() : nullptr;
  if (!factory || !factory->As<ProductionEntity>() || !factory->IsIn(EntityStateType::Waiting)) return;
  // GetProductionByResource has a result here, because the search that chose this building in
  // TryBuildings accepted only data for which it gave one.
  steps.push_back(
      New<WindowedTutorialStep>(ProductionWindow::PREFAB_PATH, TutorialStepOptions{},
                                TutorialLibraryHelper::GetProductionByResource(*factory->Data, wanted)->Id,
                                TutorialStepInfo::productionOutcoming));
}

}  // namespace

ResourceTutorial::ResourceTutorial(AwardType awardType, int id, bool ignoreCraft) {
  const DataBaseController& tables = TheDataBase();
  const Ptr<ItemData> item = tables.GetItemData(id);
  // The chain stops at the first try that returns true: the source named by the item, then a
  // craft, then the producers. ignoreCraft skips only the middle one.
  if ((item && TryItemSource(*item)) || (!ignoreCraft && TryCraft(id)) || TryProducers(id)) return;
  if (const Ptr<ClubEvent> party = tables.GetEventDataByBuildingItem(id)) {
    ReplaceTutorial(*New<ShowBuildingTutorial>(party->EntityId));
    return;
  }
  TryBuildings(WantedType(awardType, id));
  // TryBuildings leaves the result of its last search in CurrentSteps, so null means that no
  // building helps. Only then does an item of the sea order board lead to that building, if the
  // city has one.
  if (CurrentSteps || !item || item->Source != ItemSource::SeaOrderBoard) return;
  if (const Ptr<Entity> board = OwnCity().GetEntityBuildingByType(BuildingType::SeaOrderBoard))
    ReplaceTutorial(*New<ShowBuildingTutorial>(board));
}

ResourceTutorial::ResourceTutorial(const Resource& res)
    : ResourceTutorial(res.Type, res.Type == AwardType::item ? *res.ResourceType().Id : -1, false) {
  if (!CurrentSteps) TryQuestAwards(res.ResourceType());
  if (!CurrentSteps) TryBingoChestAwards(res.ResourceType());
}

// True ends the search in the constructor. For an order board item that is so even if
// OrderboardTutorial finds nothing to show, while an expedition item that no obstacle drops gives
// false and lets crafts and producers have their turn.
bool ResourceTutorial::TryItemSource(const ItemData& item) {
  if (item.Source == ItemSource::Orderboard) {
    ReplaceTutorial(*New<OrderboardTutorial>(item.Id));
    return true;
  }
  if (item.Source != ItemSource::ExpeditionDrop) return TryBingoShop(item);
  const std::vector<Ptr<Entity>> obstacles = ObstaclesThatDrop(ItemResourceType(item.Id));
  if (obstacles.empty()) return false;
  // The first obstacle only supplies the location. Which obstacle is pointed at is decided by
  // ExpeditionDropTutorial, by reach and distance.
  ReplaceTutorial(*New<ExpeditionDropTutorial>(AwardType::item, obstacles.front()->Location, item.Id));
  return true;
}

bool ResourceTutorial::TryBingoShop(const ItemData& item) {
  const auto shop = ThePromotions().GetActivePromotionInCurrentLocation<BingoShopPromotion>();
  if (!shop) return false;
  const bool isPack = item.Source == ItemSource::BingoShopOffer;
  if (!isPack && item.Source != ItemSource::BingoShop) return false;
  // The two sources need different lookups: a pack contains the item itself, while the other kind
  // is an entity offer that awards the item when bought. The same distinction sets the offer type
  // for the window step below.
  const auto offer =
      isPack ? shop->HasOfferWithItem(item.Id) : shop->HasOfferWithOnBuyAward(item.Id, OfferType::Entity);
  if (offer)
    ReplaceTutorial(
        *New<BingoShopOfferTutorial>(*shop, isPack ? OfferType::Award : OfferType::Entity, offer));
  return offer.has_value();
}

bool ResourceTutorial::TryCraft(int itemId) {
  const Crafts* recipes = TheDataBase().CraftDB->GetCraftByItemId(itemId);
  // Only the first recipe of the item is considered; if it is not available, the search goes on
  // with the producers.
  if (!recipes || !recipes->front()->IsAvailable()) return false;
  const auto craft = New<CraftTutorial>(*recipes->front());
  ReplaceTutorial(*craft);
  // CraftTutorial clears this flag when its window is already open or queued. The value is taken
  // over here so that the window its step points into is kept.
  CloseWindowsAutomaticly = craft->CloseWindowsAutomaticly;
  return true;
}

bool ResourceTutorial::TryProducers(int itemId) {
  DataBaseController& tables = TheDataBase();
  // Comes before the lookup by operator[], which in a map would add an empty list for an unknown
  // id, and front() below needs an entry.
  if (!tables.BuildingsByItemId.contains(itemId)) return false;
  const std::vector<BuildingProduction>& producers = tables.BuildingsByItemId[itemId];
  const BuildingProduction& first = producers.front();
  // The first producer alone decides whether this is a factory matter. Without a ProductionId,
  // production 0 is asked for.
  if (tables.GetEntityData(first.EntityId)->BuildingData->Type == BuildingType::Factory) {
    ReplaceTutorial(*New<StartProduction>(first.EntityId, first.ProductionId.value_or(0), true));
    return true;
  }
  const auto isOfFirst = [&](const BuildingProduction& other) { return other.EntityId == first.EntityId; };
  const Ptr<Promotion> seller = ThePromotions().GetActivePromotionWithEntityOffer(first.EntityId);
  // The promotion sells just the first producer, so it is an answer only if the whole list names
  // that entity: ids 7, 7 pass, while 7, 9 give false and leave the choice to TryBuildings.
  if (!seller || seller->Type == PromotionType::bingoShop || !std::ranges::all_of(producers, isOfFirst))
    return false;
  Step(New<TStepDelayed>([seller] { seller->ShowWindow(); }));
  return true;
}

// Goes from the quickest help to the slowest: an owned building with loot, one at work, an idle
// one, then one to buy, and last one that is still being built.
void ResourceTutorial::TryBuildings(const ResourceType& wanted) {
  using enum EntityStateType;
  using TutorialLibraryHelper::CostsOnlyMoney, TutorialLibraryHelper::VisibleInShop;
  const auto produces = [wanted](const EntityData& data) {
    return TutorialLibraryHelper::GetProductionByResource(data, wanted) != nullptr;
  };
  EntityTutorEngine owned{{.entityType = EntityType::Building, .dataCondition = produces, .nearest = true},
                          true};
  if ((CurrentSteps = owned.RunInStates({{Loot}, {Timer}, {Waiting}})))
    return AddProductStep(*CurrentSteps, wanted);

  const auto buy = [&](SearchCondition<EntityData> condition) {
    // Each purchase search starts from a fresh copy of the owned query. The shop conditions
    // therefore don't pile up, and owned can still be used for the buildings under construction.
    EntityTutorEngine offered{owned.query, false};
    offered.query.AddDataCondition(std::move(condition));
    return offered.Run();
  };
  // Offers that cost only money are preferred; the second search drops that demand but still wants
  // the building visible in the shop.
  CurrentSteps = buy([](const EntityData& data) { return VisibleInShop(data) && CostsOnlyMoney(data); });
  if (!CurrentSteps) CurrentSteps = buy(&VisibleInShop);
  if (!CurrentSteps) CurrentSteps = owned.RunInStates({{Building}});
}

void ResourceTutorial::TryQuestAwards(const ResourceType& wanted) {
  // The first active quest that awards the resource wins, in the order of ActiveQuests.
  for (const auto& [id, quest] : TheQuests().ActiveQuests) {
    if (Holds(quest->Description->Awards, wanted)) return ReplaceTutorial(*New<ShowQuestTutorial>(id));
  }
}

void ResourceTutorial::TryBingoChestAwards(const ResourceType& wanted) {
  const auto shop = ThePromotions().GetActivePromotionInCurrentLocation<BingoShopPromotion>();
  if (!shop) return;
  for (const BingoShopOffer& offer : shop->Offers) {
    // Offers of other types are skipped first, because only the id of a chest offer can be looked
    // up in ChestsManager.
    if (offer.Type != OfferType::Chest) continue;
    for (const auto& award : TheProfile().ChestsManager->GetChestData(offer.Id)->AvailableAwards) {
      if (award.ResourceType == wanted)
        return ReplaceTutorial(*New<BingoShopOfferTutorial>(*shop, OfferType::Chest, offer.Id));
    }
  }
}

// --- The sources

ExpeditionDropTutorial::ExpeditionDropTutorial(AwardType awardType, std::string_view locationId, int id) {
  // If the player has to travel first, the steps for that are the whole tutorial, and no obstacle
  // is chosen yet.
  if (TutorialLibraryHelper::AddTravelStepsIfNeeded(*CurrentSteps, locationId)) return;
  std::vector<Ptr<Entity>> obstacles = ObstaclesThatDrop(WantedType(awardType, id));
  std::erase_if(obstacles, [&](const Ptr<Entity>& obstacle) { return obstacle->Location != locationId; });
  if (obstacles.empty() || !TheMap().ExpeditionCharacter) return;

  // The position of the traveller includes the indent of the map, which is taken off to compare it
  // with the positions of entities.
  const Vestra::Vector2i traveller = TheMap().ExpeditionCharacter->GetPosition() - TheMap().Indent;
  // Pairs compare by their first part, and false sorts before true, so reach outweighs distance: a
  // reachable obstacle at distance 9, (false, 9), beats an unreachable one at 2, (true, 2). Among
  // equals the nearer wins.
  const Ptr<Entity> best = std::ranges::min(obstacles, {}, [&](const Ptr<Entity>& obstacle) {
    return std::pair(!TutorialLibraryHelper::IsWithinReach(*obstacle),
                     Vestra::Vector2i::Distance(obstacle->IsometricData->Position(), traveller));
  });
  RemoveObstacleStep::AddRemoveObstacleStep(*CurrentSteps, *best,
                                            TutorialLibraryHelper::IsWithinReach(*best));
}

CraftTutorial::CraftTutorial(const CraftData& craftData) {
  if (!craftData.IsAvailable()) return;
  const Ptr<Entity> workshop = OwnCity().GetEntityByEntityId(craftData.EntityId);
  // A workshop that belongs to a craft chain is of use only while that chain is started. Without
  // an owned workshop this test is passed over, and the search below decides.
  if (const auto chain = workshop ? CraftChainPromotion::Of(*workshop) : nullptr;
      chain && chain->Status() != PromotionStatus::started)
    return;
  const std::string& prefix = TheDataBase().GetEntityData(craftData.EntityId)->BuildingData->WindowPrefix;
  // With the window open or queued, the click on the building is left out and the windows are
  // kept, as the next step points into that very window.
  if (TheWindows().IsEntityWindowInQueueOrOpen(CraftWindow::GetPrefabPath(prefix), craftData.EntityId)) {
    CloseWindowsAutomaticly = false;
  } else {
    CurrentSteps = EntityTutorEngine{{.entityId = craftData.EntityId}}.Run();
    // Without a way to the building nothing would open the window, so the window step must not be
    // added alone.
    if (IsEmpty()) return;
  }
  Step(New<CraftWindow::TutorialStep>(craftData.Id, prefix));
}

OrderboardTutorial::OrderboardTutorial(int itemId) {
  const auto chain = ThePromotions().GetActivePromotion<CraftChainPromotion>();
  if (!chain || chain->Status() == PromotionStatus::canTakeAward) return;
  const std::string path = OrderboardWindow::GetPrefabPath(chain->PrefabsPrefix);
  CloseWindowsAutomaticly = !TheWindows().IsWindowOpen(path);
  // Asks again when the step runs, since the window may have been opened or queued after the
  // tutorial was built.
  Step(New<TStepDelayed>([chain, path] {
    if (!TheWindows().IsWindowInQueueOrOpen(path)) OrderboardWindow::Open(*chain);
  }));
  Step(New<OrderboardWindow::TutorialStep>(path, itemId));
}

BingoShopOfferTutorial::BingoShopOfferTutorial(Promotion& promotion, OfferType type,
                                               std::optional<int> offerId) {
  AddWindowOf(*this, promotion);
  Step(New<BingoShopPromotionWindow::TutorialStep>(promotion.WindowPrefabPath(), type, offerId));
}

BingoShopTooltipTutorial::BingoShopTooltipTutorial(const Ref<BingoShopPromotion>& promotion,
                                                   std::optional<int> itemId) {
  // The checks come before any step is added, so an absent or hidden promotion leaves the tutorial
  // empty.
  if (!promotion || !TutorialLibraryHelper::IsOnShow(*promotion)) return;
  AddWindowOf(*this, *promotion);
  Step(New<BingoShopPromotionWindow::TutorialStep>(promotion->WindowPrefabPath(), itemId));
}

}  // namespace Ostrel
