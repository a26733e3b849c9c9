#pragma once

#include "city/config/resource.h"
#include "platform/object/ordered_map.h"

namespace Vestra {
enum class ItemType;
}

namespace Ostrel {

// What the way from one level to another brings. A level pays when it is left.
struct LevelRewards {
  int OldLevel = 0, NewLevel = 0;

  Resources CityAwards() const;  // one for each kind
  platform::OrderedMap<Vestra::ItemType, int> MergeItems() const;
  std::vector<platform::Ptr<EntityData>> NewBuildings() const;
  void OnDropped() const;  // the awards count without their window
};

}  // namespace Ostrel
