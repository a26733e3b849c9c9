/*
 * Names the fields of locations, expansions and the map for the general readers, and reads the
 * text of the map by hand. DbMap::LoadDb parses the JSON once, hands the entries of four sections
 * to the helpers and appends what they return to the matching vectors. The helpers differ in
 * strictness: an expansion id that is no number raises an error, such a line number is skipped,
 * and an unknown kind of way is logged and kept as empty.
 */
#include "city/config/configs_lib/map_tables.h"

#include <climits>

#include "platform/data/json_object.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/text/texts.h"

namespace ConfigsLib {

using namespace platform;

DESCRIBE(DbLocation) {
  SMALL_FIRST_LETTERS();
  FIELDS(Id, IdNum, LocKeyName, Level, UnlockCost, QuestHolderOpen, ObjectUnlockBuildingMode, ComingSoon);
  FIELD(Quests).Items("quests", "quest");
  FIELDS(NeedForBuildingLocKey, GoToLocKey, RightWidth, LeftWidth, TopHeight, BottomHeight);
  // Needs its own name, since the rule of small first letters would look for "isExpedition".
  FIELD(IsExpedition).Named("expedition");
  FIELD(ChestIds).Items("chests", "chest");
}

DESCRIBE(DbExpansions::DbExpansion) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Cash, Money, Level);
}
DESCRIBE(DbExpansions::DbList) { FIELD(Expansions).Elements("expansion"); }
DESCRIBE(DbExpansions::DbExpansionLevel) {
  SMALL_FIRST_LETTERS();
  FIELD(LevelId).AsAttribute();
  FIELD(Cash);
}
DESCRIBE(DbExpansions::DbLevelList) { FIELD(LevelConfig).Elements("levelConfig"); }
DESCRIBE(DbExpansions) {
  SMALL_FIRST_LETTERS();
  FIELDS(Basic, Extra, UnlockLevel);
  FIELD(Exceptions).Items("exceptions", "ex");
}

DESCRIBE(ExpansionData) { FIELDS(Id, Group, Location); }
DESCRIBE(DbMap::LinePathData) { FIELDS(Line, Start, Finish); }
DESCRIBE(DbMap::PathData) { FIELDS(Location, ClosePaths, PartialPaths); }
DESCRIBE(DbMap::SpecPositonData) { FIELDS(Id, X, Y, Location); }
DESCRIBE(DbMap::Vector2i) { FIELDS(X, Y); }
DESCRIBE(DbMap::VectorData) { FIELDS(Type, Vectors); }
DESCRIBE(DbMap) { FIELDS(Expansions, PathDatas, SpecPositions, VectorDatas); }

namespace {

// Trims the name before reading it, so " 12 " gives 12; a name that is no number gives an empty
// optional and leaves the reaction to the caller.
std::optional<int> AsNumber(std::string_view name) {
  int number = 0;
  if (!FromText(typeOf<int>, &number, Trimmed(name))) return {};
  return number;
}

std::string TextOrNone(const JsonValue& value) {
  return value.Kind() == JsonKind::Text ? value.AsText() : std::string();
}

ExpansionData ReadExpansion(const JsonObject::Member& member) {
  const std::optional<int> id = AsNumber(member.key);
  // Raise must not return here, because *id below is undefined for an empty optional.
  if (!id) Raise("\"{}\" is no id of an expansion", member.key);
  const JsonObject expansion = member.value.AsObject();
  return {.Id = *id, .Group = expansion["group"].ToInt(), .Location = TextOrNone(expansion["location"])};
}

// The numbers of a line are pairs of start and finish.
std::vector<DbMap::LinePathData> ReadLines(const JsonValue& lines) {
  std::vector<DbMap::LinePathData> read;
  if (lines.IsNull()) return read;
  for (const auto& [name, value] : lines.AsObject()) {
    const std::optional<int> line = AsNumber(name);
    // A key that is no number or a line without a value is passed over, and the other lines are
    // still read.
    if (!line || value.IsNull()) continue;
    const JsonArray ends = value.AsArray();
    DbMap::LinePathData& path = read.emplace_back();
    path.Line = *line;
    // Testing i + 1 keeps both reads inside the array: [3, 7, 10, 12] gives Start {3, 10} and
    // Finish {7, 12}, while in [3, 7, 10] the 10 has no partner and is left out. Start and Finish
    // thus stay equally long.
    for (std::size_t i = 0; i + 1 < ends.Size(); i += 2) {
      path.Start.push_back(ends[i].ToInt());
      path.Finish.push_back(ends[i + 1].ToInt());
    }
  }
  return read;
}

DbMap::PathData ReadPath(const JsonObject::Member& member) {
  const JsonObject paths = member.value.AsObject();
  DbMap::PathData path{.Location = member.key, .ClosePaths = ReadLines(paths["lock"])};
  // PartialPaths stays unset without the key, but becomes an empty list when the key holds null.
  if (const JsonValue* partial = paths.Find("partial")) path.PartialPaths = ReadLines(*partial);
  return path;
}

DbMap::SpecPositonData ReadPosition(const JsonObject& position) {
  return {.Id = position["itemId"].ToInt(),
          .X = position["x"].ToInt(),
          .Y = position["y"].ToInt(),
          .Location = position.Contains("key") ? TextOrNone(position["loc"]) : "def"};
}

// "defCar2" is another way of the same kind as "defCar".
DbMap::VectorType TypeOfVector(const std::string& name) {
  // The first entry that begins the name wins, so a new type whose name begins with that of
  // another must stand before it in VectorType.
  for (const auto& entry : NamesOf<DbMap::VectorType>().Entries()) {
    if (name.starts_with(entry.name)) return static_cast<DbMap::VectorType>(entry.value);
  }
  WriteLog(LogKind::Assert, "bad map.json data: undefined vector type: " + name);
  return DbMap::VectorType::empty;
}

// The ways are drawn from their end to their beginning, twice as small as the map and upside down.
std::vector<DbMap::Vector2i> ReadWay(const JsonArray& points) {
  std::vector<DbMap::Vector2i> way;
  // The decrement happens inside the test, so the unsigned index ends at 0 without wrapping into
  // the body, and an empty array is never entered.
  for (std::size_t i = points.Size(); i-- > 0;) {
    const JsonObject point = points[i].AsObject();
    const DbMap::Vector2i next{2 * point["x"].ToInt(), -2 * point["y"].ToInt()};
    // Drops a point equal to the one just added: (1, 2), (1, 2), (3, 4) becomes {6, -8}, {2, -4}.
    // A later return to an earlier point is kept.
    if (way.empty() || way.back() != next) way.push_back(next);
  }
  return way;
}

}  // namespace

void DbMap::LoadDb(std::string_view content) {
  const JsonObject json = JsonObject::Parse(content);
  for (const auto& expansion : json["expansions"].AsObject()) Expansions.push_back(ReadExpansion(expansion));
  for (const auto& path : json["paths"].AsObject()) PathDatas.push_back(ReadPath(path));
  for (const JsonValue& position : json["specPositions"].AsArray()) {
    SpecPositions.push_back(ReadPosition(position.AsObject()));
  }
  for (const auto& [name, points] : json["vectors"].AsObject()) {
    const VectorType type = TypeOfVector(name);
    // A way without points adds no row, though its name has already been checked and perhaps
    // logged.
    if (auto way = ReadWay(points.AsArray()); !way.empty()) VectorDatas.push_back({type, std::move(way)});
  }
}

}  // namespace ConfigsLib
