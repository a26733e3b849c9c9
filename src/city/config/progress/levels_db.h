/*
 * Keeps the levels of the player by number, with what they need and give. A load rebuilds the
 * whole table.
 */
#pragma once

#include "city/config/configs_lib/progress_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "city/config/table.h"

namespace Ostrel {

// A level of the player.
class LevelData final : public platform::Counted {
 public:
  explicit LevelData(const ConfigsLib::DbLevels::DbLevel& row)
      : Level(row.Level), MaxEnergy(row.MaxEnergy), MaxExpeditionEnergy(row.MaxExpeditionEnergy) {
    // The row writes -1 for no next level; it becomes an empty value so that nobody compares
    // experience with -1.
    if (row.TotalExpToNextLevel != -1) TotalExpToNextLevel = row.TotalExpToNextLevel;
    // A row without awards leaves this empty rather than holding an empty list.
    if (!row.Awards.empty()) Awards = Resource::CreateAll(row.Awards);
  }

  int Level;
  std::optional<int> TotalExpToNextLevel;  // none: it is the last one
  std::optional<Resources> Awards;         // for leaving it
  int MaxEnergy, MaxExpeditionEnergy;
};

class LevelsDB final : public ConfigDbHandler<ConfigsLib::DbLevels> {
 public:
  Table<int, LevelData> LevelsData;
  // Each load makes new objects, so ask again after one.
  platform::Ptr<LevelData> GetLevelData(int level) const { return LevelsData.Find(level); }

 protected:
  void DbInitialized(bool) override {
    LevelsData.clear();
    for (const auto& row : Db.Levels) LevelsData.Add(row.Level, platform::New<LevelData>(row));
  }
};

}  // namespace Ostrel
