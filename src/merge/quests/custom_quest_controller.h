#pragma once

#include "merge/quests/quest_progress.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"

namespace Vestra {

class GDECustomQuestData;
class InteractableController;
class RewardController;
class UserData;

// An order of an object in the lobby.
struct CustomChangeableQuestData {
  int Id = 0;
  std::string MapArea;
  int Index = 0;
};

// Small orders that objects of the lobby give when their look has worn off. They are not saved: the objects
// give them again.
class CustomQuestController final : public platform::Counted {
 public:
  using Quest = CustomChangeableQuestData;
  static inline platform::Ref<CustomQuestController> Instance;
  CustomQuestController();
  static platform::Task<platform::Ref<CustomQuestController>> GetInstance();

  platform::ReactiveMap<std::string, Quest> CurrentQuestProgresses;
  platform::Property<int> CompleteCount;
  static std::string GetKey(const Quest& quest);
  platform::Task<> OpenQuest(Quest quest);  // raises the second time

  // Whether a list may open its popup: never, for that belongs to the arrow over its object.
  static bool IsOpenedQuest(const Quest&) { return false; }
  bool IsQuestComplete(int id) const;
  platform::Stream<bool> ObservableQuestComplete(int id) const;
  bool IsQuestItem(ItemType type) const;
  bool CompleteQuest(const Quest& quest, bool isAD);
  void CompleteQuest_Force(const Quest& quest) { Conclude(quest, false); }

  static std::vector<ItemType> GetReward(int id);
  static int GetQuestEventPoints(int id);
  platform::Ptr<IQuestProgress> GetQuestProgress(const Quest& quest) const;  // none when it asks for nothing
  QuestRecords GetCurrentQuestProgresses() const;
  void ShowQuestInfoView(const Quest& quest) const;

 private:
  void Conclude(const Quest& quest, bool isAD);
  void Close(const Quest& quest);

  platform::Need<UserData> userData_;
  platform::Need<InteractableController> _interactableManager;
  platform::Need<RewardController> _rewardManager;
  const platform::SignalStream _observableCheckQuest;
};

}  // namespace Vestra
