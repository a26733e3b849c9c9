#pragma once

#include "city/config/goods/production.h"

namespace Ostrel {

class ClubEvent;
class Entity;
class EntityData;

// What buildings yield, from the least to the most.
namespace ProductionHelper {

// Items first. What no quest needs any more is left out; the bonus raises money only.
std::vector<ResourceRate> GetResourceRates(const std::vector<Loot>& listReward, float bonusCoef = 1);

struct CurrentLoot {
  std::vector<Ostrel::Loot> Loot;
  platform::Ptr<Ostrel::Production> Production;  // empty for a craft
  platform::TimeSpan TotalTime;
};
// Of what it is making; of its first production while it is idle.
std::optional<CurrentLoot> GetCurrentLoot(const Entity& entity);

// Whether the player can store all of them. Else he is told, and they stay where they were made.
bool CheckRoomFor(const Resources& goods);

}  // namespace ProductionHelper

namespace FactoryProductionHelper {
ResourceRate GetResourceRate(const EntityData& entityData);  // the material that it makes of money
}
namespace ClubProductionHelper {
ResourceRate GetResourceRate(const ClubEvent& clubEvent);  // without guests, and with all
}

}  // namespace Ostrel
