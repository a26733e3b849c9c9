#include "city/promotions/lotteries/lottery_promotions.h"

#include <algorithm>

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/currency_manager.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/offer_windows/lotteries/scratch_card_window.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/windows/window_manager.h"
#include "core/time/time_manager.h"
#include "platform/object/described.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
namespace Requests = NetworkRequests::Promotion;

namespace {

// Empty for an empty list.
Ptr<Resource> FirstResourceAt(const JsonObject& json, std::string_view key) {
  const JsonArray list = json[key].AsArray();
  return list.IsEmpty() ? nullptr : Resource::DeserializeFromJson(list[0].AsObject());
}

Ptr<Resource> PrizeOf(const JsonObject& entry) {
  return Resource::DeserializeFromJson(entry["awards"].AsArray()[0].AsObject());
}

std::vector<JsonObject> ObjectsAt(const JsonObject& json, std::string_view key) {
  std::vector<JsonObject> objects;
  for (const JsonValue& value : json[key].AsArray()) {
    if (value.Kind() == JsonKind::Object) objects.push_back(value.AsObject());
  }
  return objects;
}

Resources AsPrice(const Ptr<Resource>& price) { return price ? Resources{price} : Resources(); }

// The server counts its free draws by days of UTC, wherever the player is.
constexpr std::int64_t secondsOfDay = 86400;
std::int64_t DayOf(std::int64_t timestamp) { return timestamp / secondsOfDay; }
std::int64_t ServerNow() { return Vestra::TheTime().ClientTimeToServerTimestampSec(DateTime::Now()); }
// Saves may hold the midnight of a zone that is so far ahead.
constexpr std::int64_t mostAhead = 14 * 3600;

class AllAwardsReceivedTrigger final : public ITrigger {
 public:
  explicit AllAwardsReceivedTrigger(ScratchCardPromotion& promotion) : promotion(promotion) {}

 private:
  void Watch() override {
    promotion->CardAwardsReceived.Add(this, &AllAwardsReceivedTrigger::Check);
    Check();
  }
  void Check() {
    if (!promotion->Card && promotion->Lottery.IsExhausted()) Trigger();
  }

  Ref<ScratchCardPromotion> promotion;
};

}  // namespace

// --- The stamps

LotteryStamps::LotteryStamps(int id, const JsonObject& status)
    : Id(id), PriceOnce(FirstResourceAt(status, "priceOnce")), PriceTen(FirstResourceAt(status, "priceTen")) {
  for (const JsonObject& entry : ObjectsAt(status, "awardsStatuses"))
    AwardsPool.push_back({PrizeOf(entry), entry.GetInt("category", 0), entry.GetNonNullInt("packetId")});
}

DESCRIBE(LotteryStampsPromotion::State) {
  FIELD(IsFree).Named("is_free");
  FIELD(FreeResetTimestamp).Named("free_reset_time");
}

LotteryStampsPromotion::LotteryStampsPromotion(const PromotionSource& source)
    : Promotion(PromotionType::lottery_stamps, source.WithoutAwards()),
      Lottery(source.Parameters().GetNonNullInt("lottery_stamps_id"),
              source.Data["lottery_stamps"].AsObject()["lotteryStampsStatus"].AsObject()),
      newsTimePress(source.Parameters().GetInt("showNewsTimePress", 0)),
      state(*clientVars, "state") {
  for (const JsonValue& id : source.Data["awards"].AsArray()) {
    try {
      const auto action = TheDataBase().GetActionData(id.ToInt());
      Resource* need = action && action->NeedResources ? action->NeedResources->front().Get() : nullptr;
      BuildOffers.push_back({id.ToInt(), dynamic_cast<ItemResource*>(need)});
    } catch (const Error&) {
      ReportFaultyOffer();
    }
  }
}

bool LotteryStampsPromotion::IsFree() {
  if (DayOf(state.Value.FreeResetTimestamp + mostAhead) <= DayOf(ServerNow())) ResetFree();
  return state.Value.IsFree;
}

void LotteryStampsPromotion::ResetFree() {
  state.Value = {true, (DayOf(ServerNow()) + 1) * secondsOfDay};
  state.Save();
}

void LotteryStampsPromotion::BuyLotteryStamps(bool buyOnce, bool isFree, Drawn callback) {
  if (isFree) {
    state.Value.IsFree = false;
    state.Save();  // leaves in one message with the draw
    return SendDraw(buyOnce, true, callback);
  }
  const auto draw = [this, buyOnce, callback](PayResult paid) {
    if (paid == PayResult::Success) return SendDraw(buyOnce, false, callback);
    callback(false, 0, {});
  };
  TheCurrencies().TryToUseResources(AsPrice(Lottery.Price(buyOnce)), {this, draw},
                                    {.CancelObservable = Ends()}, true);
}

