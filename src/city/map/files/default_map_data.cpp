/*
 * Reads and writes the map file of a location as JSON and keeps its entities by scene id in
 * between. Loading fills Entities and then lays the building progress over them; saving splits the
 * valid ones back into the same three sections. Entities come in with `valid` off, so one that is
 * not checked after loading is missing from the next save. SCENE_ID has to be set to the
 * location's range before loading, which can only raise it, and NewEntity counts on from there.
 */
#include "city/map/files/default_map_data.h"

#include <algorithm>

#include "city/config/database/content_loader.h"
#include "city/config/database/data_base_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/map.h"
#include "core/time/step_timing.h"
#include "platform/data/json.h"
#include "platform/files/files.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;
using MapEntityData = DefaultMapData::MapEntityData;

namespace {

const std::string& LocationsDirPath() { return SourceContentLoader::ConfigPath(); }

std::string TextOfMap(std::string_view location) {
  std::optional<std::string> text = DefaultMapData::ReadFile(location);
  if (!text) Raise("there is no file {}", DefaultMapData::defaultMapPath(location));
  return std::move(*text);
}

MapEntityData ReadMapEntity(const JsonObject& data) {
  MapEntityData entity{.location = data["location"].AsText(),
                       .position = {data["x"].ToInt(), data["y"].ToInt()},
                       .sceneId = data["sceneId"].ToInt(),
                       .entityId = data["entityId"].ToInt()};
  if (data.Contains("dir")) entity.dir = FromJson<Direction>(data["dir"].ToJson());
  return entity;
}

// The entity's own location is ignored in favour of the caller's, so a map saved under another
// name takes that name throughout. A direction of none is left out, just as ReadMapEntity accepts
// a file without one.
JsonObject WriteMapEntity(const MapEntityData& entity, std::string_view location) {
  const JsonObject data{{"x", entity.position.x}, {"y", entity.position.y}};
  if (entity.dir != Direction::none) data.Set("dir", NameOf(entity.dir));
  data.Set("sceneId", entity.sceneId);
  data.Set("entityId", entity.entityId);
  data.Set("location", location);
  return data;
}

}  // namespace

// --- The folder

std::string DefaultMapData::FileName(std::string_view locationId) {
  if (locationId == LocationData::def) return Format("{}{}", DefaultMapPrefix, DefaultMapExtension);
  return Format("{}{}{}", MapPrefix, locationId, DefaultMapExtension);
}

std::string DefaultMapData::defaultMapPath(std::string_view locationId) {
  return InFolder(LocationsDirPath(), FileName(locationId));
}

std::optional<std::string> DefaultMapData::ReadFile(std::string_view locationId) {
  const std::string path = defaultMapPath(locationId);
  // The qualified name is needed, because the member ReadFile hides the platform's function inside
  // this class.
  return FileExists(path) ? std::optional(platform::ReadFile(path)) : std::nullopt;
}

bool DefaultMapData::IsDefaultMap(std::string_view fileName) {
  // The second test is needed because MapPrefix begins with DefaultMapPrefix, so
  // default_map_valley.dat contains both.
  return fileName.contains(DefaultMapPrefix) && !fileName.contains(MapPrefix);
}

// Searches the raw text for a width field instead of parsing it: CreateNewExpedition writes one,
// SaveLocationToJson does not. Raises when there is no file.
bool DefaultMapData::IsExpedition(std::string_view location) {
  return TextOfMap(location).contains("\"width\":");
}

std::vector<std::string> DefaultMapData::GetLocationIds() {
  std::vector<std::string> ids;
  for (const std::string& name : FilesIn(LocationsDirPath())) {
    if (!name.starts_with(DefaultMapPrefix) || !name.ends_with(DefaultMapExtension)) continue;
    const std::string stem = name.substr(0, name.size() - DefaultMapExtension.size());
    // For default_map_valley.dat the stem is default_map_valley, and dropping the 12 characters of
    // MapPrefix leaves valley.
    ids.push_back(IsDefaultMap(name) ? std::string(LocationData::def) : stem.substr(MapPrefix.size()));
  }
  return ids;
}

// Adds to the name until it is free: with "sands" and "sands 1" taken, "sands" becomes "sands 1
// 1".
std::string DefaultMapData::GetNewExpeditionName(std::string newName) {
  const std::vector<std::string> taken = GetLocationIds();
  while (std::ranges::count(taken, newName)) newName += " 1";
  return newName;
}

void DefaultMapData::CreateNewExpedition(std::string_view name, Vector2i size) {
  const Vector2i array = Map::GetMapArrayDimensions(size.x, size.y);
  const JsonObject file{{"width", size.x}, {"height", size.y}, {"mapSize", array.x}, {"indent", array.y}};
  // An empty map still writes its three sections, which LoadBuildingsFromJson reads without asking
  // whether they are there.
  DefaultMapData().SaveEntitiesToJson(file, name);
  WriteFile(defaultMapPath(name), file.ToJson());
}

// --- Reading

void DefaultMapData::LoadLocationFromJson(std::string_view location) {
  const Vestra::SimpleLogProfiler timing(Format("LoadLocationFromJson {}", location));
  LoadBuildingsFromJson(JsonObject::Parse(TextOfMap(location)));
}

void DefaultMapData::LoadExpeditionFromJson(std::string_view location) {
  LoadLocationFromJson(location);
  currentExpedition = FromJson<ExpeditionData>(TextOfMap(location));
}

