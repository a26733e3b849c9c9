/*
 * Works out what a climb from OldLevel to NewLevel brings, reading the tables anew at each call.
 */
#include "city/feature_windows/rewards/level_rewards.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/progress/levels_db.h"
#include "city/profile/profile_controller.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"

namespace Ostrel {

using namespace platform;

Resources LevelRewards::CityAwards() const {
  Resources awards;
  // OldLevel counts and NewLevel doesn't: from 3 to 5 the rows 3 and 4 pay. Equal levels bring
  // nothing.
  for (int level = OldLevel; level < NewLevel; ++level) {
    const Ptr<LevelData> row = TheDataBase().GetLevelData(level);
    if (row->Awards) awards.insert(awards.end(), row->Awards->begin(), row->Awards->end());
  }
  return Resource::MergeResources(awards);
}

OrderedMap<Vestra::ItemType, int> LevelRewards::MergeItems() const {
  OrderedMap<Vestra::ItemType, int> counts;
  for (int level = OldLevel; level < NewLevel; ++level) {
    const auto row = Vestra::LevelData::GetData(level);
    if (!row) continue;
    for (const std::string& name : row->Reward) {
      if (const auto item = Vestra::DataItem::GetDataByName(name)) ++counts[item->ItemType()];
    }
  }
  return counts;
}

std::vector<Ptr<EntityData>> LevelRewards::NewBuildings() const {
  auto buildings = TheDataBase().GetEntityDataByType(EntityType::Building);
  std::erase_if(buildings, [&](const Ptr<EntityData>& building) {
    const std::optional<int>& level = building->UnlockData.Level;
    // Buildings belong to the level reached, so from 3 to 5 those of 4 and 5 remain. An empty
    // level compares as less than any number, which drops buildings without one.
    return building->MapData.IsLocked || level <= OldLevel || level > NewLevel;
  });
  // Stable, so buildings of the same level keep the order of the database.
  std::ranges::stable_sort(buildings, {}, [](const auto& building) { return building->UnlockData.Level; });
  return buildings;
}

void LevelRewards::OnDropped() const { TheProfile().AddResources(CityAwards()); }

}  // namespace Ostrel
