/*
 * Turns what the player does in the city into named events with values. The shared path is to
 * build a name, often with an id or a level in it, and hand it with its Parameters to MergeTrack
 * for each occurrence, to MergeSingleTrack for once per player, or to both through
 * TrackWithPeople. A few methods call the Firebase or Facebook channel directly instead. Nothing
 * is kept in this code, but RecordWatchAd and TrackPurchase also move counters or marks stored
 * elsewhere, so each must be called just once for the thing it reports.
 */
#include "city/offer_windows/billing_controller.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "telemetry/ads/ad_placement.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/analytics/player_properties.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

// Copies the view into a string, so the event does not depend on the caller's buffer if it is sent
// later.
EventValue Text(std::string_view text) { return std::string(text); }
// Ids go out as text, while amounts use Whole and stay numbers: id 7 becomes "7", a cost of 7
// stays 7. Changing one for the other changes the type that the reports receive.
EventValue Text(int number) { return std::to_string(number); }
EventValue Whole(std::int64_t number) { return number; }

// Gives empty text when there is no profile or it has no creation time, so the value is present in
// the event either way.
EventValue CreatedAt() {
  const auto& profile = ProfileController::Instance;
  return profile && profile->CreationTime ? ToText(*profile->CreationTime) : std::string();
}
// Holds the number of purchases, as text, not a sum of money. BillingController must exist before
// this is called.
EventValue TotalPay() { return Text(BillingController::Instance->PurchasesCount); }

EventValue GetPlatfrom() {
  using Vestra::BuildKinds::BuildPlatform;
  switch (Vestra::BuildConfig::Platform) {
    case BuildPlatform::Android:
      return Text("Android");
    case BuildPlatform::iOs:
      return Text("IOS");
    default:
      return Text("Unknown");
  }
}

}  // namespace

// Every time, and once for each player under a name of its own.
void Analytics::TrackWithPeople(std::string_view trackName, Parameters parameters) {
  // This call has to come first, because the next one moves the parameters away. For
  // "v3_total_pay_go_bank" the pair of names is that one and "v3_total_pay_go_bank_people".
  MergeTrack(trackName, parameters);
  MergeSingleTrack(std::string(trackName) + "_people", std::move(parameters));
}

// Shared by the promotion events: promoId goes in first, then the caller's extra values, then the
// creation time of the profile. Events that call MergeTrack themselves, such as
// TrackBuyOfferLimitReach, do not carry createAt.
void Analytics::TrackPromotion(std::string_view trackName, int promotionId, Parameters more) {
  Parameters parameters{{"promoId", Text(promotionId)}};
  for (const auto& [key, value] : more) parameters.Set(key, value);
  parameters.Set("createAt", CreatedAt());
  MergeTrack(trackName, std::move(parameters));
}

// Goes straight to Firebase and not through MergeTrack. Without a session the sessionId is sent as
// empty text instead of being left out.
void Analytics::MergeTrackForLoad(std::string_view trackName, std::string_view platformId,
                                  std::string_view playerId) {
  TrackFirebaseEvent(trackName, {{"platformId", Text(platformId)},
                                 {"playerId", Text(playerId)},
                                 {"sessionId", Text(EventSessionId.value_or(""))}});
}

void Analytics::TrackLoginDays() {
  // The two counts are compared separately and for equality, so one call can send two events or
  // none. Three days in a row with seven in total gives "v2_continuous_login_days_3" and
  // "v2_total_login_days_7"; four and eight give nothing.
  for (const int days : {3, 7, 15, 30}) {
    if (ContinuousLoginDays() == days) MergeSingleTrack(Format("v2_continuous_login_days_{}", days));
    if (TotalLoginDays() == days) MergeSingleTrack(Format("v2_total_login_days_{}", days));
  }
}

// --- Collections, packs and promotions

