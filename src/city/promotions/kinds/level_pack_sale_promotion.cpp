/*
 * Reads offers of cash packs from the promotion's parameters and runs at most one of them. When
 * the status becomes showed, the player's cash picks an offer, and its id goes into the stored
 * state. On started, the code looks that id up again and waits for the purchase, or finishes at
 * once if the offer cannot be had.
 */
#include "city/promotions/kinds/level_pack_sale_promotion.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/triggers/conditions.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(LevelPackSalePromotion::State) {
  FIELD(CurrentActiveId).Named("current_active_id");
  FIELD(HasShowed).Named("has_showed");
}

LevelPackSalePromotion::LevelPackSalePromotion(const PromotionSource& source)
    : Promotion(PromotionType::level_pack_sale, source.WithoutAwards()),
      state(*clientVars, "state"),
      finishTrigger(AddCustomTrigger(PromotionStatus::finished)) {
  ReadEachOffer(source.Parameters()["offers"].AsArray(), [&](const JsonObject& pack) { ReadOffer(pack); });
  AddCondition(PromotionStatus::showed, HaveActivePromotionWithTypeCondition(Type, false));
}

void LevelPackSalePromotion::ReadOffer(const JsonObject& pack) {
  const int actionId = pack["actionId"].ToInt();
  // Actions the player can no longer use are left out, so a stored id may match nothing in Offers
  // after a reload; AvailableOffer then gives null.
  if (!TheProfile().ActionsEventsController->CanUse(actionId)) return;
  const Ptr<ActionData> action = TheDataBase().GetNonNullActionData(actionId);
  const OfferTerms terms{.ActionData = action,
                         .BuyAction = MakeBuyAction(*this, *action),
                         .Ends = OfferEnds::Never,
                         .TitleLocKey = pack.GetText("titleLocKey"),
                         .CornerSign = CornerSign::Discount(pack.GetInt("cornerSignDiscount"))};
  Offers.push_back(
      {pack["id"].ToInt(), actionId, pack.GetInt("from"), pack.GetInt("to"), New<OfferData>(terms)});
}

const LevelPackSalePromotion::Offer* LevelPackSalePromotion::AvailableOffer() const {
  for (const Offer& offer : Offers) {
    if (offer.Id == state.Value.CurrentActiveId && offer.Data->IsAvailable()) return &offer;
  }
  return nullptr;
}

void LevelPackSalePromotion::Showed() {
  state.Value.HasShowed = true;
  state.Save();
}

void LevelPackSalePromotion::SetState(PromotionStatus status, bool) {
  // The choice stays once made: later changes in cash do not move the player to another offer.
  if (status == PromotionStatus::showed && state.Value.CurrentActiveId == 0) SearchActionOffer();
  if (status == PromotionStatus::started) ActivateLevelPackSale();
}

// With from 100 and to 500, both 100 and 500 match. A missing bound becomes the player's own cash,
// so that side holds for any amount. Where ranges overlap, the first in Offers wins; where none
// matches, the id stays 0.
void LevelPackSalePromotion::SearchActionOffer() {
  const int cash = TheProfile().GetCurrencyCount(AwardType::cash);
  const auto picked = std::ranges::find_if(Offers, [cash](const Offer& offer) {
    return cash >= offer.CashFrom.value_or(cash) && cash <= offer.CashTo.value_or(cash);
  });
  if (picked != Offers.end()) state.Value.CurrentActiveId = picked->Id;
  state.Save();
}

void LevelPackSalePromotion::ActivateLevelPackSale() {
  const Offer* offer = AvailableOffer();
  if (!offer) return finishTrigger->Trigger();
  // The handler keeps copies of the id and bounds, so it needs no pointer into Offers later. An
  // open bound is reported as 0.
  offer->Data->BuyAction->ObserveBought().Subscribe(
      this, [this, action = offer->OfferId, from = offer->CashFrom, to = offer->CashTo] {
        Analytics::Instance->TrackBuyLevelCashPack(action, from.value_or(0), to.value_or(0));
        finishTrigger->Trigger();
      });
}

void LevelPackSalePromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  // Resources are gathered for the whole list, not just the picked offer.
  for (const Offer& offer : Offers) bundleSet.FillByResources(offer.Data->Awards);
}

}  // namespace Ostrel
