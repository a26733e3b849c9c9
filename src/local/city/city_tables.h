#pragma once

#include "city/config/configs_lib/db_resource.h"
#include "city/config/configs_lib/progress_tables.h"
#include "platform/data/json_object.h"

namespace ConfigsLib {
struct DbEntity;
struct DbItem;
}  // namespace ConfigsLib

namespace Vestra {

// What the city's server reads in the configuration, from the very files that it hands out: the game grants
// what the server's answers say.
namespace CityTables {

// What dropped, as an answer lists it. Some of it drops only now and then.
platform::JsonArray Drop(const std::vector<ConfigsLib::DbResource>& rows, int bonusPercent = 0);
platform::JsonArray Listed(const std::vector<ConfigsLib::DbResource>& rows);  // as if all of it did

const ConfigsLib::DbItem* ItemRow(int id);          // null when there is none
const ConfigsLib::DbEntity& EntityRow(int id);      // an empty one when there is none
ConfigsLib::DbLevels::DbLevel LevelRow(int level);  // or the nearest one that there is

struct Production {
  std::vector<ConfigsLib::DbResource> yield;
  int seconds = 0;
};
// One that a building runs; the first is that of a house. None when the building has no such production.
std::optional<Production> ProductionOf(int entity, int production);
// Houses begin anew by themselves.
bool ProducesByItself(int entity);

}  // namespace CityTables

}  // namespace Vestra
