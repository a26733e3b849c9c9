#pragma once

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/database/config_db_handler.h"
#include "platform/loop/time.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

ENUM(SpeedUpCostType, production, craft, events, bingo, building_steps, skip_quests_time);

// What it costs in diamonds not to wait.
class SpeedUpCostDB final : public ConfigDbHandler<ConfigsLib::DbSpeedupCosts> {
 public:
  // A part of the waiting time, and how much of it one diamond buys.
  struct SpeedUpTimeSpan {
    explicit SpeedUpTimeSpan(const ConfigsLib::DbSpeedupCosts::DbTimeInfo& row);
    platform::TimeSpan TimeTo, FlushTimer;
  };
  struct SpeedUpCostTable {
    SpeedUpCostType Type{};
    std::vector<SpeedUpTimeSpan> TimeSpans;

    int GetSpeedUpCost(platform::TimeSpan time) const;  // each part at its own rate
  };

  int GetSpeedUpCost(platform::TimeSpan time, SpeedUpCostType type) const;  // a missing tariff raises
  int BuildingFreeSpeedUpLevel() const { return Db.Constants->BuildingFreeSpeedUpLevel; }
  bool IsBuildingSpeedUpFree(int currentLevel) const { return currentLevel < BuildingFreeSpeedUpLevel(); }

 protected:
  void DbInitialized(bool validate) override;

 private:
  platform::OrderedMap<SpeedUpCostType, SpeedUpCostTable> speedUpTimeTablesDict;
};

}  // namespace Ostrel
