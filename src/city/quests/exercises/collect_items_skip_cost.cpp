/*
 * Works out the price of skipping one item of a collecting task. The item's source decides between
 * a fixed price, the price in its own row and one based on production time. For the last, the
 * makers of the item are found, the needed amount is shared out among them, and the time until the
 * last one is done is turned into a price per item. An empty result means that no price can be
 * given.
 */
#include "city/quests/exercises/collect_items_skip_cost.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/prices/skip_costs_db.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"

namespace Ostrel::CollectItemsSkipCost {

using namespace platform;

namespace {

bool IsItem(const Resource& resource, int itemId) {
  return resource.ResourceType() == ItemResourceType(itemId);
}

// The runs that one building is given.
struct Workload : ProductionData {
  int runs = 0;

  TimeSpan BusyWith(int more) const { return TimeSpan::Seconds(Time.TotalSeconds() * (runs + more)); }
  // Rounds up to whole runs: 7 items at 3 a run take (7 + 2) / 3 = 3 runs. Count must be at least
  // 1.
  int RunsFor(int items) const { return items <= 0 ? 0 : (items + Count - 1) / Count; }
};

struct Plan {
  std::vector<Workload> buildings;
  int need;

  TimeSpan Longest() const {
    TimeSpan longest;
    for (const Workload& building : buildings) longest = std::max(longest, building.BusyWith(0));
    return longest;
  }
  int Made() const {
    int made = 0;
    for (const Workload& building : buildings) made += building.runs * building.Count;
    return made;
  }
  // For as long as that delays nothing.
  void HandOver(Workload& faster, Workload& slower) const {
    // Both workloads must be elements of this plan's buildings, so that Made and Longest see each
    // change.
    while (faster.runs > 0) {
      // This is what would be missing if the faster one gave up a run. Whole runs can leave a
      // surplus that covers it, and then the slower one gets nothing more.
      const int more = slower.RunsFor(need - Made() + faster.Count);
      if (slower.BusyWith(more) > Longest()) return;
      slower.runs += more;
      --faster.runs;
    }
  }
};

}  // namespace

std::optional<float> GetItemPrice(int itemId, int needCount) {
  const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
  if (!item) Raise("A task asks for the item {}, which is not in the tables", itemId);
  const SkipCostsDB& costs = *TheDataBase().SkipCostsDB;
  switch (item->Source) {
    using enum ItemSource;
    case Ask:
      return costs.AskItemPrice;
    case FriendDrop:
      return costs.FriendItemPrice;
    case Drop:
    case Ticket: {
      const std::optional<TimeSpan> time = CalculateTime(FindProductions(itemId), needCount);
      return time ? std::optional(PriceByTime(*time, needCount)) : std::nullopt;
    }
    case Craft:
    case Earn:
    case Colledge:
    case University:
    case Orderboard:
    case SeaOrderBoard:
    case PromotionCraft:
    case ExpeditionDrop:
      return item->Price ? std::optional(static_cast<float>(item->Price->Count())) : std::nullopt;
    default:
      return {};
  }
}

// Gives an entry for each building in the city that makes the item, so two of a kind share the
// work. If there is none, the first suitable building in the tables stands in as a single maker.
std::vector<ProductionData> FindProductions(int itemId) {
  std::vector<ProductionData> found;
  for (const auto& entity : OwnCity().Entities) {
    if (entity->Data->Type != EntityType::Building || entity->Stored()) continue;
    if (const auto production = FindProduction(*entity->Data, itemId)) found.push_back(*production);
  }
  if (!found.empty()) return found;
  for (const Ptr<EntityData>& row : TheDataBase().Buildings())
    if (const auto production = FindProduction(*row, itemId)) return {*production};
  return {};
}

std::optional<ProductionData> FindProduction(const EntityData& entityData, int itemId) {
  if (!entityData.BuildingData) return {};
  std::optional<ProductionData> fastest;
  for (const auto& [id, production] : entityData.BuildingData->Productions) {
    const auto drop = std::ranges::find_if(production->Outcoming,
                                           [&](const Loot& loot) { return IsItem(*loot.Resource, itemId); });
    // Only the shortest production of a building counts, whatever its yield; on a tie the earlier
    // one stays.
    if (drop == production->Outcoming.end() || (fastest && fastest->Time <= production->Time)) continue;
    fastest = {production->Time, drop->Resource->Count()};
  }
  return fastest;
}

// The fastest building first gets all the runs, then slower ones relieve it. For 4 items, with
// makers of one item in 60 and 100 seconds, the first starts at 240 seconds. It hands over one
// run, leaving 180 and 100; another would keep the second busy for 200, so the answer is 180
// seconds.
std::optional<TimeSpan> CalculateTime(std::vector<ProductionData> productions, int needCount) {
  // Also keeps RunsFor from dividing by zero.
  std::erase_if(productions, [](const ProductionData& production) { return production.Count < 1; });
  if (productions.empty()) return {};
  std::ranges::sort(productions, {}, &ProductionData::Time);

  Plan plan{.buildings = {}, .need = needCount};
  std::vector<Workload>& buildings = plan.buildings;
  for (const ProductionData& production : productions) buildings.push_back({production});
  buildings.front().runs = buildings.front().RunsFor(needCount);
  // The list is sorted by time, so once a single run takes as long as the whole plan, no later
  // building can help.
  for (std::size_t i = 1; i < buildings.size() && buildings[i].Time < plan.Longest(); ++i)
    for (std::size_t j = 0; j < i; ++j) plan.HandOver(buildings[j], buildings[i]);
  return plan.Longest();
}

float PriceByTime(TimeSpan time, int needCount) {
  const DataBaseController& tables = TheDataBase();
  const int cash = tables.SpeedUpCostDB->GetSpeedUpCost(time, SpeedUpCostType::skip_quests_time);
  // The cost of the time is shared among the items, but EnergyPrice is added to each in full: 30
  // cash for 10 items gives 3 plus EnergyPrice.
  return static_cast<float>(cash) / static_cast<float>(std::max(needCount, 1)) +
         tables.SkipCostsDB->EnergyPrice;
}

}  // namespace Ostrel::CollectItemsSkipCost
