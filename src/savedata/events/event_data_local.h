#pragma once

#include <string>

#include "core/constants/merge_game.h"
#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "savedata/events/quest_local.h"
#include "savedata/record.h"

namespace Vestra {

class GDELocalEventData;

// What is left of all runs of one event.
struct EventDataDetailLocal {
  static void Describe(platform::Description<EventDataDetailLocal>);
  int MaxLevel = 1;       // ever reached
  int ReachMaxLevel = 1;  // when a run finished
  int PastCompleteCount = 0;
  platform::DateTime StartTime;  // of the last finished run, like the next two
  platform::DateTime EndTime;    // as planned
  platform::DateTime FinishedTime;
};

// What happens on the event's board in one run, for the analytics.
struct EventAppEventData {
  static void Describe(platform::Description<EventAppEventData>);
  int EventCoinAcquired = 0;
  int MergeCount = 0;
  int ProductionCount = 0;
  int SellObjCount = 0;
  int SellSourceObjCount = 0;  // generators
  int EventExpMaxProduced =
      0;  // merges that make the best experience item of the event, or of the main board
  int MainExpMaxProduced = 0;
  int EventExpAcquired = 0;
  int MainExpAcquired = 0;
  int MergeLevel4 = 0, MergeLevel5 = 0, MergeLevel6 = 0, MergeLevel7 = 0, MergeLevel8 = 0,
      MergeLevel9More = 0;
};

// An offer that the player has seen.
struct ActivityEventData {
  static void Describe(platform::Description<ActivityEventData>);
  std::string key;
  platform::DateTime startTime;
  platform::DateTime endTime;
};
struct EventActivityEventData {
  static void Describe(platform::Description<EventActivityEventData>);
  platform::OrderedMap<std::string, ActivityEventData> EventActivityEventDic;
};

// The story event that the player is in; there is one at a time.
class EventDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<EventDataLocal>);

  platform::Property<std::string> EventKey;  // empty: none
  ObscuredIntReactiveProperty Exp;
  ObscuredIntReactiveProperty Level{1};
  platform::Property<platform::DateTime> OpenTime;
  platform::Property<platform::DateTime> EndTime;
  std::vector<platform::DateTime> OpenTimesAhead;  // by a clock that was wrong then, or is now
  ObscuredIntReactiveProperty ProgressQuestID;     // the quest that started the run
  Record<QuestLocal> Quest;
  int PastCompleteCount = 0;  // where old saves count the runs of the lemon event
  EventAppEventData AppEventData;
  ObscuredIntReactiveProperty DialogueQuestID;
  ObscuredIntReactiveProperty NextDialogueQuestID;
  platform::OrderedMap<std::string, EventDataDetailLocal> DetailLocals;  // by event
  platform::ReactiveList<int> DialogueSelectionPassed;
  platform::ReactiveMap<std::string, int> CustomKeyList;
  int LemonActivityNum = 0;
  int CurrentLemonActivityId = 0;
  EventActivityEventData ActivityEventData;

  void SetEvent(const GDELocalEventData& row, int questProgress);
  platform::Ref<GDELocalEventData> GetData() const;  // none without an event
  bool IsProgressDate() const;
  bool IsProgress() const;
  bool IsCurrentReachMaxLevel() const;
  bool CheckGetReward() const;  // the run is over
  bool CheckEventKey(LocalEvent event) const { return CheckEventKey(platform::NameOf(event)); }
  bool CheckEventKey(std::string_view key) const { return !key.empty() && EventKey.Get() == key; }
  int TryFinishEvent();  // the quest that started the run; 0 without one
  void ExpandEndTime(int minutes);

  // --- The history. An empty key means the present event where it says so.
  int GetMaxLevel(std::string_view eventKey) const;
  int GetReachMaxLevel(std::string_view eventKey) const;
  void SetMaxLevel(const std::string& eventKey, int level);
  void SetReachMaxLevel(const std::string& eventKey, int level);
  int GetPastCompleteCount(std::string_view eventKey = {}) const;  // or the present one
  platform::DateTime GetLatestFinishedTime(std::string_view eventKey) const;
  platform::TimeSpan GetRestBefore(const GDELocalEventData& event) const;  // until it can begin again

  void SetDialogueID(int id) { DialogueQuestID.Set(id); }
  void AddDialogueSelection(int id);
  bool ContainsDialogueSelection(int id) const { return DialogueSelectionPassed.Contains(id); }
  void TryAddCustomKey(std::string key, int value) { CustomKeyList.Set(std::move(key), value); }
  bool ContainsCustomKey(std::string_view key) const { return CustomKeyList.Contains(key); }
  bool CheckCustomKeyValue(std::string_view key, int value) const;

  // Tells the analytics of an offer, once each time that it is on.
  void TryAddActivityData(const std::string& key, platform::DateTime start, platform::DateTime end,
                          std::string_view price);

 private:
  bool EndsAtMaxLevel() const;
  EventDataDetailLocal DetailOf(std::string_view eventKey) const;
};

}  // namespace Vestra
