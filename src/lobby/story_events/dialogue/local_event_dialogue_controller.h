#pragma once

#include "core/constants/items.h"
#include "platform/container/need.h"
#include "platform/stream/property.h"
#include "savedata/tables/rows/events.h"

namespace Vestra {

class EventCityBoardQuestController;
class EventDataLocal;
class UserData;

using StoryRow = platform::Ref<GDELocalEventDialogueQuestData>;
using StoryRows = std::vector<StoryRow>;

enum StoryRowType { SpokenLine, Separator, Description, CustomCell };

// The story of the city man or of the fortress: a chain of rows. Lines pass by themselves, a choice waits for
// the player and goes on in the branch of his option, and a quest waits for its items.
//
// The options of a choice share its index. A branch is named by the index at which it begins; all branches
// lie behind their choice, and the main line resumes behind them.
class LocalEventDialogueController final : public platform::Counted {
 public:
  using Row = GDELocalEventDialogueQuestData;
  static inline platform::Ref<LocalEventDialogueController> Instance;
  LocalEventDialogueController();

  EventDataLocal& Saved() const;
  const StoryRows& TargetDatas() const { return rows_; }  // of the present event, in their order
  static StoryRow GetData(std::string_view eventKey, int index);
  int GetFirstIndex() const { return rows_.empty() ? 0 : rows_.front()->Index; }

  // --- Where the player is
  int Place() const;
  const platform::Property<int>& MaxDialogueID() const { return end_; }  // behind the last row within reach
  float Share() const;                                                   // of the way there
  bool IsReachToMax() const { return Place() >= end_.Get(); }
  StoryRow GetCurrentProgressData() const { return At(Place()); }
  StoryRow GetMaxIndexData() const;
  StoryRows GetProgressDialogueQuests() const;  // all that he has read
  StoryRow GetPreviousData(const Row& row) const;
  static bool IsSameActor(const StoryRow& a, const StoryRow& b);

  // --- Going on
  int GetNextIndex(const Row& row) const;
  int GetNextIndex(int from) const;
  int GetNextIndex() const { return GetNextIndex(Place()); }
  int GetNextTargetIndex(int from) const;  // for a saved place, whose row may have gone
  bool TryPassToNextIndex();               // anything but a quest

  // --- Choices
  bool IsOpenOption(const Row& row) const;
  StoryRows GetSelectableDatas(int index) const;
  // None when the choices in that range have all been made.
  std::optional<StoryRows> GetSelectableDatasBeforeSelected(int minIndex, int maxIndex) const;
  std::optional<StoryRows> GetSelectableDatasBeforeSelected(int index) const {
    return GetSelectableDatasBeforeSelected(index, index + 1);
  }
  bool IsNextSelectable() const;  // one stands before the next quest
  void Choose(const Row& option);

  // --- Quests
  StoryRow GetCurrentQuestData() const;
  StoryRow GetNextQuestData() const { return IsNextSelectable() ? nullptr : FirstQuestAhead(); }
  StoryRows GetNextQuestDatas() const;  // behind the present row
  StoryRow GetPastNeedItemData(ItemType itemType) const;
  int GetPastClearQuests() const;
  static int GetQuestEventPoints(const StoryRow& row);
  static bool IsCompletableQuest(const Row& row);
  bool IsCompletableQuest() const;
  // Takes its needs, pays, and goes on behind it. False: it is not the next quest, or something is missing.
  bool CompleteQuest(const Row& row);
  bool CompleteQuest();

  // --- Gifts on the way
  StoryRows GetPreviousAddRewardQuests() const;
  int GetAddRewardIndex(const Row& row) const;
  int GetProgressRewardIndex(int from) const;

 private:
  template <class Test>
  StoryRows Where(Test test) const;
  template <class Test>
  StoryRow FirstWhere(Test test) const;
  StoryRow At(int index) const;
  bool IsOnPath(const Row& row) const;
  StoryRow FirstQuestAhead() const;
  void Load(const std::string& eventKey);
  void FollowPlace();
  static void GetQuestReward(const Row& row);
  void GetProgressReward(const Row& row) const;

  platform::Need<UserData> userData_;
  platform::Need<EventCityBoardQuestController> boardQuests_;
  StoryRows rows_;
  platform::Property<int> end_{1};
};

}  // namespace Vestra
