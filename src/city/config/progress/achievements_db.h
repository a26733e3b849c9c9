/*
 * Copies each achievement row into an object of its own and keeps them in the order of the rows. A
 * repeated id is kept twice, since nothing here looks them up by id.
 */
#pragma once

#include "city/config/configs_lib/quest_tables.h"
#include "city/config/database/config_db_handler.h"

namespace Ostrel {

using AchievementType = ConfigsLib::DbAchievements::DbAchievementType;

// Something that the store of the device honours.
class AchievementData final : public platform::Counted {
 public:
  explicit AchievementData(const ConfigsLib::DbAchievements::DbAchievement& row)
      : Id(row.Id), Type(row.Type), Count(row.Count), platformId(row.AndroidId) {}

  int Id;
  AchievementType Type;
  int Count;  // that it takes
  // Taken from the row's AndroidId; the reference lives as long as this object.
  const std::string& PlatformId() const { return platformId; }

 private:
  std::string platformId;
};

class AchievementsDB final : public ConfigDbHandler<ConfigsLib::DbAchievements> {
 public:
  std::vector<platform::Ptr<AchievementData>> AllDataList;

 protected:
  void DbInitialized(bool) override {
    // Without it a second load would append to the first.
    AllDataList.clear();
    for (const auto& row : Db.Achievements) AllDataList.push_back(platform::New<AchievementData>(row));
  }
};

}  // namespace Ostrel
