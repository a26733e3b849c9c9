/*
 * Works out by flood fill which cells the explorer can reach, and passes what comes into view to
 * the cloud manager. Init builds the blocked cells, spreads from the spawn cell and lays the
 * clouds; later a removed entity or an opened zone leads to UpdateMap, which spreads again from
 * the cells it is given. mapPath only grows, while cloudsPathMap is rebuilt from it and from
 * openedEntities. Zones and footprints count in tiles, the arrays in cells, which are tiles plus
 * indent.
 */
#include "city/map/expeditions/expedition_path_manager.h"

#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/surroundings.h"
#include "city/map/expeditions/expedition_clouds_manager.h"
#include "city/map/expeditions/zone_manager.h"
#include "core/collections/sequences.h"
#include "devtools/debug_controller.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using Vestra::Vector2i;

namespace {

constexpr int sightInCells = 10, cellsPerExpansion = 12;

bool AddOnce(ExpeditionPathManager::Entities& entities, const Ref<Entity>& entity) {
  if (!entity || Vestra::Contains(entities, entity)) return false;
  entities.push_back(entity);
  return true;
}

void AppendCells(CellList& cells, const CellList& more) {
  cells.insert(cells.end(), more.begin(), more.end());
}

}  // namespace

ExpeditionPathManager::ExpeditionPathManager(ExpeditionData zonesData)
    : zonesData(std::move(zonesData)),
      indent(TheMap().XIndent),
      mapSize(TheMap().mapSize),
      mapPath(mapSize) {}

ExpeditionPathManager::~ExpeditionPathManager() = default;

void ExpeditionPathManager::Init(ZoneManager& zones) {
  zoneManager = zones;
  MakeBizyMap();
  const Vector2i spawn(zonesData.spawnX + indent, zonesData.spawnY + indent);
  // Marked by hand first: the spread refuses cells that are in mapPath already and reports only
  // those it adds.
  mapPath.Set(spawn, true);
  CheckNeighborhoods({spawn}, openedEntities);
  MakeCloudsMap();

  cloudsManager = New<ExpeditionCloudsManager>(mapSize, indent);
  if (!DebugController::Instance || !DebugController::Instance->NoExpeditionZones) {
    CellArray<bool> clouded(mapSize);
    ForEachCell({0, 0, mapSize - 1, mapSize - 1}, [&](Vector2i cell) {
      // A zone that is always clouded gets its cover here even where he can walk.
      const bool isUnknown =
          !cloudsPathMap[cell] || zones.IsZoneAlwaysClouded(cell.x - indent, cell.y - indent);
      if (IsInArea(cell) && isUnknown) clouded.Set(cell, true);
    });
    const CellArray<bool> near = InSightOf(GetMapPathList());
    cloudsManager->ShowClouds(std::move(clouded), openedEntities, GetNearestEntitiesList(near),
                              GetNearestRiverList(near));
  }
  // Listens only once the maps and cloudsManager exist, since both handlers lead to UpdateMap,
  // which uses them.
  OwnCity().OnEntityRemoved.Add(this, &ExpeditionPathManager::OnEntityRemoved);
  zones.OnZoneUnlocked.Add(this, &ExpeditionPathManager::OnZoneUnlocked);
}

void ExpeditionPathManager::Dispose() {
  // Without zones OnEntityRemoved returns early and RouteTo gives an empty route.
  zoneManager = nullptr;
  if (cloudsManager) cloudsManager->Dispose();
}

bool ExpeditionPathManager::IsEntityAvailable(const Entity& entity) const {
  return std::ranges::any_of(openedEntities,
                             [&](const Ref<Entity>& opened) { return opened.Get() == &entity; });
}

CellList ExpeditionPathManager::GetEntityTiles(const Entity& entity, int indent) {
  return CellsOf(entity.IsometricData->Footprint().Offset(indent, indent));
}

// The area is upright on the screen, so it stands on a corner in the array.
bool ExpeditionPathManager::IsInArea(Vector2i cell) const {
  // Across the screen goes y - x, and down it x + y. With width 3 and height 2, wide is 24 and
  // high 12, so down runs from 23 to 45 and across from -23 to 23: cell (12, 12) is inside, cell
  // (0, 30) is not, as its across is 30.
  const int wide = cellsPerExpansion * (zonesData.width - 1),
            high = cellsPerExpansion * (zonesData.height - 1);
  const int down = cell.x + cell.y, across = cell.y - cell.x;
  return down >= wide - 1 && down < wide + 2 * high - 2 && std::abs(across) < wide;
}

