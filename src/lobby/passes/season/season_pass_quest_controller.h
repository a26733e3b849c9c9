#pragma once

#include "merge/quests/quest_progress.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"

namespace Vestra {

class ItemCollectionController;
class QuestPassRateController;
class RewardController;
class SeasonPassLocal;
class UserData;

// The orders that are filled from the season's board.
class SeasonPassQuestController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<SeasonPassQuestController> Instance;
  SeasonPassQuestController() { Instance = *this; }
  void Initialize() override;

  void CheckDefault();  // opens those with which a season begins
  void OpenQuest(int id);
  bool CompleteQuest(int id);  // whether or not its items are there

  static bool IsQuestComplete(int id);  // as long as the season runs
  int CompleteCount() const;
  bool IsQuestItem(ItemType type) const;
  std::vector<SeasonQuestProgress> GetSortProgresses() const;
  platform::SignalStream ObservableCheckQuest() const;  // at the end of this frame, and of each with a change
  platform::Stream<bool> ObservableIsQuestItem(ItemType type) const;

 private:
  SeasonPassLocal& Saved() const;
  void CheckOpen();
  void Pay(const RewardData& reward);

  platform::Need<UserData> _userData;
  platform::Need<RewardController> _rewardManager;
  platform::Need<ItemCollectionController> _itemCollectionManager;
  platform::Need<QuestPassRateController> _questPassRateManager;
};

}  // namespace Vestra
