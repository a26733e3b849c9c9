/*
 * Shows one order of the flower board and carries out what the player does with it. SetData
 * fetches the order of the card's slot from the save, asks the controller for a new one if there
 * is none or its rest is over, and draws it. Delivering or replacing an order changes the save
 * first and then turns the card, and SetData draws the new state when the card is edge-on. While
 * it turns, isAnimation_ holds off redraws and further actions. SetView must give the card its
 * slot before anything else is called.
 */
#include "lobby/passes/flower_garden/order_cards.h"

#include "core/resources/atlas_config.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/flower_garden/order_board.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/periodical/periodical_widgets.h"
#include "merge/board/board_messages.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/economy/level_controller.h"
#include "merge/economy/reward_controller.h"
#include "merge/economy/rewards_info_data.h"
#include "merge/quests/list/quest_parts.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/shop_controller.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/shop/data_shop.h"
#include "telemetry/analytics/events/ad_events.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FlowerBoardQuestItemView) {
  BASE(Component);
  FIELDS(uiIconFlowerBoardQuest, Btn_Receive, Btn_Refresh, Btn_RefreshMask, Go_Ready, Go_Reward,
         Go_RefreshMask, Go_RefreshJewel, Go_RefreshAds, Go_EXPReward, Go_GoldReward, Go_SeedReward);
  FIELDS(Text_RefreshTime, Text_RefreshCost, Text_RefreshMaskCost, Text_EXPReward, Text_GoldReward,
         Text_SeedReward, Img_Seed, CanEarnEventPointsObjView, CanEarnPeriodicalEventPointView, more);
  OPERATIONS(Test_ReceiveItems);
}

void FlowerBoardQuestItemView::OnWake() {
  Btn_Receive->OnClick.Add(this, [this] { Deliver(); });
  // One button serves an open order, the other lies on the mask of a resting one. Both replace the
  // order in the same way.
  for (const Ref<Button>& another : {Btn_Refresh, Btn_RefreshMask})
    another->OnClick.Add(this, [this] { Replace().OwnedBy(this); });
}

// --- How it looks

void FlowerBoardQuestItemView::SetView(int index) {
  index_ = index;
  KillTweeners();
  SetData();
}

void FlowerBoardQuestItemView::Refresh() {
  // A turning card is left alone, since Flip draws the data itself at the right moment.
  if (!isAnimation_) SetData();
}

void FlowerBoardQuestItemView::KillTweeners() {
  // A flip that was cut off by hiding the card never clears the flag or restores the width.
  // Without this the card would stay narrow and refuse every action.
  isAnimation_ = false;
  timer_.Stop();
  StopTweens(Object());
  Object().SetLocalScale(Vector3::One);
}

void FlowerBoardQuestItemView::SetData() {
  // An empty slot asks for an order with no predecessor, 0, and a rate of 0.5. After a finished
  // rest the old order's id and rate are handed on instead.
  order_ = _userData->FlowerBoardQuestLocal->Opened[index_];
  if (!order_) {
    order_ = _flowerBoardQuestController->SetNewQuest(index_, 0, 0.5f);
  } else if (order_->IsOver()) {
    order_ = _flowerBoardQuestController->SetNewQuest(index_, order_->QuestID, order_->Rate);
  }
  // The controller may answer with an order that has no data; the card is then hidden and none of
  // its fields are read.
  Object().SetActive(order_->HasData());
  if (!order_->HasData()) return;

  const DataFlowerBoard& order = *order_;
  const QuestItem need{
      .Type = order.NeedItemType(),
      .Cur = std::min(ItemDataUtils::GetTotalUsableItemCount(order.NeedItemType()), order.NeedItemCount()),
      .Goal = order.NeedItemCount()};
  more->SetOn(false);
  // A resting order is never ready, however many flowers there are. An order that can be filled
  // offers delivery in place of the refresh button.
  const bool isReady = !order.IsComplete && need.IsComplete();
  uiIconFlowerBoardQuest->SetData(need);
  ShowIf(Go_Reward, !order.IsComplete);
  ShowIf(Go_RefreshMask, order.IsComplete);
  ShowIf(Go_Ready, isReady);
  ShowIf(Btn_Receive, isReady);
  ShowIf(Btn_Refresh, !isReady);
  SetReward(order);
  SetText(GetPoint());

  // The countdown of the order shown before may still be running. At the end of a rest,
  // StartRefresh leads back here, where IsOver brings in the next order.
  timer_.Stop();
  if (order.IsComplete)
    timer_.Start(*this, Text_RefreshTime, order.NextQuestTime, {this, [this] { StartRefresh(); }},
                 {TimeForm::Seconds});
}

