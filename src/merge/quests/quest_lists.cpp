/*
 * Turns the open orders into records and groups them by area for display. GetSortProgresses
 * collects orders, the story event, passes and custom orders into one sorted list, and
 * GetQuestGroupDatas joins the records of an area and settles bookmark and folds. The bookmark is
 * kept in the save, while the folds live only in the controller and do not exist until the groups
 * are first built. Asking for the folds may therefore build the groups.
 */
#include <algorithm>

#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/popups/quest_info_popups.h"
#include "merge/quests/quest_controller.h"
#include "platform/text/texts.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "telemetry/analytics/events/quest_events.h"

namespace Vestra {

using namespace platform;

// --- Records

template <class Record>
static Ptr<Record> RecordOf(const GDEQuestData& row) {
  const Ptr<Record> record = New<Record>();
  record->Id = row.Id;
  record->Type = row.Type;
  record->Complete = {row.CompleteAreaKey, row.CompleteObjIndexes, row.CompleteObjOnOff, row.CompletePosIndex,
                      row.CompleteDialogue};
  record->Open = {row.OpenAreaKey, row.OpenObjIndexes, row.OpenObjOnOff, row.OpenPosIndex, row.OpenDialogue};
  return record;
}

Ptr<QuestProgressItem> QuestController::GetQuestProgressItem(const GDEQuestData& row) const {
  const auto record = RecordOf<QuestProgressItem>(row);
  record->Items = QuestNeeds(row).Items();
  return record;
}

Ptr<QuestProgressLevel> QuestController::GetQuestProgressLevel(const GDEQuestData& row) const {
  const auto record = RecordOf<QuestProgressLevel>(row);
  // Read once, when the record is made, from the same source that IsQuestComplete uses. A later
  // level does not reach the record.
  record->LevelCur = LevelFor(row);
  record->LevelGoal = row.NeedLevel;
  record->TargetEvent = row.NeedEvent;
  return record;
}

template <class Record>
static Ptr<Record> EventRecordOf(const GDEQuestData& row) {
  // Only the Id is set besides the event, and the row must have a LocalEvent, which callers test.
  const Ptr<Record> record = New<Record>(*row.LocalEvent);
  record->Id = row.Id;
  return record;
}

Ptr<QuestOpenedLocalEvent> QuestController::GetQuestOpenedLocalEvent(const GDEQuestData& row) {
  return EventRecordOf<QuestOpenedLocalEvent>(row);
}

Ptr<QuestRewardLocalEvent> QuestController::GetQuestRewardLocalEvent(const GDEQuestData& row) {
  return EventRecordOf<QuestRewardLocalEvent>(row);
}

// The lemon tree is offered by a quest of the city.
static bool WaitsForCity(const GDEQuestData& row) {
  // Concerns only the "Lemon" event. Its order is held back until the named city quest is
  // finished, and a number below 1 keeps it back as well.
  if (!row.LocalEvent || row.LocalEvent->Key != "Lemon") return false;
  return row.NeedCityCompleteQuest < 1 || !Ostrel::TheQuests().IsQuestFinished(row.NeedCityCompleteQuest);
}

static void AddPasses(QuestRecords& records) {
  // The controller may not exist, so the instance is tested before it is asked.
  if (const auto season = SeasonPassController::Instance; season && season->IsEnableSeasonPass().Get())
    records.push_back(New<SeasonProgressVisible>());
  if (LobbyEventController::CanEarnEventPoint(LobbyEventType::EventPass, LobbyEvent::Spring_0)) {
    const auto spring = New<LobbyEventPassProgressVisible>();
    spring->EventKey = LobbyEventKey(LobbyEvent::Spring_0);
    records.push_back(spring);
  }
  if (const auto periodical = PeriodicalEventController::Instance;
      periodical && periodical->IsPassEnabled().Get())
    records.push_back(New<PeriodicalEventProgressVisible>());
}

// Items go before the level, as in IsQuestComplete. An open order with neither items nor a
// NeedLevel above 1 gets no record, although it counts as complete.
QuestRecords QuestController::GetSortProgresses(bool loadEvent) const {
  QuestRecords records;
  for (const auto& row : AvailableRows()) {
    if (!row->NeedItem.empty()) {
      if (!WaitsForCity(*row)) records.push_back(GetQuestProgressItem(*row));
    } else if (row->NeedLevel > 1) {
      records.push_back(GetQuestProgressLevel(*row));
    }
  }
  const EventDataLocal& event = *userData_->EventDataLocal;
  // Without loadEvent the order that opened the event is not even looked up. A running event goes
  // before a waiting reward, so at most one of the two records is added.
  if (const auto opener = loadEvent ? QuestData::GetData(event.ProgressQuestID.Get()) : nullptr;
      opener && opener->LocalEvent) {
    if (event.IsProgress()) {
      records.push_back(GetQuestOpenedLocalEvent(*opener));
    } else if (event.CheckGetReward()) {
      records.push_back(GetQuestRewardLocalEvent(*opener));
    }
  }
  AddPasses(records);
  for (auto& custom : customQuests_->GetCurrentQuestProgresses()) records.push_back(std::move(custom));
  // Gives SortByOrder an input sorted by Id; records with the same Id keep the order in which they
  // were added.
  std::ranges::stable_sort(records, {}, [](const auto& record) { return record->Id; });
  SortByOrder(records);
  return records;
}

// An order with neither items nor a level above 1 opens nothing.
void QuestController::ShowQuestInfoView(const GDEQuestData& row) const {
  if (!row.NeedItem.empty()) {
    ShowQuestInfo(GetQuestProgressItem(row));
  } else if (row.NeedLevel > 1) {
    ShowQuestInfo(GetQuestProgressLevel(row));
  }
}

// --- Groups

// Empty for a record that stands alone.
static std::string AreaOf(const IQuestProgress& record) {
  // An order that opens an event stands alone even if its row names an area.
  if (!record.As<QuestLobbyDatas>() || record.Type == "EventOpen") return {};
  std::string area;
  if (const auto* custom = record.As<CustomQuestProgressItem>()) {
    // Cleared on failure so that nothing left in area by the lookup can form a group.
    if (!QuestData::TryGetAreaKey(custom->AreaKey, area)) area.clear();
  } else if (const auto row = QuestData::GetData(record.Id)) {
    area = row->AreaGroupKey;
  }
  return area;
}

std::vector<QuestGroup> QuestController::GetQuestGroupDatas() {
  // Has to be read before the folds are created. They are created empty right away because
  // SetQuestGroupFold below asks for them, and would otherwise call this method again without end.
  const bool isFirst = !_foldedQuestGroupKeys;
  if (isFirst) _foldedQuestGroupKeys.emplace();
  std::vector<QuestGroup> groups;
  for (const auto& record : GetSortProgresses(true)) {
    const std::string area = AreaOf(*record);
    // A level order keeps its area but gets a group of its own. The search below passes over such
    // groups, so item orders of the same area do not join it.
    if (area.empty() || record->As<QuestProgressLevel>()) {
      groups.push_back({{record}, area});
      continue;
    }
    const auto same = std::ranges::find_if(groups, [&](const QuestGroup& group) {
      return group.AreaKey == area && !group.First().As<QuestProgressLevel>();
    });
    if (same != groups.end()) {
      same->Add(record);
    } else {
      // The last value is false for all areas on the first build, in line with the folding of
      // every area below.
      groups.push_back(
          {{record}, area, area == GetBookmarkKey(), !isFirst && !Contains(*_foldedQuestGroupKeys, area)});
    }
  }
  // If no group carries the bookmark, the first one with an area gets it. With the areas "", "A"
  // and "B", the empty one is skipped, exchange gives false for "A" and true for "B", so only "A"
  // is marked. The folding stands before that test, as it must reach every area.
  bool hasBookmark = std::ranges::any_of(groups, &QuestGroup::IsBookmarked);
  for (QuestGroup& group : groups) {
    if (group.AreaKey.empty()) continue;
    if (isFirst) SetQuestGroupFold(group.AreaKey, true);
    if (std::exchange(hasBookmark, true)) continue;
    SetBookmarkGroup(group.AreaKey);
    AppEventQuestListAction(ListAction::FAVORITE, group);
    group.IsBookmarked = true;
  }
  // Highest SortOrder first; groups of equal rank keep the order of the records.
  std::ranges::stable_sort(groups, std::greater(), &QuestGroup::SortOrder);
  return groups;
}

std::string QuestController::GetBookmarkKey() const { return Saved().BookmarkKey.value_or(""); }

void QuestController::SetBookmarkGroup(std::string areaKey) { Saved().BookmarkKey = std::move(areaKey); }

// The reference points to the live list, so later folding changes what its holder sees.
const std::vector<std::string>& QuestController::GetQuestGroupFold() {
  if (!_foldedQuestGroupKeys) GetQuestGroupDatas();
  return *_foldedQuestGroupKeys;
}

void QuestController::SetQuestGroupFold(const std::string& areaKey, bool fold) {
  // Leaves when the area is already in the wanted state, which keeps the keys free of duplicates.
  // The call also makes sure that the list exists before it is used below.
  if (fold == Contains(GetQuestGroupFold(), areaKey)) return;
  if (fold) {
    _foldedQuestGroupKeys->push_back(areaKey);
  } else {
    std::erase(*_foldedQuestGroupKeys, areaKey);
  }
}

void QuestController::AppEventQuestListAction(ListAction kind, const QuestGroup& group) {
  // Orders 12, 15 and 20 become "12;15;20".
  const std::string ids =
      Joined(group.dataList, ";", [](const auto& record) { return std::to_string(record->Id); });
  AnalyticsController::LogEvent_QUEST_LIST_ACTION(NameOf(kind), group.AreaKey, ids);
}

}  // namespace Vestra