void LotteryStampsPromotion::SendDraw(bool buyOnce, bool isFree, Drawn callback) {
  const auto take = [=, this](int lotteryId, const Requests::DrawnStamps& drawn) {
    Lottery = {lotteryId, drawn.LotteryStampsStatus};
    callback(true, drawn.Packet, drawn.Awards);
    ReportDraw(buyOnce, isFree);
  };
  NetworkController::Instance->SendRequest(
      Requests::BuyLotteryStampsRequest(Id, Lottery.Id, buyOnce, isFree, {this, take}), true, true);
}

void LotteryStampsPromotion::ReportDraw(bool buyOnce, bool isFree) const {
  using namespace Vestra::AnalyticsController;
  const Ptr<Resource>& price = Lottery.Price(buyOnce);
  if (isFree || !price) return LogEvent_BuyLotteryStamps("free", 0);
  const std::string id = std::to_string(Lottery.Id);
  if (price->Type == AwardType::cash)
    LogEvent_Currency_JewelSpent(price->Count(), id, JewelSpent::BuyLotteryStamps);
  if (price->Type == AwardType::money)
    LogEvent_Currency_CoinSpent(price->Count(), CoinSpent::BuyLotteryStamps, id);
  LogEvent_BuyLotteryStamps(buyOnce ? "once" : "ten", price->Count());
}

std::optional<LotteryStampsPromotion::BuildOffer> LotteryStampsPromotion::GetOffer(int actionId) const {
  const auto found = std::ranges::find(BuildOffers, actionId, &BuildOffer::Id);
  return found == BuildOffers.end() ? std::nullopt : std::optional(*found);
}

void LotteryStampsPromotion::GetAward(int actionId) {
  if (GettingAward) Raise("GettingAward == true");
  const auto offer = GetOffer(actionId);
  if (!offer || !offer->NeedResoure) Raise("The lottery {} gives no award {} for stamps", Id, actionId);
  GettingAward = true;
  OnGettingAwardChanged(true);
  const auto claim = [this, actionId](PayResult paid) {
    GettingAward = false;
    if (paid != PayResult::Success) return OnGettingAwardChanged(false);
    GetAwardWithoutStage(actionId, {this, [this, actionId] {
                                      OnGettingAwardChanged(false);
                                      Analytics::Instance->TrackGetLotteryStampsAward(actionId);
                                    }});
  };
  TheCurrencies().TryToUseResources({offer->NeedResoure}, {this, claim}, {.CancelObservable = Ends()});
}

std::string LotteryStampsPromotion::RulePopupPrefabPath() const {
  return Format("{}{}RulePopup", PromotionUiPathsResolver::PREFABS_DIRECTORY_PATH, PrefabsPrefix);
}

void LotteryStampsPromotion::InitNews() {
  if (Timer() && Timer()->TimeLeft().TotalSeconds() <= newsTimePress) Promotion::InitNews();
}

void LotteryStampsPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  for (const LotteryStampsAward& prize : Lottery.AwardsPool) bundleSet.FillByResource(*prize.Award);
  bundleSet.FillByResources(AsPrice(Lottery.PriceOnce));
}

// --- The scratch cards

Lottery::Lottery(int id, const JsonObject& status)
    : Id(id),
      CardPrice(FirstResourceAt(status, "cardPrice")),
      FreeCardsLeft(status.GetInt("freeCardsLeft", 0)) {
  for (const JsonObject& entry : ObjectsAt(status, "awardStatuses"))
    AwardsPool.push_back({PrizeOf(entry), entry["isDropped"].AsBool()});
}

int Lottery::ReceivedCount() const {
  return static_cast<int>(std::ranges::count(AwardsPool, true, &LotteryAward::Received));
}

ScratchCard::ScratchCard(const JsonObject& card) : Id(card.GetNonNullInt("scratchCardId")) {
  for (const JsonValue& value : card["slots"].AsArray()) {
    const JsonObject slot = value.AsObject();
    Slots.push_back({static_cast<int>(Slots.size()), FirstResourceAt(slot, "awards"),
                     slot["isScratched"].AsBool(), slot["isJackpot"].AsBool()});
  }
}

bool ScratchCard::IsScratched() const { return std::ranges::all_of(Slots, &ScratchCardSlot::Scratched); }

Resources ScratchCard::Awards() const {
  Resources awards;
  for (const ScratchCardSlot& slot : Slots) {
    if (slot.Award) awards.push_back(slot.Award);
  }
  return awards;
}

