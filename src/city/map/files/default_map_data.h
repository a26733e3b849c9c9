#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/ground/expedition_data.h"
#include "city/entities/direction.h"
#include "core/geometry/vector2i.h"
#include "platform/data/json_object.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// The file of a location as those who make maps work on it: what stands there when a player first comes, and
// the map of an expedition. What is wrong in a file raises.
class DefaultMapData {
 public:
  using Vector2i = Vestra::Vector2i;
  static constexpr std::string_view DefaultMapPrefix = "default_map", MapPrefix = "default_map_";
  static constexpr std::string_view DefaultMapExtension = ".dat";

  struct MapEntityData {
    std::string location;
    Vector2i position;
    Direction dir = Direction::none;
    int sceneId = 0, entityId = 0;
    std::optional<int> currentBuildStep = {};  // of a building that is not finished
    bool cooldownComplete = false;
    std::optional<bool> enabled = {};  // of one that is
    bool valid = false;                // its place has been checked; others are not saved
  };

  // --- The files, in the developers' folder of the configuration
  static std::string FileName(std::string_view locationId);
  static std::string defaultMapPath(std::string_view locationId);
  static std::optional<std::string> ReadFile(std::string_view locationId);
  static std::vector<std::string> GetLocationIds();
  static bool IsDefaultMap(std::string_view fileName);  // that of the home location
  static bool IsExpedition(std::string_view location);
  static std::string GetNewExpeditionName(std::string newName);  // that is not taken
  static void CreateNewExpedition(std::string_view name, Vector2i size);

  void LoadLocationFromJson(std::string_view location);
  void LoadExpeditionFromJson(std::string_view location);
  void LoadBuildingsFromJson(const platform::JsonObject& defaultMap);
  void SaveEntitiesToJson(const platform::JsonObject& jo, std::string_view location) const;
  void SaveLocationToJson(std::string_view location, const std::vector<int>& openedExpansions) const;
  void SaveExpeditionToJson(std::string_view location) const {
    SaveZones(location, currentExpedition.value());
  }
  void SaveZones(std::string_view location, const ExpeditionData& data) const;

  // --- Its entities, by scene id
  platform::OrderedMap<int, MapEntityData> Entities;
  int SCENE_ID = 0;                              // the highest so far
  void SetSceneIdCounter(std::string_view loc);  // some locations have a range of their own
  MapEntityData NewEntity(std::string location, Vector2i position, int entityId);
  MapEntityData* GetEntity(int sceneId);  // null when there is none
  void SetEntity(const MapEntityData& entity) { Entities[entity.sceneId] = entity; }
  void RemoveEntity(const MapEntityData& entity) { Entities.erase(entity.sceneId); }

  // --- Its extent
  std::optional<ExpeditionData> currentExpedition;
  Vector2i GetMapDimensions() const;  // of an expedition, in expansions
  Vector2i ArrayDimensions;           // the side of its arrays, and their indent
  void SetMapArrayDimensions(std::string_view location, bool isExpedition);
  // Whether an array cell lies in the upright rectangle of so many cells, or expansions, widened by `add`.
  static bool CheckIfTileInSquareZone(int y, int x, int width, int height, bool needMultiple, int add);

 private:
  void Save(std::string_view location, const platform::JsonObject& file) const;
};

}  // namespace Ostrel
