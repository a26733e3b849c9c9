/*
 * Makes a resident's town out of the common starting city and the plans of the quarters. A
 * temporary Town does all its work in its constructor: it takes over the starting things, fills
 * the first pieces of land, then buys more until the buildings fit the level. The last scene id,
 * the taken tiles and the number owned of each thing run through these steps and decide what is
 * chosen next and where it fits. No chance is involved, so the same resident and tables give the
 * same town.
 */
#include "local/city/resident_towns.h"

#include <climits>
#include <map>
#include <set>

#include "city/config/configs_lib/entity_tables.h"
#include "city/map/expansions/expansions.h"
#include "core/collections/sequences.h"
#include "local/city/city.h"
#include "local/city/city_tables.h"

namespace Vestra {

using namespace platform;
using ConfigsLib::DbEntity;

namespace {

constexpr int buildingsPerLevel = 4;

const DbEntity& RowOf(int entityId) {
  const DbEntity& row = CityTables::EntityRow(entityId);
  // A row that belongs to another id stops the town here, before it can lend a wrong size or
  // limit.
  if (row.Id != entityId) Raise("A resident's town has the unknown thing {}", entityId);
  return row;
}

bool IsWild(const DbEntity& row) { return row.SubType == Ostrel::DecorType::Obstacle; }

class Town {
 public:
  explicit Town(const JsonObject& resident)
      : id_(resident.GetNonNullInt("player_id")), level_(resident.GetNonNullInt("level")) {
    for (const char* name : {"entities", "readyBuildings", "notReadyBuildings", "expansions",
                             "expansionsExtra", "unlocks", "events", "craft", "locations"})
      told.Set(name, start_[name]);
    const JsonObject own = SectionOf(resident, "city");
    told.Set("skins", ListOf(own, "skins"));
    // Has to come before anything is built: it sets the last scene id, the taken tiles and the
    // counts on which Builds and Chooses rely.
    TakesOver(SectionOf(own, "rebuilt"));
    for (const auto& [land, quarter] : SectionOf(plan_, "first"))
      Builds(JsonValue(land).ToInt(), quarter.AsText());
    BuysLand();
  }

  const JsonObject told;

 private:
  // He has cleared the ground and built his first houses anew.
  void TakesOver(const JsonObject& rebuilt) {
    const JsonArray kept;
    for (const JsonValue& value : ListOf(start_, "entities")) {
      const JsonObject entity = value.AsObject();
      const int sceneId = entity.GetNonNullInt("sceneId");
      // Noted before wild things are dropped, so new ids lie above those of the cleared obstacles,
      // too.
      lastSceneId_ = std::max(lastSceneId_, sceneId);
      if (IsWild(RowOf(entity.GetNonNullInt("entityId")))) continue;
      for (const char* plot : {"H", "S"}) {
        if (Contains(ListOf(plots_, plot), entity["entityId"])) entity.Set("entityId", Chooses(plot));
      }
      // What is listed under this scene id wins over the choice made just before.
      if (const JsonValue* asHeLikes = rebuilt.Find(std::to_string(sceneId)))
        entity.Set("entityId", *asHeLikes);
      kept.Add(entity);
      // Looked up again because the entity may have been exchanged: tiles and count must be those
      // of the thing that stands there now.
      const DbEntity& row = RowOf(entity.GetNonNullInt("entityId"));
      Takes(IntRect::EntityRect({row.Width, row.Height},
                                {entity.GetNonNullInt("x"), entity.GetNonNullInt("y")}));
      ++owned_[row.Id];
    }
    told.Set("entities", kept);
  }

  // The next piece when the last one is full.
  void BuysLand() {
    const JsonArray orders = ListOf(plan_, "land");
    std::vector<std::string> quarters;
    for (const auto& [name, quarter] : SectionOf(plan_, "quarters")) {
      const auto level = quarter.AsObject().GetInt("level");
      if (level && *level <= level_) quarters.push_back(name);
    }
    // The id picks the order of the land and also the first quarter, after which the quarters take
    // turns: with 3 of them, id 7 begins at 7 % 3 = 1, then come 2 and 0. The table must have at
    // least one order, and one quarter within the resident's level.
    std::size_t next = id_;
    for (const JsonValue& land : orders[id_ % orders.Size()].AsArray()) {
      // Tested before each purchase. When the quota fills up in the middle of a piece, the rest of
      // its plan still gets decor, but no more buildings.
      if (IsContent()) return;
      told["expansions"].AsArray().Add(land);
      Builds(land.ToInt(), quarters[next++ % quarters.size()]);
    }
  }

