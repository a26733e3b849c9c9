/*
 * Builds promotions around store purchases: single offers, the first payment and the sale of
 * diamonds. Each constructor resolves its configured award ids to actions, adds conditions for
 * showing, and in most cases a payment trigger on the action's store product that finishes the
 * promotion. The sale of diamonds keeps its packs by payment group and looks up the player's group
 * whenever it is asked.
 */
#include "city/promotions/kinds/store_offer_promotions.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/progress/actions_db.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/triggers/conditions.h"

namespace Ostrel {

using namespace platform;

namespace {

struct SingleOfferKind {
  PromotionType type;
  std::string_view defaultPrefix;
  // When true, the offer does not show while another promotion of its type is active.
  bool isAloneOfItsKind;
};

// Matches the configured type by name and raises for any other. The constructor calls it twice:
// the base class needs the type before the body runs, and the body then needs the prefix and the
// flag.
SingleOfferKind SingleOfferKindOf(const PromotionSource& source) {
  static constexpr SingleOfferKind kinds[] = {
      {PromotionType::special_offer, "", true},
      {PromotionType::item_offer, "ItemOffer", true},
      {PromotionType::item_bonus_offer, "PropGifts", true},
      {PromotionType::targeted_promotion, "TargetedPromotion", false},
  };
  for (const SingleOfferKind& kind : kinds) {
    if (NameOf(kind.type) == source.Data.GetText("type")) return kind;
  }
  Raise("{} is no single offer", source.Data.GetText("type"));
}

// Ids unknown to the database are skipped, so the order of the awards decides. With ids 7, 8 and 9
// of which 7 is unknown, 8 is taken. It raises rather than return null, so users of
// OfferActionData need no check.
Ptr<ActionData> FirstKnownAction(const PromotionSource& source) {
  for (const int id : source.AwardIds()) {
    if (auto action = TheDataBase().GetActionData(id)) return action;
  }
  Raise("none of the {} awards found in actions.xml", source.Data["awards"].ToJson());
}

CashSalePromotion::SegmentInfo ReadSegment(const JsonObject& segment) {
  CashSalePromotion::SegmentInfo info{
      segment["cashFilter"].ToInt(), {}, segment.GetBool("multiPurchases", false)};
  // A segment without items is allowed and gets an empty list of packs.
  for (const JsonValue& value : segment.GetArray("items").value_or(JsonArray())) {
    const JsonObject pack = value.AsObject();
    info.Packs.push_back({pack["baseValue"].ToInt(), pack["bonus"].ToInt(),
                          TheDataBase().GetNonNullActionData(pack["awardId"].ToInt()),
                          pack.GetText("segment"), pack["bankItem"].ToInt()});
  }
  return info;
}

}  // namespace

// --- Single offers

SingleOfferPromotion::SingleOfferPromotion(const PromotionSource& source)
    : Promotion(SingleOfferKindOf(source).type, source.WithoutAwards()),
      OfferActionData(FirstKnownAction(source)),
      CornerSign(Ostrel::CornerSign::Read(source.Parameters())),
      IsMultiPurchases(source.Parameters().GetBool("multiPurchases", false)) {
  const SingleOfferKind kind = SingleOfferKindOf(source);
  prefabsPrefix = source.Parameters().GetText("prefabsPrefix", kind.defaultPrefix);
  // Needs Type and OfferActionData, which are set by now.
  SortContent();

  AddCondition(PromotionStatus::showed, New<AwardCanBeGotCondition>(std::vector{OfferActionData->Id}, false));
  if (kind.isAloneOfItsKind)
    AddCondition(PromotionStatus::showed, HaveActivePromotionWithTypeCondition(Type, false));
  // A single purchase ends the offer unless it allows several. Of those that do, only a special
  // offer gets a finishing trigger here.
  if (!IsMultiPurchases) {
    AddTrigger(PromotionStatus::finished, New<PaymentTrigger>(OfferActionData->GooglePlayIAP));
  } else if (Type == PromotionType::special_offer) {
    AddTrigger(PromotionStatus::finished, New<MultiPaymentTrigger>(*OfferActionData));
  }
}

// For a special offer, a building goes to OfferedEntities and everything else to OfferedResources.
// For the other kinds, items go to OfferedResources, buildings among them, and awards that are not
// an ItemResource are left out. OfferedEntities then stays empty, so HasEntityOffer is false for
// those kinds.
void SingleOfferPromotion::SortContent() {
  const bool isSpecial = Type == PromotionType::special_offer;
  for (const Ptr<Resource>& award : OfferActionData->Awards.value_or(Resources())) {
    const auto* item = dynamic_cast<const ItemResource*>(award.Get());
    if (isSpecial && item && item->IsEntityResource()) {
      OfferedEntities.push_back(*item->ToEntityResource());
    } else if (isSpecial || item) {
      OfferedResources.push_back(award);
    }
  }
}

void SingleOfferPromotion::Purchase() const {
  BillingController::Instance->InitiatePurchase(OfferActionData->GooglePlayIAP, Id, true);
}

bool SingleOfferPromotion::HasEntityOffer(int entityId) const {
  return std::ranges::any_of(OfferedEntities,
                             [entityId](const auto& entity) { return entity.EntityData->Id == entityId; });
}

void SingleOfferPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  bundleSet.FillByResources(OfferActionData->Awards.value_or(Resources()));
  if (Type == PromotionType::special_offer) bundleSet.FillByAsset(ContentPath(WindowImageName()));
}

