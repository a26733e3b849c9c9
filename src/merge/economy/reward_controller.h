#pragma once

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Vestra {

class EnergyController;
class FundController;
class LevelController;
class MergeBoardLocal;
class UserData;
struct RewardData;

struct RewardOptions {
  bool isCurrentBoardItemForce = false;  // to the board that is shown instead of the item's own
  bool toLastStack = false;              // it comes out of the stack next
  AnalyticsController::EarnedBy earnedBy = AnalyticsController::EarnedBy::ETC;
  bool doubleAD = false;  // twice the coins
};

// Gives the player his rewards: items of a currency as their value, all others onto the stack of their board.
class RewardController final : public platform::Counted {
 public:
  using EarnedBy = AnalyticsController::EarnedBy;

  static inline platform::Ref<RewardController> Instance;
  RewardController() { Instance = *this; }

  void GetReward(ItemType reward, const RewardOptions& options = {});
  void GetReward(ItemType type, int count);
  void GetReward(Currencies type, int count, EarnedBy earnedBy);
  void GetReward(const RewardData& reward, EarnedBy earnedBy);
  void GetRewards(const std::vector<std::string>& itemNames);  // without those that are no items

  // That of the present story event, if the player has been on it.
  platform::Ref<MergeBoardLocal> EventBoard() const;
  platform::Ref<MergeBoardLocal> CurrentBoard() const { return EventBoard(); }

 private:
  void AddJewels(int count, EarnedBy earnedBy);
  void Stack(ItemType type, bool onCurrentBoard, bool toLastStack);

  platform::Need<UserData> _userData;
  platform::Need<LevelController> _levelManager;
  platform::Need<EnergyController> _energyManager;
  platform::Need<FundController> _fundManager;
};

// Items that were added to an order after the player had done it. He gets them at the next start.
class AdditionalItemRewardController final : public platform::Implements<platform::IInitialize> {
 public:
  void Initialize() override;
  void Check();
  void ShowView(int id);
  void CompleteQuestId(int qid);  // who does it now has missed nothing
  void Reward(int id);
  void SetAdditionalItemReward(int id);

 private:
  platform::Need<UserData> _userData;
  platform::Need<RewardController> _rewardManager;
};

}  // namespace Vestra
