#pragma once

#include <map>
#include <optional>
#include <vector>

#include "city/config/ground/map_db.h"
#include "city/map/expansions/expansions_helper.h"

namespace Ostrel {

class Entity;

// The land of a location is sold in squares. This knows which cells the player has, and shows the rest as
// wilderness with signs on what he can buy.
class Expansions final : public platform::Component {
 public:
  using Vector2i = Vestra::Vector2i;
  static constexpr int EXPANSION_SIZE = 12;
  static constexpr int EXPANSIONS_LIMIT_PER_LOCATION = 10000;
  INNER_ENUM(ExpansionType, Disabled, Opened, Closed, Bridge, Railway, Airport, Temporary = 99, Undefined);
  static void Describe(platform::Description<Expansions>);

  // --- Ids count along a spiral around the middle of their location. A position is a square's top cell.

  static Vector2i GetExpansionPosition(int id);
  static Vestra::IntRect GetExpansionCells(int id);
  static int GetExpansionIdByPosition(Vector2i position, std::string_view location);
  static std::optional<int> GetExistingExpansionIdByPosition(Vector2i position, std::string_view location);
  static std::string_view GetLocation(int id);
  static int GetLocationOrderId(std::string_view location);
  static bool IsExpansionEnabled(int id);  // it is for sale, or has been
  static bool IsExpansionEnabled(const ExpansionData* expansionData);
  static bool IsExpansionOnMap(Vector2i position);
  static Vector2i GetProbe(int id, ExpansionBorder side);  // a cell of the square on that side
  static std::optional<int> GetNeighbourId(int id, ExpansionBorder side);
  static std::vector<int> GetNeighbors(int expansionId);
  static Vector2i GetNeighborPosition(Vector2i expansionPosition, int i, int j);

  // --- The location that is shown

  void Reuse(const std::string& location, bool isFriend,
             const platform::Ref<platform::SceneObject>& background);
  void Clear();

  bool IsExpansionUnlockedByPosition(Vector2i position) const { return expansionsUnlockedMap[position]; }
  bool IsExpansionDisabledByPosition(Vector2i position) const { return expansionsDisabledMap[position]; }
  bool IsOpenExpansionByPosition(int x, int y, std::string_view location) const;
  bool HaveUnlockedExpansionNear(int id) const;
  bool IsMeadow(Vector2i point) const;  // a pixel of the world, on land of the second colour
  std::vector<int> IsExpansionUnlockedByEntity(const Entity& entity) const;  // the locked ones under it

  // With an entity, it goes again when that has been put down.
  void ShowGrid(bool show, platform::Ref<Entity> entity = {});
  // The frame around a square stays until all who took it have let it go.
  platform::Ref<platform::SceneObject> GetExpansionBorder(int id);
  void DestroyExpansionBorder(int id, bool force = false);

  static void CloseLocationBuildingWindow(platform::SceneObject& expansionGo,
                                          MapExpansionsData& nExpansionData);
  static void InitExpeditionBackground(const platform::SceneObject& background, std::string_view loc);

 private:
  struct Frame {
    int count = 0;
    platform::Ref<platform::SceneObject> object;
  };

  void Subscribe();
  void LoadLockedExpansions();
  void CreateGrid(int id);
  void UpdateExpansions();
  void OnExpansionUnlocked(int expansionId);
  void UnlockTile(int id);

  platform::Ref<platform::SceneObject> Borders, Grid, LockedExpansions;

  std::string currentLocation;
  platform::Ref<IExpansionsManager> expansionsManager;
  ExpansionCells expansionsUnlockedMap, expansionsDisabledMap;
  platform::Ptr<MapExpansionsData> expansionData;
  std::map<int, platform::Ref<platform::SceneObject>> saleSigns, expansionsGrids;
  std::map<int, Frame> expansionsBorders;
  bool isGridActive = false;
  platform::Ptr<platform::Counted> listening_;  // while a location is shown
};

}  // namespace Ostrel