bool ExpeditionPathManager::IsZoneLocked(Vector2i cell) const {
  return zoneManager->IsZoneLocked(cell.x - indent, cell.y - indent);
}

bool ExpeditionPathManager::IsEntityUnlockedAndUncloudedByZone(const Entity& entity) const {
  return AllCells(entity.IsometricData->Footprint(),
                  [&](Vector2i tile) { return !zoneManager->IsZoneLockedByEntity(tile.x, tile.y); });
}

CellList ExpeditionPathManager::GetMapPathList() const {
  CellList cells;
  mapPath.ForEachSet([&](Vector2i cell, bool) { cells.push_back(cell); });
  return cells;
}

void ExpeditionPathManager::MakeBizyMap() {
  bizyMap = TheMap().Grid->GetBizyMap();
  ForEachCell({0, 0, mapSize - 1, mapSize - 1}, [&](Vector2i cell) {
    if (!IsInArea(cell)) bizyMap.Set(cell, true);
  });
  // River cells come in array coordinates, while pathZone tiles need the indent. pathZone goes
  // last so that it can free cells which the grid, the area or the river has blocked.
  for (const auto& cell : zonesData.river) bizyMap.Fill(SquareAround({cell.x, cell.y}, 1), true);
  for (const auto& tile : zonesData.pathZone) bizyMap.Set({tile.x + indent, tile.y + indent}, false);
}

CellList ExpeditionPathManager::CheckNeighborhoods(CellList border, Entities& opened) {
  CellList added;
  SpreadFrom(std::move(border), mapSize, [&](Vector2i cell, Vector2i) {
    if (mapPath[cell] || IsZoneLocked(cell)) return CellEntry::Refused;
    if (!bizyMap[cell]) {
      mapPath.Set(cell, true);
      added.push_back(cell);
      return CellEntry::Entered;
    }
    // A blocked cell stops the spread, but whatever stands on it now borders on the known and
    // counts as opened.
    const Ref<Entity> entity = TheMap().Grid->GetEntityByPositionInfo(cell);
    if (AddOnce(opened, entity) && entity->EditorId)
      TheEvents().ExpeditionObstaclePathAwailable(*entity->EditorId);
    return CellEntry::Refused;
  });
  // Drops entities that reach into a zone still locked by an entity, those the caller passed in
  // included. They can be found again when OnZoneUnlocked spreads from the known cells.
  std::erase_if(opened, [&](const Ref<Entity>& entity) {
    return !entity || !IsEntityUnlockedAndUncloudedByZone(*entity);
  });
  return added;
}

void ExpeditionPathManager::MakeCloudsMap() {
  cloudsPathMap = mapPath;
  for (const Ref<Entity>& entity : openedEntities) {
    if (!entity) continue;
    for (const Vector2i cell : GetEntityTiles(*entity, indent)) {
      // An opened entity's own cells count as available, or ZoneInputManager would refuse the
      // click on it. Those in a locked zone stay out.
      if (!IsZoneLocked(cell)) cloudsPathMap.Set(cell, true);
    }
  }
}

CellArray<bool> ExpeditionPathManager::InSightOf(const CellList& cells) const {
  CellArray<bool> near(mapSize);
  for (const Vector2i cell : cells) near.Fill(SquareAround(cell, sightInCells), true);
  return near;
}

ExpeditionPathManager::Entities ExpeditionPathManager::GetNearestEntitiesList(
    const CellArray<bool>& near) const {
  Entities nearest;
  near.ForEachSet([&](Vector2i cell, bool) {
    const Ref<Entity> entity = TheMap().Grid->GetEntityByPositionInfo(cell);
    if (entity && !IsEntityAvailable(*entity)) AddOnce(nearest, entity);
  });
  return nearest;
}

CellList ExpeditionPathManager::GetNearestRiverList(const CellArray<bool>& near) const {
  CellList banks;
  for (const auto& cell : zonesData.river) {
    if (near[{cell.x, cell.y}]) AppendCells(banks, CellsOf(SquareAround({cell.x, cell.y}, 1)));
  }
  return banks;
}

