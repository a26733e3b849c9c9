#include "merge/economy/fund_controller.h"

#include "city/feature_windows/paying/multiple_not_enough_window.h"
#include "city/feature_windows/paying/not_enough_cash_window.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/windows/window_manager.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/invalidate.h"
#include "merge/shop/tabs/shop_popup.h"
#include "platform/ui/input/double_click.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/shop/shop_local.h"
#include "telemetry/analytics/analytics_controller.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

static FundController::Details WantedFor(EventValue purpose, FundController::Details args) {
  if (args.size() > 2) args.resize(2);
  args.insert(args.begin(), std::move(purpose));
  return args;
}

int FundController::Gold() const { return _userData->GetGold(); }
int FundController::Jewel() const { return _userData->GetJewel(); }
const Property<int>& FundController::EventCoin() const { return _userData->EventCoin; }

bool FundController::UseGold(int value, CoinSpent coinSpent, std::string_view itemId) {
  if (!EnoughGold(value)) {
    DialogNotEnoughResourceCoin("Coins", value, coinSpent);
    return false;
  }
  const int before = Gold();
  _userData->AddGold(-value);
  Invalidate::Publish(Invalidate::TargetType::Gold);
  AnalyticsController::LogEvent_Currency_CoinSpent(value, coinSpent, itemId);
  AnalyticsController::LogEvent_CURRENCY_USED_AFTER_PURCHASE(coinSpent, value);
  if (value != 0 && Gold() == before) AnalyticsController::LogEvent_NoConsume_CoinSpent_Ea(value, coinSpent);
  _userData->RewardHistory->AddCoinHistory(Gold());
  return true;
}

bool FundController::UseJewel(int value, std::string_view itemId, JewelSpent spent, const Details& args) {
  if (!EnoughJewel(value)) {
    DialogNotEnoughResourceJewel("Diamonds", value, spent, args);
    return false;
  }
  const int before = Jewel();
  _userData->AddJewel(-value);
  Invalidate::Publish(Invalidate::TargetType::Jewel);
  AnalyticsController::LogEvent_Currency_JewelSpent(value, itemId, spent, args);
  if (value != 0 && Jewel() == before) AnalyticsController::LogEvent_NoConsume_JewelSpent_Ea(value, spent);
  AnalyticsController::LogEvent_CURRENCY_USED_AFTER_PURCHASE(spent, value);
  AnalyticsController::LogAdjustEvent("p4wk2t");
  _userData->Shop->AddJewelSpentData(value);
  _userData->RewardHistory->AddJewelHistory(Jewel());
  return true;
}

bool FundController::UseEventCoin(int value) {
  if (!EnoughEventCoin(value)) return false;
  _userData->EventCoin.Set(EventCoin().Get() - value);
  if (value > 0) DoubleClick::CountsOnce();
  return true;
}

void FundController::AddGold(int value, CoinEarnedBy earnedBy) {
  _userData->AddGold(value);
  AnalyticsController::LogEvent_Currency_CoinEarned(value, earnedBy, false);
  _userData->RewardHistory->AddCoinHistory(Gold());
}

void FundController::AddJewel(int value, JewelEarnedBy earnedBy, const Details& args) {
  _userData->AddJewel(value);
  AnalyticsController::LogEvent_Currency_JewelEarned(value, false, earnedBy, args);
  _userData->RewardHistory->AddJewelHistory(Jewel());
}

void FundController::AddEventCoin(int value) {
  _userData->EventCoin.Set(EventCoin().Get() + value);
  _userData->EventDataLocal->AppEventData.EventCoinAcquired += value;
}

void FundController::AddCurrency(Currencies type, int cost, JewelEarnedBy earnedBy, const Details& args) {
  if (type == Currencies::Coin) AddGold(cost, CoinEarnedBy::ETC);
  if (type == Currencies::Diamond) AddJewel(cost, earnedBy, args);
  if (type == Currencies::Energy) EnergyController::Instance->AddEnergy(cost);
  if (type == Currencies::EventCoin) AddEventCoin(cost);
  if (type == Currencies::SeasonXP) SeasonPassController::Instance->AddExp(cost);
}

// On a board the bank opens; in the city, its own windows for what is missing.
static void OfferMissing(bool isCoins, int amount) {
  using namespace Ostrel;
  UIViewController::Instance->HideAll();  // they would lie over the city's windows
  if (ScreenController::Instance->ScreenState().Get() == ScreenState::MissionGame) {
    return BankWindow::OpenWindowOnTop(isCoins ? BankType::Coins : BankType::Cash, false, true,
                                       ShopButton::OriginOf(MergeBoardController::Current()));
  }
  if (!isCoins) return TheWindows().OpenWindowOnTop(NotEnoughCashData(amount));
  TheWindows().OpenWindowOnTop(MultipleNotEnoughData({New<Resource>(AwardType::money, amount)}));
}

void FundController::DialogNotEnoughResource(std::string_view resource, int amount, const Details& args) {
  if (resource != "Coins" && resource != "Diamonds") return;
  NotifyLack::Publish(std::string(resource));
  OfferMissing(resource == "Coins", amount);
  AnalyticsController::LogEvent_CURRENCY_LACK(resource, amount, args);
}

void FundController::DialogNotEnoughResourceCoin(std::string_view resource, int amount, CoinSpent spent,
                                                 const Details& args) {
  DialogNotEnoughResource(resource, amount, WantedFor(ToText(spent), args));
}

void FundController::DialogNotEnoughResourceJewel(std::string_view resource, int amount, JewelSpent spent,
                                                  const Details& args) {
  DialogNotEnoughResource(resource, amount, WantedFor(ToText(spent), args));
}

void FundController::DialogNotEnoughResourceShop(std::string_view resource, int amount, const Details& args) {
  DialogNotEnoughResource(resource, amount, WantedFor(std::string("Shop"), args));
}

}  // namespace Vestra
