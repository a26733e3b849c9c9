/*
 * Runs three kinds of bank promotion: a sale that puts special packs in the bank, an offer of the
 * day, and a month card that pays daily. Their constructors build the offers from the promotion's
 * parameters; the two sales join them with the purchase counts kept in their state, and the card
 * keeps its first day and the claimed days there. SetState attaches the purchase handlers when the
 * status becomes started, and from then on purchases, claims and a timer drive the changes. The
 * sales' offer lists must stay fixed after construction, because the handlers hold references into
 * them.
 */
#include "city/promotions/bank_sales/bank_sale_promotions.h"

#include <algorithm>
#include <climits>

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/prices/bank_db.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/offer_windows/bank/bank_sale_windows.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/window_manager.h"
#include "core/time/time_manager.h"
#include "devtools/debug_controller.h"
#include "platform/object/described.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view BANK_NOTIFICATION_VIEWED_KEY = "BANK_NOTIFICATION_VIEWED_KEY";

// The time is cut off after the conversion, so a date changes at midnight of the client's time.
DateTime LocalDateOf(std::int64_t timestamp) {
  return Vestra::TheTime().ServerTimestampToClientTime(timestamp).Date();
}

// Completes the terms a caller has begun: title, sign and old awards stay as given, while the
// action, the way to buy and the end are set here. An action without an IAP raises an error that
// starts with the tag.
Ptr<OfferData> StoreOffer(const Promotion& seller, int actionId, OfferTerms terms,
                          std::string_view tag = {}) {
  const auto action = TheDataBase().GetNonNullActionData(actionId);
  if (action->IAP().empty())
    Raise("{}only IAP implemented, check your IAP field of action id {}", tag, actionId);
  terms.ActionData = action;
  terms.BuyAction = New<InAppBuy>(seller.Id, action->IAP(), action->OldPrice(), ShowAwardType::window);
  terms.Ends = OfferEnds::Never;
  return New<OfferData>(std::move(terms));
}

bool IsActionUsedUp(const JsonObject& offer) {
  const int id = TheDataBase().GetNonNullActionData(offer.GetNonNullInt("actionId"))->Id;
  return !TheProfile().ActionsEventsController->CanUse(id);
}

// With the count that was stored for it.
CountedOffer ReadCountedOffer(const Promotion& seller, const JsonObject& json, OfferTerms terms,
                              const std::vector<CountedOffer>& stored, int defaultLimit) {
  terms.TitleLocKey = json.GetNonEmptyString("titleLocKey");
  terms.ImagePrefabName = json.GetNonEmptyString("imagePrefabName");
  const int id = json.GetNonNullInt("id");
  // Only the count is taken from the stored offer; limit, texts and action come fresh from the
  // parameters. A stored id 7 with 2 bought and a limit of 3 leaves one purchase, while an id that
  // was not stored starts at 0.
  const auto before = std::ranges::find(stored, id, &CountedOffer::Id);
  return {.Id = id,
          .BuyCount = before == stored.end() ? 0 : before->BuyCount,
          .BuyLimit = json.GetInt("limit", defaultLimit),
          .Data = StoreOffer(seller, json.GetNonNullInt("actionId"), std::move(terms))};
}

}  // namespace

// An offer that was just loaded has no Data and no limit, so it can't be used until
// ReadCountedOffer has rebuilt it. Changing a name here loses the counts already stored under it.
DESCRIBE(CountedOffer) {
  FIELD(Id).Named("id");
  FIELD(BuyCount).Named("buy_count");
}

// --- The sale in the bank

DESCRIBE(BankCashSalePromotion::State) { FIELD(Offers).Named("offers"); }

