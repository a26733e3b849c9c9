/*
 * Takes a shop entry from the check through payment to the grant. TryPurchase splits by purchase
 * type: in-app goods go to the store, whose answer comes back through OnPurchaseResult and
 * PruchasedMsgProduct, while the rest are checked by CanPay and granted straight away. Both roads,
 * and the forced and restored purchases too, meet in PurchasedMsg_Base, which takes the cost,
 * grants, counts, saves and then tells listeners. Purchase counts and running offers live in the
 * player's ShopLocal, so prices and limits change as soon as a purchase is counted.
 */
#include "merge/shop/shop_controller.h"

#include <cmath>
#include <ranges>

#include "city/offer_windows/billing_controller.h"
#include "core/collections/sequences.h"
#include "core/constants/environment.h"
#include "core/time/time_util.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/energy/buy_energy_popups.h"
#include "merge/shop/packs/pack_rules.h"
#include "merge/shop/piggy_bank/piggy_bank_controller.h"
#include "merge/shop/shop_currency.h"
#include "merge/shop/shop_views.h"
#include "merge/shop/tabs/shop_popup.h"
#include "platform/device/service_memory.h"
#include "platform/device/store.h"
#include "platform/files/key_value_file.h"
#include "platform/object/errors.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/player/purse_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/social/guild_local.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/shop/shop_offers.h"
#include "scene/game_time.h"
#include "social/guilds/chat/chat_controller.h"
#include "telemetry/ads/ads_controller.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/analytics/events/quest_events.h"
#include "telemetry/analytics/events/session_events.h"
#include "ui/game_messages.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

ShopController::ShopController() {
  Instance = *this;
  // The tables are filled before the store is listened to, because OnPurchaseResult drops a result
  // whose product has no row.
  DataShop::SetAllDatas();
  Ostrel::BillingController::Instance->OnPurchaseResult.Add(this, &ShopController::OnPurchaseResult);
}

void ShopController::Initialize() {
  InitOpen().OwnedBy(this);
  // Run once by hand as well, so the weekly entries are brought up to date at the start and not
  // only at the next IntervalDay.
  CheckWeeklyPurchases();
  TimeUtil::IntervalDay().Subscribe(this, &ShopController::CheckWeeklyPurchases);
}

ShopLocal& ShopController::Saved() const { return *userData_->Shop; }

// --- Prices and limits

float ShopController::GetCost(const BaseShopData& data) const {
  // How a price grows is read from the table's row, not from the argument. The argument's own cost
  // counts only in a flash sale, as the base.
  const BaseShopData& row = DataShop::EntryOf(data.Key);
  const double base = data.Has(SaleType::FlashSale) ? data.Cost : row.Cost;
  if (!row.Has(SaleType::IncreaseCost)) return static_cast<float>(base);

  constexpr double dearest = 2e9;  // whoever asks makes an int of it
  const int bought = GetPurchaseCount(data.Key);
  // A step of at least 1 adds, otherwise the multiple compounds. With base 100 and 3 bought, a
  // step of 20 gives 160; with 2 bought, a multiple of 1.5 gives 225. With none bought both give
  // the base.
  const double grown = row.Cost_IncreasedValue >= 1
                           ? base + double(bought) * row.Cost_IncreasedValue
                           : base * std::pow(double(row.Cost_IncreasedMultiple), bought);
  // A maximum of 0 means the row sets none. The fallback still lies below the largest int,
  // 2147483647, so the callers' casts hold.
  const double cap = row.Cost_MaxValue != 0 ? row.Cost_MaxValue : dearest;
  // Fractions are dropped before the cap: 337.5 becomes 337, and a maximum of 300 makes that 300.
  // A price below zero becomes 0.
  return static_cast<float>(std::max(std::min(std::trunc(grown), cap), 0.0));
}

int ShopController::GetPurchaseCount(std::string_view key) const { return Saved().GetPurchaseCount(key); }

int ShopController::GetPurchasableCount(std::string_view key) const {
  const int limit = DataShop::EntryOf(key).PurchaseCount;
  // A limit of 5 with 3 bought leaves 2; with 6 bought it leaves 0, not -1.
  return limit < 1 ? 1 : std::max(limit - GetPurchaseCount(key), 0);
}

