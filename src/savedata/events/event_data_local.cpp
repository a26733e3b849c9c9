/*
 * Carries one story event from its start to its end and keeps what remains of it. SetEvent writes
 * the key and the times, the questions about progress and reward compare these with the game's
 * time and the level, and TryFinishEvent moves the results into DetailLocals before it empties the
 * run. The history is read through DetailOf, so events without an entry answer with default
 * values. An empty EventKey means that there is no run.
 */
#include "savedata/events/event_data_local.h"

#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "savedata/tables/event_tables.h"
#include "scene/game_time.h"
#include "telemetry/analytics/events/purchase_events.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

DESCRIBE(EventDataDetailLocal) {
  FIELDS(MaxLevel, ReachMaxLevel, PastCompleteCount, StartTime, EndTime, FinishedTime);
}
DESCRIBE(EventAppEventData) {
  FIELDS(EventCoinAcquired, MergeCount, ProductionCount, SellObjCount, SellSourceObjCount,
         EventExpMaxProduced);
  FIELDS(MainExpMaxProduced, EventExpAcquired, MainExpAcquired, MergeLevel4, MergeLevel5, MergeLevel6,
         MergeLevel7);
  FIELDS(MergeLevel8, MergeLevel9More);
}
DESCRIBE(ActivityEventData) { FIELDS(key, startTime, endTime); }
DESCRIBE(EventActivityEventData) { FIELDS(EventActivityEventDic); }
DESCRIBE(EventDataLocal) {
  FIELDS(EventKey, Exp, Level, OpenTime, EndTime, ProgressQuestID, Quest, PastCompleteCount, AppEventData);
  FIELDS(DialogueQuestID, NextDialogueQuestID, DetailLocals, DialogueSelectionPassed, CustomKeyList);
  FIELDS(LemonActivityNum, CurrentLemonActivityId, ActivityEventData, OpenTimesAhead);
}

void EventDataLocal::SetEvent(const GDELocalEventData& row, int questProgress) {
  EventKey.Set(row.Key);
  OpenTime.Set(GetGameTime());
  // The planned end is counted from the opening: with an OpenPeriod of 72 the run ends three days
  // after this call.
  EndTime.Set(OpenTime.Get() + TimeSpan::Hours(row.OpenPeriod));
  ProgressQuestID.Set(questProgress);
  Quest = {};
}

Ref<GDELocalEventData> EventDataLocal::GetData() const {
  return EventKey.Get().empty() ? nullptr : GDEDataManager::Get<GDELocalEventData>(EventKey.Get());
}

bool EventDataLocal::IsProgressDate() const {
  const DateTime now = GetGameTime();
  // Both ends belong to the run. CheckGetReward asks for a time after EndTime, so at the very last
  // moment the run is still on and not yet over. Before OpenTime, when the clock has gone back,
  // neither of the two goes by time.
  return !EventKey.Get().empty() && OpenTime.Get() <= now && now <= EndTime.Get();
}

// Other events last until their time is over.
bool EventDataLocal::EndsAtMaxLevel() const {
  const auto event = GetData();
  return event && event->EventEndType == 2;
}

bool EventDataLocal::IsProgress() const {
  // With an EventEndType of 2 and a highest level of 7, reaching level 7 ends the progress even if
  // hours are left.
  return IsProgressDate() && !(EndsAtMaxLevel() && IsCurrentReachMaxLevel());
}

bool EventDataLocal::IsCurrentReachMaxLevel() const {
  return !EventKey.Get().empty() && Level.Get() >= EventLevelData::GetMaxLevel(EventKey.Get());
}

bool EventDataLocal::CheckGetReward() const {
  if (EventKey.Get().empty()) return false;
  return GetGameTime() > EndTime.Get() || (EndsAtMaxLevel() && IsCurrentReachMaxLevel());
}

