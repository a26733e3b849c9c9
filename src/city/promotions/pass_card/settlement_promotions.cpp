/*
 * Runs two promotions that open once a linked promotion has failed: one hands out pass card awards
 * still unclaimed and offers prices for further levels, the other sells packs that can each be
 * bought once. Both constructors hang the same kind of trigger on the linked promotion's status,
 * and the base class moves them from status to status. The end is decided here: after a claim, a
 * purchase or a status change the code compares what is left with what is saved, and fires a
 * custom trigger that was made in the constructor.
 */
#include "city/promotions/pass_card/settlement_promotions.h"

#include <algorithm>

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/progress/actions_db.h"
#include "city/net/requests/network_request.h"
#include "city/promotions/triggers/conditions.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

// A missing id is logged and becomes -1, so construction goes on instead of raising.
int LinkedPromotionOf(const PromotionSource& source, std::string_view kind) {
  const auto id = source.Parameters().GetInt("linkedPromotion");
  if (!id) LogError("{}: linkedPromotion can not be null ", kind);
  return id.value_or(-1);
}

Ptr<ITrigger> SeasonOverTrigger(int seasonId) {
  return New<PromotionStatusTrigger>(std::vector{seasonId}, PromotionStatus::failed);
}

}  // namespace

// --- The settlement

DESCRIBE(QuestPassCardSettlementPromotion::State) {
  // The name is the key of the saved flag; with another name, flags saved earlier would no longer
  // be found.
  FIELD(SettlementTutorialShown).Named("settlement_tutorial_shown");
}

// Delegates so that the linked id is read, and its absence logged, once, though both the base and
// the season trigger need it.
QuestPassCardSettlementPromotion::QuestPassCardSettlementPromotion(const PromotionSource& source)
    : QuestPassCardSettlementPromotion(source,
                                       LinkedPromotionOf(source, "QuestPassCardSettlementPromotion")) {}

QuestPassCardSettlementPromotion::QuestPassCardSettlementPromotion(const PromotionSource& source,
                                                                   int linkedPromotionId)
    : PassCardTracks(PromotionType::quests_passcard_settlement, source, linkedPromotionId),
      finishTrigger(AddCustomTrigger(PromotionStatus::finished)),
      failedTrigger(AddCustomTrigger(PromotionStatus::failed)),
      state(*clientVars, "state") {
  LevelData = TheDataBase().GetItemData(source.Parameters().GetNonNullInt("levelItem"));
  if (!LevelData) Raise("The \"levelItem\" of the settlement {} is no item", Id);
  for (const JsonValue& price : source.Parameters().GetArray("unlockParams").value_or(JsonArray()))
    ReadUnlockPrice(price.AsObject());
  // One trigger in two roles: it prompts the move to showed, and as a condition it holds back
  // other triggers of showed, such as those listed by the server, until the season has failed.
  const auto seasonOver = SeasonOverTrigger(linkedPromotionId);
  AddTrigger(PromotionStatus::showed, seasonOver);
  AddCondition(PromotionStatus::showed, FuncCondition([seasonOver] { return seasonOver->Triggered; }));
}

// An entry with id "entity", oldPrice 300 and offer 7 is stored under ENTITY as 300 with offer 7.
// Other ids are skipped, a later entry of the same type replaces the earlier one, and a type whose
// offer can't be made stays without a price.
void QuestPassCardSettlementPromotion::ReadUnlockPrice(const JsonObject& json) {
  using enum QuestPassCardSettlementUnlockType;
  const std::string id = json.GetText("id");
  if (id != "entity" && id != "other") return;
  const int oldPrice = json.GetNonNullInt("oldPrice");
  if (const auto offer = MakeOffer(json.GetNonNullInt("offer"), ShowAwardType::immediately, OfferEnds::Never))
    UnlockPriceDataByType[id == "entity" ? ENTITY : OTHER] = {oldPrice, offer};
}

// Runs on loading as well as on entering a status, so a settlement with nothing left to claim ends
// without waiting for another claim.
void QuestPassCardSettlementPromotion::SetState(PromotionStatus status, bool initial) {
  PassCardTracks::SetState(status, initial);
  if (IsActive()) CheckPromotionStatusIfNeed();
}

// Extra awards keep it open also without the extra card, which can still be bought.
void QuestPassCardSettlementPromotion::CheckPromotionStatusIfNeed() {
  if (!Record().PassCardStarted) return failedTrigger->Trigger();
  // Levels count from 1, and the bound keeps AwardOf() within the card: at level 12 of 10, levels
  // 1 to 10 are checked. One ungained award on either track is enough to stay open.
  for (int level = 1; level <= std::min(GetPassCardLevel(), LevelCount()); ++level) {
    if (!PassCardAwardHasGain(AwardOf(level, false).Id) || !PassCardAwardHasGain(AwardOf(level, true).Id))
      return;
  }
  finishTrigger->Trigger();
}

// Ends it at the player's word, without the look at the levels that CheckPromotionStatusIfNeed()
// takes. In a status other than started it does nothing and tracks nothing.
void QuestPassCardSettlementPromotion::FinishPromotion() {
  if (Status() != PromotionStatus::started) return;
  finishTrigger->Trigger();
  Analytics::Instance->TrackFinishPromotionForce(Id);
}