void Analytics::ClickBuyCollectTrack() { MergeTrack("v3_go_buy_collect"); }
void Analytics::ClickBuyCollectItemTrack(int itemId) { MergeTrack(Format("v3_go_buy_collect_{}", itemId)); }
void Analytics::BuyCollectItem(int itemId, int value) {
  MergeTrack(Format("v3_buy_collectitem_{}_{}", itemId, value));
}
void Analytics::TrackBuyLevelCashPack(int offerId, int from, int to) {
  MergeTrack(Format("v3_buy_level_pack_{}_{}_{}", offerId, from, to));
  MergeSingleTrack(Format("v3_buy_level_pack_people_{}_{}_{}", offerId, from, to));
}
void Analytics::ClickTakeTotalPayItem(int id) { MergeTrack(Format("v3_take_total_pay_item_{}", id)); }
void Analytics::ClickTotalPayGiftTrack() { TrackWithPeople("v3_total_pay_go_bank"); }
void Analytics::TrackGetLotteryStampsAward(int awardId) {
  MergeTrack(Format("v3_get_lottery_stamps_award_{}", awardId));
}
void Analytics::TrackBuyLotteryStamps(bool buyOnce, bool isFree) {
  // A free draw wins over buyOnce: isFree gives "free" whatever the other flag says, and only a
  // paid draw is told apart as "1" or "10".
  TrackWithPeople(Format("v3_buy_lottery_stamps_{}", isFree ? "free" : buyOnce ? "1" : "10"));
}
void Analytics::TrackShowPromotiom(int promoId) { MergeTrack("show_promo", {{"promoId", Text(promoId)}}); }
void Analytics::TrackShowNovicePromotion(int promoId, int actionId) {
  MergeTrack("show_novice_promotion", {{"promoId", Text(promoId)}, {"actionId", Text(actionId)}});
}
void Analytics::TrackPurchaseNoviceOffer(int promoId, int actionId, std::string_view timeLeft) {
  // The action is part of the event name here, whereas TrackSuperBacksBuy sends it as a value.
  // Action 12 gives "v3_purchase_novice_offer_12".
  TrackPromotion(Format("v3_purchase_novice_offer_{}", actionId), promoId, {{"timeLeft", Text(timeLeft)}});
}
void Analytics::TrackBuyScratchCard(int promoId, bool isFree) {
  MergeTrack("v3_buy_scratch_card",
             {{"promoId", Text(promoId)}, {"isFree", Text(isFree ? "true" : "false")}});
}
void Analytics::TrackFinishPromotionForce(int promotionId) {
  TrackPromotion("v3_finish_promotion_force", promotionId);
}
void Analytics::TrackUnlockPassCardLevel(int promotionId, int level) {
  TrackPromotion(Format("v3_unlock_passcard_level_{}", level), promotionId);
}
void Analytics::TrackGetPassCardAward(int promotionId, bool isExtra, int passCardLevel) {
  // The prefix brings its own underscore, so level 4 gives "v3_passcard_get_award_4" or
  // "v3_passcard_get_extra_award_4".
  TrackPromotion(Format("v3_passcard_get_{}award_{}", isExtra ? "extra_" : "", passCardLevel), promotionId);
}
void Analytics::TrackBuyExtraPassCard(int promotionId) {
  TrackPromotion("v3_buy_extra_passcard", promotionId);
}
void Analytics::TrackSuperBacksBuy(int promotionId, int actionId) {
  TrackPromotion("v3_superbacks_buy", promotionId,
                 {{"actionId", Text(actionId)}, {"totalPay", TotalPay()}, {"platform", GetPlatfrom()}});
}
void Analytics::TrackBuyOfferLimitReach(int promotionId, int actionId) {
  MergeTrack("v3_buy_offer_limit_reach", {{"promoId", Text(promotionId)},
                                          {"actionId", Text(actionId)},
                                          {"totalPay", TotalPay()},
                                          {"platform", GetPlatfrom()}});
}

// --- The city and its bank