BankCashSalePromotion::BankCashSalePromotion(const PromotionSource& source)
    : Promotion(PromotionType::bank_cash_sale, source),
      DescKey(source.Parameters().GetText("descKey", "#MOBILE_PRESENTATION_1")),
      hudBadgeLocKey(source.Parameters().GetText("hudBagdeKey")),
      BuyLimit(source.Parameters().GetInt("limit", INT_MAX)),
      finishTrigger(AddCustomTrigger(PromotionStatus::finished)),
      state(*clientVars, "state") {
  if (HeaderKey.empty()) HeaderKey = "#MOBILE_PRESENTATION";
  const auto* rates = TheDataBase().BankDB->GetRates(TheProfile().PaymentGroupId);
  // Takes the loaded offers out and leaves the list empty, to be filled again in the order of the
  // parameters. A stored offer that is not added below is gone, with its count, at the next Save.
  const auto stored = std::exchange(state.Value.Offers, {});
  Ostrel::Offers sold;
  ReadEachOffer(source.Parameters().GetArray("offers").value_or(JsonArray()), [&](const JsonObject& json) {
    // An offer whose id is not among the rates of the player's payment group is left out. Without
    // rates for the group the list stays empty, and SetState finishes the sale as soon as it
    // starts.
    if (!rates || !rates->contains(json.GetNonNullInt("id")) || IsActionUsedUp(json)) return;
    OfferTerms terms{
        .CornerSign = {json.GetNonEmptyString("benefitTextKey"), json.GetInt("benefitTextValue")}};
    if (const auto old = json.GetInt("oldCount")) terms.OldAwards = {New<Resource>(AwardType::cash, *old)};
    // The reference holds until the next emplace_back, so it must not be kept beyond this call;
    // looks_ copies what it needs.
    const auto& offer =
        state.Value.Offers.emplace_back(ReadCountedOffer(*this, json, terms, stored, INT_MAX));
    looks_[offer.Id] = {offer.Data, json.GetText("benefitDescKey"), json.GetBool("isBestValue", false),
                        json.GetBool("isVeryPopular", false)};
    sold.push_back(offer.Data);
  });
  // This trigger is given the offers without their counts. The purchase limits end the sale
  // through finishTrigger instead.
  AddTrigger(PromotionStatus::finished, New<NoOffersLeftTrigger>(sold));
}

// Adds up all offers against the common limit. With a limit of 3, counts of 2 and 1 end the sale
// even if both packs have purchases left of their own.
bool BankCashSalePromotion::IsSoldOut() const {
  int bought = 0;
  for (const CountedOffer& offer : state.Value.Offers) bought += offer.BuyCount;
  return bought >= BuyLimit;
}

std::vector<CountedOffer> BankCashSalePromotion::AvailableOffers() const {
  if (IsSoldOut()) return {};
  // Works on a copy: sold-out offers must stay in the state, where IsSoldOut still adds up their
  // counts.
  auto offers = state.Value.Offers;
  std::erase_if(offers, [](const auto& offer) { return offer.IsSoldOut() || !offer.Data->IsAvailable(); });
  return offers;
}

void BankCashSalePromotion::SetState(PromotionStatus status, bool) {
  if (HasEnded()) bankShop = {};
  if (status != PromotionStatus::started) return;
  const auto available = AvailableOffers();
  // A sale whose limits were reached earlier has nothing to show and finishes here, before any
  // handler is attached.
  if (available.empty()) return finishTrigger->Trigger();
  for (const CountedOffer& offer : available) bankShop.SetSpecialOffer(offer.Id, looks_.at(offer.Id));
  // The list never changes again.
  for (CountedOffer& offer : state.Value.Offers) {
    // The handlers keep references to elements of the vector. Adding or removing an offer after
    // this would leave them dangling.
    offer.Data->BuyAction->ObserveBought().Subscribe(this, [this, &offer] { OnOfferBought(offer); });
    offer.Data->ObserveUnavailable().Subscribe(this,
                                               [this, &offer] { bankShop.RemoveSpecialOffer(*offer.Data); });
  }
}

// The count is saved before the trigger can finish the promotion. A pack at its own limit is taken
// out by itself, while reaching the common limit empties AvailableOffers and so ends the whole
// sale.
void BankCashSalePromotion::OnOfferBought(CountedOffer& offer) {
  ++offer.BuyCount;
  state.Save();
  if (offer.IsSoldOut()) bankShop.RemoveSpecialOffer(*offer.Data);
  if (AvailableOffers().empty()) finishTrigger->Trigger();
}

// An empty badge key switches the hint off for this sale.
bool BankCashSalePromotion::IsHintDue() const {
  return Status() == PromotionStatus::showed && !hudBadgeLocKey.empty() &&
         !clientVars->GetBool(BANK_NOTIFICATION_VIEWED_KEY);
}

void BankCashSalePromotion::SetHintViewed() { clientVars->SaveVar(BANK_NOTIFICATION_VIEWED_KEY, true); }

void BankCashSalePromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  for (const CountedOffer& offer : state.Value.Offers) {
    bundleSet.FillByAsset(ContentPath(offer.Data->ImagePrefabName));
    bundleSet.FillByResources(offer.Data->Awards);
  }
}

// --- The offer of the day

DESCRIBE(DailyCashSalePromotion::State) {
  FIELD(NonPayerOffers).Named("nonpayer_offers");
  FIELD(PayerOffers).Named("payer_offers");
  FIELD(CurrentIdx).Named("current_idx");
  FIELD(LastestTimestamp).Named("lastest_timestamp");
  FIELD(PayerType).Named("payer_type");
  FIELD(HasClick).Named("has_click");
}

