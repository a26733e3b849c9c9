#include "city/promotions/offers/offer_data.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/triggers/conditions.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

bool HasRoomFor(const Ptr<Resource>& award) {
  const auto* item = dynamic_cast<const ItemResource*>(award.Get());
  if (!item) return true;
  const ProfileController& player = TheProfile();
  const std::optional<EntityResource> entity = item->ToEntityResource();
  return player.Inventory->CanHaveMore(*item) &&
         (!entity || player.EntityController->CanBuildMore(*entity->EntityData));
}

bool IsUsedUp(const ActionData& action) { return !TheProfile().ActionsEventsController->CanUse(action.Id); }

// What its buildings cost in the shop, or else what the old action did.
std::optional<int> OldCashPrice(const ActionData& action, const Ptr<ActionData>& oldAction) {
  int sum = 0;
  for (const EntityResource& entity : Resource::GetEntitiesFrom(action.Awards.value_or(Resources()))) {
    const auto& shop = entity.EntityData->ShopData;
    const Resources price = shop ? shop->Price.value_or(Resources()) : Resources();
    if (price.size() == 1 && price[0]->Type == AwardType::cash) sum += price[0]->Count() * entity.Count;
  }
  if (sum == 0 && oldAction) {
    for (const Ptr<Resource>& part : oldAction->NeedResources.value_or(Resources()))
      sum += part->Type == AwardType::cash ? part->Count() : 0;
  }
  if (sum != 0) return sum;
  Vestra::Report::Error(Format("old price can't be got or zero for actionId {}", action.Id));
  return {};
}

}  // namespace

CornerSign CornerSign::Read(const JsonObject& json) {
  return {json.GetText("cornerSignKey"), json.GetInt("cornerSignDiscount")};
}

CornerSign CornerSign::Discount(std::optional<int> percent) {
  return {std::string(percent ? CORNER_SIGN_TXT : ""), percent};
}

std::optional<std::string> CornerSign::Text() const {
  if (Key.empty()) return {};
  return Number ? Localization::LocEx(Key, *Number) : Localization::Loc(Key);
}

OfferTerms OfferTerms::Read(const Promotion& seller, const JsonObject& offer) {
  const DataBaseController& tables = TheDataBase();
  const std::optional<int> id = offer.GetInt("actionId"), oldId = offer.GetInt("oldActionId");
  if (!id) Raise("actionId not specified");
  const auto action = tables.GetActionData(*id);
  if (!action) Raise("probably actions.xml does not have such actionId {}", *id);
  const std::string image = offer.GetText("imagePrefabName");
  if (image.empty()) Raise("imagePrefabName not provided for actionId {}", *id);

  const auto oldAction = oldId ? tables.GetActionData(*oldId) : nullptr;
  const bool showOldPrice = offer.GetBool("showOldPrice", false);
  const bool showOldCashPrice = showOldPrice && action->GooglePlayIAP.empty();
  return {.ActionData = action,
          .BuyAction = MakeBuyAction(seller, *action, showOldPrice,
                                     showOldCashPrice ? OldCashPrice(*action, oldAction) : std::nullopt),
          .Ends = offer.GetBool("multiPurchases", false) ? OfferEnds::WhenUsedUp : OfferEnds::WithOnePurchase,
          .TitleLocKey = offer.GetText("titleLocKey"),
          .ImagePrefabName = image,
          .CornerSign = Ostrel::CornerSign::Read(offer),
          .OldAwards = oldAction ? oldAction->Awards.value_or(Resources()) : Resources()};
}

OfferData::OfferData(OfferTerms terms)
    : OfferTerms(std::move(terms)),
      Awards(ActionData->Awards.value_or(Resources())),
      buyLimitReached(IsUsedUp(*ActionData)) {
  BuyAction->ObserveBought().Subscribe(this, [this] {
    if (Ends == OfferEnds::WithOnePurchase || (Ends == OfferEnds::WhenUsedUp && IsUsedUp(*ActionData)))
      buyLimitReached.Set(true);
  });
}

bool OfferData::IsAvailable() const {
  return !buyLimitReached.Get() && std::ranges::all_of(Awards, HasRoomFor);
}

SignalStream OfferData::ObserveUnavailable() const {
  const ProfileController& player = TheProfile();
  return Merge(buyLimitReached.Values().Signal(), player.Inventory->ItemCountChangedObservable().Signal(),
               player.EntityController->EntityAddObservable().Signal())
      .First([offer = Ref(*this)](Nothing) { return !offer->IsAvailable(); });
}

Ptr<ICondition> AnyOfferAvailableCondition(Offers offers) {
  return FuncCondition([offers] {
    return std::ranges::any_of(offers, [](const auto& offer) { return offer->IsAvailable(); });
  });
}

SignalStream NoOffersLeftTrigger::CreateObservable() {
  if (offers.empty()) return Constant(Nothing());
  std::vector<SignalStream> gone;
  for (const Ptr<OfferData>& offer : offers) gone.push_back(offer->ObserveUnavailable());
  return Merge(gone).Skip(static_cast<int>(offers.size()) - 1);
}

void ReportFaultyOffer() { Vestra::Report::Error(CurrentErrorText()); }

}  // namespace Ostrel