// --- The first payment

FirstPaymentPromotion::FirstPaymentPromotion(const PromotionSource& source)
    : Promotion(PromotionType::first_payment_promotion, source.WithoutAwards()),
      Discount(source.Parameters()["discount"].ToInt()),
      ActionData(TheDataBase().GetNonNullActionData(source.Data["awards"].AsArray()[0].ToInt())) {
  // Looks at all the award ids, while the finishing trigger below follows the first one only.
  AddCondition(PromotionStatus::showed, New<AwardCanBeGotCondition>(source.AwardIds(), false));
  // A player who has already bought something in this session is not shown the offer.
  AddCondition(PromotionStatus::showed,
               FuncCondition([] { return BillingController::Instance->PurchasesAtSessionCount == 0; }));
  AddCondition(PromotionStatus::showed, HaveActivePromotionWithTypeCondition(Type, false));
  AddTrigger(PromotionStatus::finished, New<PaymentTrigger>(ActionData->GooglePlayIAP));
}

// --- The sale of diamonds

CashSalePromotion::CashSalePromotion(const PromotionSource& source)
    : Promotion(PromotionType::cash_sale, source) {
  for (const auto& [name, description] : source.Parameters()["segments"].AsObject()) {
    // Binds to the entry in the map, not to a temporary, so the loop below reads the stored packs.
    const SegmentInfo& segment = Segments[name] = ReadSegment(description.AsObject());
    if (segment.IsMultiPurchases) continue;
    // Triggers are added for the packs of every single-purchase segment, not just the player's, so
    // buying any of them ends the sale.
    for (const PackDescription& pack : segment.Packs)
      AddTrigger(PromotionStatus::finished, New<PaymentTrigger>(pack.Award->GooglePlayIAP));
  }
  AddCondition(PromotionStatus::showed, SegmentCashCondition());
}

const CashSalePromotion::SegmentInfo* CashSalePromotion::PlayersSegment() const {
  const auto found = Segments.find(TheProfile().PaymentGroupId);
  return found == Segments.end() ? nullptr : &found->second;
}

// The bound is strict: with a CashFilter of 100, a player with 99 sees the sale and one with 100
// does not. Without a segment for his group the condition is false. Group and cash are read at
// each check, so changes count at once.
Ptr<ICondition> CashSalePromotion::SegmentCashCondition() const {
  return FuncCondition([sale = Ref(*this)] {
    const SegmentInfo* segment = sale->PlayersSegment();
    return segment && TheProfile().GetCurrencyCount(AwardType::cash) < segment->CashFilter;
  });
}

}  // namespace Ostrel
