/*
 * Runs the local event held in the save, from its start to its reward. CheckEvent mends the times
 * and keeps the time left; when that reaches zero the player is led off the event's board.
 * Experience added through AddEventXp drives the level, and the levels reached decide the rewards
 * that GetReward pays before CheckEventFinished closes the event, opens the orders that follow and
 * saves. The last part looks after the orders that open events, so that a running or doubly
 * offered event is not offered again.
 */
#include "lobby/story_events/local_event_controller.h"

#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "lobby/map/marks/quest_arrow_controller.h"
#include "lobby/story_events/dialogue/local_event_dialogue_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/reward_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/timing.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_assistant.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/quest_tables.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"
#include "scene/wrong_clock.h"
#include "telemetry/analytics/events/story_events.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

namespace {

// Pairs an event with its board. Both lookups below read the same table, so a new event needs one
// entry to be found in either direction.
struct EventBoard {
  LocalEvent event;
  MergeBoardIdent board;
};
constexpr EventBoard eventBoards[] = {{LocalEvent::Lemon, MergeBoardIdent::LemonTree},
                                      {LocalEvent::CityMan, MergeBoardIdent::CityMan},
                                      {LocalEvent::Fortress, MergeBoardIdent::Fortress}};

// RemoveSameEventQuests reads LocalEvent->Key without a further test, and relies on this having
// checked the pointer.
bool OpensEvent(const Ref<GDEQuestData>& row) { return row && row->Type == "EventOpen" && row->LocalEvent; }

void RefreshEntrance(const std::string& key) {
  if (SceneGame::Exist() && SceneGame::Instance()->questMarkManager)
    SceneGame::Instance()->questMarkManager->CheckEventEntranceArrow(key);
}

}  // namespace

MergeBoardIdent LocalEventController::GetBoardIdent(std::string_view type) {
  for (const EventBoard& one : eventBoards) {
    if (NameOf(one.event) == type) return one.board;
  }
  // Names without a board of their own, the empty one included, fall to the main board.
  return MergeBoardIdent::Main;
}

std::string_view LocalEventController::GetEventKey(MergeBoardIdent board) {
  for (const EventBoard& one : eventBoards) {
    if (one.board == board) return NameOf(one.event);
  }
  return {};
}

LocalEventController::LocalEventController() : changes_(Changes().GatherPerFrame().Shared()) {
  Instance = *this;
  MendStart();  // what follows asks whether one runs
  // Runs before the removal of duplicates, so that an order added here is checked by it as well.
  RestartEventQuests();
  RemoveSameEventQuests();
  Exp().Values().Subscribe(this, &LocalEventController::FollowExp);
  TimeUtil::IntervalRemainTime().Subscribe(this, &LocalEventController::CheckEvent);
  Saved().EndTime.Changes().Subscribe(this, [this] { CheckEvent(); });
}

void LocalEventController::Initialize() {
  changes_.Subscribe(this, [this] { RefreshEntrance(Key().Get()); });
  // The three conditions are joined because any of them can be the last to come true: the time may
  // run out on the board, or the board may be entered after the end.
  const auto mustLeave = [](TimeSpan left, ScreenState screen, MergeBoardIdent board) {
    return left == TimeSpan() && screen == ScreenState::MissionGame && EnumAssistant::IsEventBoard(board);
  };
  CombineLatest(mustLeave, _leftTime.Values(), screens_->ScreenState().Values(),
                boards_->BoardIdent().Values())
      .Filter(std::identity())
      .Subscribe(this, [this] {
        screens_->Transition(ScreenState::Lobby);
        UIViewController::Instance->HideAll();
        // It sells for that board.
        const auto window = Ostrel::TheWindows().CurrentWindow();
        // The cast gives null for another kind of window or for none, and then nothing is closed.
        if (const auto bank = dynamic_cast<Ostrel::BankWindow*>(window.Get())) bank->Close();
      });
}

// --- The present event

EventDataLocal& LocalEventController::Saved() const { return *_userData->EventDataLocal; }
const Property<std::string>& LocalEventController::Key() const { return Saved().EventKey; }
Ref<GDELocalEventData> LocalEventController::IsEventProgress() const { return Saved().GetData(); }