DailyCashSalePromotion::DailyCashSalePromotion(const PromotionSource& source)
    : Promotion(PromotionType::daily_cash_sale, source, Starts::ByItself),
      BankItemPrefabName(source.Parameters().GetText("bankItemPrefab")),
      state(*clientVars, "state") {
  // Counts are matched within their own list, so an id that occurs in both keeps two separate
  // counts. CurrentIdx is a position in the lists as filled here, after used-up actions are
  // skipped, not in the parameters.
  const auto ofPayers = std::exchange(state.Value.PayerOffers, {});
  const auto ofOthers = std::exchange(state.Value.NonPayerOffers, {});
  ReadEachOffer(source.Parameters().GetArray("offers").value_or(JsonArray()), [&](const JsonObject& json) {
    if (IsActionUsedUp(json)) return;
    const bool isPayer = json.GetBool("isPayer", false);
    const OfferTerms terms{.CornerSign = CornerSign::Discount(json.GetInt("cornerSignDiscount"))};
    (isPayer ? state.Value.PayerOffers : state.Value.NonPayerOffers)
        .push_back(ReadCountedOffer(*this, json, terms, isPayer ? ofPayers : ofOthers, 3));
  });
}

DailyCashSalePromotion::DailyOfferData DailyCashSalePromotion::getAvailableDailyOfferData() const {
  const auto& offers = state.Value.Offers();
  const int today = state.Value.CurrentIdx;
  // The index is -1 before the first start and can lie past the end when the parameters hold fewer
  // offers than before. BuyCount is returned with the offer but not compared with BuyLimit here.
  if (today < 0 || today >= std::ssize(offers) || !offers[today].Data->IsAvailable()) return {};
  return offers[today];
}

std::vector<Ptr<DailyCashSalePromotion>> DailyCashSalePromotion::WithOffers() {
  auto sales = ThePromotions().GetPromotions<DailyCashSalePromotion>();
  std::erase_if(
      sales, [](const auto& sale) { return !sale->IsActive() || !sale->getAvailableDailyOfferData().Data; });
  return sales;
}

// The debug switch replaces the billing answer entirely. The result decides which of the two lists
// is in use.
bool DailyCashSalePromotion::IsPayer() {
  const DebugController& options = *DebugController::Instance;
  return options.CheckPayerTypeByDebug ? options.IsPayerByDebug : BillingController::Instance->IsPayer();
}

// Saved, so it outlasts a restart on the same day; CheckTimestamp clears it on the next.
void DailyCashSalePromotion::SetClick() {
  state.Value.HasClick = true;
  state.Save();
}

void DailyCashSalePromotion::SetState(PromotionStatus status, bool) {
  auto& purchases = BillingController::Instance->OnPurchaseCountChanged;
  if (HasEnded()) purchases.Remove(this, &DailyCashSalePromotion::OnPurchaseCountChanged);
  if (status != PromotionStatus::started) return;
  // Called outside the condition because both checks change the state and || could skip the second
  // one. The payer check has to follow: its reset to offer 0 must win over the step to the next
  // day's offer.
  const bool isNewDay = CheckTimestamp();
  if (CheckPayerType() || isNewDay) state.Save();
  purchases.Add(this, &DailyCashSalePromotion::OnPurchaseCountChanged);
  // The lists never change again.
  for (auto* offers : {&state.Value.NonPayerOffers, &state.Value.PayerOffers}) {
    for (CountedOffer& offer : *offers) {
      // Saves whatever CheckPayerType answers, since the count has changed in any case. A first
      // purchase may move the player to the payers' list right here.
      offer.Data->BuyAction->ObserveBought().Subscribe(this, [this, &offer] {
        ++offer.BuyCount;
        CheckPayerType();
        state.Save();
      });
    }
  }
}