bool ShopController::IsPurchasable(const BaseShopData& data) const {
  if (GetPurchasableCount(data.Key) <= 0) return false;
  // The two checks answer in opposite senses: true from CheckLimitedPurchase blocks the sale, true
  // from CheckWeeklyPurchase allows it. An entry with both flags is judged by the limited one
  // alone.
  if (data.Has(SaleType::LimitedPurchase))
    return !Saved().CheckLimitedPurchase(data.Key, data.LimitedInfo_Cooltime);
  return !data.Has(SaleType::WeeklyPurchase) || Saved().CheckWeeklyPurchase(data.Key);
}

bool ShopController::IsPurchasable(std::string_view key) const {
  const auto entry = DataShop::GetData(key);
  return entry && IsPurchasable(*entry);
}

bool ShopController::IsPurchasableOutOfStock(const BaseShopData& data) const {
  // The weekly limit is not asked here, so an entry used up for this week does not count as gone.
  if (GetPurchasableCount(data.Key) <= 0) return false;
  return !data.Has(SaleType::LimitedPurchase) ||
         !Saved().CheckLimitedPurchaseOutOfStock(data.Key, data.LimitedInfo_Cooltime);
}

// Asking begins the new week of an entry.
void ShopController::CheckWeeklyPurchases() {
  for (const BaseShopData& entry : DataShop::GetAllDatas()) {
    if (entry.Has(SaleType::WeeklyPurchase)) Saved().CheckWeeklyPurchase(entry.Key);
  }
}

// --- Before paying

template <class Reason>
static std::optional<Reason> ReasonIn(const ShopController::Details& args) {
  Reason reason{};
  // No details, or a first one that names no value of Reason, gives nullopt, and the caller
  // decides what that means.
  if (args.empty() || !FromName(TextOf(args.front()), reason)) return std::nullopt;
  return reason;
}

Task<bool> ShopController::TryPurchase(BaseShopData data, std::string buyFrom) {
  // True here says only that the store reported success. The goods are granted by
  // OnPurchaseResult, so nothing may be granted or logged on this branch.
  if (data.PurchaseType == PurchaseType::InApp)
    co_return IsPurchasable(data) && co_await AsyncPurchase(data.InAppKey);
  if (!co_await CanPay(data)) co_return false;

  // Read before PurchasedMsg, which counts the purchase and so raises a growing price. With base
  // 100 and a step of 20, the second purchase costs 120, but asking afterwards would log 140.
  // Advertisements and gifts log 0.
  const int price = ShopCurrency::Of(data.PurchaseType) ? static_cast<int>(GetCost(data)) : 0;
  PurchasedMsg(data.Key);
  AnalyticsController::LogEvent_StroeBuy(data, buyFrom, price);
  co_return true;
}

Task<bool> ShopController::CheckCanPurchase(std::string key) {
  const auto entry = DataShop::GetData(key);
  co_return entry && (co_await CanPay(*entry));
}

Task<bool> ShopController::CanPay(BaseShopData data) {
  // Limits are checked first, so no advertisement is shown and no dialog opens for an entry that
  // can't be bought.
  if (!IsPurchasable(data)) co_return false;
  if (data.PurchaseType == PurchaseType::InApp) co_return true;
  // CheckCanPurchase turns the first detail back into a RewardAdsType, so an advertisement passes
  // that name. For other types the key goes along to the dialog about missing funds.
  const std::string detail =
      data.PurchaseType == PurchaseType::AD
          ? std::string(NameOf(AnalyticsController::GetRewardAdsTypeFromShopKey(data.Key)))
          : data.Key;
  co_return co_await CheckCanPurchase(data.PurchaseType, static_cast<int>(GetCost(data)), {detail});
}

Task<bool> ShopController::CheckCanPurchase(PurchaseType type, int amount, Details args) {
  if (type == PurchaseType::AD) {
    const auto kind = ReasonIn<AnalyticsController::RewardAdsType>(args);
    // An unknown kind shows no advertisement and fails the check. Otherwise the player watches it
    // here, during the check, and the answer is its result.
    co_return kind && (co_await AdsController::Instance()->AsyncShowRewardAd(*kind));
  }
  const auto currency = ShopCurrency::Of(type);
  // Of the types without a currency only Free passes. An in-app type is refused here, which is why
  // CanPay answers for it beforehand.
  if (!currency) co_return type == PurchaseType::Free;
  if (((*funds_).*currency->has)(amount)) co_return true;
  FundController::DialogNotEnoughResourceShop(currency->word, amount, args);
  co_return false;
}

// --- Paying

