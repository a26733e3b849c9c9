/*
 * Builds the tables in a fixed order from one loader, works out which buildings yield what, and
 * answers the game's questions about rows. Build passes each new handler to the loader, which
 * fills its Db and lets it prepare its rows. BuildDrops comes last, as it reads the finished
 * entities, productions and events. The lookups follow the pointers to the tables without checking
 * them, so they need a completed Build.
 */
#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_tables.h"
#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/goods/skins_db.h"
#include "city/config/ground/expansions_db.h"
#include "city/config/ground/locations_db.h"
#include "city/config/ground/vectors_db.h"
#include "city/config/languages/inflections.h"
#include "city/config/prices/bank_db.h"
#include "city/config/prices/disaster_db.h"
#include "city/config/prices/market_data_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/config/prices/skip_costs_db.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/config/progress/achievements_db.h"
#include "city/config/progress/actions_db.h"
#include "city/config/progress/daily_bonus_db.h"
#include "city/config/progress/events_db.h"
#include "city/config/progress/levels_db.h"
#include "city/config/progress/settings_tables.h"
#include "city/config/quests/characters_db.h"
#include "city/config/quests/cut_scene_db.h"
#include "city/config/quests/quest_upgrades_db.h"
#include "city/config/quests/quests_db.h"
#include "city/config/quests/regular_rnd_quests_db.h"
#include "city/config/stickers/stickerbook_data.h"
#include "city/config/stickers/stickers_db.h"
#include "core/collections/sequences.h"
#include "core/constants/environment.h"
#include "devtools/debug_controller.h"

// What the configuration is made of, and who asks for a row of it.
namespace Ostrel {

using namespace platform;

namespace {

// The new handler is in its field before it loads, so code that runs during the loading can
// already reach it through the controller. An exception leaves this field set and ends Build, with
// the tables after it not built.
template <class Handler>
void Make(Ptr<Handler>& table, const Loader& loader) {
  table = New<Handler>();
  loader.Process(*table);
}

// The bank is made while the loader still knows which file it has read.
template <class Rows>
class BankHandler final : public ConfigDbHandler<Rows> {
 public:
  Ptr<BankDB> Bank;