// The day is that on which the game was started.
bool DailyCashSalePromotion::CheckTimestamp() {
  State& sale = state.Value;
  const std::int64_t start = Vestra::TheTime().ServerTimestamp;
  // Compares dates, not elapsed time: starts at 23:50 and 00:10 fall on two days. The stored 0 of
  // a player who never had this sale differs from today as well, so the index goes from -1 to 0.
  const bool isNewDay = LocalDateOf(sale.LastestTimestamp) != LocalDateOf(start) ||
                        DebugController::Instance->ForceSkipDailyCashDay;
  if (isNewDay) {
    // One step however long the gap, so a player who was away for a week gets the next offer in
    // turn.
    ++sale.CurrentIdx;
    for (auto* offers : {&sale.NonPayerOffers, &sale.PayerOffers}) {
      for (CountedOffer& offer : *offers) offer.BuyCount = 0;
    }
    sale.LastestTimestamp = start;
    sale.HasClick = false;
  }
  // Past the end the list begins again: with 3 offers, index 2 becomes 3 and then 0. The same line
  // catches a list that has become shorter during the day and reports it as a change. Index 0 is
  // let through even for an empty list, which would otherwise look changed at every start.
  if (sale.CurrentIdx == 0 || sale.CurrentIdx < std::ssize(sale.Offers())) return isNewDay;
  sale.CurrentIdx = 0;
  return true;
}

// An index into one list means nothing in the other, so the turn starts over. The timestamp, the
// counts and the click stay, as the day is still the same.
bool DailyCashSalePromotion::CheckPayerType() {
  if (state.Value.PayerType == IsPayer()) return false;
  state.Value.PayerType = IsPayer();
  state.Value.CurrentIdx = 0;
  return true;
}

// Reacts to a change of the purchase count from whatever source. If the handler for a daily offer
// has already switched the list, the types agree and nothing is saved again.
void DailyCashSalePromotion::OnPurchaseCountChanged() {
  if (CheckPayerType()) state.Save();
}

// Marked as showed at once, though the window may open much later: the task is started and not
// awaited.
void DailyCashSalePromotion::ShowWindow() {
  MarkWindowAsShowed();
  ShowWindowInCity().OwnedBy(this);
}

Task<> DailyCashSalePromotion::ShowWindowInCity() {
  // Without an offer the wait goes on instead of giving up. The offer is fetched again afterwards
  // rather than remembered, because a change of payer type would put another in its place.
  co_await Until([&] {
    return getAvailableDailyOfferData().Data &&
           Vestra::ScreenController::Instance->ScreenState().Get() == Vestra::ScreenState::Lobby;
  });
  PropDailySaleWindow::AddWindowToQueue(getAvailableDailyOfferData().Data);
}

void DailyCashSalePromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  bundleSet.FillByAsset(ContentPath(BankItemPrefabName));
  // Both lists are needed, because a purchase can move the player to the other one while the
  // promotion runs.
  for (const auto* offers : {&state.Value.NonPayerOffers, &state.Value.PayerOffers}) {
    for (const CountedOffer& offer : *offers) {
      bundleSet.FillByAsset(ContentPath(offer.Data->ImagePrefabName));
      bundleSet.FillByResources(offer.Data->Awards);
    }
  }
}

// --- The month card

DESCRIBE(CashMonthCardPromotion::State) {
  FIELD(startTime).Named("start_time");
  FIELD(claimProgress).Named("claim_progress");
}

CashMonthCardPromotion::CashMonthCardPromotion(const PromotionSource& source)
    : Promotion(PromotionType::cash_month_card, source, Starts::ByItself),
      BuyOffer(StoreOffer(
          *this, source.Parameters().GetNonNullInt("offerId"),
          {.TitleLocKey = "#CASH_MONTH_CARD_OFFER",
           .CornerSign = CornerSign::Discount(source.Parameters().GetInt("cornerSignDiscount", 20))},
          "[cash_month_card] ")),
      Award(TheDataBase().GetNonNullActionData(source.Parameters().GetNonNullInt("dailyAwardId"))),
      ClaimCountMax(source.Parameters().GetInt("claimCountMax", 30)),
      refreshInterval(source.Parameters().GetInt("refreshInterval", 86400)),
      state(*clientVars, "state") {
  // A card needs days of positive length, and DailyCash and the award window dereference Awards
  // without a check, so bad parameters are stopped here.
  if (refreshInterval <= 0 || !Award->Awards) Raise("[cash_month_card] {} has days that pay nothing", Id);
}

// Counts just the first award of the day; any others are not added.
int CashMonthCardPromotion::DailyCash() const { return Award->Awards->front()->Count(); }

MonthCardDays CashMonthCardPromotion::Days() const {
  return {Vestra::TheTime().ServerTimestampToClientTime(state.Value.startTime), refreshInterval};
}

// Limited before the cast, so a card that ran out long ago can't overflow the int. With a maximum
// of 30, day 12 gives 12 and day 45 gives 30.
int CashMonthCardPromotion::CurrentCount() const {
  return static_cast<int>(std::min<std::int64_t>(Days().Today(), ClaimCountMax));
}

bool CashMonthCardPromotion::IsClaimed(int day) const {
  return std::ranges::count(state.Value.claimProgress, day) > 0;
}