  // Each letter of the plan is the top corner of what may stand there.
  void Builds(int land, const std::string& quarter) {
    const Vector2i corner = Ostrel::Expansions::GetExpansionPosition(land);
    int y = corner.y;
    for (const JsonValue& row : ListOf(SectionOf(SectionOf(plan_, "quarters"), quarter), "plan")) {
      int x = corner.x;
      // One letter is one tile: the third letter of the second row stands at corner.x + 2,
      // corner.y + 1.
      for (const char plot : row.AsText()) Builds(std::string_view(&plot, 1), {x++, y});
      ++y;
    }
  }

  void Builds(std::string_view plot, Vector2i corner) {
    if (!plots_.Contains(plot)) return;
    const auto entityId = Chooses(plot);
    if (!entityId) return;
    const DbEntity& row = RowOf(*entityId);
    const bool isBuilding = row.BuildingSteps > 0;
    const IntRect ground{corner.x, corner.y, corner.x + row.Width - 1, corner.y + row.Height - 1};
    // Nothing has been noted yet, so a plot given up here leaves scene ids, counts and tiles as
    // they were.
    if ((isBuilding && IsContent()) || !IsFree(ground)) return;
    Takes(ground);
    ++owned_[row.Id];
    const int sceneId = ++lastSceneId_;
    // The plan goes by the corner, the entity by its middle: a thing of 3 by 2 at 10, 20 covers 10
    // to 12 and 20 to 21, and is told at 11, 21.
    told["entities"].AsArray().Add(JsonObject{{"entityId", *entityId},
                                              {"sceneId", sceneId},
                                              {"x", corner.x + row.Width / 2},
                                              {"y", corner.y + row.Height / 2},
                                              {"dir", "se"},
                                              {"location", "def"},
                                              {"stored", false}});
    // IsContent counts these entries, so the quota fills up only if each new building is entered
    // here.
    if (isBuilding)
      told["readyBuildings"].AsObject().Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
  }

  // What he has fewest of, among what his level sells him. Each resident begins elsewhere in the list.
  std::optional<int> Chooses(std::string_view plot) {
    const JsonArray choice = ListOf(plots_, plot);
    std::optional<int> best;
    for (std::size_t i = 0; i < choice.Size(); ++i) {
      // Each thing placed moves the start on by one: among 5 things, id 2 after scene 11 begins at
      // 13 % 5 = 3.
      const int entityId = choice[(i + id_ + lastSceneId_) % choice.Size()].ToInt();
      const DbEntity& row = RowOf(entityId);
      const int limit = row.Unique ? 1 : row.BuildingCountLimit.value_or(INT_MAX);
      const bool isSold = row.Level.value_or(1) <= level_ && owned_[entityId] < limit;
      // Strictly fewer, so among equals the first in his turn stays. If nothing is within level
      // and limit, the answer is empty and Builds leaves the plot bare.
      if (isSold && (!best || owned_[entityId] < owned_[*best])) best = entityId;
    }
    return best;
  }

  bool IsContent() const {
    // Level 4 asks for 16 buildings, and the ready ones of the starting city count among them.
    return static_cast<int>(SectionOf(told, "readyBuildings").Size()) >= buildingsPerLevel * level_;
  }

  bool IsFree(const IntRect& ground) const {
    for (int x = ground.xmin; x <= ground.xmax; ++x) {
      for (int y = ground.ymin; y <= ground.ymax; ++y) {
        // The border of the land is not tested, so a plan must keep its plots within their piece.
        if (taken_.contains({x, y})) return false;
      }
    }
    return true;
  }
  void Takes(const IntRect& ground) {
    for (int x = ground.xmin; x <= ground.xmax; ++x) {
      for (int y = ground.ymin; y <= ground.ymax; ++y) taken_.insert({x, y});
    }
  }

  // Members are initialized in the order of their declaration: plots_ is read out of plan_ and
  // must stay behind it.
  const JsonObject start_ = ServerContent("city.json"), plan_ = ServerContent("resident_towns.json"),
                   plots_ = SectionOf(plan_, "plots");
  const int id_, level_;
  int lastSceneId_ = 0;
  std::map<int, int> owned_;  // by entity
  std::set<std::pair<int, int>> taken_;
};

}  // namespace

JsonObject TownOfResident(const JsonObject& resident) { return Town(resident).told; }

}  // namespace Vestra
