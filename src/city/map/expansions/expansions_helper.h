#pragma once

#include <map>

#include "city/map/expansions/expansion_tile.h"
#include "city/map/grid/cell_array.h"
#include "core/results/callback.h"

namespace Ostrel {

class IExpansionsManager;
class LocationData;

// What is shown of the expansions of a location, by their ids.
class MapExpansionsData final : public platform::Counted {
 public:
  platform::Ref<platform::SceneObject> background;
  std::map<int, platform::Ref<ExpansionTile>> tilesById;
  std::map<int, platform::Ref<platform::SceneObject>> expansionsById;  // what lies over the locked ones

  void ShowOverlay(const platform::Ref<platform::SceneObject>& set, int id);
  void TryRemoveExpansion(int id);
};

// A flag for each cell of a location.
struct ExpansionCells {
  CellArray<bool> flags;
  Vestra::Vector2i indent;

  bool operator[](Vestra::Vector2i position) const;  // beyond the array, as at its edge
  void Fill(int expansionId, bool value);
};

namespace ExpansionsHelper {

ExpansionCells InitUnlockedMap(std::string_view location, IExpansionsManager& manager, int mapSize,
                               int indent);
ExpansionCells InitDisabledMap(std::string_view location, IExpansionsManager& manager, int mapSize,
                               int indent);
int GetUnlockedExpansionsNear(int id, const ExpansionCells& unlocked);  // a sum of borders

// Its children are the tiles; each gets its look and its borders.
void AddBackground(const platform::Ref<platform::SceneObject>& background, MapExpansionsData& expansionData,
                   IExpansionsManager& manager, const ExpansionCells& unlocked);
void UpdateExpansionBorders(ExpansionTile& tile, const ExpansionCells& unlocked);

// A set has a sleeping child for each expansion. Both may be empty.
std::string NameInSet(std::string_view prefix, int id);
platform::Ref<platform::SceneObject> FindInSet(const platform::Ref<platform::SceneObject>& set,
                                               std::string_view prefix, int id);

// The land around a building of another location, for a window.
platform::SceneObject& CreateExpansions(const LocationData& location, Vestra::Vector2i entityPosition,
                                        const platform::Vector3& pivot,
                                        Vestra::Callback<platform::Ptr<MapExpansionsData>> handler);

}  // namespace ExpansionsHelper
}  // namespace Ostrel
