/*
 * Turns one database row into the parts of an EntityData: view, map and unlock data for every
 * entity, and shop, building, decoration or user data depending on the table it comes from. Values
 * of the row are read first and then overruled by fixed rules for obstacles, map objects and one
 * special id. Building data also draws on the quest upgrades and productions of TheDataBase, so
 * those must be in place before buildings are made. Chains of upgrades are followed later, on
 * request, by looking up one entity after the other.
 */
#include "city/config/entities/entity_data.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/quests/quest_upgrades_db.h"
#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;
using ConfigsLib::DbEntity;
using DbUserData = ConfigsLib::DbEntity::DbUserData;

namespace {

constexpr int alwaysRoad = 3008;  // the square in front of the town hall

// Only the presence of an animation matters, not its text: "mill" with any animation gives
// "mill_anim", and without one the result is empty.
std::string WithEnding(const std::string& model, std::string_view animation) {
  return animation.empty() ? std::string() : model + "_anim";
}

// Empty parts are kept and blanks are not trimmed: "a,,b" gives three parts, and an empty text
// gives one empty part.
std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> parts;
  for (std::size_t at = 0;;) {
    const std::size_t end = text.find(separator, at);
    parts.emplace_back(text.substr(at, end - at));
    if (end == text.npos) return parts;
    at = end + 1;
  }
}

std::optional<Resources> NoneWhenEmpty(Resources resources) {
  if (resources.empty()) return {};
  return resources;
}

// Rows without user data get the defaults of the type, so callers need no check of their own.
DbUserData UserDataOf(const DbEntity& row) { return row.UserData ? *row.UserData : DbUserData(); }

}  // namespace

EntityViewData::EntityViewData(const DbEntity& row)
    : Model(row.Model),
      AnimationModel(WithEnding(row.Model, row.Animation)),
      StepAnimationModel(WithEnding(row.Model, row.StepAnimation)),
      BuildingViewType(row.BuildingViewType),
      RenderType(row.RenderType),
      NoBuildingStepsTooltip(UserDataOf(row).NoBuildingStepsTooltip) {}

EntityDoorData::EntityDoorData(std::string_view text) {
  const std::vector<std::string> parts = Split(text, separator);
  const auto read = [&](std::size_t part, float& number) {
    return FromText(typeOf<float>, &number, parts[part]);
  };
  // The count is tested first because the reads index into the parts. A third part is optional and
  // leaves depth at its default when absent, but must be a number when present; further parts are
  // ignored.
  const bool isRead = parts.size() >= 2 && FromName(parts[0], dir) && read(1, offset) &&
                      (parts.size() == 2 || read(2, depth));
  if (!isRead) Raise("\"{}\" is no door", text);
}

// --- The map

EntityMapData::EntityMapData(const DbEntity& row, EntityTable table)
    : Size(row.Width, row.Height),
      IsLocked(row.LockedMobile),
      ForbiddenZoneId(row.ForbiddenZoneId),
      ForbiddenZoneRadius(row.ForbiddenZoneRadius) {
  const DbUserData user = UserDataOf(row);
  IsMovable = !user.Unmovable;
  IsStorable = !user.Unstorable;
  IsRotatable = !user.Unrotatable;
  // Where the row says nothing, only buildings need a road.
  NeedRoad = user.NeedRoad.value_or(table == EntityTable::Buildings);
  // Without user data an unlocked expansion is needed; with it, its own flag decides.
  NeedUnlockedExpansion = !row.UserData || user.NeedUnlockedExpansion;
  if (row.SmartConnectionId) SmartConnectionId = static_cast<SmartConnectionType>(*row.SmartConnectionId);
  if (table == EntityTable::Buildings && !row.Door.empty()) DoorData.emplace(row.Door);
  if (!row.Locations.empty()) locations = GetLocations(row.Locations);

  // This comes after the row was read so that it replaces any connection given there.
  if (row.Id == alwaysRoad) SmartConnectionId = SmartConnectionType::Road;
  // Obstacles lose what the row said about places and zones, so this has to follow the reading
  // above. Without a list of locations they are allowed everywhere.
  if (table == EntityTable::Decor && row.SubType == DecorType::Obstacle) {
    BindToItsPlace();
    locations.reset();
    ForbiddenZoneId.reset();
    ForbiddenZoneRadius.reset();
    SmartConnectionId.reset();
  }
  if (table == EntityTable::MapObjects) {
    BindToItsPlace();
    NeedUnlockedExpansion = false;
  }
}

void EntityMapData::BindToItsPlace() { IsMovable = IsStorable = IsRotatable = false; }

std::vector<std::string> EntityMapData::GetAvailableLocations() const {
  // No list means no restriction, so all known locations are given; IsAllowedInLocation follows
  // the same rule without building the list.
  return locations ? *locations : TheDataBase().LocationsDB->AllLocations();
}

