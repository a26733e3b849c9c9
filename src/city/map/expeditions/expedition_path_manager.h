#pragma once

#include "city/config/ground/expedition_data.h"
#include "city/map/expeditions/cell_search.h"
#include "platform/object/counted.h"

namespace Ostrel {

class Entity;
class ExpeditionCloudsManager;
class ZoneManager;

// What the explorer can reach from where he came in, and which entities border on that. Cells are those of
// the arrays, unless they are called tiles.
class ExpeditionPathManager final : public platform::Counted {
 public:
  using Vector2i = Vestra::Vector2i;
  using Entities = std::vector<platform::Ref<Entity>>;

  explicit ExpeditionPathManager(ExpeditionData zonesData);
  ~ExpeditionPathManager() override;
  void Init(ZoneManager& zones);
  void Dispose();

  bool IsEntityAvailable(const Entity& entity) const;
  bool IsAvailable(int tileX, int tileY) const { return cloudsPathMap[{tileX + indent, tileY + indent}]; }
  bool IsBizy(int x, int y) const { return bizyMap[{x, y}]; }
  static CellList GetEntityTiles(const Entity& entity, int indent);

  // The explorer's way, which ends in the entity. Empty when he cannot get there.
  CellList RouteTo(const CellList& goals, Vector2i from) const;
  // For a pointer: from the entity through the unknown, whatever can be cleared there, to the known.
  CellList RouteFromTheUnknown(const Entity& entity) const;

 private:
  bool IsInArea(Vector2i cell) const;
  bool IsZoneLocked(Vector2i cell) const;
  bool IsEntityUnlockedAndUncloudedByZone(const Entity& entity) const;
  CellList GetMapPathList() const;
  void MakeBizyMap();
  CellList CheckNeighborhoods(CellList border, Entities& opened);  // gives the cells that it adds
  void MakeCloudsMap();
  Entities GetNearestEntitiesList(const CellArray<bool>& near) const;
  CellList GetNearestRiverList(const CellArray<bool>& near) const;
  CellArray<bool> InSightOf(const CellList& cells) const;
  void UpdateMap(CellList freeTiles, Entities newOpened = {}, const CellList& unCloudTiles = {});
  void OnEntityRemoved(Entity& entity);
  void OnZoneUnlocked(int zoneId);

  const ExpeditionData zonesData;
  const int indent, mapSize;
  platform::Ref<ZoneManager> zoneManager;  // none once it is disposed
  CellArray<bool> mapPath;                 // reached
  CellArray<bool> cloudsPathMap;           // reached, or under an opened entity
  CellArray<bool> bizyMap;
  Entities openedEntities;
  platform::Ptr<ExpeditionCloudsManager> cloudsManager;
};

}  // namespace Ostrel
