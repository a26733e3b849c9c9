/*
 * Looks up rewards, items, entities, levels and productions in the shipped configuration and turns
 * reward rows into JSON for the server's answers. Production and level data are gathered in one
 * Tables object, built at the first need and then kept; items and entities come from ShippedTable.
 * Lookups change nothing, but Drop draws random numbers, so its result must be kept if it is
 * needed twice.
 */
#include "local/city/city_tables.h"

#include <algorithm>
#include <map>

#include "city/config/configs_lib/entity_tables.h"
#include "city/config/configs_lib/item_tables.h"
#include "city/config/configs_lib/producer.h"
#include "city/config/database/shipped_tables.h"
#include "local/shipped_table.h"
#include "platform/object/random.h"

namespace Vestra {

using namespace platform;
using ConfigsLib::DbEntity;
using ConfigsLib::DbResource;

namespace {

struct Tables {
  Tables() {
    const auto read = []<class Table>(Table) {
      return ConfigsLib::Producer::DbByContent<Table>(
          Ostrel::ShippedTables().at(std::string(Table::Config.ConfigFileName)), ".xml");
    };
    const auto addHouses = [this](const auto& rows) {
      for (const auto& row : rows) {
        // Buildings without items are left out, which is what makes ProducesByItself false for
        // them. An Id that occurs again replaces the earlier entry, so map objects win over
        // buildings.
        if (!row.ProductionItems.empty()) houses[row.Id] = {row.ProductionItems, row.ProductionTime};
      }
    };
    addHouses(read(ConfigsLib::BuildingsDbEntities()));
    addHouses(read(ConfigsLib::MapObjectsDbEntities()));  // some landmarks pay rent as well
    for (const auto& row : read(ConfigsLib::DbProductions())) {
      for (const auto& production : row.Productions.value_or(std::vector<ConfigsLib::DbProduction>()))
        productions[{row.Id, production.Id}] = {
            production.OutcomingResources.value_or(std::vector<DbResource>()), production.Time};
    }
    levels = read(ConfigsLib::DbLevels()).Levels;
  }

  std::vector<ConfigsLib::DbLevels::DbLevel> levels;
  std::map<int, CityTables::Production> houses;
  std::map<std::pair<int, int>, CityTables::Production> productions;  // by building and number
};

const Tables& All() {
  // Built on the first call. If a table is missing, at() throws, and the next call tries again.
  static const Tables tables;
  return tables;
}

bool Drops(const DbResource& row) {
  // ProbabilityNeed takes precedence where it is set. A negative chance drops without a draw; 0
  // never drops, as no draw is below it.
  const int chance = row.ProbabilityNeed.value_or(row.Probability);
  return chance < 0 || RandomInt(0, 100) < chance;
}

JsonObject Award(const DbResource& row, int bonusPercent) {
  // Widened to 64 bits before multiplying, so the product cannot overflow an int. The division
  // cuts fractions: 15 with 10 percent gives 15 + 1 = 16.
  const std::int64_t count = row.Count + std::int64_t{row.Count} * bonusPercent / 100;
  const JsonObject award{{"type", ToText(row.Type)}, {"count", count}};
  if (row.Type == Ostrel::AwardType::item) award.Add("itemId", row.ItemId);
  if (row.Type == Ostrel::AwardType::skin || row.Type == Ostrel::AwardType::chest) award.Add("id", row.Id);
  return award;
}

}  // namespace

JsonArray CityTables::Drop(const std::vector<DbResource>& rows, int bonusPercent) {
  JsonArray awards;
  // Each row is drawn for separately, so all or none may drop.
  for (const DbResource& row : rows) {
    if (Drops(row)) awards.Add(Award(row, bonusPercent));
  }
  return awards;
}

JsonArray CityTables::Listed(const std::vector<DbResource>& rows) {
  JsonArray awards;
  for (const DbResource& row : rows) awards.Add(Award(row, 0));
  return awards;
}

const ConfigsLib::DbItem* CityTables::ItemRow(int id) {
  const auto& items = ShippedTable<ConfigsLib::DbItems>();
  const auto found = std::ranges::find(items, id, &ConfigsLib::DbItem::Id);
  return found == items.end() ? nullptr : &*found;
}

const DbEntity& CityTables::EntityRow(int id) {
  static const DbEntity none;
  static const auto rows = [] {
    std::map<int, const DbEntity*> byId;
    const auto add = [&](const std::vector<DbEntity>& table) {
      // Keeps addresses, not copies, so the shipped tables must stay in place. For an Id in
      // several tables the last one added wins.
      for (const DbEntity& row : table) byId[row.Id] = &row;
    };
    add(ShippedTable<ConfigsLib::BuildingsDbEntities>());
    add(ShippedTable<ConfigsLib::DecorDbEntities>());
    add(ShippedTable<ConfigsLib::MapObjectsDbEntities>());
    return byId;
  }();
  const auto found = rows.find(id);
  return found == rows.end() ? none : *found->second;
}

ConfigsLib::DbLevels::DbLevel CityTables::LevelRow(int level) {
  const auto& levels = All().levels;
  // With 30 levels, 0 and -3 give the first row and 45 the last. Negative levels are raised before
  // the conversion to size_t, where they would turn huge and give the last row. The table must not
  // be empty, as clamp needs an upper bound of at least 1.
  return levels.at(std::clamp<std::size_t>(std::max(level, 1), 1, levels.size()) - 1);
}

bool CityTables::ProducesByItself(int entity) { return All().houses.contains(entity); }

std::optional<CityTables::Production> CityTables::ProductionOf(int entity, int production) {
  // A house has a single production, so the number asked for is ignored.
  if (const auto house = All().houses.find(entity); house != All().houses.end()) return house->second;
  const auto found = All().productions.find({entity, production});
  if (found == All().productions.end()) return {};
  return found->second;
}

}  // namespace Vestra
