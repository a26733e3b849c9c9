/*
 * Ties entities, their parts and skins to the names in their XML files. One description of
 * DbEntity serves buildings, decorations and map objects alike, since their list types share that
 * element type. Items is given a wrapping element and the name of its entries, while single values
 * are children or attributes of the entity itself. Most names follow the small-letter rule, and
 * Named marks the places where text and member differ.
 */
#include "city/config/configs_lib/entity_tables.h"

#include "platform/object/described.h"

namespace ConfigsLib {

DESCRIBE(DbNeedStep) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Cooldown, Quest, BuildTime);
}

DESCRIBE(DbBuildingLimit) {
  SMALL_FIRST_LETTERS();
  FIELDS(Count, UnlockCost, NeedPopulation, Level, NeedBuilding, PlaceTimer, BuildTimer);
  // The rule would give "locationType", but the text says "location".
  FIELD(LocationType).Named("location");
}

DESCRIBE(DbEntity::DbUserData::DbModelDescr) {
  SMALL_FIRST_LETTERS();
  FIELDS(Model, Animation);
}

DESCRIBE(DbEntity::DbUserData) {
  SMALL_FIRST_LETTERS();
  FIELDS(NoBuildingStepsTooltip, Unmovable, Unstorable, Unrotatable, NeedRoad, NeedUnlockedExpansion,
         CustomBuildKeys, Farm, NoFire);
  FIELD(BaseModelDescr).Named("base");
  FIELD(AlternateModelDescr).Named("alternate");
}

// The flag is the text inside the tag element, next to its id attribute, so a tag can be listed
// and still be switched off.
DESCRIBE(DbEntity::DbTag) {
  FIELD(Id).Named("id").AsAttribute();
  FIELD(Enabled).AsText();
}

DESCRIBE(DbEntity::DbUpgradeData) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Event, Data, NeedQuest);
}

DESCRIBE(DbEntity::DbSurroundBonus) {
  SMALL_FIRST_LETTERS();
  FIELDS(Percent, Radius);
}

DESCRIBE(DbEntity::DbProductionSlot) {
  FIELD(Id).Named("id").AsAttribute();
  FIELD(PriceResources).Items("price", "resource");
}

DESCRIBE(DbEntity) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(NoTransparent, HiddenMobile, ForbiddenZoneId, ForbiddenZoneRadius, Alias, Model, Animation,
         StepAnimation);
  // One "location" element holds all the locations in a single string, which is why this is a
  // plain field and not a list.
  FIELD(Locations).Named("location");
  FIELDS(SmartConnectionId, Door, Width, Height, UserData);
  // The text name shares nothing with the member, so a search of the XML for "buildingViewType"
  // finds nothing.
  FIELD(BuildingViewType).Named("optimized");
  FIELD(RenderType);
  FIELD(SubType).Named("subtype");
  FIELD(LockedMobile);

  FIELD(BuildingLimits).Items("buildingLimits", "buildingLimit");
  FIELDS(ShopPage, ShopViewMobile, Unique, UniqueId);
  FIELD(Tags).Items("tags", "tag");
  FIELD(PriceResources).Items("price", "resource");
  FIELD(OnBuyItemsResources).Items("onBuyItems", "resource");

  FIELDS(BuildingType, BuildingSteps);
  // The entries are called "step", and the id attribute of each gives the number of the step.
  FIELD(NeedStepResources).Items("needStepResources", "step");
  FIELD(UpgradesFrom);
  // The entries are called "building" because their id is that of the building that this one
  // becomes.
  FIELD(UpgradeData).Items("upgrades", "building");
  FIELDS(PopulationInc, MaxPopulationInc);
  FIELD(ProductionItems).Items("productionItems", "resource");
  FIELDS(ProductionTime, NeedExpansionsPerHouse, BuildingCountLimit, SurroundBonus, WindowPrefix);
  // The member speaks of slots, the text of a "productionQueue" with "slot" entries; each slot has
  // a price list of its own.
  FIELD(ProductionSlots).Items("productionQueue", "slot");

  FIELD(DestroyPrice).Items("destroyPrice", "resource");
  FIELD(DestroyBonus).Items("destroyBonus", "bonus");
  // The rule would give "isStatic"; the text uses "static", which is a keyword in C++ and can't
  // name a member.
  FIELD(IsStatic).Named("static");
  FIELD(DemolishType);

  FIELDS(UnlockCost, Level, NeedBuilding, Quest, NeedPopulation, NeedLocation, Version, ShowInQuest,
         ShowForQuest);
}

DESCRIBE(DbSkin) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(EntityId, Model);
  // A flag here, although the same text name holds a string in DbEntity.
  FIELD(HasAnimationModel).Named("animation");
  FIELD(HasWorkAnimationModel).Named("workAnimation");
  FIELD(LocalizationKey).Named("skinName");
}

}  // namespace ConfigsLib