 protected:
  void DbInitialized(bool) override { Bank = New<BankDB>(&this->Db); }
};

Ptr<BankDB> MakeBank(const Loader& loader) {
  using Vestra::BuildKinds::BuildPlatform;
  // The handlers of the two platforms are different types, but both give the same kind of bank.
  // The handler itself is not kept by the controller.
  const auto of = [&](const auto& table) {
    loader.Process(*table);
    return table->Bank;
  };
  // The platform is a constant, yet these are ordinary ifs, so the code for both banks is compiled
  // on each platform.
  constexpr BuildPlatform buildPlatform = Vestra::BuildConfig::Platform;
  if (buildPlatform == BuildPlatform::Android) return of(New<BankHandler<ConfigsLib::DbBankAndroid>>());
  if (buildPlatform == BuildPlatform::iOs) return of(New<BankHandler<ConfigsLib::DbBankIos>>());
  LogError("DataBaseController: BankDB: unsupported platform: {}", ToText(buildPlatform));
  // Another platform does not stop the load: the error is logged and the bank is made without
  // rows.
  return New<BankDB>(nullptr);
}

}  // namespace

// A table may use those before it.
void DataBaseController::Build(const Loader& loader) {
  Make(ConstantsDB, loader);
  Make(ItemsDB, loader);
  Make(ProductionsDB, loader);
  Make(QuestUpgradesDB, loader);
  Make(DecorDb, loader);
  Make(BuildingsDb, loader);
  Make(MapObjectsDb, loader);
  // DoProcess can be called without Init, so rows of an earlier build may still be here. As the
  // clearing follows the three tables of entities, their handlers must not fill EntitiesDB while
  // they load; that has to wait for PrepareEntities.
  EntitiesDB.clear();
  EntitiesDbHandler::PrepareEntities(loader.ValidateEnabled);
  Make(QuestsDB, loader);
  Make(ResourceExchangeDB, loader);
  Make(RegularRNDQuestsDB, loader);
  Make(actionsDB, loader);
  Make(skinsDB, loader);
  Make(achievementsDB, loader);
  Make(CraftDB, loader);
  Make(CutSceneDB, loader);
  Make(CharactersDB, loader);
  Make(eventsDB, loader);
  Make(expansionsDB, loader);
  Make(levelsDB, loader);
  Make(LocationsDB, loader);
  Make(EnergyClientDB, loader);
  Make(DailyBonusDB, loader);
  Make(DisasterDB, loader);
  Make(SkipCostsDB, loader);
  Make(SpeedUpCostDB, loader);
  Make(FriendLimitsDb, loader);
  Make(StickersDB, loader);
  Make(StickerbookData, loader);
  BankDB = MakeBank(loader);
  // No field keeps this handler and it may end with the statement, so what it reads must be stored
  // elsewhere to be of use later.
  loader.Process(*New<Inflections>());
  Make(MapDB, loader);
  // The market data is one shared object that is filled again in place, where the other tables get
  // a new handler.
  loader.Process(MarketDataDb::Instance());
  // The vectors have no file of their own; they are part of the map's, so MapDB must be built
  // first.
  VectorsDB = New<Ostrel::VectorsDB>(MapDB->Vectors);
  BuildDrops();
}

// Fills two indexes: by item, with the production that yields it, and by type of award, with the
// ids of buildings only. Both are emptied first, so a repeated build does not double the entries.
void DataBaseController::BuildDrops() {
  BuildingsByItemId.clear();
  BuildingsIdsByAwardType.clear();
  for (const Ptr<EntityData>& building : Buildings()) {
    if (building->BuildingData->Type == BuildingType::Club) {
      const Ptr<ClubEvent> party = GetEventDataByBuildingId(building->Id);
      // A club without an event ends the whole build. This is raised outside the loader's Process,
      // so the message names the building but no file.
      if (!party) throw ValidateException(Format("No event bonus specified for entity id={}", building->Id));
      // The empty production id and pointer mark the entry as a party's bonus; whoever reads the
      // index must check for them.
      BuildingsByItemId[party->Bonus->ItemId].push_back({building->Id, {}, {}});
      // A club is listed by its party's bonus alone: its productions are not looked at, and it is
      // absent from the index by type of award.
      continue;
    }
    for (const auto& [id, production] : building->BuildingData->Productions) {
      for (const Loot& drop : production->Outcoming) {
        const ResourceType type = drop.Resource->ResourceType();
        // The id is read only for items, since other awards need not have one.
        if (type.Type == AwardType::item)
          BuildingsByItemId[*type.Id].push_back({building->Id, id, production});
        std::vector<int>& buildings = BuildingsIdsByAwardType[static_cast<int>(type.Type)];
        // A building is listed once per type, but by item once per drop. If two of its productions
        // yield item 12, it stands twice under 12 and once under the type item.
        Vestra::AddIfNotContained(buildings, building->Id);
      }
    }
  }
}

// --- Rows by their ids

Ptr<ItemData> DataBaseController::GetItemData(int itemId) const { return ItemsDB->GetItemData(itemId); }
Ptr<ItemData> DataBaseController::GetItemData(const ItemResource& itemResource) const {
  return GetItemData(itemResource.ItemId);
}
Ptr<LevelData> DataBaseController::GetLevelData(int level) const { return levelsDB->GetLevelData(level); }
Ptr<CraftData> DataBaseController::GetCraftData(int craftId) const { return CraftDB->GetCraftData(craftId); }
const Crafts& DataBaseController::GetEntityCrafts(int entityId) const {
  return CraftDB->GetEntityCrafts(entityId);
}

Ptr<LocationData> DataBaseController::GetLocationData(std::string_view locationId) const {
  const Ptr<LocationData> location = GetLocationDatas().Find(locationId);
  // Unlike most lookups here, an unknown location is an error and not an empty pointer, so callers
  // need no check.
  if (!location) Raise("DataBaseController: GetLocationData: No location with id {}", locationId);
  return location;
}
const Table<std::string, LocationData>& DataBaseController::GetLocationDatas() const {
  return LocationsDB->LocationsData;
}

namespace {

// Searches in the order of the table, so the first event wins when several share a building or an
// item. With no match the pointer is empty.
Ptr<ClubEvent> FirstEvent(const EventsDB& events, auto isWanted) {
  const auto found =
      std::ranges::find_if(events.Events, [&](const Ptr<ClubEvent>& event) { return isWanted(*event); });
  return found == events.Events.end() ? Ptr<ClubEvent>() : *found;
}

}  // namespace

Ptr<ClubEvent> DataBaseController::GetEventDataById(int eventid) const {
  return FirstEvent(*eventsDB, [&](const ClubEvent& event) { return event.Id == eventid; });
}
Ptr<ClubEvent> DataBaseController::GetEventDataByBuildingId(int buildingId) const {
  return FirstEvent(*eventsDB, [&](const ClubEvent& event) { return event.EntityId == buildingId; });
}
Ptr<ClubEvent> DataBaseController::GetEventDataByBuildingItem(int itemId) const {
  // Reads the bonus of every event up to the match, so an event without one cannot be in the
  // table.
  return FirstEvent(*eventsDB, [&](const ClubEvent& event) { return event.Bonus->ItemId == itemId; });
}

Ptr<ActionData> DataBaseController::GetActionData(int id) const { return GetAllActionsData().Find(id); }
Ptr<ActionData> DataBaseController::GetNonNullActionData(int id) const {
  // For callers that hold an id which must exist; GetActionData leaves the check to them.
  const Ptr<ActionData> action = GetActionData(id);
  if (!action) Raise("actions.xml does not have such actionId {}", id);
  return action;
}
const Table<int, ActionData>& DataBaseController::GetAllActionsData() const { return actionsDB->allData; }
const std::vector<Ptr<AchievementData>>& DataBaseController::GetAllAchievementsData() const {
  return achievementsDB->AllDataList;
}

const Table<int, SkinData>& DataBaseController::GetAllSkinsData() const { return skinsDB->allData; }
Ptr<SkinData> DataBaseController::GetSkinDataBySkinId(int skinId) const {
  // Get raises for an unknown id, where the Find of GetActionData gives an empty pointer.
  return GetAllSkinsData().Get(skinId);
}
const Skins& DataBaseController::GetSkinsByEntityId(int entityId) const {
  // An entity without skins gets an empty list, so callers can go through the result without a
  // check.
  return FindOrEmpty(skinsDB->SkinsByEntityId, entityId);
}

// --- Entities

namespace {

// Goes through the whole table and makes a new list on each call, so keep the result when it is
// needed repeatedly. The list shares the entities and does not copy them.
DataBaseController::EntityList EntitiesThat(const Table<int, EntityData>& entities, auto areWanted) {
  DataBaseController::EntityList wanted;
  for (const auto& [id, entity] : entities)
    if (areWanted(*entity)) wanted.push_back(entity);
  return wanted;
}

}  // namespace

DataBaseController::EntityList DataBaseController::Entities() const {
  return EntitiesThat(EntitiesDB, [](const EntityData&) { return true; });
}
DataBaseController::EntityList DataBaseController::Buildings() const {
  return GetEntityDataByType(EntityType::Building);
}
DataBaseController::EntityList DataBaseController::Decor() const {
  return GetEntityDataByType(EntityType::Decor);
}
DataBaseController::EntityList DataBaseController::GetEntityDataByType(EntityType type) const {
  return EntitiesThat(EntitiesDB, [&](const EntityData& entity) { return entity.Type == type; });
}

// Picks what the shop shows as new. NEW gathers entities from the other pages, while any other
// page shows only its own.
DataBaseController::EntityList DataBaseController::GetShopNewEntities(ShopPage shopPage) const {
  const bool showHidden = DebugController::Instance && DebugController::Instance->HiddenShopOnly;
  return EntitiesThat(EntitiesDB, [&](const EntityData& entity) {
    // Comes first because the lines below read ShopData without asking; an entity with no price is
    // never offered.
    if (!entity.ShopData || !entity.ShopData->Price) return false;
    // The version must be equal, so an entity leaves the list as soon as the game's version moves
    // on.
    if (entity.Version != Vestra::GlobalVars::Version()) return false;
    const EntityShopData& shop = *entity.ShopData;
    const bool isOnPage = shopPage == ShopPage::NEW || shop.ShopPage == shopPage;
    const bool isUpgrade = entity.BuildingData && entity.BuildingData->UpgradesFrom;
    // The zoo page is left out everywhere, so asking for it gives an empty list. Hidden entities
    // are not added to the others but take their place: with HiddenShopOnly set only they appear,
    // otherwise none of them do.
    return isOnPage && shop.ShopPage != ShopPage::zoo && (shop.ShopView == ShopView::hidden) == showHidden &&
           !isUpgrade;
  });
}

}  // namespace Ostrel