SignalStream LocalEventController::Changes() const {
  // The time left counts just when it reaches zero; otherwise the running clock would raise a
  // signal for each step of the countdown.
  return Merge(Saved().OpenTime.Values().Signal(), Saved().EndTime.Values().Signal(), Key().Values().Signal(),
               _leftTime.Changes().Filter([](TimeSpan left) { return left == TimeSpan(); }).Signal());
}

void LocalEventController::MendStart() {
  EventDataLocal& event = Saved();
  const auto [start, end] =
      AppUtils::BegunByNow({event.OpenTime.Get(), event.EndTime.Get()}, event.OpenTimesAhead);
  event.OpenTime.Set(start);
  event.EndTime.Set(end);
}

void LocalEventController::CheckEvent() {
  MendStart();
  // The times are mended first, so the rest is measured to the corrected end. An end at 18:00 seen
  // at 17:45 leaves 15 minutes; outside the event's dates the rest is zero, which is what
  // Initialize waits for.
  _leftTime.Set(Saved().IsProgressDate() ? Saved().EndTime.Get() - AppUtils::GetGameTime() : TimeSpan());
}

// --- Its levels

const Property<int>& LocalEventController::Exp() const { return Saved().Exp; }
const Property<int>& LocalEventController::Level() const { return Saved().Level; }
void LocalEventController::AddEventXp(int xp) { Saved().Exp.Set(Exp().Get() + xp); }

void LocalEventController::FollowExp(int exp) {
  const auto row = EventLevelData::GetDataByExp(Key().Get(), exp);
  // Without a row for this event and experience the former level stays.
  if (!row) return;
  Saved().Level.Set(row->Level);
  Saved().SetMaxLevel(Key().Get(), row->Level);
}

int LocalEventController::StartExp() const {
  const auto row = EventLevelData::GetData(Key().Get(), Level().Get());
  // Level 1 begins at 0, whatever its row says; so does a level without a row.
  return row && Level().Get() > 1 ? row->Exp : 0;
}

int LocalEventController::NextExp() const {
  const auto next = EventLevelData::GetDataNextLevel(Key().Get(), Level().Get());
  return next ? next->Exp : 0;
}

float LocalEventController::LevelUpPercent() const {
  const int span = NextExp() - StartExp();
  // From 100 to 300 with 150 earned the bar stands at 50 / 200 = 0.25. At the top level
  // GetDataNextLevel gives the same row again, the span is 0, and the bar is full without a
  // division.
  return span < 1 ? 1 : Clamp01(static_cast<float>(Exp().Get() - StartExp()) / span);
}

bool LocalEventController::IsReachMaxLevel() const {
  const auto next = EventLevelData::GetDataNextLevel(Key().Get(), Level().Get());
  // The top is recognised by the next level being the present one. If there is no row at all the
  // answer is false.
  return next && next->Level == Level().Get();
}

// Adds the rewards of one level to the sum, joining equal kinds: 5 of a currency from one level
// and 10 from another become one entry of 15. A level without a row adds nothing.
void LocalEventController::AddRewards(int level, LevelRewards& sum) const {
  const auto row = EventLevelData::GetData(Key().Get(), level);
  for (std::size_t i = 0; row && i < row->Reward.size(); ++i) {
    LevelReward kind;
    // A name is looked up as an item first and as a currency after that. Just one field of the
    // fresh entry is filled, and so comparing both fields tells the kinds apart.
    if (Ref<GDEItemData> item; DataItem::GetDataByName(row->Reward[i], item)) {
      kind.item = item->ItemType();
    } else if (!FromName(row->Reward[i], kind.currency)) {
      Raise("the reward \"{}\" of {} is neither an item nor a currency", row->Reward[i], row->Key);
    }
    const auto same = std::ranges::find_if(sum, [&](const LevelReward& other) {
      return other.item == kind.item && other.currency == kind.currency;
    });
    (same != sum.end() ? *same : sum.emplace_back(kind)).count += row->RewardCount.at(i);
  }
}