ScratchCardPromotion::ScratchCardPromotion(const PromotionSource& source)
    : Promotion(PromotionType::scratch_cards, source),
      DescriptionKey(source.Parameters().GetText("descriptionKey")),
      QuestChainPromotionId(source.Parameters().GetNonNullInt("questChainPromotionId")),
      SaleChainPromotionId(source.Parameters().GetNonNullInt("saleChainPromotionId")),
      Lottery(source.Parameters().GetNonNullInt("scratch_cards_lottery_id"),
              source.Data["scratch_cards"].AsObject()["lotteryStatus"].AsObject()) {
  for (const JsonObject& card : ObjectsAt(source.Data["scratch_cards"].AsObject(), "scratchCards"))
    Card.emplace(card);
  AddTrigger(PromotionStatus::finished, New<AllAwardsReceivedTrigger>(*this));
}

void ScratchCardPromotion::BuyCard(Vestra::Callback<bool> callback) {
  if (Card) AwardsOfScratchedCard();  // it raises before anything is paid
  Buying.Set(true);
  if (Lottery.FreeCardsLeft > 0) {
    --Lottery.FreeCardsLeft;
    return OrderCard(true, callback);
  }
  const auto order = [this, callback](PayResult paid) {
    if (paid == PayResult::Success) return OrderCard(false, callback);
    callback(false);
    Buying.Set(false);
  };
  TheCurrencies().TryToUseResources(AsPrice(Lottery.CardPrice), {this, order}, {.CancelObservable = Ends()});
}

void ScratchCardPromotion::OrderCard(bool isFree, const Vestra::Callback<bool>& callback) {
  Analytics::Instance->TrackBuyScratchCard(Id, isFree);
  if (Card) {
    const Ref<BaseWindow> window = TheWindows().CurrentWindow();
    if (dynamic_cast<ScratchCardPromotionWindow*>(window.Get())) {
      AwardController::Instance->GiveAwards(AwardsOfScratchedCard(), *window);
    } else {
      AwardController::Instance->GiveAwards(AwardsOfScratchedCard());
    }
    HandInCard();
  }
  callback(true);
  const auto take = [this](int lotteryId, const Requests::BoughtScratchCard& bought) {
    Card.emplace(bought.ScratchCard);
    Lottery = {lotteryId, bought.LotteryStatus};
    Buying.Set(false);
    CardBought();
  };
  NetworkController::Instance->SendRequest(Requests::BuyScratchCardRequest(Lottery.Id, {this, take}), true,
                                           true);
}

ScratchCard& ScratchCardPromotion::HeldCard() {
  if (!Card) Raise("билет не куплен");
  return *Card;
}

Resources ScratchCardPromotion::AwardsOfScratchedCard() {
  if (!HeldCard().IsScratched()) Raise("не открыты все награды");
  return Card->Awards();
}

void ScratchCardPromotion::Scratch(int slotId) {
  if (std::exchange(HeldCard().Slots.at(slotId).Scratched, true)) Raise("награда уже открыта");
  NetworkController::Instance->SendRequest(Requests::ScratchSlotRequest(Card->Id, slotId));
  OnScratch();
}

void ScratchCardPromotion::ReceiveCardAwards() {
  const Resources awards = AwardsOfScratchedCard();
  if (AwardController::GiveAwardsInHand(awards)) {
    TheMap()
        .EntityPlaceManager->OneByOneCompleteObservable()
        .First()
        .Until(StatusChangedObservable())
        .Subscribe(this, [this] { OnProgress(); });
  } else {
    OnProgress();
  }
  HandInCard();
}

// The card that he holds was paid for, whatever of it is scratched.
Task<> ScratchCardPromotion::ClaimDue() {
  co_await Until([this] { return !Buying.Get(); });
  if (!Card) co_return;
  GiveDue(Card->Awards());
  HandInCard();
}

void ScratchCardPromotion::HandInCard() {
  NetworkController::Instance->SendRequest(Requests::GetCardAwardsRequest(Card->Id));
  Card.reset();
  CardAwardsReceived();
}

bool ScratchCardPromotion::HaveCurrencyTutorial(const std::vector<int>& itemIds) const {
  const auto* price = dynamic_cast<const ItemResource*>(Lottery.CardPrice.Get());
  return price && std::ranges::count(itemIds, price->ItemId) > 0;
}

Ptr<BaseTutorial> ScratchCardPromotion::GetCurrencyTutorial(int) {
  return New<ScratchCardTooltipTutorial>(*this);
}

std::string ScratchCardPromotion::WindowPrefabPath() const {
  return ScratchCardPromotionWindow::GetWindowPrefabPath(PrefabsPrefix);
}

void ScratchCardPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  for (const LotteryAward& prize : Lottery.AwardsPool) bundleSet.FillByResource(*prize.Award);
  bundleSet.FillByResources(AsPrice(Lottery.CardPrice));
}

}  // namespace Ostrel
