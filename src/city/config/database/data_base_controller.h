#pragma once

#include "city/config/configs_lib/enums.h"
#include "city/config/languages/china_stop_list.h"
#include "city/config/table.h"
#include "core/results/request_result.h"
#include "core/results/singletons.h"

namespace Ostrel {

class AchievementData;
class AchievementsDB;
class ActionData;
class ActionsDB;
class BankDB;
class BuildingsDB;
class CharactersDB;
class ClubEvent;
class ConstantsDB;
class CraftData;
class CraftDB;
class CutSceneDB;
class DailyBonusDB;
class DecorDB;
class DisasterDB;
class EnergyClientDB;
class EntityData;
class EventsDB;
class ExpansionsDB;
class FriendLimitsDB;
class ItemData;
class ItemResource;
class ItemsDB;
class LevelData;
class LevelsDB;
class Loader;
class LocationData;
class LocationsDB;
class MapDB;
class MapObjectsDB;
class Production;
class ProductionsDB;
class QuestUpgradesDB;
class QuestsDB;
class RegularRNDQuestsDB;
class ResourceExchangeDB;
class SkinData;
class SkinsDB;
class SkipCostsDB;
class SpeedUpCostDB;
class StickersDB;
class VectorsDB;
enum class EntityType;
namespace Stickerbook {
class StickerbookData;
}

// A building that yields something.
struct BuildingProduction {
  int EntityId = 0;
  std::optional<int> ProductionId;  // none: it is the bonus of a club's party
  platform::Ptr<Ostrel::Production> Production;
};

// The tables that go when a new load begins.
struct ConfigTables {
  platform::Ptr<Ostrel::ConstantsDB> ConstantsDB;
  platform::Ptr<Ostrel::ItemsDB> ItemsDB;
  platform::Ptr<Ostrel::ProductionsDB> ProductionsDB;
  platform::Ptr<Ostrel::QuestUpgradesDB> QuestUpgradesDB;
  platform::Ptr<DecorDB> DecorDb;
  platform::Ptr<BuildingsDB> BuildingsDb;
  platform::Ptr<MapObjectsDB> MapObjectsDb;
  Table<int, EntityData> EntitiesDB;  // all of the three
  platform::Ptr<Ostrel::QuestsDB> QuestsDB;
  platform::Ptr<Ostrel::ResourceExchangeDB> ResourceExchangeDB;
  platform::Ptr<ActionsDB> actionsDB;
  platform::Ptr<SkinsDB> skinsDB;
  platform::Ptr<AchievementsDB> achievementsDB;
  platform::Ptr<Ostrel::CraftDB> CraftDB;
  platform::Ptr<Ostrel::CharactersDB> CharactersDB;
  platform::Ptr<EventsDB> eventsDB;
  platform::Ptr<ExpansionsDB> expansionsDB;
  platform::Ptr<LevelsDB> levelsDB;
  platform::Ptr<Ostrel::DailyBonusDB> DailyBonusDB;
  platform::Ptr<Ostrel::DisasterDB> DisasterDB;
  platform::Ptr<Ostrel::SkipCostsDB> SkipCostsDB;
  platform::Ptr<Ostrel::SpeedUpCostDB> SpeedUpCostDB;
  platform::Ptr<Ostrel::StickersDB> StickersDB;
  platform::Ptr<Stickerbook::StickerbookData> StickerbookData;
  platform::Ptr<Ostrel::BankDB> BankDB;
  platform::Ptr<Ostrel::MapDB> MapDB;
  platform::Ptr<Ostrel::VectorsDB> VectorsDB;

  // Where things come from.
  platform::OrderedMap<int, std::vector<BuildingProduction>> BuildingsByItemId;
  platform::OrderedMap<int, std::vector<int>> BuildingsIdsByAwardType;  // by the number of the AwardType
};

// The configuration of the city: all its tables. They are built anew each time the city starts, and never
// change afterwards.
class DataBaseController final : public Vestra::Singleton<DataBaseController>, public ConfigTables {
 public:
  // Fetches and builds everything. False when anything of it failed, which is in the log then.
  platform::Ptr<Vestra::RequestResult<bool>> Init();
  void Clear() { static_cast<ConfigTables&>(*this) = {}; }
  // Builds all tables at once from what the loader has.
  void DoProcess(const Loader& loader);

  // These stay until the next load replaces them.
  platform::Ptr<Ostrel::CutSceneDB> CutSceneDB;
  platform::Ptr<Ostrel::RegularRNDQuestsDB> RegularRNDQuestsDB;
  platform::Ptr<Ostrel::LocationsDB> LocationsDB;
  platform::Ptr<Ostrel::EnergyClientDB> EnergyClientDB;
  platform::Ptr<FriendLimitsDB> FriendLimitsDb;
  platform::Ptr<Ostrel::ChinaStopList> ChinaStopList;

  // --- Rows by their ids. Empty when there is none, unless it says that it raises.

  platform::Ptr<EntityData> GetEntityData(int entityId) const { return EntitiesDB.Find(entityId); }
  platform::Ptr<ItemData> GetItemData(int itemId) const;
  platform::Ptr<ItemData> GetItemData(const ItemResource& itemResource) const;
  platform::Ptr<LevelData> GetLevelData(int level) const;
  platform::Ptr<CraftData> GetCraftData(int craftId) const;
  const std::vector<platform::Ptr<CraftData>>& GetEntityCrafts(int entityId) const;
  platform::Ptr<LocationData> GetLocationData(std::string_view locationId) const;  // raises
  const Table<std::string, LocationData>& GetLocationDatas() const;
  ExpansionsDB& GetExpansionsData() const { return *expansionsDB; }
  platform::Ptr<ClubEvent> GetEventDataById(int eventid) const;
  platform::Ptr<ClubEvent> GetEventDataByBuildingId(int buildingId) const;
  platform::Ptr<ClubEvent> GetEventDataByBuildingItem(int itemId) const;
  platform::Ptr<ActionData> GetActionData(int id) const;
  platform::Ptr<ActionData> GetNonNullActionData(int id) const;  // raises
  const Table<int, ActionData>& GetAllActionsData() const;
  const std::vector<platform::Ptr<AchievementData>>& GetAllAchievementsData() const;
  const Table<int, SkinData>& GetAllSkinsData() const;
  platform::Ptr<SkinData> GetSkinDataBySkinId(int skinId) const;  // raises
  const std::vector<platform::Ptr<SkinData>>& GetSkinsByEntityId(int entityId) const;

  using EntityList = std::vector<platform::Ptr<EntityData>>;
  EntityList Entities() const;
  EntityList Buildings() const;
  EntityList Decor() const;
  EntityList GetEntityDataByType(EntityType type) const;
  EntityList GetShopNewEntities(ShopPage shopPage) const;  // that came with this version

 private:
  platform::Task<> Load(platform::Ptr<Vestra::RequestResult<bool>> result);
  platform::Task<bool> LoadTables();
  platform::Task<bool> LoadServerArchive();
  void Build(const Loader& loader);
  void BuildDrops();
};

DataBaseController& TheDataBase();

}  // namespace Ostrel
