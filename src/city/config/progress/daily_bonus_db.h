/*
 * Maps the day, which is the Id of the row, to its awards, and refuses tables with a repeated or
 * empty day.
 */
#pragma once

#include "city/config/configs_lib/progress_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// What the player gets for coming back, day by day.
class DailyBonusDB final : public ConfigDbHandler<ConfigsLib::DbDailyBonus> {
 public:
  platform::OrderedMap<int, Resources> DailyAwardsData;

 protected:
  void DbInitialized(bool) override {
    // Must come before the loop, or a reload would take its own old days for duplicates.
    DailyAwardsData.clear();
    for (const ConfigsLib::DbBonus& row : Db.Bonuses) {
      // Plain assignment would overwrite the first bonus unnoticed.
      if (DailyAwardsData.contains(row.Id)) platform::Raise("day {} has two bonuses", row.Id);
      if (row.Resources.empty()) platform::Raise("the bonus of day {} is empty", row.Id);
      DailyAwardsData[row.Id] = Resource::CreateAll(row.Resources);
    }
  }
};

}  // namespace Ostrel