static FundController::CoinSpent CoinReasonOf(std::string_view tab) {
  using enum AnalyticsController::CoinSpent;
  // Decides under which reason coins are booked; a tab not named here falls under ETC.
  if (tab == DataShop::FlashSale) return Flash_Sale;
  if (tab == DataShop::DailyDeals) return Daily_Deals;
  return tab == DataShop::Boxes ? Boxes : ETC;
}

static FundController::JewelSpent JewelReasonOf(const std::string& tab) {
  using enum AnalyticsController::JewelSpent;
  if (tab == DataShop::Energy) return Energy;
  if (tab == DataShop::PeriodicalPass) return PeriodicalPass;
  return Contains(DataShop::SeasonPassTabKeys(), tab) ? SeasonPass : Shop;
}

static void ReportWatchedAd(const BaseShopData& data) {
  using namespace AnalyticsController;
  const RewardAdsType kind = GetRewardAdsTypeFromShopKey(data.Key);
  if (!data.ItemKey.empty()) {
    // An entry with item keys must have at least one count as well, since at(0) throws on an empty
    // list.
    LogEvent_REWARD_AD_WATCHING_COMPLETED(kind, data.ItemKey.front(), data.ItemCount.at(0));
  } else if (data.Key == "EventProlong_Ads") {
    LogEvent_REWARD_AD_WATCHING_COMPLETED(kind);
  }
}

void ShopController::DeductCost(std::string_view key) { DeductCost(DataShop::EntryOf(key)); }

void ShopController::DeductCost(const BaseShopData& data) {
  // An advertisement was already watched during the check, so it is only reported here. It has no
  // currency and leaves at the return below, as gifts and in-app goods do.
  if (data.PurchaseType == PurchaseType::AD) ReportWatchedAd(data);
  const auto currency = ShopCurrency::Of(data.PurchaseType);
  if (!currency) return;
  // Both reasons are filled in whatever the currency is; each take function reads its own. The
  // cost is worked out at this moment, so this must run before the purchase is counted.
  currency->take(*funds_, static_cast<int>(GetCost(data)),
                 {data.Key, CoinReasonOf(data.TabID), JewelReasonOf(data.TabID), {data.Key}});
}

void ShopController::DeductCost(PurchaseType type, int amount, const Details& args) {
  const auto currency = ShopCurrency::Of(type);
  if (!currency) return;
  // An unreadable first detail leaves the reason empty. Coins don't need it, but TakeDiamonds
  // raises an error without it.
  Spending spending{.diamonds = ReasonIn<FundController::JewelSpent>(args)};
  // The first detail was the reason, so it is skipped, and at most the next three are passed on:
  // of five details, the second to the fourth.
  for (const auto& detail : args | std::views::drop(1) | std::views::take(3))
    spending.details.push_back(detail);
  currency->take(*funds_, amount, spending);
}

// --- After paying

void ShopController::PurchasedMsg_Force(std::string_view key) {
  // With false, a repeating offer neither ends nor starts its cooldown, though the purchase is
  // still counted.
  PurchasedMsg_Base(DataShop::EntryOf(key), false);
}

void ShopController::RestorePurchase(std::string_view key) {
  // A copy, so that the erasing below leaves the shop's table as it is.
  BaseShopData data = DataShop::EntryOf(key);
  // Runs from the back, so an erase doesn't shift the indexes still to be visited. Keys and counts
  // are erased in pairs to stay aligned: of currency, box, currency, index 2 goes, then 0, and the
  // box remains with its own count.
  for (std::size_t i = std::min(data.ItemKey.size(), data.ItemCount.size()); i-- > 0;) {
    if (!CurrenciesData::CheckCurrency(data.ItemKey[i])) continue;
    data.ItemKey.erase(data.ItemKey.begin() + static_cast<std::ptrdiff_t>(i));
    data.ItemCount.erase(data.ItemCount.begin() + static_cast<std::ptrdiff_t>(i));
  }
  PurchasedMsg_Base(data, data.Has(SaleType::LimitedRepeat));
}

void ShopController::PurchasedMsg(std::string_view key) {
  BaseShopData data = DataShop::EntryOf(key);
  // The store may deliver late. By then the next offer has begun, but this one was paid for.
  if (!data.IsInStore) data = DataShop::GetConvertedData(key).value();
  PurchasedMsg_Base(data, data.Has(SaleType::LimitedRepeat));

  const auto shop = UIViewController::CheckView<ShopPopup>(ShopPopup::ViewName);
  const bool isShopOpen = shop && shop->IsShown();
  // Buying a repeating or limited entry can change what is on offer, so the open shop is rebuilt;
  // for others refreshing its cells is enough. The energy popup is looked at only while the shop
  // is closed.
  if (data.Has(SaleType::LimitedRepeat) || data.Has(SaleType::LimitedPurchase)) {
    if (isShopOpen) shop->ResetView();
  } else if (isShopOpen) {
    shop->RefreshCells();
  } else if (key == BuyEnergyPopup::targetKey) {
    const auto energy = UIViewController::CheckView<BuyEnergyPopup>("BuyEnergy");
    if (energy && energy->IsShown()) energy->Reset();
  }
  AnalyticsController::LogEvent_PURCHASED(key);
}

