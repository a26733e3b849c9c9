#pragma once

#include "merge/quests/quest_progress.h"
#include "platform/container/need.h"

namespace Vestra {

class UserData;

// The tasks of the city's quests that ask for things of the main board. They pay nothing: their quests do.
class MergeQuestController final : public platform::Counted {
 public:
  static inline platform::Ref<MergeQuestController> Instance;
  MergeQuestController();

  bool IsQuestComplete(int id) const;  // all that it needs is there
  bool IsQuestClear(int id) const;     // it was handed in
  bool CompleteQuest(int id);          // false when nothing happened

  static int GetItemCount(ItemType type) { return CountUsableItems(MergeBoardIdent::Main, type); }
  static std::string GetQuestTitleKey(int id);
  std::vector<QuestItem> GetQuestItems(int id) const;
  std::vector<platform::Ptr<CityMergeQuestProgressItem>> GetProgressItems() const;

  bool IsQuestItem(ItemType type) const;
  bool IsQuestCompleteBySingleItem(ItemType type) const;
  platform::Stream<bool> ObservableIsQuestItem(ItemType type) const;
  platform::Stream<bool> ObservableQuestCompleteBySingleItem(ItemType type) const;

 private:
  QuestWishes Wishes() const;

  platform::Need<UserData> _userData;
  const platform::Stream<QuestWishes> wishes_;  // at the end of each frame in which they may have changed
};

}  // namespace Vestra