bool EntityMapData::IsAllowedInLocation(std::string_view location) const {
  return !locations || Vestra::Contains(*locations, location);
}

std::vector<std::string> EntityMapData::GetLocations(std::string_view text) { return Split(text, ','); }

// --- The shop

EntityShopData::EntityShopData(const DbEntity& row)
    : ShopPage(row.ShopPage), ShopView(row.ShopViewMobile), Unique(row.Unique), UniqueId(row.UniqueId) {
  for (const DbEntity::DbTag& tag : row.Tags) {
    // Each enabled tag sets its own bit, so a tag that appears twice does no harm.
    if (tag.Enabled) DecorTags |= Bit(tag.Id);
  }
  if (row.SubType == DecorType::Obstacle) DecorTags |= Bit(DecorTag::obstacle);
  if (!row.PriceResources.empty()) {
    // The price exists only when the row names at least one part, so an entity without a price
    // differs from one with an empty price.
    Price.emplace();
    for (const auto& part : row.PriceResources) Price->push_back(EntityPriceResource::Create(part, row.Id));
  }
  if (!row.OnBuyItemsResources.empty()) OnBuyAwards = Loot::CreateAll(row.OnBuyItemsResources);
}

// --- Buildings

namespace {

BuildingStep StepOf(const ConfigsLib::DbNeedStep& row) {
  const auto seconds = [](std::optional<int> count) {
    return count ? std::optional(TimeSpan::Seconds(*count)) : std::nullopt;
  };
  // A quest wins over a build time when the row has both, and only a quest step carries a
  // cooldown. With neither, the step keeps its defaults.
  if (row.Quest) return {BuildingStepType::Quest, row.Quest, {}, seconds(row.Cooldown)};
  if (row.BuildTime) return {BuildingStepType::Time, {}, seconds(row.BuildTime), {}};
  return {};
}

std::optional<UpgradeData> UpgradeOf(const DbEntity& row) {
  if (!row.UpgradeData.empty()) {
    // Upgrade data in the row goes before the quest upgrades, and only its first entry is used.
    const DbEntity::DbUpgradeData& first = row.UpgradeData.front();
    return UpgradeData{row.Id, first.Id, first.NeedQuest, UpgradeType::end};
  }
  const auto& byQuests = TheDataBase().QuestUpgradesDB->UpgradesData;
  const auto found = byQuests.find(row.Id);
  if (found == byQuests.end()) return {};
  return found->second;
}

Productions ProductionsOf(const DbEntity& row) {
  // Without items of its own the row takes all productions stored under its id. Otherwise it gets
  // exactly one, under key 1, and GetProduction may still take that one from the stored
  // productions.
  if (row.ProductionItems.empty()) return TheDataBase().ProductionsDB->GetProductions(row.Id);
  Productions one;
  one.Add(1, EntityBuildingData::GetProduction(row));
  return one;
}

std::optional<std::vector<ProductionSlotData>> SlotsOf(const DbEntity& row) {
  std::vector<ProductionSlotData> slots;
  for (const auto& slot : row.ProductionSlots) slots.emplace_back(slot.Id, slot.PriceResources);
  // A craft building has at least the slot with id 0; other buildings without slots get none at
  // all.
  if (slots.empty() && row.BuildingType == BuildingType::Craft) slots.emplace_back(0);
  if (slots.empty()) return {};
  return slots;
}

}  // namespace

EntityBuildingData::EntityBuildingData(const DbEntity& row, bool isMapObject)
    : Type(row.BuildingType),
      BuildSteps(GetBuildingSteps(row)),
      Upgrade(UpgradeOf(row)),
      UpgradesFrom(row.UpgradesFrom),
      CustomBuildKey(UserDataOf(row).CustomBuildKeys),
      PopulationIncrease(row.PopulationInc),
      MaxPopulationIncrease(row.MaxPopulationInc),
      Productions(ProductionsOf(row)),
      ProductionSlots(SlotsOf(row)),
      IsFarm(UserDataOf(row).Farm),
      CanFire(!UserDataOf(row).NoFire),
      IsMapObject(isMapObject),
      WindowPrefix(row.WindowPrefix),
      NeedExpansionsPerHouse(row.NeedExpansionsPerHouse) {}

