#pragma once

#include <initializer_list>
#include <set>
#include <string_view>

#include "core/geometry/vector2i.h"
#include "journeys/player.h"

namespace Ostrel {
class Entity;
}

namespace Journeys {

// Somebody whom the city teaches: its mask leaves him one hole at a time.
class Pupil : public Player {
 public:
  // --- For Beginning::city
  static void IsPast(const platform::JsonObject& city, std::initializer_list<int> quests);
  static void IsPastAllBut(const platform::JsonObject& city, const std::set<int>& open);
  static void Owns(const platform::JsonObject& city, int entityId, bool isStored = false);
  static void IsBuilding(const platform::JsonObject& city, int entityId, Vestra::Vector2i cell);

  static bool IsGuided();
  static Ostrel::Entity& Owned(int entityId);

  void WaitsForHole(std::string_view picture);
  void TapsIntoHole(std::string_view picture);
  void TapsShownBuilding(int entityId);
  void IsLetGo();
  void HasHadEnough();  // and taps beside the hole
  void FinishesSite();  // that he had begun
};

}  // namespace Journeys
