/*
 * Runs promotions that sell several offers at once. A derived constructor builds its typed list
 * and hands it to Sell, which ties showing and finishing to what is still available. On started,
 * the base subscribes to purchases and passes them to OnOfferBought, where each kind does its
 * reporting and decides whether to pull finishTrigger. The starter packs also watch the player's
 * level and purchase count, and store when they were last shown.
 */
#include "city/promotions/kinds/offer_list_promotions.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/entities/entity_data.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/triggers/conditions.h"
#include "core/time/time_manager.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

bool IsSoldOut(const OfferData& offer) {
  return !TheProfile().ActionsEventsController->CanUse(offer.ActionData->Id);
}

}  // namespace

OfferListPromotion::OfferListPromotion(PromotionType type, const PromotionSource& source, Starts starts)
    : Promotion(type, source.WithoutAwards(), starts),
      finishTrigger(AddCustomTrigger(PromotionStatus::finished)),
      iconPrefabPrefix(source.Parameters().GetText("iconPrefabPrefix", PrefabsPrefix)) {}

// Derived constructors call this after reading their offers, which the base constructor cannot do
// for them. The list must be moved into sold_ first: the condition and the trigger are built from
// sold_ and would otherwise get an empty list.
void OfferListPromotion::Sell(Ostrel::Offers offers) {
  sold_ = std::move(offers);
  AddCondition(PromotionStatus::showed, AnyOfferAvailableCondition(sold_));
  AddTrigger(PromotionStatus::finished, New<NoOffersLeftTrigger>(sold_));
}

bool OfferListPromotion::IsAnyOfferAvailable() const {
  return std::ranges::any_of(sold_, [](const auto& offer) { return offer->IsAvailable(); });
}

// Subscribing waits for started, so purchases made in an earlier status do not reach OnOfferBought
// through here.
void OfferListPromotion::SetState(PromotionStatus state, bool) {
  if (state != PromotionStatus::started) return;
  for (const Ptr<OfferData>& offer : sold_)
    offer->BuyAction->ObserveBought().Subscribe(this, [this, offer = Ref(offer)] { OnOfferBought(*offer); });
}

void OfferListPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  for (const Ptr<OfferData>& offer : sold_) {
    bundleSet.FillByAsset(ContentPath(offer->ImagePrefabName));
    bundleSet.FillByResources(offer->Awards);
  }
}

// --- The sale chain

SaleChainPromotion::SaleChainPromotion(const PromotionSource& source)
    : OfferListPromotion(PromotionType::sale_chain, source, Starts::ByItsWindow) {
  ReadEachOffer(source.Parameters()["awards"].AsArray(), [&](const JsonObject& offer) {
    Offers.push_back(New<OfferData>(OfferTerms::Read(*this, offer)));
  });
  // Passes a copy of the list, so the public Offers stays filled and points to the same offers as
  // sold_.
  Sell(Offers);
}

// An entity counts only while the offer that holds it is available, so the answer can turn false
// during the promotion.
bool SaleChainPromotion::HasEntityOffer(int entityId) const {
  const auto isIt = [entityId](const EntityResource& entity) { return entity.EntityData->Id == entityId; };
  return std::ranges::any_of(Offers, [&](const Ptr<OfferData>& offer) {
    return offer->IsAvailable() && std::ranges::any_of(Resource::GetEntitiesFrom(offer->Awards), isIt);
  });
}

// The limit is reported for the offer just bought, and only when that purchase used it up. The
// chain goes on while another offer is available.
void SaleChainPromotion::OnOfferBought(const OfferData& offer) {
  if (IsSoldOut(offer)) Analytics::Instance->TrackBuyOfferLimitReach(Id, offer.ActionData->Id);
  if (!IsAnyOfferAvailable()) finishTrigger->Trigger();
}

// --- The starter packs

DESCRIBE(NewbieOfferPromotion::State) { FIELDS(ShownTimestamp); }

NewbieOfferPromotion::NewbieOfferPromotion(const PromotionSource& source)
    : OfferListPromotion(PromotionType::newbie_offer, source, Starts::ByItself),
      BuyLimit(source.Parameters().GetInt("buyLimit", 2)),
      PayerLevel(source.Parameters().GetInt("payerLevel", 5)),
      NonPayerLevel(source.Parameters().GetInt("nonpayerLevel", 10)),
      state(*clientVars, "state") {
  ReadEachOffer(source.Parameters()["awards"].AsArray(), [&](const JsonObject& pack) {
    Offers.push_back(New<NewbieOfferData>(OfferTerms::Read(*this, pack), pack.GetText("descriptionKey")));
  });
  // Copies the pointers one by one into a list of the base offer type; both lists share the same
  // packs.
  Sell({Offers.begin(), Offers.end()});
}

void NewbieOfferPromotion::SetState(PromotionStatus status, bool initial) {
  OfferListPromotion::SetState(status, initial);
  if (status != PromotionStatus::started) return;
  TheProfile().Level->OnLevelChanged.Add(this, &NewbieOfferPromotion::CheckFinishTrigger);
  BillingController::Instance->OnPurchaseCountChanged.Add(this, &NewbieOfferPromotion::CheckFinishTrigger);
  // The limits may already be passed when the promotion starts, and then no later event need come
  // to end it.
  CheckFinishTrigger();
}

void NewbieOfferPromotion::OnOfferBought(const OfferData& offer) {
  const auto secondsLeft = Timer() ? static_cast<int>(Timer()->TimeLeft().TotalSeconds()) : 0;
  Analytics::Instance->TrackPurchaseNoviceOffer(Id, offer.ActionData->Id, std::to_string(secondsLeft));
  CheckFinishTrigger();
}

// BuyLimit counts sold-out packs, not purchases: with 2, two packs used up end the promotion even
// if a third is left. The last level is included, so with PayerLevel 5 it runs at 5 and ends at 6.
// Paying can end it too: a non-payer at level 8 is under the default 10, but as a payer he is over
// 5. That is why the purchase count is watched as well as the level.
void NewbieOfferPromotion::CheckFinishTrigger() {
  const auto soldOut = std::ranges::count_if(Offers, [](const auto& pack) { return IsSoldOut(*pack); });
  const int lastLevel = BillingController::Instance->IsPayer() ? PayerLevel : NonPayerLevel;
  if (!IsAnyOfferAvailable() || soldOut >= BuyLimit || TheProfile().Level->Value.Get() > lastLevel)
    finishTrigger->Trigger();
}

// Compares calendar days, not 24 hours: packs shown at 23:50 count as not shown at 00:10.
bool NewbieOfferPromotion::IsPromotionHasShown() const {
  return Vestra::TimeManager::TimestampToDateTime(state.Value.ShownTimestamp).Date() ==
         DateTime::Now().Date();
}

void NewbieOfferPromotion::SetPromotionHasShown() {
  MarkWindowAsShowed();  // who has found the packs in the bank needs no announcement
  SetShownAt(DateTime::Now());
}

// The new time is set and saved before the event, so a listener that asks IsPromotionHasShown gets
// the new answer.
void NewbieOfferPromotion::SetShownAt(DateTime time) {
  state.Value.ShownTimestamp = Vestra::TimeManager::DateTimeToTimestamp(time);
  state.Save();
  OnPromotionHasShown();
}

}  // namespace Ostrel
