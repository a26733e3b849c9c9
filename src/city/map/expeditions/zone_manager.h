#pragma once

#include <map>
#include <vector>

#include "city/config/ground/expedition_data.h"
#include "city/map/grid/cell_array.h"
#include "city/map/input/input_manager.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class ExpeditionPathManager;

// An expedition has zones instead of expansions. One opens when what locks it has been cleared or built.
class ZoneManager final : public platform::Counted {
 public:
  struct ZoneLockData {
    int zoneId = 0;
    std::vector<int> lockingEntities;  // their editor ids
    bool AlwaysClouded = false, AlwaysClosed = false;

    bool IsLockedByEntity() const { return AlwaysClouded || !lockingEntities.empty(); }
    std::string ToString() const {
      return platform::Format("[{}] lockedBy {} entities", zoneId, lockingEntities.size());
    }
  };

  explicit ZoneManager(const ExpeditionData& zonesData);  // when the map's entities stand on its grid
  ~ZoneManager() override;
  void Init();
  void Dispose();

  int GetZoneId(int tileX, int tileY) const {
    return zoneIdByTile[{tileX + indent, tileY + indent}];
  }  // or 0
  const ZoneLockData* GetZoneData(int zoneId) const;
  bool IsLocked(int tileX, int tileY) const;  // or not reached yet
  bool IsZoneLocked(int tileX, int tileY) const;
  bool IsZoneLockedByEntity(int tileX, int tileY) const { return ZoneAt(tileX, tileY).IsLockedByEntity(); }
  bool IsZoneAlwaysLocked(int tileX, int tileY) const { return ZoneAt(tileX, tileY).AlwaysClosed; }
  bool IsZoneAlwaysClouded(int tileX, int tileY) const { return ZoneAt(tileX, tileY).AlwaysClouded; }

  platform::Event<int> OnZoneUnlocked;  // not for those that are open from the start
  const platform::Ptr<ExpeditionPathManager> pathManager;

 private:
  const ZoneLockData& ZoneAt(int tileX, int tileY) const;
  void OnEntityRemoved(Entity& entity);

  int indent;
  CellArray<int> zoneIdByTile;
  std::vector<ZoneLockData> zones_;  // as configured
  std::map<int, std::size_t> zoneLockedById;
  std::map<int, std::vector<std::size_t>> zonesByLockingEntity;
};

// Takes no taps on what stands on locked cells.
class ZoneInputManager final : public InputManager {
 public:
  static void Describe(platform::Description<ZoneInputManager>);

  void Init(ZoneManager& zones);
  bool CanClickOnMapObject(Entity& entity) override;
  static bool CanClickOnMapObject(const Entity& entity, const ZoneManager& zones);

 private:
  platform::Ref<ZoneManager> zoneManager;
};

}  // namespace Ostrel