void FlowerBoardQuestItemView::SetReward(const DataFlowerBoard& order) const {
  const auto show = [](const ObjectRef& row, const TextRef& text, int count) {
    ShowIf(row, count > 0);
    text->SetText(std::to_string(count));
  };
  show(Go_EXPReward, Text_EXPReward, order.RewardXP());
  show(Go_GoldReward, Text_GoldReward, order.RewardCoin());
  show(Go_SeedReward, Text_SeedReward, order.RewardSeed());
  if (order.RewardSeed() > 0) Img_Seed->SetSprite(AtlasConfig::Instance->GetItemIcon(order.RewardItemType));

  ShowIf(Go_RefreshJewel, order.IsRefreshJewel());
  ShowIf(Go_RefreshAds, !order.IsRefreshJewel());
  const int cost = order.RefreshCost();
  const std::string price =
      _fundManager->EnoughJewel(cost) ? std::to_string(cost) : Format("<color=#b72f2f>{}</color>", cost);
  Text_RefreshCost->SetText(price);
  Text_RefreshMaskCost->SetText(price);
}

int FlowerBoardQuestItemView::GetPoint() {
  // Without an event that counts these orders nothing is promised. Otherwise the points are per
  // flower: 3 points for an order of 5 make 15.
  if (!order_ || LobbyEventController::GetCurrentEvents(EventPointEarnedCategory::FlowerBoard_Task).empty())
    return 0;
  return order_->GetQuestEventPoints() * order_->NeedItemCount();
}

int FlowerBoardQuestItemView::PassPoints() const {
  // Calculated whether or not the pass is on; PayRewards checks that itself before it shows them.
  return order_ ? order_->GetQuestPeriodicalEventPoints() * order_->NeedItemCount() : 0;
}

void FlowerBoardQuestItemView::SetText(int point) {
  CanEarnEventPointsObjView->SetText(point);
  CanEarnPeriodicalEventPointView->SetText(PassPoints());
}

void FlowerBoardQuestItemView::StartRefresh() {
  // The exchange sets the flag and tells whether it was already set, so a second call during a
  // flip starts nothing.
  if (!std::exchange(isAnimation_, true)) Flip().WhileActive(this);
}

Task<> FlowerBoardQuestItemView::Flip() {
  co_await ScaleXTo(Object(), 0, 0.25f).Eased(Ease::Linear).Ended();
  // The card has no width at this moment, so the change of contents can't be seen.
  SetData();
  co_await ScaleXTo(Object(), 1, 0.25f).Eased(Ease::Linear).Ended();
  isAnimation_ = false;
  // The countdown that SetData started can run out while the card opens, and its call is then
  // turned away by the flag. It is made up for here, after the flag is cleared.
  if (order_->IsComplete && !timer_.IsRunning()) StartRefresh();  // its rest has ended meanwhile
}

// --- What the player does

void FlowerBoardQuestItemView::Deliver() {
  // The stock is checked again at the press, as flowers may have gone since the card was drawn.
  if (isAnimation_ || order_->IsComplete || !order_->CanComplete()) return;
  // The reference stays good to the end: Fill starts the flip, but order_ is replaced no sooner
  // than its first half is over.
  const DataFlowerBoard& order = *order_;
  // The flowers go before Fill, because OnDelivered makes the other cards count the stock again.
  ItemDataUtils::RemoveTotalUsableItems(order.NeedItemType(), order.NeedItemCount());
  Fill();

  LobbyEventController::Instance->AddCurrentFlowerEventPoint(
      order.GetQuestEventPoints(), order.NeedItemCount(), order.NeedItemType(), order.QuestID,
      Btn_Receive->Object().Position(), EventPointEarnedCategory::FlowerBoard_Task);
  PeriodicalEventController::Instance->AddPassEXP(PassPoints());
  Report(order);
}

