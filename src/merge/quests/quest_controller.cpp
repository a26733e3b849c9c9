/*
 * Answers questions about the orders from the saved lists and the tables, and turns changes into
 * streams. The constructor merges changes of the lists and of the main board into one shared
 * signal per frame; the completion count, the wishes and most of the streams for single items or
 * orders hang on it. It also mends the save, so that later code finds the paid areas filled in. A
 * small controller at the top records quest statuses and passes them on to the analytics.
 */
#include "merge/quests/quest_controller.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/quests/custom_quest_controller.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "telemetry/analytics/events/quest_events.h"

namespace Vestra {

using namespace platform;

void QuestPassRateController::Initialize() {
  Instance = *this;
  userData_->QuestPassRateDataLocal->IncConnectCount();
}

void QuestPassRateController::IncCategoryCount(MergeBoardIdent ident) {
  userData_->QuestPassRateDataLocal->IncCategoryCount(ident);
}

void QuestPassRateController::SetStatus(MergeBoardIdent ident, int qid, QuestStatus status) {
  // The save is changed first, because it gives back the count and the quest that the event
  // reports.
  const auto [categoryCount, quest] = userData_->QuestPassRateDataLocal->SetStatus(ident, qid, status);
  AnalyticsController::LogEvent_QuestPassRate(categoryCount, quest);
}

static bool OpensEvent(const GDEQuestData& row) { return row.Type == "EventOpen" && row.LocalEvent; }

// A save that does not tell was paid for an area when all orders listed there were done, also those that
// change nothing in it.
static std::set<std::string> PaidAreasOf(const ReactiveList<int>& completed) {
  // An area with both finished and unfinished orders lands in both sets, and the unpaid one wins.
  // With orders 1 and 2 done but 3 open, the area is erased from paid; with all three done it
  // stays.
  std::set<std::string> unpaid, paid;
  for (const GDEQuestData& row : GDEDataManager::GetAllItems<GDEQuestData>()) {
    if (!OpensEvent(row)) (completed.Contains(row.Id) ? paid : unpaid).insert(row.AreaGroupKey);
  }
  for (const std::string& area : unpaid) paid.erase(area);
  return paid;
}

// The members are built in the order of their declaration, so _observableCheckQuest must stay
// declared before wishes_, which maps it, and userData_ before both. Sharing wishes_ lets all
// items use one calculation per check.
QuestController::QuestController()
    : _observableCheckQuest(Merge(ListChanges(), MainBoardChanges(*userData_)).GatherPerFrame().Shared()),
      _observableQuestOpenComplete(ListChanges().GatherPerFrame().Shared()),
      wishes_(_observableCheckQuest.Map([self = Ref(*this)](Nothing) { return self->Wishes(); }).Shared()) {
  Instance = *this;
  _observableCheckQuest.Subscribe(this, [this] {
    // An order that would open a story event is left out while an event has data or its own event
    // still rests, even if its needs are met.
    CompleteCount.Set(static_cast<int>(std::ranges::count_if(GetOpenedIds(), [this](int id) {
      return IsQuestComplete(id) && !IsEventAlreadyProgress(id) && !IsEventResting(id);
    })));
  });
  // Takes the joining order off a save in which the first line is not finished yet.
  if (!IsQuestClear(FirstLineEnd)) Saved().Opened.Remove(JoiningQuest);
  // Only a save without this set gets one derived; an empty set is an answer and stays.
  // PayCompletedAreas inserts into it without a test.
  if (!Saved().PaidAreas) Saved().PaidAreas = PaidAreasOf(Saved().Completed);
  InitQuestCharactor();
}

QuestLocal& QuestController::Saved() const { return *userData_->Quest; }
const ReactiveList<int>& QuestController::GetCompletedIds() const { return Saved().Completed; }
const ReactiveList<int>& QuestController::GetOpenedIds() const { return Saved().Opened; }

// Handing in an order touches both lists and so signals twice, which is why the users of this
// stream gather it per frame.
SignalStream QuestController::ListChanges() const {
  return Merge(Saved().Opened.SizeChanges(true), Saved().Completed.SizeChanges(true)).Signal();
}

// Skips opened ids that have no row or whose event is not open. They stay in the saved list and
// can come back later.
std::vector<Ref<GDEQuestData>> QuestController::AvailableRows() const {
  std::vector<Ref<GDEQuestData>> rows;
  for (const int id : GetOpenedIds()) {
    const auto row = QuestData::GetData(id);
    if (row && LocalEventController::IsOpenedEventOpenQuest(*row)) rows.push_back(row);
  }
  return rows;
}

// A repeatable order is never done for good. A cleared id without a row is, since nothing says
// that it repeats.
bool QuestController::IsDoneForGood(int id) const {
  const auto row = QuestData::GetData(id);
  return IsQuestClear(id) && (!row || row->RepeatType == 0);
}

// With NeedEvent set, the level reached in that event counts, not the player's own.
int QuestController::LevelFor(const GDEQuestData& row) const {
  return row.NeedEvent.empty() ? userData_->Level.Get()
                               : userData_->EventDataLocal->GetMaxLevel(row.NeedEvent);
}

QuestWishes QuestController::Wishes() const {
  QuestWishes wishes;
  for (const auto& row : AvailableRows()) wishes.Add(QuestNeeds(*row).Items(), IsQuestComplete(row->Id));
  return wishes;
}

bool QuestController::IsQuestItem(ItemType type) const {
  return Wishes().contains(type) || customQuests_->IsQuestItem(type);
}
bool QuestController::IsQuestCompleteBySingleItem(ItemType type) const { return Wishes().AreMet(type); }

bool QuestController::IsEventAlreadyProgress(int id) const {
  const auto row = QuestData::GetData(id);
  return row && OpensEvent(*row) && userData_->EventDataLocal->GetData();
}

bool QuestController::IsEventResting(int id) const {
  const auto row = QuestData::GetData(id);
  return row && OpensEvent(*row) && userData_->EventDataLocal->GetRestBefore(*row->LocalEvent) > TimeSpan();
}

int QuestController::GetQuestEventPoints(int id) {
  const auto row = QuestData::GetData(id);
  return row ? QuestNeeds(*row).EventPoints() : 0;
}

bool QuestController::IsEventCoinQuest(const GDEQuestData& row) {
  return std::ranges::count(row.NeedItem, "EventCoin") > 0;
}

bool QuestController::IsEventCoinQuest(int id) {
  const auto row = QuestData::GetData(id);
  return row && IsEventCoinQuest(*row);
}

// Of five orders listed for an area, one opening an event and one without a CompleteAreaKey are
// passed over, so quests is 3.
QuestController::AreaProgress QuestController::GetAreaCompleteProgress(std::string_view areaKey) const {
  AreaProgress progress;
  for (const GDEQuestData& row : GDEDataManager::GetAllItems<GDEQuestData>()) {
    // The ends of story events are listed here too, but change nothing in the area.
    if (row.AreaGroupKey != areaKey || row.CompleteAreaKey.empty() || OpensEvent(row)) continue;
    ++progress.quests;
    progress.completed += IsQuestClear(row.Id);
  }
  return progress;
}

bool QuestController::IsAreaCompleted(std::string_view areaKey) const {
  const auto [quests, completed] = GetAreaCompleteProgress(areaKey);
  // An unknown area gives 0 of 0, which would pass for completed without the first test.
  return quests > 0 && completed == quests;
}

// Adds up over all opened orders, also those whose event is not open: one asking for 2 of an item
// and another for 3 make 5.
std::map<ItemType, int> QuestController::GetQuestNeedList() {
  std::map<ItemType, int> needs;
  for (const int id : TheSave().Quest->Opened) {
    for (const auto& [need, count] : QuestData::GetNeedItem(id)) {
      if (need.item != ItemType::None) needs[need.item] += count;
    }
  }
  return needs;
}

std::map<ItemType, int> QuestController::GetQuestNeedCountList() {
  std::map<ItemType, int> missing;
  for (const auto& [type, count] : GetQuestNeedList()) {
    // With 5 needed and 3 owned, 2 is stored; with 5 or more owned, the type does not appear.
    if (const int lack = count - ItemDataUtils::GetTotalItemCount(type); lack > 0) missing[type] = lack;
  }
  return missing;
}

// The custom orders are asked anew whenever the shared check speaks.
Stream<bool> QuestController::ObservableIsQuestItem(ItemType type) const {
  return wishes_.Map([self = Ref(*this), type](const QuestWishes& wishes) {
    return wishes.contains(type) || self->customQuests_->IsQuestItem(type);
  });
}

Stream<bool> QuestController::ObservableQuestComplete(int id) const {
  return _observableCheckQuest.Map([self = Ref(*this), id](Nothing) { return self->IsQuestComplete(id); });
}

Stream<bool> QuestController::ObservableQuestCompleteBySingleItem(ItemType type) const {
  return wishes_.Map([type](const QuestWishes& wishes) { return wishes.AreMet(type); });
}

// Follows the completed list directly, without gathering per frame. The new size only serves as a
// signal.
Stream<bool> QuestController::ObservableQuestClearOr(int id1, int id2) const {
  return GetCompletedIds().SizeChanges(true).Map(
      [self = Ref(*this), id1, id2](int) { return self->IsQuestClear(id1) || self->IsQuestClear(id2); });
}

// The controller must have been constructed before, as the instance is not tested.
QuestController& TheOrders() { return *QuestController::Instance; }

}  // namespace Vestra
