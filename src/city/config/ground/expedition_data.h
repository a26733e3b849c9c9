#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/object/enum.h"
#include "platform/object/math.h"

namespace Ostrel {

struct ExpeditionTilesData {
  static void Describe(platform::Description<ExpeditionTilesData>);
  int x = 0, y = 0;
};

// A part of an expedition's map that opens as a whole.
struct ExpeditionZoneData {
  static void Describe(platform::Description<ExpeditionZoneData>);

  int id = 0;
  std::string colorName;
  bool ForceOpen = false, AlwaysClouded = true, AlwaysClosed = false;
  std::vector<int> lockedBy;  // objects that keep it locked
  std::vector<ExpeditionTilesData> tiles;

  // Of the map on the screen.
  platform::Color color = platform::Color::Black;
  bool Show = true;
  platform::Rect Rect;
};

ENUM(ExpeditionCharacterAnimationType, work, idle, walk, talk);

class ExpeditionCharacterAnimation {
 public:
  static void Describe(platform::Description<ExpeditionCharacterAnimation>);

  std::string Name;
  int Id = 0;
  ExpeditionCharacterAnimationType Type() const;  // raises when its text names none

 private:
  std::string typeString;
};

struct ExpeditionCharacterData {
  static void Describe(platform::Description<ExpeditionCharacterData>);
  std::string Name;
  std::vector<ExpeditionCharacterAnimation> Animations;
};

struct StatisticZone {
  static void Describe(platform::Description<StatisticZone>);
  std::string Name, Ids;
};

// The map of an expedition.
class ExpeditionData {
 public:
  static void Describe(platform::Description<ExpeditionData>);

  int width = 0, height = 0;
  int indent = 0;   // of the cells
  int mapSize = 0;  // of the square of zones
  int spawnX = 0, spawnY = 0;
  std::vector<ExpeditionTilesData> pathZone, river;
  std::optional<Ostrel::ExpeditionCharacterData> ExpeditionCharacterData;
  std::vector<StatisticZone> statisticZonesGroups;

  const std::vector<ExpeditionZoneData>& GetZones(bool statistic) const {
    return statistic ? statisticZones : zones;
  }
  void SetZones(std::vector<ExpeditionZoneData> newZones, bool statistic) {
    (statistic ? statisticZones : zones) = std::move(newZones);
  }

 private:
  std::vector<ExpeditionZoneData> zones;
  std::vector<ExpeditionZoneData> statisticZones;  // only counted
};

}  // namespace Ostrel
