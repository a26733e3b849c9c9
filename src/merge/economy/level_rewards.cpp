#include "merge/economy/level_rewards.h"

#include "merge/economy/reward_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/tables/quest_tables.h"

namespace Vestra {

void GiveLevelRewards() {
  const auto rewards = RewardController::Instance;
  const auto save = UserData::Instance;
  if (!rewards || !save) return;
  int& rewarded = save->RewardHistory->RewardedLevel;
  while (rewarded < save->Level.Get()) {
    if (const auto passed = LevelData::GetData(rewarded++)) rewards->GetRewards(passed->Reward);
  }
}

}  // namespace Vestra
