#pragma once

#include "city/config/configs_lib/enums.h"
#include "city/entities/entity.h"
#include "core/geometry/vector2i.h"
#include "journeys/player.h"

namespace Journeys {

// A player whose business is with the windows of the city.
class Townsman : public Player {
 public:
  static constexpr int addedId = 900;                   // the scene id of what a journey puts into the city
  static constexpr Vestra::Vector2i addedCell{134, 112};  // a building of three by three touches the street

  // --- For Beginning::city
  static void Add(const platform::JsonObject& city, int entityId, Vestra::Vector2i cell = addedCell);  // finished
  static void Give(const platform::JsonObject& city, int itemId, int count);

  static int Has(Ostrel::AwardType type);
  static int HasItem(int itemId);
  static Ostrel::Entity& Added();

  void Gets(Ostrel::AwardType type, int count);
  void GetsItem(int itemId, int count);
  void SeesNoWindow();
  void TapsOn(const Ostrel::Entity& entity);
  void TapsAdded() { TapsOn(Added()); }
};

}  // namespace Journeys