void Analytics::TrackOneKeyCompleteQuest() { TrackWithPeople("v3_one_key_complete_quest"); }
void Analytics::TrackOpenCashBank() {
  // Sent in addition to the general event, not in place of it.
  if (IsFirstDay()) MergeSingleTrack("v1_first_day_open_cash_bank");
  MergeTrack("v2_open_cash_bank");
}
void Analytics::TrackCash(int value, std::string_view itemName, Parameters parameters) {
  // The caller's own parameters are kept, and these three are set after them, on a copy that
  // belongs to this call.
  parameters.Set("virtual_currency_name", Text("cash"));
  parameters.Set("item_name", Text(itemName));
  parameters.Set("value", Whole(value));
  MergeTrack("spend_virtual_currency", std::move(parameters));
}
void Analytics::BuyCoin(int coinId) { MergeSingleTrack(Format("v3_buy_coin_money_{}", coinId)); }
void Analytics::TrackUnlockExpansionsLevel(int expansionId, int unlockLevel, int costCash) {
  TrackWithPeople("v3_unlock_expansions_level", {{"expansionId", Text(expansionId)},
                                                 {"unlockLevel", Text(unlockLevel)},
                                                 {"costCash", Whole(costCash)}});
}
void Analytics::TrackLevel(int level) {
  // The channels are called directly below, so the check whether events are logged at all is made
  // here, before either of them.
  if (!LogEnabled()) return;
  TrackFacebookEvent("fb_mobile_level_achieved", {{"fb_level", Whole(level)}});
  TrackFirebaseEvent("level_up", {{"character", Text("player")}, {"level", Whole(level)}});
  // Only levels 5 and 7 have this extra event: level 5 reached in time gives
  // "v1_5_level_24h_achieved", level 6 gives nothing more.
  if ((level == 5 || level == 7) && IsWithin24H())
    MergeSingleTrack(Format("v1_{}_level_24h_achieved", level));
}
void Analytics::TrackTutorialCompletion() {
  if (!LogEnabled()) return;
  TrackFacebookEvent("fb_mobile_tutorial_completion", {{"fb_success", Whole(1)}});
  TrackFirebaseEvent("tutorial_complete");
}
void Analytics::TrackCroppedText(std::string_view keyOrText, std::string_view scenePath, int croppedCount,
                                 std::string_view language) {
  TrackFirebaseEvent("cropped_text", {{"text", Text(keyOrText)},
                                      {"path", Text(scenePath)},
                                      {"cropped", Whole(croppedCount)},
                                      {"lang", Text(language)}});
}

void Analytics::TrackPurchase(std::string_view productId, double price, std::string_view currencyCode) {
  const auto& billing = *BillingController::Instance;
  // Worked out before the check below because the last call of the method needs it even when
  // logging is off.
  const float dollars = Vestra::AnalyticsController::PriceInDollars(productId);
  if (LogEnabled()) {
    Parameters purchase{{"productId", Text(productId)},
                        {"currency", Text(currencyCode)},
                        {"promoId", Text(Preferences().GetInt("promo_id_in_purchase"))},
                        {"payer", Text(billing.IsPayer() ? "True" : "False")},
                        {"purchase_type", Text(billing.CheckPurchaseType())}};
    // Takes the parameters as they are so far, without any price. It must stay above the lines
    // that add price, value and priceUSD, and it must not move the parameters, which are still
    // needed.
    if (IsFirstDay()) MergeSingleTrack("v1_first_day_purchase", purchase);
    // The same number goes out under both names, in the currency of the purchase; priceUSD holds
    // the amount in dollars.
    for (const std::string_view name : {"price", "value"}) purchase.Set(name, price);
    purchase.Set("priceUSD", static_cast<double>(dollars));
    MergeTrack("purchase_info", std::move(purchase));
    // The interval is read before MarkLastPurchase is called, so that it still refers to the
    // purchase before this one.
    MergeTrack("purchase_interval_days", Interval(PurchaseIntervalDays()));
    MarkLastPurchase();
    MergeTrack("purchase_type", {{"type", Text(billing.CheckPurchaseType())}});
  }
  // Runs whether or not events are logged. The first argument is true for someone who is not yet a
  // payer.
  Vestra::AnalyticsController::PayInfo_EventAnalytics(!billing.IsPayer(), dollars, productId);
}

// --- Advertisements

void Analytics::TrackShowAd(AdPlacementType placementType) {
  const std::string name = ToText(placementType);
  MergeTrack("v2_ad_show_" + name);
  MergeSingleTrack("v2_ad_show_players_" + name, {}, true);
}

void Analytics::RecordWatchAd(AdPlacementType placementType) {
  const std::string name = ToText(placementType);
  MergeTrack("v2_ad_reward_" + name);
  MergeSingleTrack("v2_ad_reward_players_" + name, {}, true);
  // CountWatchedAd stands first because it also does the counting: after IsFirstDay it would be
  // skipped on later days and the stored count would stand still. From the tenth ad on the event
  // is asked for each time, and MergeSingleTrack keeps it to one.
  if (CountWatchedAd() >= 10 && IsFirstDay()) MergeSingleTrack("v1_first_day_watch_ads_over_10");
}

void Analytics::TrackLoadAdFailed(std::string_view adsClassName, std::string_view msg) {
  // Failures that come before there is an event session are dropped, not kept for later.
  if (!EventSessionId) return;
  MergeTrack("v3_ad_load_failed",
             {{"adsClassName", Text(adsClassName)}, {"failedMsg", Text(msg)}, {"platform", GetPlatfrom()}});
}

}  // namespace Ostrel