LevelRewards LocalEventController::GetRewardList(int level) const {
  LevelRewards rewards;
  AddRewards(level, rewards);
  return rewards;
}

LevelRewards LocalEventController::GetRewardList() const {
  LevelRewards rewards;
  // Rewards are gathered over all levels up to the present one, not paid out level by level, so
  // the list depends on the level still being in the save.
  for (int level = 1; level <= Level().Get(); ++level) AddRewards(level, rewards);
  return rewards;
}

// --- Its end

// Of a story, whatever of it is left to read or to lay.
static bool HasBroughtAll() {
  const LocalEventDialogueController& story = *LocalEventDialogueController::Instance;
  // An empty story would pass the other two tests and count as finished. The current quest is also
  // null while an open choice stands before the next one, which is why the quests further on are
  // asked for too.
  return !story.TargetDatas().empty() && !story.GetCurrentQuestData() && story.GetNextQuestDatas().empty();
}

void LocalEventController::ShowEventEndPopup(MergeBoardIdent boardIdent) const {
  // Setting the experience lifts the level through FollowExp. It has to happen before the popups,
  // as they choose between reward and failure by the level reached.
  if (Saved().CheckGetReward() && HasBroughtAll()) Saved().Exp.Set(NextExp());  // then he has won it
  if (boardIdent == MergeBoardIdent::LemonTree) UIViewController::ShowView("EventLevel");
  if (boardIdent == MergeBoardIdent::CityMan) TryShowCityManEndPopup();
  if (boardIdent == MergeBoardIdent::Fortress) TryShowFortressEndPopup();
}

void LocalEventController::TryShowCityManEndPopup() const {
  UIViewController::ShowView(Saved().IsCurrentReachMaxLevel() ? "EventCityManReward" : "EventCityManFailed");
}

void LocalEventController::TryShowFortressEndPopup() const {
  UIViewController::ShowView(Saved().IsCurrentReachMaxLevel() ? "EventFortressReward"
                                                              : "EventFortressFailed");
}

void LocalEventController::GetReward() {
  for (const auto& [item, currency, count] : GetRewardList()) {
    if (item != ItemType::None) {
      // The reward controller is called once per piece, so a count of 3 means three calls.
      for (int i = 0; i < count; ++i) _rewardManager->GetReward(item);
    } else if (currency == Currencies::Diamond) {
      FundController::Instance->AddCurrency(currency, count, FundController::JewelEarnedBy::LocalEvent,
                                            {Key().Get()});
    } else {
      FundController::Instance->AddCurrency(currency, count);
    }
  }
  // Comes last, because the list above was made from the key and level of the event that is now
  // closed.
  CheckEventFinished();
}

void LocalEventController::CheckEventFinished() {
  if (Saved().IsProgress()) return;
  // A copy, since Key() refers to the saved property and the key is still needed after
  // TryFinishEvent has worked on the save.
  const std::string key = Key().Get();
  // The event is not yet among the past ones, hence the plus one: after two finished runs this one
  // is logged as 3.
  AnalyticsController::LogEvent_EVENT_CURRENCY(key, Saved().GetPastCompleteCount(key) + 1);
  // Taken before the event is closed, to tell a first success from a repeated one. With a top
  // level of 5, going from 3 to 5 opens the extra orders below; a later run finds 5 before and
  // after and does not.
  const int before = Saved().GetReachMaxLevel(key);
  const auto opener = QuestData::GetData(Saved().TryFinishEvent());
  // Without the order that opened the event nothing further is opened, removed or saved here.
  if (!opener) return;
  const int after = Saved().GetReachMaxLevel(key);
  for (const int id : opener->EventEndOpenQuest) TheOrders().OpenQuest(id);
  if (after != before && after == EventLevelData::GetMaxLevel(key)) {
    for (const int id : opener->EventEndMaxLevelOpenQuest) TheOrders().OpenQuest(id);
  }
  RefreshEntrance(key);
  boards_->BringHome(GetBoardIdent(key));
  UserProfileAssistant::RemoveBoard(*_userData, GetBoardIdent(key));
  // Saved at the end, so that the opened orders and the removed board go into the same save.
  UserProfileSaveController::Save(*_userData, true);
}

