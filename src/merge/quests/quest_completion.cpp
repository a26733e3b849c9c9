/*
 * Hands in orders: tests the needs, takes the items, pays the rewards and starts what follows in
 * the lobby. The normal and the forced way share the same steps, and marking the order comes
 * first, because the area payment, the successors and the progress figures all read the completed
 * list. CompleteEvent pays finished areas before its first wait and does the rest over time, while
 * Conclude reports to the analytics and may start a story event. Only the normal way saves at its
 * end.
 */
#include <algorithm>

#include "core/collections/sequences.h"
#include "core/constants/settings.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/reward_controller.h"
#include "merge/presses.h"
#include "merge/quests/popups/complete_area_popup.h"
#include "merge/quests/quest_controller.h"
#include "platform/text/texts.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/rows/shop.h"
#include "scene/game_log.h"
#include "scene/scene_game.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/quest_events.h"
#include "ui/popups/interactable_controller.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

// Items decide alone when the row lists some, and NeedLevel is then not looked at. Without items,
// a NeedLevel of 1 or less is met at once, while 5 asks for level 5 from LevelFor. An order tied
// to an event must also have that event open. An unknown id is logged and counts as not complete.
bool QuestController::IsQuestComplete(int id) const {
  const auto row = QuestData::GetData(id);
  if (!row) {
    AppUtils::Error(Format("Quest ID error {}", id));
    return false;
  }
  const bool isMet = row->NeedItem.empty() ? row->NeedLevel <= 1 || LevelFor(*row) >= row->NeedLevel
                                           : QuestNeeds(*row).AreMet();
  return isMet && LocalEventController::IsOpenedEventOpenQuest(*row);
}

bool QuestController::CompleteQuest(int id, std::vector<TakenItem>* taken, bool isAD) {
  if (IsDoneForGood(id) || !IsQuestComplete(id)) return false;
  // Needs no test: IsQuestComplete has already refused an id without a row.
  const auto row = QuestData::GetData(id);
  MarkCompleted(id);
  additionalRewards_->CompleteQuestId(id);
  // Taken before GetReward runs, so that a reward of the same type cannot be used up as payment.
  std::vector<TakenItem> items = QuestNeeds(*row).Take();
  if (taken) *taken = std::move(items);
  GetReward(id, isAD);
  CompleteEvent(row).OwnedBy(this);
  Conclude(*row, false);
  // Comes last, so the save includes the marks, the rewards and the areas paid above.
  SaveEverywhere();
  return true;
}

bool QuestController::CompleteQuest_Force(int id) {
  const auto row = QuestData::GetData(id);
  if (!row || IsDoneForGood(id)) return false;
  // An order that was not open has no start on record, so one is sent ahead of the Clear from
  // Conclude. This has to precede MarkCompleted, which takes the id off the opened list and would
  // make the test true for every order.
  if (!GetOpenedIds().Contains(id))
    _questPassRateManager->SetStatus(MergeBoardIdent::Main, id, QuestPassRateController::QuestStatus::Start);
  MarkCompleted(id);
  GetReward(id, false);
  CompleteEvent(row).OwnedBy(this);
  Conclude(*row, true);
  return true;
}

// Successors are closed only if the order really was in the completed list and still has a row.
// They leave the opened list only, so a successor already handed in stays completed. The order
// itself is opened again in either case.
void QuestController::RollbackQuest_Force(int id) {
  const auto row = QuestData::GetData(id);
  if (Saved().Completed.Remove(id) && row) {
    for (const int next : row->CompleteOpenQuest) Saved().Opened.Remove(next);
  }
  OpenQuest(id);
}

void QuestController::MarkCompleted(int id) {
  PlaySfx(SFX::QuestSuccess);
  Saved().Opened.Remove(id);
  // A repeatable order may be in the list from an earlier time, and must not be added twice.
  if (!IsQuestClear(id)) Saved().Completed.Add(id);
}

void QuestController::GetReward(int id, bool isAd) {
  for (const ItemType reward : QuestData::GetReward(id))
    _rewardManager->GetReward(reward, {.earnedBy = RewardController::EarnedBy::QuestReward});
  // The ad multiplies only the coins; the items above are given once either way.
  const int coins = QuestData::GetRewardCoin(id) * (isAd ? Define::ADRewardMul : 1);
  if (coins > 0) funds_->AddGold(coins, FundController::CoinEarnedBy::Object_Level_Reward);
}

// The rewards of an area come with its last order. Gives the areas that were not paid before.
static std::vector<std::string> PayCompletedAreas() {
  std::vector<std::string> areas;
  for (const GDEMapAreaData& area : GDEDataManager::GetAllItems<GDEMapAreaData>()) {
    // The order of the two tests matters: insert both asks and records, so it may run only for a
    // completed area. Its second is false for an area already in the set, which keeps an area from
    // being paid twice.
    if (!TheOrders().IsAreaCompleted(area.MapKey) || !TheSave().Quest->PaidAreas->insert(area.MapKey).second)
      continue;
    CompleteAreaPopup::Pay(area);
    areas.push_back(area.MapKey);
  }
  return areas;
}

