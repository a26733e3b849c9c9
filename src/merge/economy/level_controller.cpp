#include "merge/economy/level_controller.h"

#include "city/config/progress/levels_db.h"
#include "city/profile/profile_controller.h"
#include "merge/economy/reward_controller.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/quest_tables.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/session_events.h"

namespace Vestra {

using namespace platform;

LevelController::LevelController() {
  Instance = *this;
  Level().Subscribe(this, [](int level) {
    AnalyticsController::LogDBEvent(AnalyticsController::AppEventType::user_level, level);
  });
}

const Property<int>& LevelController::Level() const { return _userData->Level; }
const Property<int>& LevelController::Exp() const { return _userData->Exp; }

int LevelController::NextExp() const {
  return Ostrel::TheProfile().Level->CurrentLevelData()->TotalExpToNextLevel.value_or(0);
}

float LevelController::LevelUpPercent() const {
  return NextExp() > 0 ? static_cast<float>(Exp().Get()) / NextExp() : 1;
}

bool LevelController::IsReachMaxLevel() const {
  return LevelData::GetDataNextLevel(Level().Get())->Level == Level().Get();
}

void LevelController::AddExp(int exp) { _userData->AddExp(exp); }

bool LevelController::TryReachLevel() const {
  return LevelUpPercent() >= 1 && LevelData::GetData(Level().Get() + 1);
}

bool LevelController::ReachLevel() {
  if (!TryReachLevel()) return false;
  const int level = Level().Get() + 1;
  _userData->Level.Set(level);
  _rewardManager->GetRewards(LevelData::GetData(level)->Reward);
  ReachLevelAppEvent(level);
  return true;
}

void LevelController::ReachLevelAppEvent(int level) {
  static constexpr std::pair<int, std::string_view> tokens[] = {
      {3, "w9jz5e"}, {5, "k3tb7m"}, {7, "f2hc6y"}, {15, "r8xn4p"}};
  if (level == 2)
    AnalyticsController::ReportProgressV2(AnalyticsController::FirstProgress_V2::Receive_Reward_Level2);
  for (const auto& [of, token] : tokens) {
    if (of == level) AnalyticsController::LogAdjustEvent(token);
  }
  _userData->AppEventData->TrySendItemGeneratedCount();
  _userData->AppEventData->TrySendItemMergedCount();
  AnalyticsController::LogAppEvent_Ea("level_up", {{"new_level", level}});
}

int LevelController::GetLevelByExp(int exp) {
  constexpr int beyondAll = 100;
  for (int level = 1; level < beyondAll; ++level) {
    const auto row = LevelData::GetData(level);
    if (row && row->Exp <= exp && exp < LevelData::GetDataNextLevel(level)->Exp) return level;
  }
  return beyondAll;
}

}  // namespace Vestra