void FlowerBoardQuestItemView::Fill() {
  PayRewards(*order_);
  _userData->FlowerBoardQuestLocal->CompleteQuest(index_);
  // This sets the flag before OnDelivered refreshes all cards, so this one is passed over and
  // keeps its old face until it has turned.
  StartRefresh();
  Object().FindAbove<FlowerBoardQuestPopup>()->OnDelivered();
  Publish(FlowerBoardUpdate{FlowerBoardUpdate::UpdateType::Complete});
}

void FlowerBoardQuestItemView::Test_ReceiveItems() {
  // Pays and completes the order without taking flowers, adding event points or logging.
  if (!isAnimation_ && !order_->IsComplete) Fill();
}

void FlowerBoardQuestItemView::PayRewards(const DataFlowerBoard& order) const {
  // Each reward is granted here at once; this list merely tells the popup what to show. Amounts of
  // zero are left out of both.
  const auto shown = New<RewardsInfoData>();
  if (const int experience = order.RewardXP(); experience > 0) {
    LevelController::Instance->AddExp(experience);
    shown->Add(CurrenciesData::GetXPIcon(experience), experience);
  }
  if (const int coins = order.RewardCoin(); coins > 0) {
    _fundManager->AddGold(coins, FundController::CoinEarnedBy::FlowerBoardQuest_Complete);
    shown->Add(CurrenciesData::GetCoinShopIcon(coins), coins);
  }
  if (const int seeds = order.RewardSeed(); seeds > 0) {
    RewardController::Instance->GetReward(order.RewardItemType, seeds);
    shown->Add(order.RewardItemType, seeds);
  }
  // The pass points are shown here but granted by Deliver.
  if (PeriodicalEventController::Instance->IsPassEnabled().Get() && PassPoints() > 0)
    shown->Add(AtlasConfig::Instance->GetSprite(AtlasType::AtlasPeriodicalPass, "tuxiang_icon_zhiwu_Xp"),
               PassPoints());
  UIViewController::GetView<GetRewardPopup>("GetReward")->SetView(shown);
}

void FlowerBoardQuestItemView::Report(const DataFlowerBoard& order) const {
  _questPassRateManager->SetStatus(MergeBoardIdent::FlowerGarden, order.QuestID,
                                   QuestPassRateController::QuestStatus::Clear);
  const auto events = LobbyEventController::GetCurrentEvents();
  // While gifts can be earned the name is "Flower"; otherwise it is the first current event, or
  // empty if there is none.
  const std::string event = FlowerWeek::IsOpen() ? "Flower" : events.empty() ? "" : events.front();
  AnalyticsController::LogEvent_EVENT_FLOWER_BOARD_CLEAR(NameOf(order.NeedItemType()), order.NeedItemCount(),
                                                         event,
                                                         PeriodicalEventController::Instance->GetEventKey());
}

Task<> FlowerBoardQuestItemView::Replace() {
  if (isAnimation_) co_return;
  // Holding the old order keeps it alive and lets it be compared after the wait, when order_ may
  // point to another.
  const Ptr<DataFlowerBoard> order = order_;
  if (order->IsRefreshJewel()) {
    // UseJewel takes the price itself. If it refuses, the order stays as it is.
    if (!_fundManager->UseJewel(order->RefreshCost(), {},
                                FundController::JewelSpent::FlowerBoardQuest_Refresh,
                                {std::string(FlowerBoardQuestPopup::ViewName)}))
      co_return;
  } else {
    constexpr auto film = AnalyticsController::RewardAdsType::FlowerTask_Refresh;
    const FundController::Details details{std::string(NameOf(film))};
    // The player may leave the film without a reward; the ad is counted and logged only after this
    // check.
    if (!co_await ShopController::Instance->CheckCanPurchase(PurchaseType::AD, 0, details)) co_return;
    _userData->FlowerBoardQuestLocal->AddAdsCount();
    AnalyticsController::LogEvent_REWARD_AD_WATCHING_COMPLETED(film);
  }
  // Going on would throw away the new order that the card has received in the meantime.
  if (order != order_) co_return;  // its rest has ended during the film
  // The old countdown must not ask for yet another refresh.
  timer_.Stop();
  // The result isn't put into order_, so the card closes with its old order and SetData fetches
  // the new one halfway through the flip.
  _flowerBoardQuestController->SetNewQuest(index_, order->QuestID, order->Rate);
  StartRefresh();
}

}  // namespace Vestra
