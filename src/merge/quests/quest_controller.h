#pragma once

#include <map>

#include "merge/quests/quest_progress.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"
#include "savedata/events/quest_pass_rate_data_local.h"

namespace Vestra {

class AdditionalItemRewardController;
class CustomQuestController;
class FundController;
class GDEQuestData;
class InteractableController;
class ItemCollectionController;
class QuestLocal;
class RewardController;
class ScreenController;
class UserData;

// Tells the analytics when a quest begins and when it is done.
class QuestPassRateController final : public platform::Implements<platform::IInitialize> {
 public:
  using QuestStatus = QuestPassRateDataLocal::QuestStatus;
  static inline platform::Ref<QuestPassRateController> Instance;

  void Initialize() override;
  void IncCategoryCount(MergeBoardIdent ident);
  void SetStatus(MergeBoardIdent ident, int qid, QuestStatus status);

 private:
  platform::Need<UserData> userData_;
};

// The orders of the merge game's story. An order is "complete" when all that it needs is there, and "clear"
// once it has been handed in.
class QuestController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<QuestController> Instance;
  QuestController();

  // --- Opening (quest_opening.cpp)
  void Initialize() override;  // mends the saved lists, and opens all that has become reachable
  platform::Property<bool> InitializeComplete;
  void OpenQuest(int id, bool fromInit = false);  // tests none of its needs
  platform::Task<> TryOpenDownloadViewAsync(platform::Ref<GDEQuestData> row, Callback<> onCompleted);

  static std::string RandomQuestCharactor();
  std::string RandomQuestCharactor(int id);  // it stays with the quest, unless that has one

  // --- Handing in (quest_completion.cpp)
  bool IsQuestComplete(int id) const;
  // False when nothing happened. `taken` gets the items that left the screen.
  bool CompleteQuest(int id, std::vector<TakenItem>* taken = nullptr, bool isAD = false);
  bool CompleteQuest_Force(int id);  // without needs, and without saving
  void RollbackQuest_Force(int id);  // its rewards stay

  // --- The lists (quest_lists.cpp)
  QuestRecords GetSortProgresses(bool loadEvent) const;
  std::vector<QuestGroup> GetQuestGroupDatas();
  platform::Ptr<QuestProgressItem> GetQuestProgressItem(const GDEQuestData& row) const;
  platform::Ptr<QuestProgressLevel> GetQuestProgressLevel(const GDEQuestData& row) const;
  static platform::Ptr<QuestOpenedLocalEvent> GetQuestOpenedLocalEvent(const GDEQuestData& row);
  static platform::Ptr<QuestRewardLocalEvent> GetQuestRewardLocalEvent(const GDEQuestData& row);
  void ShowQuestInfoView(const GDEQuestData& row) const;

  std::string GetBookmarkKey() const;
  void SetBookmarkGroup(std::string areaKey);
  const std::vector<std::string>& GetQuestGroupFold();
  void SetQuestGroupFold(const std::string& areaKey, bool fold);
  INNER_ENUM(ListAction, FAVORITE, FOLD, UNFOLD);
  static void AppEventQuestListAction(ListAction kind, const QuestGroup& group);

  // --- Questions (quest_controller.cpp)
  const platform::ReactiveList<int>& GetCompletedIds() const;
  const platform::ReactiveList<int>& GetOpenedIds() const;
  bool IsQuestClear(int id) const { return GetCompletedIds().Contains(id); }
  bool IsQuestItem(ItemType type) const;
  bool IsQuestCompleteBySingleItem(ItemType type) const;  // an order that asks for it can be handed in
  // It would open a story event while one runs, or waits with its reward.
  bool IsEventAlreadyProgress(int id) const;
  bool IsEventResting(int id) const;  // the one that it would open ended only some hours ago
  static int GetItemCount(ItemType type) { return CountUsableItems(MergeBoardIdent::Main, type); }
  static int GetQuestEventPoints(int id);
  static bool IsEventCoinQuest(const GDEQuestData& row);
  static bool IsEventCoinQuest(int id);
  platform::Property<int> CompleteCount;

  struct AreaProgress {
    int quests = 0, completed = 0;
  };
  AreaProgress GetAreaCompleteProgress(std::string_view areaKey) const;
  bool IsAreaCompleted(std::string_view areaKey) const;

  static std::map<ItemType, int> GetQuestNeedList();       // of all open orders together
  static std::map<ItemType, int> GetQuestNeedCountList();  // without what the player has anywhere

  // These speak at the end of each frame in which the answer may have changed,
  platform::SignalStream ObservableQuest() const { return _observableCheckQuest; }
  platform::SignalStream ObservableQuestOpenComplete() const { return _observableQuestOpenComplete; }
  platform::Stream<bool> ObservableIsQuestItem(ItemType type) const;
  platform::Stream<bool> ObservableQuestComplete(int id) const;
  platform::Stream<bool> ObservableQuestCompleteBySingleItem(ItemType type) const;
  // and these at once and with every order that is handed in.
  platform::Stream<bool> ObservableQuestClear(int id) const { return ObservableQuestClearOr(id, id); }
  platform::Stream<bool> ObservableQuestClearOr(int id1, int id2) const;

 private:
  // This order waits for both of two lines of the story.
  static constexpr int JoiningQuest = 5999, FirstLineEnd = 1150, SecondLineEnd = 2070;

  QuestLocal& Saved() const;
  platform::SignalStream ListChanges() const;
  QuestWishes Wishes() const;
  std::vector<platform::Ref<GDEQuestData>> AvailableRows() const;
  bool IsKnown(int id) const { return IsQuestClear(id) || GetOpenedIds().Contains(id); }
  bool IsDoneForGood(int id) const;
  int LevelFor(const GDEQuestData& row) const;

  void InitQuestCharactor();
  void RemoveDeletedDatas();
  void RollbackRemovedDatas();
  void CheckOpen();
  void KeepRingsGoing();
  void OpenSelectable(const std::vector<int>& choices);
  bool CheckUnchangedLobby(int id) const;
  bool CheckNeedCompleteQuestToOpen(int id) const;
  platform::Task<> Announce(platform::Ref<GDEQuestData> row);
  platform::Task<bool> MarkWhenOnOffer(platform::Ref<GDEQuestData> row);
  platform::Task<> WaitUntilHideAll();

  void MarkCompleted(int id);
  void GetReward(int id, bool isAd);
  platform::Task<> CompleteEvent(platform::Ref<GDEQuestData> row);
  void OpenSuccessors(const GDEQuestData& row);
  void Conclude(const GDEQuestData& row, bool isForced);
  void StartEvent(const GDEQuestData& row);

  platform::Need<UserData> userData_;
  platform::Need<RewardController> _rewardManager;
  platform::Need<FundController> funds_;
  platform::Need<AdditionalItemRewardController> additionalRewards_;
  platform::Need<InteractableController> _interactableManager;
  platform::Need<QuestPassRateController> _questPassRateManager;
  platform::Need<ItemCollectionController> _itemCollectionManager;
  platform::Need<ScreenController> _screenManager;
  platform::Need<CustomQuestController> customQuests_;

  const platform::SignalStream _observableCheckQuest, _observableQuestOpenComplete;
  const platform::Stream<QuestWishes> wishes_;                    // at each check, for all items of the board
  std::optional<std::vector<std::string>> _foldedQuestGroupKeys;  // none until the groups are first built
};

QuestController& TheOrders();

}  // namespace Vestra