Task<> QuestController::CompleteEvent(Ref<GDEQuestData> row) {
  // Before the first wait: whoever completes an order saves then.
  const std::vector<std::string> completedAreas = PayCompletedAreas();
  // Without a scene only the payment happens; the successors are not opened here.
  if (!SceneGame::Exist()) co_return;
  {
    // The lock lasts to the end of this block, so the UI is free again before the areas are
    // celebrated.
    const auto lock = _interactableManager->LockUI();
    co_await SceneGame::Instance()->DoQuestEventAsync(row->CompleteAreaKey, row->Id);
    OpenSuccessors(*row);
  }
  for (const std::string& area : completedAreas) CompleteAreaPopup::Celebrate(area);
  const auto review = GDEDataManager::Get<GDEGame_BaseData>("InduceReview_FromQuest");
  if (!review || !Contains(review->Var_3, row->Id) || userData_->InduceRating.Get() != -1 ||
      Settings::Get().StoreDetailsUrl.empty())
    co_return;
  co_await DialogueController::WaitUntilFinished();
  co_await WaitUntilHideAll();  // the order may have finished an area, which is celebrated first
  UIViewController::ShowView("InduceRating");
}

// Order 5999 waits for both 1150 and 2070. If 2070 is done first, its successors open except 5999.
// If 1150 then follows, joins is true: all its successors open without the usual test, and 5999
// opens even if the row does not list it. In all other cases CheckNeedCompleteQuestToOpen decides
// for each successor.
void QuestController::OpenSuccessors(const GDEQuestData& row) {
  const bool joins = row.Id == FirstLineEnd && IsQuestClear(SecondLineEnd) && !IsQuestClear(JoiningQuest);
  const bool comesEarly = row.Id == SecondLineEnd && !IsQuestClear(FirstLineEnd);
  for (const int next : row.CompleteOpenQuest) {
    if (comesEarly ? next != JoiningQuest : joins || CheckNeedCompleteQuestToOpen(next)) OpenQuest(next);
  }
  if (joins) OpenQuest(JoiningQuest);
}

void QuestController::Conclude(const GDEQuestData& row, bool isForced) {
  using namespace AnalyticsController;
  const int done = static_cast<int>(GetCompletedIds().Size());
  // The order is already marked here, so the first one ever handed in reports 0.
  ReportProgressQuestFinished(done - 1);
  ReportProgressQuestIdFinished(row.Id);
  ReportQuestFinished(row.Id);
  if (!isForced) {
    LogDBEvent(AppEventType::quest_clear);
    LogEvent_MissionGame_QuestClear(done);
  }
  userData_->AppEventData->TrySendItemGeneratedCount();
  userData_->AppEventData->TrySendItemMergedCount();
  const auto [quests, completed] = GetAreaCompleteProgress(row.AreaGroupKey);
  // The share includes this order and is cut to a whole number: 3 of 8 gives 37. An area without
  // counted orders gives 0 instead of a division by zero.
  LogEvent_MAIN_TASK(row.Id, row.AreaGroupKey, Joined(GetQuestGroupFold(), ";"),
                     quests > 0 ? 100 * completed / quests : 0);

  if (row.Type == "EventOpen" && row.LocalEvent) StartEvent(row);
  _questPassRateManager->SetStatus(MergeBoardIdent::Main, row.Id,
                                   QuestPassRateController::QuestStatus::Clear);
}

// The player goes to the event's board at once, unless somebody has something to say first.
void QuestController::StartEvent(const GDEQuestData& row) {
  userData_->EventDataLocal->SetEvent(*row.LocalEvent, row.Id);
  const MergeBoardIdent board = LocalEventController::GetBoardIdent(row.LocalEvent->Key);
  _questPassRateManager->IncCategoryCount(board);
  // A successor without a row does not count as silent and keeps the player where he is. With no
  // successors at all, only CompleteDialogue decides.
  const auto isSilent = [](int id) {
    const auto next = QuestData::GetData(id);
    return next && next->OpenDialogue == 0;
  };
  if (row.CompleteDialogue != 0 || !std::ranges::all_of(row.CompleteOpenQuest, isSilent)) return;
  // The callback copies the board rather than holding on to row, which is only a reference. The
  // board is set up before a dialogue opens over it.
  _screenManager->Transition(ScreenState::MissionGame, {this, [board] {
                                                          MergeBoardController::Instance->Init(board);
                                                          if (board == MergeBoardIdent::CityMan)
                                                            UIViewController::ShowView("CityManDialogue");
                                                          if (board == MergeBoardIdent::Fortress)
                                                            UIViewController::ShowView("FortressDialogue");
                                                        }});
}

}  // namespace Vestra
