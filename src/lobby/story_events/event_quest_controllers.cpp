/*
 * Tells which items the event boards ask for and whether they are there. The lemon tree keeps
 * saved lists of opened and completed quest ids, where completing one opens its successors; the
 * city man and the fortress share a controller that holds a single row, set from outside through
 * OpenQuest. Both supply Checks, a signal that quests or items have changed, and the shared base
 * turns it into streams of yes or no by asking the controller afresh at each signal. Init binds a
 * controller to its board and unbinds it for a foreign one.
 */
#include "lobby/story_events/event_quest_controllers.h"

#include "lobby/story_events/local_event_controller.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_collection_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/presses.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/data_item.h"
#include "telemetry/analytics/events/story_events.h"

namespace Vestra {

using namespace platform;
using QuestStatus = QuestPassRateController::QuestStatus;

// Several changes in one frame, say two removals and a spawn, lead to one check, made when the
// board has settled.
static SignalStream WithItemChanges(SignalStream questChanges) {
  return Merge(std::move(questChanges), Receive<ItemSpawn>().Signal(), Receive<ItemRemove>().Signal())
      .GatherPerFrame();
}

Stream<bool> EventBoardQuests::ObservableIsQuestItem(ItemType type) const {
  // The captured Ref keeps the controller alive for as long as the stream exists.
  return Checks().Map([self = Ref(*this), type](Nothing) { return self->IsQuestItem(type); });
}

Stream<bool> EventBoardQuests::ObservableHasQuestItem(ItemType type, int count) const {
  return Checks().StartWith(Nothing()).Map(
      [self = Ref(*this), type, count](Nothing) { return self->GetItemCount(type) >= count; });
}

void EventBoardQuests::MarkStarted(int id, const std::vector<std::string>& needs) const {
  _questPassRateManager->SetStatus(_ident, id, QuestStatus::Start);
  // Names that the item table does not know are passed over; the quest is still marked as started.
  for (const std::string& name : needs) {
    if (Ref<GDEItemData> item; DataItem::GetDataByName(name, item))
      _itemCollectionManager->AddCollectionQuest(item->ItemType());
  }
}

// --- The lemon tree

static Ref<GDEEventQuestLemonTreeData> LemonQuest(int id) {
  return EventQuestData::GetData(MergeBoardIdent::LemonTree, id);
}

QuestLocal& EventQuestController::Saved() const { return *_localEventManager->Saved().Quest; }

const ReactiveList<int>* EventQuestController::QuestOpened() const {
  return IsLemonTree() ? &Saved().Opened : nullptr;
}

void EventQuestController::Init(MergeBoardIdent ident) {
  _ident = ident == MergeBoardIdent::LemonTree ? ident : MergeBoardIdent::None;
  if (!IsLemonTree()) return;
  // Repeating this on each entry does no harm, since OpenQuest ignores ids that are opened or
  // completed.
  for (const int id : FirstQuestIds) OpenQuest(id);
  CheckOpen();
}

// Opens the successors of completed quests that are in neither saved list. OpenQuest adds to
// Opened, not to Completed, so the list being walked is not the one it changes.
void EventQuestController::CheckOpen() {
  for (const int id : Saved().Completed) {
    if (const auto row = LemonQuest(id))
      std::ranges::for_each(row->CompleteOpenQuest, [this](int next) { OpenQuest(next); });
  }
}

void EventQuestController::OpenQuest(int id) {
  if (Saved().Opened.Contains(id) || IsClear(id)) return;
  Saved().Opened.Add(id);
  const auto row = LemonQuest(id);
  // An id without a row is opened all the same, with no needs.
  MarkStarted(id, row ? row->NeedItem : std::vector<std::string>());
}

std::vector<TakenItem> EventQuestController::CompleteQuest(int id) {
  PlaySfx(SFX::QuestSuccess);
  Saved().Opened.Remove(id);
  // Must precede the opening of successors: OpenQuest turns away completed ids, so a quest cannot
  // be reopened by its own row. The id must have a row, as it is read without a test.
  if (!IsClear(id)) Saved().Completed.Add(id);
  GetReward(id);
  for (const int next : LemonQuest(id)->CompleteOpenQuest) OpenQuest(next);
  AnalyticsController::LogEvent_EVENT_TASK(_ident, id);
  _questPassRateManager->SetStatus(_ident, id, QuestStatus::Clear);
  return RemoveBoardItem(EventQuestData::GetNeedItem(_ident, id));
}

void EventQuestController::GetReward(int id) {
  _localEventManager->AddEventXp(LemonQuest(id)->RewardEventXP);
  _fundManager->AddEventCoin(LemonQuest(id)->RewardEventCoin);
}

bool EventQuestController::IsClear(int id) const { return Saved().Completed.Contains(id); }

bool EventQuestController::IsQuestComplete(int id) const {
  const auto isThere = [this](const auto& need) { return GetItemCount(need.first) >= need.second; };
  const auto row = LemonQuest(id);
  // With 2 of an item asked for and 1 there the answer is false. A row without needs counts as
  // complete, an unknown id does not.
  return row && std::ranges::all_of(DataItem::Parser(row->NeedItem, row->NeedItemCount), isThere);
}

bool EventQuestController::IsQuestItem(ItemType type) const {
  return std::ranges::any_of(Saved().Opened, [type](int id) {
    const auto row = LemonQuest(id);
    return row && QuestNeeds(*row).AsksFor(type);
  });
}

SignalStream EventQuestController::Checks() const {
  // Completing a quest changes both lists, yet gives one signal. The board is tested after the
  // gathering, so a signal is dropped if the lemon tree has been left by then.
  return WithItemChanges(
             Merge(Saved().Opened.SizeChanges(true).Signal(), Saved().Completed.SizeChanges(true).Signal()))
      .Filter([self = Ref(*this)](Nothing) { return self->IsLemonTree(); });
}

Stream<bool> EventQuestController::ObservableIsClear(int id) const {
  return Saved().Completed.SizeChanges(true).Map([self = Ref(*this), id](auto) { return self->IsClear(id); });
}

Stream<bool> EventQuestController::ObservableQuestComplete(int id) const {
  return Checks().Map([self = Ref(*this), id](Nothing) { return self->IsQuestComplete(id); });
}

// --- The city man and the fortress

void EventCityBoardQuestController::Init(MergeBoardIdent ident) {
  _ident =
      ident == MergeBoardIdent::CityMan || ident == MergeBoardIdent::Fortress ? ident : MergeBoardIdent::None;
}

void EventCityBoardQuestController::OpenQuest(const Row& data) {
  // Set even when the row is null, so that IsQuestItem stops asking for the items of the former
  // quest.
  _quest.Set(data);
  if (data) MarkStarted(data->Index, data->NeedItem);
}

bool EventCityBoardQuestController::IsQuestItem(ItemType type) const {
  return _quest.Get() && QuestNeeds(*_quest.Get()).AsksFor(type);
}

SignalStream EventCityBoardQuestController::Checks() const {
  return WithItemChanges(_quest.Values().Signal());
}

Stream<bool> EventCityBoardQuestController::ObservableHasAllQuestItem(const Row& data) const {
  if (!data) return Constant(false);
  // Follows the row passed in, not the quest held here, and counts on the board that is bound at
  // the time of the check.
  return Checks().StartWith(Nothing()).Map(
      [self = Ref(*this), data](Nothing) { return QuestNeeds(*data, self->_ident).AreMet(); });
}

}  // namespace Vestra