// --- The orders that open events

int LocalEventController::RepeatOpenIdOf(const GDEQuestData& row) {
  // A row without an event is looked up as the empty name, which gives the main board and so 0, no
  // order to wait for.
  const MergeBoardIdent board = GetBoardIdent(row.LocalEvent ? std::string_view(row.LocalEvent->Key) : "");
  return board == MergeBoardIdent::CityMan    ? CityManRepeatOpenID
         : board == MergeBoardIdent::Fortress ? FortressRepeatOpenID
                                              : 0;
}

bool LocalEventController::IsOpenedEventOpenQuest(const GDEQuestData& questData) {
  // Orders that open no event are not held back by these conditions.
  if (questData.Type != "EventOpen" || !questData.LocalEvent) return true;
  const std::string& key = questData.LocalEvent->Key;
  const UserData& save = TheSave();
  if (questData.RepeatType == 1) {
    const int awaited = RepeatOpenIdOf(questData);
    // A repeat is free until the top level has been reached once; from then on it waits for its
    // order. With a top level of 5, a best of 3 passes, while a best of 5 needs the awaited order
    // completed.
    return awaited == 0 || save.EventDataLocal->GetReachMaxLevel(key) < EventLevelData::GetMaxLevel(key) ||
           save.Quest->Completed.Contains(awaited);
  }
  if (key != NameOf(LocalEvent::Lemon) || questData.NeedCityCompleteQuest < 1) return true;
  const auto city = Ostrel::ProfileController::Instance;
  // While the city or its quest manager does not exist the order stays closed, as nobody can
  // confirm the quest.
  return city && city->QuestManager && city->QuestManager->IsQuestFinished(questData.NeedCityCompleteQuest);
}

std::vector<Ref<GDEQuestData>> LocalEventController::GetQuestsOpenableEvent() const {
  std::vector<Ref<GDEQuestData>> rows;
  for (const int id : _userData->Quest->Opened) {
    if (const auto row = QuestData::GetData(id); row && row->LocalEvent) rows.push_back(row);
  }
  return rows;
}

void LocalEventController::RestartEventQuests() {
  QuestLocal& orders = *_userData->Quest;
  const auto anyIn = [](const ReactiveList<int>& list) {
    return std::ranges::any_of(LemonQuests, [&](int id) { return list.Contains(id); });
  };
  // Steps in when a lemon order has been completed, none is open and no event order is in
  // progress; otherwise nothing would be there to open the event again.
  if (anyIn(orders.Completed) && !anyIn(orders.Opened) && Saved().ProgressQuestID.Get() == 0)
    orders.Opened.Add(LemonQuests[1]);
}

// Of each event the earliest stays; of one that runs, none.
void LocalEventController::RemoveSameEventQuests() {
  const auto running = Saved().IsProgress() ? QuestData::GetData(Saved().ProgressQuestID.Get()) : nullptr;
  // An event is running but its order cannot be read as an opener, so its key is unknown and the
  // list is left untouched.
  if (Saved().IsProgress() && !OpensEvent(running)) return;
  std::set<std::string> taken;
  if (running) taken.insert(running->LocalEvent->Key);
  ReactiveList<int>& opened = _userData->Quest->Opened;
  for (std::size_t i = 0; i < opened.Size(); ++i) {
    const auto row = QuestData::GetData(opened[i]);
    if (!OpensEvent(row)) continue;
    // While an event runs the set holds its key alone, and orders for it are removed. Otherwise
    // insert fails on a key seen before: of A, B, A the third goes. Stepping back after a removal
    // keeps the order that moved up from being skipped; at 0 the unsigned index wraps and ++i
    // brings it back to 0.
    if (running ? taken.contains(row->LocalEvent->Key) : !taken.insert(row->LocalEvent->Key).second)
      opened.RemoveAt(i--);
  }
}

}  // namespace Vestra
