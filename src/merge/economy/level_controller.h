#pragma once

#include "platform/container/need.h"
#include "platform/stream/property.h"

namespace Vestra {

class RewardController;
class UserData;

// The city's level and experience, as the merge game shows and earns them. The city raises the level.
class LevelController final : public platform::Counted {
 public:
  static inline platform::Ref<LevelController> Instance;
  LevelController();

  const platform::Property<int>& Level() const;
  const platform::Property<int>& Exp() const;  // within the level
  int StartExp() const { return 0; }
  int NextExp() const;  // 0 on the last level
  float LevelUpPercent() const;
  bool IsReachMaxLevel() const;
  const platform::Property<bool> PossibleLevelUp;  // never: no level waits for the player to take it

  void AddExp(int exp);
  bool TryReachLevel() const;
  bool ReachLevel();
  void ReachLevelAppEvent(int level);
  static int GetLevelByExp(int exp);  // of all levels together

 private:
  platform::Need<UserData> _userData;
  platform::NeedLater<RewardController> _rewardManager;
};

}  // namespace Vestra
