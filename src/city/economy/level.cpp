#include "city/economy/level.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/progress/levels_db.h"
#include "city/feature_windows/rewards/level_up_window.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "merge/economy/level_rewards.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;
namespace Events = Vestra::AnalyticsController;

// Who has come further than the levels of this content go stands on the last one.
static Ptr<LevelData> RowOfLevel(int level) {
  const LevelsDB& levels = *TheDataBase().levelsDB;
  if (const Ptr<LevelData> row = levels.GetLevelData(level)) return row;
  Ptr<LevelData> nearest;
  for (const auto& [number, row] : levels.LevelsData)
    if (!nearest || number < level) nearest = row;
  return nearest;
}

Ptr<LevelData> Level::CurrentLevelData() const { return RowOfLevel(Value.Get()); }

std::optional<int> Level::ExpToNextLevel() const {
  return CurrentLevelData()->TotalExpToNextLevel.transform([this](int total) { return total - Exp.Get(); });
}

void Level::AddExperience(int count) {
  const int oldLevel = Value.Get();
  Exp.Set(Exp.Get() + count);
  while (ExpToNextLevel().value_or(1) <= 0) {
    Exp.Set(-*ExpToNextLevel());
    Value.Set(Value.Get() + 1);
  }
  OnExperienceChanged(Exp.Get());
  const int newLevel = Value.Get();
  if (newLevel == oldLevel) return;
  Events::LogAppEvent_Ea("level_up", {{"new_level", newLevel}});
  Reward(oldLevel, newLevel);
  OnLevelChanged(newLevel, oldLevel);
  levels_.Send(newLevel);
  Vestra::GiveLevelRewards();  // the pools are full by now: energy among these comes on top
}

// A level pays when it is left.
void Level::Reward(int oldLevel, int newLevel) {
  const LevelRewards passed{oldLevel, newLevel};
  for (const auto& award : passed.CityAwards()) {
    if (award->Type == AwardType::money)
      Events::LogEvent_Currency_CoinEarned(award->Count(), Events::CoinEarnedBy::LevelUp, true);
    if (award->Type == AwardType::cash)
      Events::LogEvent_Currency_JewelEarned(award->Count(), true, Events::JewelEarnedBy::LevelUp);
  }
  TheWindows().AddWindowToQueue(LevelUpWindow::PATH_PREFAB, passed);
}

}  // namespace Ostrel
