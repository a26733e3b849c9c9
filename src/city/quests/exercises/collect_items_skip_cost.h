#pragma once

#include <optional>
#include <vector>

#include "platform/loop/time.h"

namespace Ostrel {

class EntityData;

// Prices an item of a task by the way in which the player would get it.
namespace CollectItemsSkipCost {

struct ProductionData {
  platform::TimeSpan Time;
  int Count = 0;  // of one run
};

std::optional<float> GetItemPrice(int itemId, int needCount);

// One for each of the player's buildings that yields it; when he has none, one building is assumed.
std::vector<ProductionData> FindProductions(int itemId);
std::optional<ProductionData> FindProduction(const EntityData& entityData, int itemId);  // its fastest
// How long they take side by side. None when none of them yields anything.
std::optional<platform::TimeSpan> CalculateTime(std::vector<ProductionData> productions, int needCount);

// One of so many things that take this long together: their waiting time in cash, and their energy.
float PriceByTime(platform::TimeSpan time, int needCount);

}  // namespace CollectItemsSkipCost

}  // namespace Ostrel