// The store may deliver late, when a repeating offer is over, or the next one runs in its place.
static bool IsStillOffered(const BaseShopData& data, const ShopItemRepeatCollection& offers) {
  const auto sells = [&](const auto& item) { return item && item->ShopKey == data.Key; };
  // An unset End means the offer has no end and can't expire. A collection without an Item also
  // counts as still offering, so its purchase is not treated as late.
  const bool isOver = offers.End != DateTime() && offers.CheckExpire();
  return !offers.Item || (!isOver && (sells(offers.Item) || sells(offers.CoolTimeItem)));
}

void ShopController::PurchasedMsg_Base(const BaseShopData& data, bool endsOffer) {
  // Must be decided before StartCooltime moves the offer's end. A late purchase is still granted
  // in full, but it is not counted and starts no cooldown, so it leaves the offer now running
  // untouched.
  const bool isLate = endsOffer && !IsStillOffered(data, *Saved().GetRepeatItems(data.TabID));
  // Comes before AddPurchaseCount, or a growing price would be taken one step too high.
  DeductCost(data);
  ProvideItems(data);
  const int points = data.Has(SaleType::PiggyBank) ? PiggyBankController::Instance->GetPoints(data.Key)
                                                   : data.LobbyEventPoint;
  LobbyEventController::Instance->JustAddCurrentEventPoint(data.InAppKey, points);
  if (!isLate) Saved().AddPurchaseCount(data.Key);
  ApplySpecialKey(data);
  if (data.Has(SaleType::StepProgress)) {
    StartGroupChanged(data.Key, true);
    Saved().AddStepProgress(data.Key);
  }
  if (const auto periodical = PeriodicalEventController::Instance) periodical->CheckVipPurchase(data.Key);
  if (endsOffer && !isLate) StartCooltime(data);
  PackRules::PayBonuses();
  // Saved once all changes above are made, so the goods, the count and the cooldown are kept
  // together, and listeners are told only after that.
  SaveEverywhere();
  Publish(Vestra::PurchasedMsg{data.Key});
}

void ShopController::ApplySpecialKey(const BaseShopData& data) {
  constexpr int islandQuest = 22000;
  // Handles entries whose effect is more than their items. At most one branch runs, and a key that
  // matches none changes nothing.
  const std::string& key = data.Key;
  if (key == "EnergyBooster_0") {
    userData_->EnergyBoosterEndTime.Set(Saved().GetEnergyBoosterExpiredTime());
  } else if (key == "StarterPack_0") {
    auto& slots = userData_->InventoryAmountStarterPack;
    // Adds to the slots already there instead of replacing them.
    slots.Set(slots.Get() + UserData::StarterPackSlots);
  } else if (ShopViews::IsEventProlong(key) && !data.ItemCount.empty()) {
    userData_->EventDataLocal->ExpandEndTime(data.ItemCount.front());
    // The shop keeps its own end for the tab, so it is moved to the event's new end, or the offer
    // would still close at the old time.
    if (const auto tab = Find(Saved().ShopItems, data.TabID))
      tab->End = userData_->EventDataLocal->EndTime.Get();
  } else if (key == "AreaMysteryIsland_0") {
    quests_->OpenQuest(islandQuest);
  } else if (key == "WinterSeasonPass_0") {
    SeasonPassController::Instance->SetVip();
    AnalyticsController::LogEvent_SEASON_PASS_PURCHASED(key, "Christmas_0");
  } else if (key == "SpringSeasonPass_0" || key == "EasterSeasonPass_0") {
    const char* const event = key.starts_with("Spring") ? "Spring_0" : "Easter_0";
    LobbyEventController::Instance->SetPassVip(event);
    AnalyticsController::LogEvent_SEASON_PASS_PURCHASED(key, event);
  } else if (data.TabID == "GuildPack") {
    // The pack is queued under a fresh id before TellOfPacks is called, so that two purchases of
    // the same key stay apart.
    userData_->Guild->UntoldPacks.push_back({key, NewGuid()});
    ChatController::Instance->TellOfPacks().OwnedBy(ChatController::Instance);
  }
}

