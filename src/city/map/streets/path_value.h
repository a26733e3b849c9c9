#pragma once

#include <cstdint>

#include "core/geometry/vector2i.h"

// What units know about a cell: eight sets of directions in one number.
namespace Ostrel::Streets {

// A turn to the right leads from each direction to the next.
enum : int { DIR_XP, DIR_YP, DIR_XN, DIR_YN };
inline constexpr int kDirections = 4;
inline constexpr Vestra::Vector2i DeltaPos[kDirections] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};

enum : int { NOWHERE_TO_GO = -1, MOVE_FORWARD, TURN_RIGHT, TURN_BACK, TURN_LEFT };
constexpr int Turned(int direction, int turn) { return (direction + turn) & 3; }
constexpr int Opposite(int direction) { return Turned(direction, TURN_BACK); }

// A set has one bit for each direction.
using Directions = std::uint32_t;
inline constexpr Directions XP = 1, YP = 2, XN = 4, YN = 8, XY = 15;
constexpr Directions Only(int direction) { return 1u << direction; }
constexpr bool Has(Directions set, int direction) { return (set & Only(direction)) != 0; }

// Where each set lies in the number, and what is found in its directions.
enum PathVar {
  PATHVAR_PEDESTRIAN = 0,               // a pavement or a door, one step away
  PATHVAR_PEDESTRIAN_ROAD_ASIDE = 4,    // a car road, one step away
  PATHVAR_PEDESTRIAN_REMOTE_PATH = 8,   // a pavement or a door, three steps away
  PATHVAR_PEDESTRIAN_ATTRACTOR = 12,    // a door within four steps; XP marks the door itself
  PATHVAR_PEDESTRIAN_WALK_AROUND = 16,  // more of the ring around an entity
  PATHVAR_PEDESTRIAN_BLOCK = 20,        // the entity in that ring
  PATHVAR_CAR = 24,                     // the next tile of a car road
  PATHVAR_PASSABILITY = 28,             // open ground
};
constexpr std::uint32_t Flag(PathVar var, Directions set) { return set << var; }
inline constexpr std::uint32_t kDoorMark = Flag(PATHVAR_PEDESTRIAN_ATTRACTOR, XP);

// From one pavement over both lanes to the other.
inline constexpr int kCrossingSteps = 3;

struct PathValue {
  std::uint32_t bits = 0;

  constexpr Directions Of(PathVar var) const { return bits >> var & XY; }

  constexpr Directions Pavements() const { return Of(PATHVAR_PEDESTRIAN); }
  constexpr Directions Crossings() const {
    return Of(PATHVAR_PEDESTRIAN_ROAD_ASIDE) & Of(PATHVAR_PEDESTRIAN_REMOTE_PATH);
  }
  constexpr Directions Unblocked(PathVar var) const { return Of(var) & ~Of(PATHVAR_PEDESTRIAN_BLOCK); }
  constexpr Directions Doors() const { return Of(PATHVAR_PEDESTRIAN_ATTRACTOR); }
  constexpr bool IsDoor() const { return (bits & kDoorMark) != 0; }
};

}  // namespace Ostrel::Streets
