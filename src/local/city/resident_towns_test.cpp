/*
 * Makes the town of each resident with the shipped tables and checks it thing by thing and tile by
 * tile. Within a town, no scene id, piece of land or tile may occur twice, and levels and limits
 * must hold. Across the towns, no two lists of entities may be alike, and a higher level may not
 * have fewer buildings.
 */
#include "local/city/resident_towns.h"

#include <climits>
#include <map>
#include <set>

#include "city/config/configs_lib/entity_tables.h"
#include "city/map/expansions/expansions.h"
#include "core/collections/sequences.h"
#include "local/city/population.h"
#include "local/shipped_table.h"
#include "local/stored_object.h"
#include "platform/loop/world.h"

namespace Vestra {

using namespace platform;
using ConfigsLib::DbEntity;

TEST_CASE_FIXTURE(World, "each resident's town fits his level and his land, and is like no other") {
  std::map<int, DbEntity> buildings, decor;
  for (const DbEntity& row : ShippedTable<ConfigsLib::BuildingsDbEntities>()) buildings[row.Id] = row;
  for (const DbEntity& row : ShippedTable<ConfigsLib::DecorDbEntities>()) decor[row.Id] = row;
  std::map<int, std::size_t> sizes;  // by level
  std::set<std::string> towns;
  for (const JsonObject& resident : Residents::All()) {
    INFO(resident.GetText("name"));
    const int level = resident.GetNonNullInt("level");
    const JsonObject town = TownOfResident(resident);
    // An insert that finds its value already there fails the check below, so neither of these two
    // may be bought again.
    std::set<int> land{714, 791}, sceneIds;  // both are open from the start
    for (const JsonValue& bought : ListOf(town, "expansions")) CHECK(land.insert(bought.ToInt()).second);
    std::set<std::pair<int, int>> taken;
    std::map<int, int> owned;
    for (const JsonValue& value : ListOf(town, "entities")) {
      const JsonObject entity = value.AsObject();
      const int id = entity.GetNonNullInt("entityId"), sceneId = entity.GetNonNullInt("sceneId");
      CHECK(sceneIds.insert(sceneId).second);
      const bool isBuilding = buildings.contains(id);
      // Its scene id has been checked by now. Size and limit cannot be, as neither table has a row
      // for it.
      if (!isBuilding && !decor.contains(id)) continue;  // a landmark in the woods
      const DbEntity& row = isBuilding ? buildings[id] : decor[id];
      INFO(row.Model);
      CHECK(++owned[id] <= (row.Unique ? 1 : row.BuildingCountLimit.value_or(INT_MAX)));
      if (isBuilding) {
        CHECK(row.Level.value_or(1) <= level);
        CHECK(SectionOf(town, "readyBuildings").Contains(std::to_string(sceneId)));
      }
      const Vector2i place{entity.GetNonNullInt("x"), entity.GetNonNullInt("y")};
      const IntRect ground = IntRect::EntityRect({row.Width, row.Height}, place);
      for (int x = ground.xmin; x <= ground.xmax; ++x) {
        for (int y = ground.ymin; y <= ground.ymax; ++y) {
          CHECK(taken.insert({x, y}).second);
          CHECK(land.contains(Ostrel::Expansions::GetExpansionIdByPosition({x, y}, "def")));
        }
      }
    }
    // Residents of one level share an entry, and the count of the last one stays.
    sizes[level] = SectionOf(town, "readyBuildings").Size();
    CHECK(towns.insert(ListOf(town, "entities").ToJson()).second);
  }
  // The map runs by rising level, so the counts must never fall; equal ones pass.
  CHECK(std::ranges::is_sorted(sizes, {}, [](const auto& size) { return size.second; }));
  // Needs residents of both levels, since a missing one would read as 0. At four buildings per
  // level, full towns have 120 and 16, and 120 is more than 5 * 16 = 80.
  CHECK(sizes[30] > 5 * sizes[4]);
}

}  // namespace Vestra
