/*
 * Ties the fields of an expedition's map to their names in the data, nesting tiles in zones and
 * animations in a character. Kinds of animation are read as plain text and become an enum value
 * only in Type().
 */
#include "city/config/ground/expedition_data.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Ostrel {

DESCRIBE(ExpeditionTilesData) { FIELDS(x, y); }

DESCRIBE(ExpeditionZoneData) {
  FIELD(id).Named("Id");
  FIELD(colorName).Named("Color");
  FIELDS(ForceOpen, AlwaysClouded, AlwaysClosed);
  FIELD(lockedBy).Named("LockedBy");
  FIELD(tiles).Named("Tiles");
}

DESCRIBE(ExpeditionCharacterAnimation) {
  SMALL_FIRST_LETTERS();
  FIELDS(Name, Id);
  FIELD(typeString).Named("type");
}

// The text is looked up at each call, so a wrong name raises when the kind is asked for, not when
// the map is read.
ExpeditionCharacterAnimationType ExpeditionCharacterAnimation::Type() const {
  ExpeditionCharacterAnimationType type;
  if (!platform::FromName(typeString, type))
    platform::Raise("\"{}\" is no animation of a character", typeString);
  return type;
}

DESCRIBE(ExpeditionCharacterData) {
  SMALL_FIRST_LETTERS();
  FIELDS(Name, Animations);
}

DESCRIBE(StatisticZone) { FIELDS(Name, Ids); }

DESCRIBE(ExpeditionData) {
  FIELDS(width, height, indent, mapSize, spawnX, spawnY, zones, statisticZones, pathZone, river,
         statisticZonesGroups);
  FIELD(ExpeditionCharacterData).Named("character");
}

}  // namespace Ostrel