// A call while another claim is under way is dropped, and its callback isn't called. The ids are
// fixed before the request, so exactly the awards asked for are marked as gained, even if more
// became available meanwhile.
void QuestPassCardSettlementPromotion::CollectAwards(Vestra::Callback<> done) {
  if (std::exchange(GettingAward, true)) return;
  std::vector<int> ids;
  for (const auto& award : GetAvailableAwards()) ids.push_back(award->Id);
  const auto note = [this, ids, done] {
    // GainedAward() must come before the check, which reads the gained awards to decide whether
    // the settlement is over; the caller hears of it last.
    GettingAward = false;
    GainedAward(ids);
    CheckPromotionStatusIfNeed();
    done();
  };
  CityServer().GetAwardList(ids, {}, false, ShowAwardType::immediately, {this, note});
}

// The base awaits this in Fail() before it reports the failure to the server, so the due awards
// are handled ahead of that report.
Task<> QuestPassCardSettlementPromotion::ClaimDue() {
  if (GettingAward) co_return;  // he has just taken them all
  std::vector<int> ids;
  for (const auto& award : GetAvailableAwards()) ids.push_back(award->Id);
  GainedAward(ids);
  ClaimDueAwards(ids);
}

// If levels up to 4 are available, level 4 gives 1, level 5 gives 0.5 and level 6 gives 0.
float QuestPassCardSettlementPromotion::ProgressTowards(int level) const {
  return IsPassCardAwardLevelAvailable(level) ? 1 : IsPassCardAwardLevelAvailable(level - 1) ? 0.5f : 0;
}

auto QuestPassCardSettlementPromotion::GetUnlockPriceData(QuestPassCardSettlementUnlockType type) const
    -> std::optional<UnlockPriceData> {
  const auto found = UnlockPriceDataByType.find(type);
  return found == UnlockPriceDataByType.end() ? std::nullopt : std::optional(found->second);
}

auto QuestPassCardSettlementPromotion::PriceOfNextLevel() const -> std::optional<UnlockPriceData> {
  using enum QuestPassCardSettlementUnlockType;
  if (LevelIsFull() || GetPassCardLevel() >= LevelCount()) return {};
  // The first resource of the next level's award picks the price: at level 4 the award of level 5
  // is read, and an entity in front means ENTITY. That award must hold at least one resource.
  const Resources& next = AwardOf(GetPassCardLevel() + 1, false).Awards.value();
  return GetUnlockPriceData(Resource::GetEntitiesFrom({next.front()}).empty() ? OTHER : ENTITY);
}

void QuestPassCardSettlementPromotion::SaveSettlementTutorialShown() {
  state.Value.SettlementTutorialShown = true;
  state.Save();
}

std::string QuestPassCardSettlementPromotion::WindowPrefabPath() const {
  return GetAvailableAwards().empty() ? MainWindowPrefabPath() : SettlementAwardsWindowPrefabPath();
}

// WindowPrefabPath() names one of the two windows, depending on the awards available at that
// moment. Both are listed here because a claim can switch from one to the other later.
void QuestPassCardSettlementPromotion::FillBundles(BundleSet& bundleSet) const {
  PassCardTracks::FillBundles(bundleSet);
  bundleSet.FillByAsset(MainWindowPrefabPath());
  bundleSet.FillByAsset(SettlementAwardsWindowPrefabPath());
}

// --- Its sale of diamonds

DESCRIBE(PassCardCashSalePromotion::State) { FIELD(PurchasedPacks).Named("purchased_packs"); }

PassCardCashSalePromotion::PassCardCashSalePromotion(const PromotionSource& source)
    : Promotion(PromotionType::passcard_cash_sale, source),
      FinishTrigger(AddCustomTrigger(PromotionStatus::finished)),
      state(*clientVars, "state") {
  for (const JsonValue& element : source.Parameters()["packs"].AsArray()) {
    const JsonObject pack = element.AsObject();
    Packs.push_back({pack.GetNonNullInt("baseValue"), pack.GetNonNullInt("bonus"),
                     TheDataBase().GetNonNullActionData(pack.GetNonNullInt("awardId")),
                     pack.GetText("icon")});
  }
  const auto seasonOver = SeasonOverTrigger(LinkedPromotionOf(source, "PassCardCashSalePromotion"));
  AddTrigger(PromotionStatus::showed, seasonOver);
  AddCondition(PromotionStatus::showed, FuncCondition([seasonOver] { return seasonOver->Triggered; }));
}

void PassCardCashSalePromotion::OnMade() {
  BillingController::Instance->OnPurchaseResult.Add(this, &PassCardCashSalePromotion::OnPurchaseResult);
}

// A pack is known by the id of its action, so packs that share an action sell out together.
bool PassCardCashSalePromotion::IsPackAvailable(const PassCardPackDescription& pack) const {
  return std::ranges::count(state.Value.PurchasedPacks, pack.Award->Id) == 0;
}

// Hears the results of purchases made elsewhere too, hence the comparison of product ids. With
// actions 11, 12 and 13 on sale and 11 and 12 already bought, buying 13 leaves no pack available
// and finishes the sale.
void PassCardCashSalePromotion::OnPurchaseResult(const std::string& productId, const PurchaseResult& result) {
  if (!IsActive() || result.Status != PurchaseStatus::Success) return;
  for (const auto& pack : Packs) {
    if (pack.Award->IAP() != productId) continue;
    state.Value.PurchasedPacks.push_back(pack.Award->Id);
    state.Save();
  }
  if (std::ranges::none_of(Packs, [&](const auto& pack) { return IsPackAvailable(pack); }))
    FinishTrigger->Trigger();
}

void PassCardCashSalePromotion::ShowWindowOnTop() {
  // Saved at once, whereas the base waits for a queued window to open: this one goes on top
  // without queueing.
  MarkWindowAsShowed();
  TheWindows().OpenWindowOnTop(WindowPrefabPath(), Ptr<Promotion>(this));
  Analytics::Instance->TrackShowPromotiom(Id);
}

}  // namespace Ostrel