int EventDataLocal::TryFinishEvent() {
  const std::string event = EventKey.Get();
  if (event.empty()) return 0;
  // The history has to be written first, since the times and the key it needs are emptied below.
  // Both calls only raise their values, so a weaker run doesn't lower an earlier result.
  SetMaxLevel(event, Level.Get());
  SetReachMaxLevel(event, Level.Get());
  EventDataDetailLocal& history = DetailLocals[event];
  ++history.PastCompleteCount;
  history.StartTime = OpenTime.Get();
  history.EndTime = EndTime.Get();
  history.FinishedTime = GetGameTime();

  // Kept for the return value, because the property is set to 0 two lines further down.
  const int startedBy = ProgressQuestID.Get();
  Exp.Set(0);  // the level follows while the event's key is still there
  ProgressQuestID.Set(0);
  DialogueQuestID.Set(0);
  DialogueSelectionPassed.Clear();
  CustomKeyList.Clear();
  EventKey.Set("");
  OpenTime.Set({});
  EndTime.Set({});
  OpenTimesAhead.clear();
  NextDialogueQuestID.Set(0);
  AppEventData = {};
  LemonActivityNum = 0;
  CurrentLemonActivityId = 0;
  ActivityEventData = {};
  return startedBy;
}

void EventDataLocal::ExpandEndTime(int minutes) {
  // Counts from the later of the planned end and now. A run that ended two hours ago and gets 30
  // minutes lasts half an hour from now; one with an hour left then has 90 minutes.
  EndTime.Set(std::max(EndTime.Get(), GetGameTime()) + TimeSpan::Minutes(minutes));
}

EventDataDetailLocal EventDataLocal::DetailOf(std::string_view eventKey) const {
  const auto found = DetailLocals.find(eventKey);
  // An unknown event gives levels of 1 and a count of 0, and no entry is made for it.
  return found == DetailLocals.end() ? EventDataDetailLocal() : found->second;
}

int EventDataLocal::GetMaxLevel(std::string_view eventKey) const { return DetailOf(eventKey).MaxLevel; }
int EventDataLocal::GetReachMaxLevel(std::string_view eventKey) const {
  return DetailOf(eventKey).ReachMaxLevel;
}

void EventDataLocal::SetMaxLevel(const std::string& eventKey, int level) {
  // Makes the entry if there is none, which begins at level 1. After a 7, a 5 changes nothing.
  int& highest = DetailLocals[eventKey].MaxLevel;
  highest = std::max(highest, level);
}

void EventDataLocal::SetReachMaxLevel(const std::string& eventKey, int level) {
  int& highest = DetailLocals[eventKey].ReachMaxLevel;
  highest = std::max(highest, level);
}

int EventDataLocal::GetPastCompleteCount(std::string_view eventKey) const {
  return DetailOf(eventKey.empty() ? EventKey.Get() : eventKey).PastCompleteCount;
}

DateTime EventDataLocal::GetLatestFinishedTime(std::string_view eventKey) const {
  return DetailOf(eventKey).FinishedTime;
}

TimeSpan EventDataLocal::GetRestBefore(const GDELocalEventData& event) const {
  const DateTime finished = GetLatestFinishedTime(event.Key), now = GetGameTime();
  if (finished > now) return {};  // by a clock that was ahead
  // With a Cooltime of 24, ten hours after the finish 14 hours are left; after 30 hours the
  // difference is negative and becomes zero.
  return std::max(finished + TimeSpan::Hours(event.Cooltime) - now, TimeSpan());
}

void EventDataLocal::AddDialogueSelection(int id) {
  if (!ContainsDialogueSelection(id)) DialogueSelectionPassed.Add(id);
}

bool EventDataLocal::CheckCustomKeyValue(std::string_view key, int value) const {
  const int* stored = CustomKeyList.Find(key);
  // A key that was not stored matches no value, not even 0.
  return stored && *stored == value;
}

void EventDataLocal::TryAddActivityData(const std::string& key, DateTime start, DateTime end,
                                        std::string_view price) {
  auto& offers = ActivityEventData.EventActivityEventDic;
  const auto known = offers.find(key);
  // An offer whose known end is not before the new start is still the same one, and is neither
  // changed nor reported again. With a known end of 12:00, a start at 12:00 is passed over and one
  // at 12:01 is reported.
  if (known != offers.end() && known->second.endTime >= start) return;
  if (known != offers.end()) {
    known->second.endTime = end;
  } else {
    offers[key] = {key, start, end};
  }
  AnalyticsController::LogEvent_TRIGGER_OFFER(key, price);
}

}  // namespace Vestra
