#include "city/promotions/pass_card/pass_card_tracks.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/client_vars.h"
#include "city/economy/inventory.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "core/codecs/json_util.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PassCardRecord) {
  FIELD(PassCardAwards).Named("passcard_awards");
  FIELD(PurchasedExtra).Named("purchased_extra");
  FIELD(AwardTutorialShown).Named("award_tutorial_shown");
  FIELD(PassCardStarted).Named("passcard_started");
}

PassCardTracks::PassCardTracks(PromotionType type, const PromotionSource& source, int seasonId)
    : BaseRemoveAtEndPromotion(type, source),
      DescKey(source.Parameters().GetText("descKey")),
      CommonAwards(KnownActions(IntsAt(source.Parameters(), "commonAwards"))),
      ExtraAwards(KnownActions(IntsAt(source.Parameters(), "extraAwards"))),
      recordKey(Format("Promotion_staticVar_{}", seasonId)) {
  if (CommonAwards.size() != ExtraAwards.size()) Raise("The two tracks of the pass {} differ in length", Id);
  ExtraPassCardOffer = MakeOffer(source.Parameters().GetNonNullInt("extraPassCardActionId"),
                                 ShowAwardType::window, OfferEnds::WithOnePurchase);
}

// The season and its settlement sell the same card: the one that runs takes note.
void PassCardTracks::OnMade() {
  if (!ExtraPassCardOffer) return;
  ExtraPassCardOffer->BuyAction->ObserveBought().Subscribe(this, [this] {
    if (!IsActive()) return;
    SetExtraPassCardPurchased();
    OnExtraPassCardPurchased();
    Analytics::Instance->TrackBuyExtraPassCard(Id);
  });
}

PassCardTracks::Actions PassCardTracks::KnownActions(const std::vector<int>& ids) {
  Actions actions;
  for (const int id : ids) {
    if (const auto action = TheDataBase().GetActionData(id)) {
      actions.push_back(action);
    } else {
      LogError("QuestPassCardPromotion: Unknown awardId {}", id);
    }
  }
  return actions;
}

Ptr<OfferData> PassCardTracks::MakeOffer(int actionId, Ostrel::ShowAwardType showType, OfferEnds ends) const {
  try {
    const auto action = TheDataBase().GetActionData(actionId);
    if (!action) Raise("probably actions.xml does not have such actionId {}", actionId);
    const auto buy = MakeBuyAction(Id, showType, *action);
    if (auto* forCash = dynamic_cast<SuperbacksBuy*>(buy.Get())) forCash->IgnorePromotionId();
    return New<OfferData>(OfferTerms{action, buy, ends});
  } catch (const Error&) {
    ReportFaultyOffer();
    return {};
  }
}

std::string PassCardTracks::InWindowsFolder(std::string_view name) const {
  return Format("{}{}", PromotionUiPathsResolver::GetWindowsDirPath(Type, PrefabsPrefix), name);
}

const PassCardRecord& PassCardTracks::Record() const {
  std::string text = TheClientVars().GetVar<std::string>(recordKey);
  if (text != recordText) {
    record = Storable<PassCardRecord, ClientVars>(TheClientVars(), recordKey).Value;
    recordText = std::move(text);
  }
  return record;
}

void PassCardTracks::Save(const PassCardRecord& record) {
  TheClientVars().SaveVar(recordKey, SimpleJsonHelper::SerializeObject(record));
}

// --- Levels

int PassCardTracks::GetPassCardLevel() const { return TheInventory().GetItemCount(LevelData->Id); }

bool PassCardTracks::LevelIsFull() const { return GetPassCardLevel() >= LevelData->Limit; }

// --- Awards

ActionData& PassCardTracks::AwardOf(int level, bool isExtra) const {
  return *(isExtra ? ExtraAwards : CommonAwards).at(level - 1);
}

// The server's own count tells of a claim that the end of the game has kept from the record.
bool PassCardTracks::PassCardAwardHasGain(int actionId) const {
  return !TheProfile().ActionsEventsController->CanUse(actionId) ||
         std::ranges::count(Record().PassCardAwards, actionId) > 0;
}

bool PassCardTracks::CanClaim(int level, bool isExtra) const {
  return IsPassCardAwardLevelAvailable(level) && (!isExtra || HasExtraPassCard()) &&
         !PassCardAwardHasGain(AwardOf(level, isExtra).Id);
}

PassCardTracks::Actions PassCardTracks::GetAvailableAwards() const {
  Actions awards;
  for (int level = 1; level <= LevelCount(); ++level) {
    for (const bool isExtra : {false, true}) {
      if (CanClaim(level, isExtra)) awards.emplace_back(AwardOf(level, isExtra));
    }
  }
  return awards;
}

PassCardTracks::Actions PassCardTracks::GetAvailableAwardsByExtraState(bool isExtra) const {
  Actions awards;
  for (int level = 1; level <= LevelCount(); ++level) {
    if (CanClaim(level, isExtra)) awards.emplace_back(AwardOf(level, isExtra));
  }
  return awards;
}

void PassCardTracks::GainedAward(const std::vector<int>& actionIds) {
  PassCardRecord record = Record();
  record.PassCardAwards.insert(record.PassCardAwards.end(), actionIds.begin(), actionIds.end());
  Save(record);
  for (const int id : actionIds) TheProfile().ActionsEventsController->Use(id);
}

// --- The extra card

// Here too the server's count makes up for a game that ended before it could take note.
bool PassCardTracks::HasExtraPassCard() const {
  return Record().PurchasedExtra ||
         (ExtraPassCardOffer &&
          TheProfile().ActionsEventsController->IsActionComplete(ExtraPassCardOffer->ActionData->Id));
}

bool PassCardTracks::IsExtraPassCardForSale() const {
  return ExtraPassCardOffer && ExtraPassCardOffer->IsAvailable() && !HasExtraPassCard();
}

void PassCardTracks::SetExtraPassCardPurchased() {
  PassCardRecord record = Record();
  record.PurchasedExtra = true;
  Save(record);
}

}  // namespace Ostrel