// A repeating offer is over as soon as it is bought.
void ShopController::StartCooltime(const BaseShopData& data) {
  ShopItemRepeatCollection& offers = *Saved().GetRepeatItems(data.TabID);
  // The end becomes now and the cooldown is counted from it: bought at 12:00 with 30 minutes, it
  // lasts until 12:30.
  offers.End = AppUtils::GetGameTime();
  offers.SetCoolTime(offers.End + TimeSpan::Minutes(data.RepeatInfo_Cooltime));
  // If the item bought was the one offered during the cooldown, it is removed, or it would stay on
  // sale through the new one.
  if (data.RepeatInfo_OpenOnCooltime && offers.CoolTimeItem && offers.CoolTimeItem->ShopKey == data.Key)
    offers.SetCoolTimeItem({});
}

// --- In the store

Task<bool> ShopController::AsyncPurchase(std::string productId) {
  // The indicator stays locked until this task ends, whether the purchase succeeds or fails.
  const auto busy = indicator_->ScopeLock();
  const auto purchase = Ostrel::BillingController::Instance->InitiatePurchase(productId, 0, false);
  co_return (co_await *purchase).Status == Ostrel::PurchaseStatus::Success;
}

// An older program kept its latest ones beside the save.
static bool HadGotBefore(std::string_view transaction) {
  const std::string held = SaveFile(Defines::OBSCURED_SAVE_FILE).GetText("LastTransaction");
  // The spaces around both texts make only whole ids match: 12 is not found in "112 13", but 13
  // is.
  return Format(" {} ", held).contains(Format(" {} ", transaction));
}

// Also of a purchase that was paid before the last quit.
void ShopController::OnPurchaseResult(const std::string& productId, const Ostrel::PurchaseResult& result) {
  if (result.Status != Ostrel::PurchaseStatus::Success || !DataShop::GetDataByProductId(productId)) return;
  const auto product = GetProduct(productId);
  if (!product) return;
  // The save had its goods, but the game was stopped before the city's server heard of its currencies. Where
  // the server numbers the purse's changes, the save has sent them again by itself.
  const std::string& transaction = product->transactionId;
  // Both must hold: the result says the goods were given, and this device knows the transaction.
  // If the device doesn't know it, the purchase is granted in full below, so a save that never got
  // the goods receives them.
  if (result.AreResourcesGiven && (Saved().HasGot(transaction) || HadGotBefore(transaction))) {
    if (!PurseLocal::Known) ProvideCurrencies(DataShop::EntryOf(DataShop::InappKeyToKey(productId)));
    return;
  }
  PruchasedMsgProduct(*product);
}

void ShopController::PruchasedMsgProduct(const StoreProduct& product) {
  const std::string key = DataShop::InappKeyToKey(product.id);
  // Recorded before the grant, so the save written by PurchasedMsg_Base holds the transaction
  // together with its goods.
  Saved().StorePurchases.push_back({product.transactionId, key});
  // Asked before PurchasedMsg, which for step entries starts a group change of its own.
  AnalyticsController::LogEvent_STATE_INFO(GetNextGroup(key, true));
  Saved().SetPayInfo(key);
  if (const auto row = DataShop::GetDataByProductId(product.id)) Saved().AddUSDSpentData(row->InAppUSD);
  AnalyticsController::LogEvent_PAY_RECEIPT(NameOf(BuildConfig::Store), product.id);
  Fence([&] { Publish(PurchasedInAppMsg{key}); });  // whatever its listeners do, the pack is given
  PurchasedMsg(key);
}

Ref<StoreProduct> ShopController::GetProduct(std::string_view productId) {
  return Ostrel::BillingController::Instance->GetProduct(productId);
}

Stream<std::string> ShopController::ObsLocalizedPrice(std::string productId) {
  // The id is captured by value because the stream outlives this call. The text is empty while the
  // store has no such product.
  const auto price = [productId](Nothing) {
    const auto product = GetProduct(productId);
    return product ? product->priceText : std::string();
  };
  Ostrel::BillingController& store = *Ostrel::BillingController::Instance;
  // StartWith gives a subscriber the current price without waiting for the store; once the store
  // is ready the price is read again, and an equal text is not repeated.
  return ValuesOf(store.OnInitialized, store).StartWith(Nothing()).Map(price).OnlyChanges();
}

}  // namespace Vestra