// Today is not counted, as it can still be claimed. On day 5 with days 1, 2 and 4 claimed the
// result is 1, for day 3.
int CashMonthCardPromotion::MissCount() const {
  int missed = 0;
  for (int day = 1, today = CurrentCount(); day < today; ++day) missed += !IsClaimed(day);
  return missed;
}

void CashMonthCardPromotion::SetState(PromotionStatus status, bool) {
  if (HasEnded()) StopTimer();
  // RefreshState replaces the empty state for good, so a repeated start does not subscribe to the
  // purchase a second time.
  if (status != PromotionStatus::started || cardState != MonthCardState::empty) return;
  BuyOffer->BuyAction->ObserveBought().Subscribe(this, &CashMonthCardPromotion::OnBought);
  RefreshState();
}

// The day of the purchase is the first.
void CashMonthCardPromotion::OnBought() {
  // Assigning a whole new State also empties claimProgress, so a card bought again begins without
  // claimed days.
  state.Value = {.startTime = Vestra::TheTime().ClientTimeToServerTimestampSec(DateTime::Now().Date()) - 1};
  state.Save();
  RefreshState();
}

// The member is cleared before Cancel is called, and without a timer nothing happens, so this can
// be called at any time.
void CashMonthCardPromotion::StopTimer() {
  if (intervalTimer) std::exchange(intervalTimer, nullptr)->Cancel();
}

// The only place that changes cardState. It runs at the start, after a purchase or a claim, and
// from its own timer, which it sets anew; stopping the old one first keeps it to a single timer.
void CashMonthCardPromotion::RefreshState() {
  using enum MonthCardState;
  StopTimer();
  const std::int64_t today = Days().Today();
  // The zero must be tested on its own, as it means no card and not a first day. With a maximum of
  // 30 the card still runs on day 30 and is inactive from day 31.
  const bool runs = state.Value.startTime != 0 && today <= ClaimCountMax;
  if (runs && !HasEnded()) {
    // The maximum keeps the timer from being set in the past. The five extra seconds let it fire
    // when the next day has surely begun, so the new look finds a new day.
    const DateTime endOfDay = std::max(Days().EndOf(today), DateTime::Now());  // an hour may come twice
    intervalTimer = TheProfile().TimerManager->MakeTimer(endOfDay + TimeSpan::Seconds(5));
    intervalTimer->OnTimer.Add(this, &CashMonthCardPromotion::RefreshState);
  }
  const MonthCardState now = !runs ? inactive : TodayIsClaimed() ? idle : claimable;
  // The new state is stored before the event, so listeners that ask for it see the new value. The
  // first look always raises the event, since no result equals empty.
  if (std::exchange(cardState, now) != now) OnMonthCardStateChanged();
  OnMonthCardStateChangedDebug();
}

void CashMonthCardPromotion::GetDailyAward() {
  if (GettingAward) Raise("GetingAward == true");
  // Asks for today's claim again besides cardState, which is only as fresh as the last
  // RefreshState.
  if (cardState != MonthCardState::claimable || TodayIsClaimed())
    return LogWarning("[cash_month_card] MonthCard State( {} ) is not Claimable! ", NameOf(cardState));
  // Stays set until the answer arrives, so a second call in between raises an error instead of
  // asking for the award twice.
  GettingAward = true;
  CallOnStartGettingAwardAction();
  // The answer may come after midnight.
  CityServer().GetAward(Award->Id, {}, false, ShowAwardType::none,
                        {this, [this, day = CurrentCount()] { OnDailyAwardGot(day); }});
}

// The day is the one that was current when the award was asked for. Asked on day 4 and answered on
// day 5, it marks day 4, and RefreshState then finds day 5 still claimable.
void CashMonthCardPromotion::OnDailyAwardGot(int day) {
  GettingAward = false;
  if (IsClaimed(day)) Raise("[cash_month_card] StateSave: today has claimed, can not claimed again");
  state.Value.claimProgress.push_back(day);
  state.Save();
  CallOnCompleteGettingAwardAction();
  // The request was sent with ShowAwardType::none, so the award is shown by this window.
  TheWindows().OpenWindowOnTop(CashMonthCardAwardWindow::Data(true, *Award->Awards, *this));
  RefreshState();
}

std::string CashMonthCardPromotion::BankItemPrefabPath() const {
  return PromotionUiPathsResolver::GetWindowsDirPath(Type, PrefabsPrefix) + "BankCashMonthCardItem";
}

void CashMonthCardPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  bundleSet.FillByAsset(BankItemPrefabPath());
}

}  // namespace Ostrel
