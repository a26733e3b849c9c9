/*
 * Describes what can be placed in the city, with one record type for buildings, decorations and
 * map objects. DbEntity therefore carries the fields of all three, and those that don't concern an
 * entity stay at their defaults. The list types at the end add only a Config, which picks the file
 * and gives each table a type of its own. Skins are a separate table that points back to an entity
 * through EntityId.
 */
#pragma once

#include "city/config/configs_lib/db_resource.h"

// What can stand on the map of the city.
namespace ConfigsLib {

// What one step of building asks for.
struct DbNeedStep {
  static void Describe(platform::Description<DbNeedStep>);

  int Id = 0;  // of the step, from 1
  // Optional, so a step that gives no value differs from one that gives 0.
  std::optional<int> Cooldown, Quest, BuildTime;
};

// How many of a building may stand, and from when on.
struct DbBuildingLimit {
  static void Describe(platform::Description<DbBuildingLimit>);

  int Count = 0;
  // Each condition stands alone and may be absent; an absent one is not the same as a condition of
  // 0.
  std::optional<int> UnlockCost, NeedPopulation, Level, NeedBuilding;
  std::string LocationType;
  std::optional<int> PlaceTimer, BuildTimer;
};

struct DbEntity {
  static void Describe(platform::Description<DbEntity>);

  struct DbUserData {
    static void Describe(platform::Description<DbUserData>);
    // Needed for the std::optional in DbEntity: the default values below can't be used by an
    // implicit constructor before DbEntity is complete. DbModelDescr does without one since it has
    // no default values.
    DbUserData() {}

    struct DbModelDescr {
      static void Describe(platform::Description<DbModelDescr>);
      std::string Model, Animation;
    };

    bool NoBuildingStepsTooltip = false;
    bool Unmovable = false, Unstorable = false, Unrotatable = false;
    // Three states: not given, false and true. A bare if (NeedRoad) asks whether a value is there,
    // so it passes for a given false as well; compare the value or use value_or.
    std::optional<bool> NeedRoad;
    bool NeedUnlockedExpansion = false;
    std::optional<int> CustomBuildKeys;
    bool Farm = false, NoFire = false;
    std::optional<DbModelDescr> BaseModelDescr, AlternateModelDescr;
  };
  struct DbTag {
    static void Describe(platform::Description<DbTag>);
    Ostrel::DecorTag Id = Ostrel::DecorTag::roadfence;
    // Off by default, so a tag that was never filled doesn't count as an enabled roadfence.
    bool Enabled = false;
  };
  struct DbUpgradeData {
    static void Describe(platform::Description<DbUpgradeData>);
    // Refers to another entity by number; nothing in this struct checks that such an entity
    // exists.
    int Id = 0;  // of the building that it becomes
    std::string Event, Data;
    std::optional<int> NeedQuest;
  };
  struct DbSurroundBonus {
    static void Describe(platform::Description<DbSurroundBonus>);
    DbSurroundBonus() {}
    int Percent = 0, Radius = 0;
  };
  struct DbProductionSlot {
    static void Describe(platform::Description<DbProductionSlot>);
    int Id = 0;
    std::vector<DbResource> PriceResources;
  };

  int Id = 0;
  // Optional flags: test the value and not just its presence, as with NeedRoad.
  std::optional<bool> NoTransparent, HiddenMobile;
  std::optional<int> ForbiddenZoneId, ForbiddenZoneRadius;
  std::string Alias;
  std::string Model, Animation, StepAnimation;  // names of pictures begin with the model
  std::string Locations;                        // with commas between them; empty for all
  std::optional<int> SmartConnectionId;
  // Kept as text, so its reader must split it at the colons and accept both "se:0.5:1" and the
  // shorter "se:0.5".
  std::string Door;  // "se:0.5:1", the depth may be missing
  int Width = 0, Height = 0;
  std::optional<DbUserData> UserData;
  Ostrel::BuildingViewType BuildingViewType = Ostrel::BuildingViewType::none;
  Ostrel::RenderType RenderType = Ostrel::RenderType::render2d;
  Ostrel::DecorType SubType = Ostrel::DecorType::None;
  bool LockedMobile = false;

  // The shop.
  std::vector<DbBuildingLimit> BuildingLimits;
  Ostrel::ShopPage ShopPage = Ostrel::ShopPage::NEW;
  Ostrel::ShopView ShopViewMobile = Ostrel::ShopView::none;
  bool Unique = false;
  std::optional<int> UniqueId;
  std::vector<DbTag> Tags;
  // Empty vectors stand for no price and no extra items; there is no separate "not given" state.
  std::vector<DbResource> PriceResources, OnBuyItemsResources;

  // Buildings.
  Ostrel::BuildingType BuildingType = Ostrel::BuildingType::None;
  int BuildingSteps = 0;
  std::vector<DbNeedStep> NeedStepResources;
  std::optional<int> UpgradesFrom;
  // Several entries are possible, so a building can have more than one upgrade to choose between.
  std::vector<DbUpgradeData> UpgradeData;
  std::optional<int> PopulationInc, MaxPopulationInc;
  std::vector<DbResource> ProductionItems;
  int ProductionTime = 0;  // seconds
  std::optional<int> NeedExpansionsPerHouse, BuildingCountLimit;
  std::optional<DbSurroundBonus> SurroundBonus;
  std::string WindowPrefix;
  std::vector<DbProductionSlot> ProductionSlots;

  // Decorations.
  std::vector<DbResource> DestroyPrice, DestroyBonus;
  bool IsStatic = false;
  std::string DemolishType;

  // When it can be had.
  std::optional<int> UnlockCost, Level, NeedBuilding, Quest, NeedPopulation;
  std::string NeedLocation;
  std::string Version;
  bool ShowInQuest = false;
  int ShowForQuest = 0;
};

// The table is itself a vector, and the third name in Config is that of its elements. std::vector
// has no virtual destructor, so never delete such a table through a pointer to the vector.
struct BuildingsDbEntities : std::vector<DbEntity> {
  static constexpr ClientConfig Config{"buildings.xml", "items", "item"};
};
struct DecorDbEntities : std::vector<DbEntity> {
  static constexpr ClientConfig Config{"decor.xml", "items", "item"};
};
struct MapObjectsDbEntities : std::vector<DbEntity> {
  static constexpr ClientConfig Config{"mapobjects.xml", "items", "item"};
};

// Other looks of a building.
struct DbSkin {
  static void Describe(platform::Description<DbSkin>);

  int Id = 0;
  // The entity whose look this is; several skins may name the same one, so Id and not EntityId
  // tells them apart.
  int EntityId = 0;
  std::string Model;
  bool HasAnimationModel = false, HasWorkAnimationModel = false;
  std::string LocalizationKey;
};
struct DbSkins : std::vector<DbSkin> {
  static constexpr ClientConfig Config{"skins.xml", "skins", "skin"};
};

}  // namespace ConfigsLib
