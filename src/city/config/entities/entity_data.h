#pragma once

#include "city/config/configs_lib/entity_tables.h"
#include "city/config/goods/production.h"
#include "city/config/quests/upgrade_data.h"
#include "city/entities/direction.h"
#include "core/geometry/vector2i.h"

namespace Ostrel {

ENUM(EntityType, Building, Decor);
ENUM(BuildingStepType, Click, Quest, Time, Price);

// The table in which the row of an entity stands. Map objects are buildings that nobody can buy.
enum class EntityTable { Buildings, Decor, MapObjects };

// Empty texts stand for what an entity does not have.
struct EntityViewData {
  explicit EntityViewData(const ConfigsLib::DbEntity& row);

  std::string Model;  // the names of all its pictures begin with it
  std::string AnimationModel, StepAnimationModel;
  Ostrel::BuildingViewType BuildingViewType;
  Ostrel::RenderType RenderType;
  bool NoBuildingStepsTooltip;
};

// Where people come out of a building.
struct EntityDoorData {
  static constexpr char separator = ':';
  explicit EntityDoorData(std::string_view text);  // "se:0.5:1"; what is no door raises

  Direction dir = Direction::none;
  float offset = 0, depth = 0;
};

class EntityMapData {
 public:
  INNER_ENUM(SmartConnectionType, Road = 1, Fence, Sidewalk);
  // What is drawn first, by the type of connection; 0 for those without.
  static constexpr int SmartConnectionTypeVisibilityOrder[] = {10, 0, 2, 1};

  EntityMapData(const ConfigsLib::DbEntity& row, EntityTable table);

  Vestra::Vector2i Size;  // in cells
  bool IsMovable, IsStorable, IsRotatable;
  bool IsLocked;
  bool NeedRoad, NeedUnlockedExpansion;
  std::optional<int> ForbiddenZoneId, ForbiddenZoneRadius;
  std::optional<SmartConnectionType> SmartConnectionId;
  std::optional<EntityDoorData> DoorData;

  std::vector<std::string> GetAvailableLocations() const;
  bool IsAllowedInLocation(std::string_view location) const;
  static std::vector<std::string> GetLocations(std::string_view text);  // "def,valley"

 private:
  void BindToItsPlace();

  std::optional<std::vector<std::string>> locations;  // none: all
};

// What the player needs before it can be had.
struct EntityUnlockData {
  explicit EntityUnlockData(const ConfigsLib::DbEntity& row)
      : UnlockCost(row.UnlockCost),
        Level(row.Level),
        NeedBuilding(row.NeedBuilding),
        Quest(row.Quest),
        NeedPopulation(row.NeedPopulation),
        NeedLocation(row.NeedLocation) {}

  std::optional<int> UnlockCost, Level, NeedBuilding, Quest, NeedPopulation;
  std::string NeedLocation;
};

struct EntityShopData {
  explicit EntityShopData(const ConfigsLib::DbEntity& row);

  Ostrel::ShopPage ShopPage;
  Ostrel::ShopView ShopView;
  int DecorTags = 0;               // a bit for each DecorTag
  std::optional<Resources> Price;  // none: it is not for sale
  bool Unique;
  std::optional<int> UniqueId;  // of something unique: the same for all its forms
  std::optional<std::vector<Loot>> OnBuyAwards;

  bool HasTag(DecorTag tag) const { return (DecorTags & Bit(tag)) != 0; }

 private:
  static constexpr int Bit(DecorTag tag) { return static_cast<int>(1u << (static_cast<unsigned>(tag) % 32)); }
};

struct BuildingStep {
  BuildingStepType Type = BuildingStepType::Click;
  std::optional<int> QuestId;
  std::optional<platform::TimeSpan> Time, Cooldown;
};

struct EntityBuildingData {
  EntityBuildingData(const ConfigsLib::DbEntity& row, bool isMapObject);

  BuildingType Type;
  std::optional<std::vector<BuildingStep>> BuildSteps;  // none: it is there at once
  std::optional<UpgradeData> Upgrade;
  std::optional<int> UpgradesFrom;
  std::optional<int> CustomBuildKey;
  std::optional<int> PopulationIncrease, MaxPopulationIncrease;
  Ostrel::Productions Productions;
  std::optional<std::vector<ProductionSlotData>> ProductionSlots;
  bool IsFarm, CanFire;
  bool IsMapObject;
  std::string WindowPrefix;
  std::optional<int> NeedExpansionsPerHouse;

  static std::optional<std::vector<BuildingStep>> GetBuildingSteps(const ConfigsLib::DbEntity& row);
  // The one production of a building that needs nothing for it. Empty when it has none.
  static platform::Ptr<Production> GetProduction(const ConfigsLib::DbEntity& row);
};

// Rents of the buildings around rise.
struct DecorBonusData {
  int Percent = 0, Radius = 0;
};

struct EntityDecorData {
  explicit EntityDecorData(const ConfigsLib::DbEntity& row);

  int Id;
  DecorType Type;
  bool IsStatic;
  std::string DemolishAnimationModel;
  std::optional<DecorBonusData> BonusData;
  std::optional<Resources> DestroyPrice;
};

// Two looks of a map object: once it is finished, and before.
struct CityUserData {
  std::string baseModel, baseAnimModel, alternateModel, alternateAnimModel;

  static std::optional<CityUserData> CreateUserData(const ConfigsLib::DbEntity& row);
};

// All about one kind of thing that can stand on the map.
class EntityData final : public platform::Counted {
 public:
  EntityData(const ConfigsLib::DbEntity& row, EntityTable table);

  int Id;
  EntityType Type;
  std::string Version;
  bool ShowInQuest;
  int ShowForQuest;
  bool IsNoTransparent;
  bool HiddenMobile;
  std::optional<int> BuildingCountLimit;

  EntityViewData ViewData;
  EntityMapData MapData;
  EntityUnlockData UnlockData;
  std::optional<EntityShopData> ShopData;          // not of map objects
  std::optional<EntityBuildingData> BuildingData;  // not of decorations
  std::optional<EntityDecorData> DecorData;        // of decorations only
  std::optional<CityUserData> UserData;            // of some map objects

  std::string Thumb() const { return ViewData.Model + "_thumb"; }
  std::string BingoThumb() const { return ViewData.Model + "_thumb_bingo"; }
  std::string IconSmallPreview() const { return ViewData.Model + "_preview_small"; }

  int BaseUpgradeEntityId() const;  // where the chain of its upgrades begins
  bool IsUpgradeOf(int baseEntityId) const;
  bool IncludeInBuild() const { return !HiddenMobile; }
  std::string ToString() const { return platform::Format("{}:{}", ViewData.Model, Id); }
};

}  // namespace Ostrel
