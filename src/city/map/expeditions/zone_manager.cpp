/*
 * Decides which tiles of an expedition map are locked, and by what. The constructor turns each
 * zone into a record and indexes the records by zone id, by tile and by locking entity; Init then
 * starts listening, announces the open zones and starts the paths. When a locking entity goes or
 * its building is finished, OnEntityRemoved shortens the lists, and an emptied list unlocks its
 * zone. ZoneInputManager uses the result to filter clicks.
 */
#include "city/map/expeditions/zone_manager.h"

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/surroundings.h"
#include "city/map/expeditions/expedition_path_manager.h"
#include "core/time/step_timing.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

// A building locks until it is finished, any other entity as long as it exists. An id that is not
// on this location locks nothing.
bool StillLocks(int editorId) {
  return OwnCity().Entities.HaveEntity([&](Entity& entity) {
    if (entity.EditorId != editorId || entity.Location != TheMap().CurrentLocation->Id) return false;
    const auto building = entity.As<BuildingEntity>();
    return !building || !building->IsBuildingFinished();
  });
}

}  // namespace

ZoneManager::ZoneManager(const ExpeditionData& zonesData)
    : pathManager(New<ExpeditionPathManager>(zonesData)),
      indent(zonesData.indent),
      zoneIdByTile(zonesData.mapSize) {
  const Vestra::SimpleLogProfiler timing("ZoneManager: ctor");
  for (const ExpeditionZoneData& zone : zonesData.GetZones(false)) {
    if (!zoneLockedById.emplace(zone.id, zones_.size()).second)
      Raise("ZoneManager: two zones have id {}", zone.id);
    for (const auto& tile : zone.tiles) zoneIdByTile.Set({tile.x + indent, tile.y + indent}, zone.id);
    ZoneLockData lock{zone.id, {}, zone.AlwaysClouded, zone.AlwaysClosed};
    for (const int editorId : zone.lockedBy) {
      if (StillLocks(editorId)) lock.lockingEntities.push_back(editorId);
      // Indexes rather than pointers, because zones_ still grows and may move its records.
      zonesByLockingEntity[editorId].push_back(zones_.size());
    }
    zones_.push_back(std::move(lock));
  }
}

ZoneManager::~ZoneManager() = default;

void ZoneManager::Init() {
  // Before the paths do, which must find the zones as they are after a removal.
  OwnCity().OnEntityRemoved.Add(this, &ZoneManager::OnEntityRemoved);
  TheEvents().OnBuildingFinished.Add(this, [this](BuildingEntity& building) { OnEntityRemoved(building); });
  for (const ZoneLockData& zone : zones_) {
    if (!zone.IsLockedByEntity()) TheEvents().ExpeditionZoneOpened(zone.zoneId);
  }
  pathManager->Init(*this);
}

void ZoneManager::Dispose() {
  pathManager->Dispose();
  zonesByLockingEntity.clear();  // whatever it still hears concerns another location
}

const ZoneManager::ZoneLockData* ZoneManager::GetZoneData(int zoneId) const {
  const auto found = zoneLockedById.find(zoneId);
  return found == zoneLockedById.end() ? nullptr : &zones_[found->second];
}

const ZoneManager::ZoneLockData& ZoneManager::ZoneAt(int tileX, int tileY) const {
  // Tiles outside any zone, with id 0, share this one record, so callers need no check for null.
  static const ZoneLockData open;
  const int zoneId = GetZoneId(tileX, tileY);
  const ZoneLockData* zone = zoneId == 0 ? nullptr : GetZoneData(zoneId);
  return zone ? *zone : open;
}

bool ZoneManager::IsZoneLocked(int tileX, int tileY) const {
  const ZoneLockData& zone = ZoneAt(tileX, tileY);
  return zone.AlwaysClosed || zone.IsLockedByEntity();
}

bool ZoneManager::IsLocked(int tileX, int tileY) const {
  // An unlocked zone is not enough: the tile must also be reached or lie under an opened entity.
  return IsZoneLocked(tileX, tileY) || !pathManager->IsAvailable(tileX, tileY);
}

void ZoneManager::OnEntityRemoved(Entity& entity) {
  if (!entity.EditorId || entity.Location != TheMap().CurrentLocation->Id) return;
  // Taking the entry out means that an entity works once: a building already counted when finished
  // does nothing when it is removed later.
  const auto locked = zonesByLockingEntity.extract(*entity.EditorId);
  if (!locked) return;
  for (const std::size_t index : locked.mapped()) {
    ZoneLockData& zone = zones_[index];
    std::erase(zone.lockingEntities, *entity.EditorId);
    // A zone locked by 7 and 9 stays shut when 7 goes, and opens with 9.
    if (!zone.lockingEntities.empty()) continue;
    TheEvents().ExpeditionZoneOpened(zone.zoneId);
    OnZoneUnlocked(zone.zoneId);
  }
}

DESCRIBE(ZoneInputManager) { BASE(Component); }

void ZoneInputManager::Init(ZoneManager& zones) {
  InputManager::Init();
  zoneManager = zones;
}

bool ZoneInputManager::CanClickOnMapObject(Entity& entity) {
  // Until Init has set the zones, nothing can be clicked.
  return zoneManager && CanClickOnMapObject(entity, *zoneManager) &&
         InputManager::CanClickOnMapObject(entity);
}

bool ZoneInputManager::CanClickOnMapObject(const Entity& entity, const ZoneManager& zones) {
  // One locked tile under the entity is enough to refuse it.
  return AllCells(entity.IsometricData->Footprint(),
                  [&](Vestra::Vector2i cell) { return !zones.IsLocked(cell.x, cell.y); });
}

}  // namespace Ostrel