// Progress refers to entities by scene id, so these must be in place before the other two sections
// are read; progress without an entity is dropped. What an earlier load left in Entities goes, but
// SCENE_ID stays at least as high as it was.
void DefaultMapData::LoadBuildingsFromJson(const JsonObject& defaultMap) {
  Entities.clear();
  for (const auto& member : defaultMap["entities"].AsObject()) {
    const MapEntityData entity = ReadMapEntity(member.value.AsObject());
    SCENE_ID = std::max(SCENE_ID, entity.sceneId);
    SetEntity(entity);
  }
  for (const auto& member : defaultMap["notReadyBuildings"].AsObject()) {
    const JsonObject site = member.value.AsObject();
    MapEntityData* entity = GetEntity(site["sceneId"].ToInt());
    if (!entity) continue;
    entity->currentBuildStep = site["currentBuildStep"].ToInt();
    // Only the presence of cdTimeStep counts, not its number, which is why saving can write 0.
    entity->cooldownComplete = site.Contains("cdTimeStep");
  }
  for (const auto& member : defaultMap["readyBuildings"].AsObject()) {
    const JsonObject building = member.value.AsObject();
    if (MapEntityData* entity = GetEntity(building["sceneId"].ToInt()))
      entity->enabled = building.GetBool("enabled", false);
  }
}

// --- Writing

void DefaultMapData::SaveEntitiesToJson(const JsonObject& jo, std::string_view location) const {
  // These objects are const and still take Set, and so does `jo`: the sections end up in the
  // caller's object, which Save then writes out.
  const JsonObject entities, ready, notReady;
  for (const auto& [sceneId, entity] : Entities) {
    if (!entity.valid) continue;
    const std::string key = std::to_string(sceneId);
    entities.Set(key, WriteMapEntity(entity, location));
    const JsonObject progress{{"sceneId", sceneId}, {"entityId", entity.entityId}};
    // A build step wins over the enabled flag, so an entity stands in one progress section at
    // most, and in neither when it has no progress.
    if (entity.currentBuildStep) {
      progress.Set("currentBuildStep", *entity.currentBuildStep);
      if (entity.cooldownComplete) progress.Set("cdTimeStep", 0);
      notReady.Set(key, progress);
    } else if (entity.enabled) {
      progress.Set("enabled", *entity.enabled);
      ready.Set(key, progress);
    }
  }
  jo.Set("entities", entities);
  jo.Set("readyBuildings", ready);
  jo.Set("notReadyBuildings", notReady);
}

void DefaultMapData::Save(std::string_view location, const JsonObject& file) const {
  SaveEntitiesToJson(file, location);
  WriteFile(defaultMapPath(location), file.ToJson({.indented = true}));
}

void DefaultMapData::SaveLocationToJson(std::string_view location,
                                        const std::vector<int>& openedExpansions) const {
  Save(location, {{"expansions", JsonArray::From(openedExpansions)}});
}

void DefaultMapData::SaveZones(std::string_view location, const ExpeditionData& data) const {
  Save(location, JsonObject::Parse(ToJson(data)));
}

// --- Entities

void DefaultMapData::SetSceneIdCounter(std::string_view loc) {
  // The numbers come just before the first id given out: an empty valley starts with 5001. A
  // location that is not listed leaves the counter alone.
  constexpr std::pair<std::string_view, int> kRanges[] = {
      {"def", 0}, {"valley", 5000}, {"test", 10000}, {"sands", 100000}};
  for (const auto& [location, first] : kRanges) {
    if (location == loc) SCENE_ID = first;
  }
}

MapEntityData DefaultMapData::NewEntity(std::string location, Vector2i position, int entityId) {
  return {std::move(location), position, Direction::se, ++SCENE_ID, entityId};
}

MapEntityData* DefaultMapData::GetEntity(int sceneId) {
  const auto found = Entities.find(sceneId);
  return found == Entities.end() ? nullptr : &found->second;
}

// --- Extent

Vector2i DefaultMapData::GetMapDimensions() const {
  return currentExpedition ? Vector2i(currentExpedition->width, currentExpedition->height) : Vector2i();
}

void DefaultMapData::SetMapArrayDimensions(std::string_view location, bool isExpedition) {
  // An expedition must have been loaded into currentExpedition by now, since its width and height
  // are used here.
  ArrayDimensions = isExpedition ? Map::GetMapArrayDimensions(GetMapDimensions().x, GetMapDimensions().y)
                                 : Map::GetMapArrayDimensions(*TheDataBase().GetLocationData(location));
}

// The rectangle stands at 45 degrees to the array, so x + y runs down it and y - x across. For 4
// by 3 cells without widening, the sum must be 3 to 7 and the difference at most 3 either way: x
// 5, y 2 gives 7 and 3 and is inside, x 4, y 4 gives 8 and is outside. Each step of `add` moves
// all four edges out by 2 in these terms.
bool DefaultMapData::CheckIfTileInSquareZone(int y, int x, int width, int height, bool needMultiple,
                                             int add) {
  const auto inCells = [&](int side) {
    return (needMultiple ? (side - 1) * Expansions::EXPANSION_SIZE : side) + 2 * add;
  };
  const int wide = inCells(width), high = inCells(height), down = x + y + 4 * add;
  return wide - 1 <= down && down < wide + 2 * high - 2 && std::abs(y - x) < wide;
}

}  // namespace Ostrel