void ExpeditionPathManager::UpdateMap(CellList freeTiles, Entities newOpened, const CellList& unCloudTiles) {
  CellList revealed = CheckNeighborhoods(std::move(freeTiles), newOpened);
  for (const Ref<Entity>& entity : newOpened) {
    AppendCells(revealed, GetEntityTiles(*entity, indent));
    // Added before the nearest are listed: GetNearestEntitiesList skips opened entities, so these
    // are not tinted back to a silhouette.
    AddOnce(openedEntities, entity);
  }
  AppendCells(revealed, unCloudTiles);
  const Entities nearest = GetNearestEntitiesList(InSightOf(revealed));
  for (const Ref<Entity>& entity : nearest) {
    if (IsStaticDecor(*entity)) AppendCells(revealed, GetEntityTiles(*entity, indent));
  }
  // Sight is taken anew, because the cells of static decor have joined revealed and may bring more
  // river into view.
  AppendCells(revealed, GetNearestRiverList(InSightOf(revealed)));
  cloudsManager->UpdateClouds(newOpened, nearest, revealed);
  MakeCloudsMap();
}

void ExpeditionPathManager::OnEntityRemoved(Entity& entity) {
  if (!zoneManager || entity.Location != TheMap().CurrentLocation->Id) return;
  std::erase(openedEntities, Ref<Entity>(entity));
  CellList border;
  for (const Vector2i cell : GetEntityTiles(entity, indent)) {
    bizyMap.Set(cell, false);
    border.push_back(cell);
    // From the known side too, or the cell of a small one in a dead end would never be reached.
    for (const Vector2i beside : CellsOf(SquareAround(cell, 1))) {
      if (mapPath[beside]) border.push_back(beside);
    }
  }
  UpdateMap(std::move(border));
}

void ExpeditionPathManager::OnZoneUnlocked(int zoneId) {
  const auto& zones = zonesData.GetZones(false);
  const auto zone = std::ranges::find(zones, zoneId, &ExpeditionZoneData::id);
  if (zone == zones.end()) return;
  // The opened zone may touch the known at any point, so the spread starts from all of it.
  if (!zone->ForceOpen) return UpdateMap(GetMapPathList());
  CellList cells;
  Entities standing;
  for (const auto& tile : zone->tiles) {
    cells.push_back({tile.x + indent, tile.y + indent});
    AddOnce(standing, TheMap().Grid->GetEntityByPositionInfo(cells.back()));
  }
  // AlwaysClosed keeps IsZoneLocked true, so nothing can spread into the zone; its tiles only lose
  // their clouds and its entities open. Otherwise the spread starts from the zone's own tiles,
  // even if no known cell touches them.
  if (zone->AlwaysClosed) return UpdateMap(GetMapPathList(), standing, cells);
  UpdateMap(cells, standing);
}

CellList ExpeditionPathManager::RouteTo(const CellList& goals, Vector2i from) const {
  const auto isKnown = [&](Vector2i cell) {
    return !zoneManager->IsLocked(cell.x - indent, cell.y - indent);
  };
  if (!zoneManager) return {};
  // A goal needs only to be known, since the cells of an entity are blocked themselves; a cell on
  // the way must also be free.
  return FindRoute(
      {from}, mapSize, [&](Vector2i cell) { return Vestra::Contains(goals, cell) && isKnown(cell); },
      [&](Vector2i cell) { return !bizyMap[cell] && isKnown(cell); });
}

CellList ExpeditionPathManager::RouteFromTheUnknown(const Entity& entity) const {
  CellArray<bool> river(mapSize);
  for (const auto& cell : zonesData.river) river.Fill(SquareAround({cell.x, cell.y}, 1), true);
  const auto standing = [](Vector2i cell) { return TheMap().Grid->GetEntityByPositionInfo(cell); };
  // Neither bizyMap nor zone locks are asked: only river and static decor bar the way. It ends at
  // a cell that is reached or holds an available entity.
  return FindRoute(
      GetEntityTiles(entity, indent), mapSize,
      [&](Vector2i cell) { return mapPath[cell] || (standing(cell) && IsEntityAvailable(*standing(cell))); },
      [&](Vector2i cell) { return !river[cell] && !(standing(cell) && IsStaticDecor(*standing(cell))); });
}

}  // namespace Ostrel
