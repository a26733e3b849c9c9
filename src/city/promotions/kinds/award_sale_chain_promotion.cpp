#include "city/promotions/kinds/award_sale_chain_promotion.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/triggers/conditions.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AwardSaleChainPromotion::State) { FIELD(CurrentStage).Named("current_stage"); }

AwardSaleChainPromotion::AwardSaleChainPromotion(const PromotionSource& source)
    : Promotion(PromotionType::award_sale_chain, source.WithoutAwards()),
      state(*clientVars, "state"),
      finishTrigger(AddCustomTrigger(PromotionStatus::finished)) {
  ReadEachOffer(source.Parameters()["awards"].AsArray(), [&](const JsonObject& stage) { ReadOffer(stage); });
  AddCondition(PromotionStatus::showed, HaveActivePromotionWithTypeCondition(Type, false));
}

void AwardSaleChainPromotion::ReadOffer(const JsonObject& stage) {
  Offer& offer = Offers.emplace_back(stage["actionId"].ToInt(), nullptr);
  if (!TheProfile().ActionsEventsController->CanUse(offer.Id)) return;
  const Ptr<ActionData> action = TheDataBase().GetNonNullActionData(offer.Id);
  if (action->GooglePlayIAP.empty() && !action->NeedResources) return;
  offer.Data = New<OfferData>(
      OfferTerms{.ActionData = action,
                 .BuyAction = MakeBuyAction(*this, *action, stage.GetBool("showOldPrice", false)),
                 .Ends = OfferEnds::Never,
                 .CornerSign = CornerSign::Discount(stage.GetInt("cornerSignDiscount"))});
}

std::vector<int> AwardSaleChainPromotion::AwardActions() const {
  std::vector<int> ids;
  for (const Offer& offer : Offers) ids.push_back(offer.Id);
  return ids;
}

Ptr<OfferData> AwardSaleChainPromotion::GetOfferData(int id) const {
  const auto offer = std::ranges::find(Offers, id, &Offer::Id);
  return offer == Offers.end() ? nullptr : offer->Data;
}

void AwardSaleChainPromotion::SetState(PromotionStatus status, bool) {
  if (status != PromotionStatus::started) return;
  // The server's own count tells of a stage that was done as the game ended, before it could take note.
  const ActionsEventsController& uses = *TheProfile().ActionsEventsController;
  while (CurrentStage() < std::ssize(Offers) && !uses.CanUse(Offers[CurrentStage()].Id)) AdvanceStage();
  for (const Offer& offer : Offers) {
    if (offer.Data)
      offer.Data->BuyAction->ObserveBought().Subscribe(this, &AwardSaleChainPromotion::OnBought);
  }
}

void AwardSaleChainPromotion::GetStageAward() {
  const int actionId = Offers.at(CurrentStage()).Id;
  if (std::exchange(GettingAward, true)) Raise("GettingStageAward == true");
  OnGettingAwardStatusChanged(true);
  const NetworkRequest::Answered onGranted(this, [this] {
    GettingAward = false;
    AdvanceStage();
    OnGettingAwardStatusChanged(false);
  });
  const bool isLast = CurrentStage() >= std::ssize(Offers) - 1;
  CityServer().GetAward(actionId, Id, isLast, ShowAwardType, onGranted);
}

void AwardSaleChainPromotion::OnBought() {
  AdvanceStage();
  if (!HasEnded() && IsGiftDue(CurrentStage())) ShowWindow();
}

// The first gift is only there to be looked at; those behind a purchase were paid for.
bool AwardSaleChainPromotion::IsGiftDue(int stage) const {
  return stage > 0 && stage < std::ssize(Offers) && !Offers[stage].Data;
}

Task<> AwardSaleChainPromotion::ClaimDue() {
  co_await Until([this] { return !GettingAward; });
  std::vector<int> gifts;
  for (; IsGiftDue(CurrentStage()); AdvanceStage()) gifts.push_back(Offers[CurrentStage()].Id);
  ClaimDueAwards(gifts);
}

void AwardSaleChainPromotion::AdvanceStage() {
  ++state.Value.CurrentStage;
  state.Save();
  if (CurrentStage() >= std::ssize(Offers)) finishTrigger->Trigger();
}

void AwardSaleChainPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  for (const Offer& offer : Offers) {
    bundleSet.FillByResources(TheDataBase().GetNonNullActionData(offer.Id)->Awards.value_or(Resources()));
  }
}

}  // namespace Ostrel