std::optional<std::vector<BuildingStep>> EntityBuildingData::GetBuildingSteps(const DbEntity& row) {
  if (row.BuildingSteps <= 0) return {};
  std::vector<BuildingStep> steps(static_cast<std::size_t>(row.BuildingSteps));
  for (const ConfigsLib::DbNeedStep& need : row.NeedStepResources) {
    // Ids count from 1, so id 3 fills index 2. The first id out of range ends the loop: steps
    // filled before it stay, the remaining needs are not read, and unfilled steps keep their
    // defaults.
    if (need.Id < 1 || need.Id > row.BuildingSteps) {
      LogError("Entity #{}invalid number of constuction steps: buildingSteps ({}) != needStepResources({})",
               row.Id, row.BuildingSteps, row.NeedStepResources.size());
      break;
    }
    steps[static_cast<std::size_t>(need.Id - 1)] = StepOf(need);
  }
  return steps;
}

Ptr<Production> EntityBuildingData::GetProduction(const DbEntity& row) {
  // A stored production under key 1 goes before the items of the row; the result is null when
  // there is neither.
  if (const auto first = TheDataBase().ProductionsDB->GetProductions(row.Id).Find(1)) return first;
  if (row.ProductionItems.empty()) return {};
  return New<Production>(1, row.ProductionItems, row.ProductionTime);
}

// --- Decorations

EntityDecorData::EntityDecorData(const DbEntity& row)
    : Id(row.Id),
      Type(row.SubType),
      IsStatic(row.IsStatic),
      DemolishAnimationModel(row.DemolishType),
      DestroyPrice(NoneWhenEmpty(Resource::CreateAll(row.DestroyPrice))) {
  if (row.SurroundBonus) BonusData = {row.SurroundBonus->Percent, row.SurroundBonus->Radius};
  // NoneWhenEmpty has turned a missing price into none. An obstacle gets an empty price instead,
  // so its DestroyPrice can always be read.
  if (!DestroyPrice && Type == DecorType::Obstacle) DestroyPrice.emplace();
}

std::optional<CityUserData> CityUserData::CreateUserData(const DbEntity& row) {
  if (!row.UserData) return {};
  // A missing description gives empty strings, so one of the two models may be absent while the
  // user data still exists.
  const auto model = [](const auto& description) { return description ? description->Model : std::string(); };
  const auto animation = [](const auto& description) {
    return description ? description->Animation : std::string();
  };
  const auto &base = row.UserData->BaseModelDescr, &alternate = row.UserData->AlternateModelDescr;
  return CityUserData{model(base), animation(base), model(alternate), animation(alternate)};
}

// --- The entity

EntityData::EntityData(const DbEntity& row, EntityTable table)
    : Id(row.Id),
      Type(table == EntityTable::Decor ? EntityType::Decor : EntityType::Building),
      Version(row.Version),
      ShowInQuest(row.ShowInQuest),
      ShowForQuest(row.ShowForQuest),
      IsNoTransparent(row.NoTransparent.value_or(false)),
      HiddenMobile(row.HiddenMobile.value_or(false)),
      BuildingCountLimit(row.Unique ? 1 : row.BuildingCountLimit),
      ViewData(row),
      MapData(row, table),
      UnlockData(row) {
  const bool isMapObject = table == EntityTable::MapObjects;
  // Map objects are not sold and get no shop data; user data is made for them alone. They still
  // count as buildings and receive building data below.
  if (isMapObject) {
    UserData = CityUserData::CreateUserData(row);
  } else {
    ShopData.emplace(row);
  }
  if (Type == EntityType::Decor) {
    DecorData.emplace(row);
  } else {
    BuildingData.emplace(row, isMapObject);
  }
}

namespace {

// The chain of upgrades that led to an entity, from the last one back. A chain that leads back to itself
// ends.
std::vector<int> ComesFrom(const EntityData& entity) {
  std::vector<int> chain;
  const EntityData* at = &entity;
  while (at && at->BuildingData && at->BuildingData->UpgradesFrom) {
    const int before = *at->BuildingData->UpgradesFrom;
    // The check stops a loop: with 30 from 20, 20 from 10 and 10 from 30, the chain of 30 is 20,
    // 10, 30 and ends when 20 comes up again.
    if (Vestra::Contains(chain, before)) break;
    chain.push_back(before);
    // When the lookup yields null the walk ends, but the id just added stays in the chain.
    at = TheDataBase().GetEntityData(before).Get();
  }
  return chain;
}

}  // namespace

int EntityData::BaseUpgradeEntityId() const {
  const std::vector<int> chain = ComesFrom(*this);
  // The last link is the oldest: if 30 comes from 20 and 20 from 10, the base of 30 is 10. An
  // entity that is no upgrade is its own base.
  return chain.empty() ? Id : chain.back();
}

bool EntityData::IsUpgradeOf(int baseEntityId) const {
  // Any earlier stage counts, not just the first. The entity's own id does not, unless its chain
  // leads back to it.
  return Vestra::Contains(ComesFrom(*this), baseEntityId);
}

}  // namespace Ostrel
