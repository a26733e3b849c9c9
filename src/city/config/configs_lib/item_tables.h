/*
 * Holds the tables of goods and of the ways to get them: production in buildings, club events and
 * craft recipes. The records are plain data filled through Describe, and each table is a vector
 * with a Config for its file. Entities are referred to by number, so the tables have to be joined
 * by searching for ids. Only DbCraftData does some work itself, turning its date texts into dates
 * on request.
 */
#pragma once

#include <climits>

#include "city/config/configs_lib/db_resource.h"

// Goods, and how they come about.
namespace ConfigsLib {

struct DbItem {
  static void Describe(platform::Description<DbItem>);

  struct DbBoost {
    static void Describe(platform::Description<DbBoost>);
    // Lets DbItem hold a std::optional of this struct, since its default value isn't usable before
    // DbItem is complete.
    DbBoost() {}
    Ostrel::BoostItemType Type = Ostrel::BoostItemType::Unknown;
  };

  int Id = 0;
  bool Hidden = false;
  Ostrel::ItemType Type = Ostrel::ItemType::SimpleItem;
  Ostrel::ItemSource Source = Ostrel::ItemSource::Ask;
  // Empty for an item outside any group; ItemGroupType has no value for that.
  std::optional<Ostrel::ItemGroupType> Group;
  // By default practically no limit. Adding to INT_MAX overflows, which is undefined for int, so
  // compare a count with Limit and don't compute Limit + 1.
  int Limit = INT_MAX;  // that a player can have
  std::optional<int> Money, Cash, SellingPrice;
  int ItemScore = 0;
  std::optional<int> EntityId;  // that the item places or unlocks
  std::vector<DbResource> Compensation;
  std::string Model, Alias;
  std::vector<DbResource> BonusResources;
  std::optional<DbBoost> Boost;
};
struct DbItems : std::vector<DbItem> {
  static constexpr ClientConfig Config{"items.xml", "items", "item"};
};

struct DbProduction {
  static void Describe(platform::Description<DbProduction>);

  int Id = 0;
  // Check each list before looping over it; absent and empty are different states.
  std::optional<std::vector<DbResource>> IncomingResources, OutcomingResources;
  int Time = 0;  // seconds
  int Level = 0;
  std::string LocKey, Icon, Animation, GrowAnimation;
  int ProgressFrames = 0;
};
// All that one entity can produce.
struct DbProductionItem {
  static void Describe(platform::Description<DbProductionItem>);
  // Of the entity, whereas the Id in DbProduction is that of a single production.
  int Id = 0;
  std::optional<std::vector<DbProduction>> Productions;
};
struct DbProductions : std::vector<DbProductionItem> {
  static constexpr ClientConfig Config{"productions.xml", "items", "item"};
};

// An event that a club can hold.
struct DbEventItem {
  static void Describe(platform::Description<DbEventItem>);

  struct DbOneResource {
    static void Describe(platform::Description<DbOneResource>);
    // Optional inside an optional for the members that use this struct: check the outer one first,
    // then Resource.
    std::optional<DbResource> Resource;
  };
  struct DbSlot {
    static void Describe(platform::Description<DbSlot>);
    int Cost = 0;
    std::optional<DbOneResource> Bonus;
  };

  int Id = 0;
  int BuildingId = 0;
  std::optional<std::vector<DbSlot>> Slots;
  int Time = 0;
  std::string LocalizationId, UiMobileBackground, Animation;
  // This Bonus belongs to the whole event; the slots have their own besides.
  std::optional<DbOneResource> Bonus, PaymentMethod;
};
struct DbEvents : std::vector<DbEventItem> {
  static constexpr ClientConfig Config{"events.xml", "items", "item"};
};

namespace Db {

// A recipe of a craft building.
class DbCraftData {
 public:
  static void Describe(platform::Description<DbCraftData>);

  int Id = 0;
  int EntityId = 0;
  std::optional<std::vector<DbResource>> Items;
  int Time = 0;  // seconds
  std::optional<DbResource> Production;
  std::vector<DbResource> ProductionBonus;
  int Cash = 0;
  // The dates as written in the file; read them through DateStart and DateFinish, which can return
  // no date.
  std::string DateStartString, DateFinishString;
  int Level = 0;

  // Hands ReadDate both the text and the stored date. The method is const, yet the stored date is
  // mutable and open to writing, so threads that share a recipe shouldn't count on const alone.
  std::optional<platform::DateTime> DateStart() const { return ReadDate(DateStartString, dateStart); }
  std::optional<platform::DateTime> DateFinish() const { return ReadDate(DateFinishString, dateFinish); }

 private:
  // Mutable because the const methods above pass these on for ReadDate to fill; they are not part
  // of the text.
  mutable std::optional<platform::DateTime> dateStart, dateFinish;
};
struct DbCraft : std::vector<DbCraftData> {
  static constexpr ClientConfig Config{"craft.xml", "items", "item"};
};

}  // namespace Db
}  // namespace ConfigsLib
