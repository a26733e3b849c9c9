#include "city/promotions/pass_card/quest_pass_card_promotion.h"

#include <algorithm>
#include <cmath>

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/offer_windows/earnings.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/promotions/triggers/conditions.h"
#include "city/quests/slots/random_quest_manager.h"
#include "core/time/time_manager.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view FIRST_TUTORIAL_VAR = "QuestPassCardTutorialShown_Ver2",
                           REWARD_TUTORIAL_VAR = "QuestPassCardRewardTutorialShown_Ver2";

DateTime StartOfSeason(const JsonObject& data) {
  if (!data.Contains("from")) Raise("[QuestPassCardPromotion]: PassCard Promotion Must Have 'from'");
  return Vestra::TheTime().ServerTimestampToClientTime(data["from"].ToLong());
}

Ptr<ItemResource> FirstItemOf(const std::optional<Resources>& resources, int actionId) {
  auto* item = resources ? dynamic_cast<ItemResource*>(resources->front().Get()) : nullptr;
  if (!item) Raise("The action {} of a pass card's level must need points and give a level", actionId);
  return item;
}

void SpendPoints(int itemId, int count) {
  TheCurrencies().TryToUseResources({New<ItemResource>(itemId, count)},
                                    {.CancelObservable = PriceAlwaysHolds(), .ShowMsg = false});
}

// A season waits until the last one has been settled.
class NoSettlementTrigger final : public ITrigger {
  void Watch() override {
    ThePromotions().OnPromotionStatusChanged.Add(this, &NoSettlementTrigger::Check);
    Check();
  }
  void Check() {
    const auto settlements = ThePromotions().GetPromotionsWithType(PromotionType::quests_passcard_settlement);
    Evaluate(std::ranges::none_of(settlements, [](const auto& one) { return one->IsActive(); }));
  }
};

}  // namespace

QuestPassCardPromotion::QuestPassCardPromotion(const PromotionSource& source)
    : PassCardTracks(PromotionType::quests_passcard, source, source.Id),
      ExtraPassCard(TheDataBase().GetItemData(source.Parameters().GetNonNullInt("extraPassCard"))),
      TutorialKey(source.Parameters().GetText("tutorialKey")),
      bankItemPrefab(source.Parameters().GetText("bankItemPrefab")),
      AddQuestInterval(source.Parameters().GetNonNullInt("questInterval")),
      MaxQuestsOnceTime(source.Parameters().GetNonNullInt("maxQuestsOnceTime")),
      MaxQuestsCount(source.Parameters().GetInt("maxQuestsCount", 105)),
      FromDate(StartOfSeason(source.Data)) {
  if (AddQuestInterval <= 0) Raise("The \"questInterval\" of the pass card {} must be positive", Id);
  ReadLevels();
  MakeSlots(source.Data);
  const auto gate = New<NoSettlementTrigger>();
  AddTrigger(PromotionStatus::showed, gate);
  AddCondition(PromotionStatus::showed, FuncCondition([gate] { return gate->Triggered; }));
}

QuestPassCardPromotion::~QuestPassCardPromotion() = default;

void QuestPassCardPromotion::ReadLevels() {
  const Actions stages = KnownActions(Awards);
  if (stages.empty()) Raise("The pass card {} has no levels", Id);
  for (const auto& stage : stages) needResources.push_back(FirstItemOf(stage->NeedResources, stage->Id));
  LevelData = FirstItemOf(stages.front()->Awards, stages.front()->Id)->Data();
}

void QuestPassCardPromotion::MakeSlots(const JsonObject& data) {
  const int count = GetMaxQuestsCount();
  const auto api = New<RandomQuestPromoApi>(Id);
  const auto kept = data.Contains("additional_promotionQuests")
                        ? RandomQuestManagerState(data, *api, 0, count)
                        : RandomQuestManagerState(std::vector<RandomPromotionQuestData>(), *api);
  needItemsConsumer = New<NeedItemsConsumer>(Id, QuestType::RandomPromotion);
  QuestManager =
      New<RandomQuestManager>(kept, api, count, New<CooldownDataProvider>(kept.Quests), needItemsConsumer);
  // The server pays the points whether or not the window is open.
  QuestManager->OnQuestFinished.Add(this, [](const QuestEventData& finished) {
    TheProfile().AddResources(GetProgressAward(*finished.Quest));
  });
}

void QuestPassCardPromotion::SetState(PromotionStatus state, bool initial) {
  PassCardTracks::SetState(state, initial);
  if (state == PromotionStatus::showed) {
    RemoveItemsAtShowedIfNeed();
    // A golden ticket that the store credited after the last season is for this one.
    if (TheInventory().HaveItems(ExtraPassCard->Id, 1)) SetExtraPassCardPurchased();
  }
  if (PassCardRecord record = Record(); state == PromotionStatus::started && !record.PassCardStarted) {
    record.PassCardStarted = true;
    Save(record);
  }
  if (IsActive() && !std::exchange(inited, true)) QuestManager->InitSlots();
  if (!HasEnded()) return;
  SpendPoints(NeedResource().ItemId, GetHaveResource());
  RemoveTimer();
  ClearSlots();
}

// --- Points

// Those of the stage that has just been claimed are spent only now.
void QuestPassCardPromotion::OnNewStage(bool onNewStage) {
  if (onNewStage) {
    const ItemResource& paid = *needResources.at(StageRepeatCount > 0 ? Stage : Stage - 1);
    SpendPoints(paid.ItemId, paid.Count());
  }
  AddTrigger(PromotionStatus::canTakeAward, New<CollectItemsTrigger>(NeedResource()));
  // With nothing left to claim, the season must still be able to run out.
  AddCondition(PromotionStatus::canTakeAward,
               FuncCondition([pass = Ref(*this)] { return !pass->LevelIsFull(); }));
}

int QuestPassCardPromotion::GetHaveResource() const {
  return TheInventory().GetItemCount(NeedResource().ItemId);
}

float QuestPassCardPromotion::ProgressTowards(int level) const {
  if (GetPassCardLevel() != level - 1) return IsPassCardAwardLevelAvailable(level) ? 1 : 0;
  return std::min(1.0f, static_cast<float>(GetHaveResource()) / static_cast<float>(GetNeedResource()));
}

Resources QuestPassCardPromotion::GetProgressAward(const RandomPromotionQuest& quest) {
  Resources points = quest.Award;
  std::erase_if(points, [](const Ptr<Resource>& award) { return award->Type != AwardType::item; });
  return points;
}

// --- Quests

int QuestPassCardPromotion::GetMaxQuestsCount() const {
  const double intervals = std::ceil((DateTime::Now() - FromDate).TotalSeconds() / AddQuestInterval);
  return static_cast<int>(std::clamp<double>(intervals * MaxQuestsOnceTime, 0, MaxQuestsCount));
}

void QuestPassCardPromotion::InitQuestIfNeed() {
  UpdateMaxQuestsIfNeed(false);
  FillFreeSlots();
  InitTimer();
}

void QuestPassCardPromotion::UpdateMaxQuestsIfNeed(bool immediate) {
  const int allowed = GetMaxQuestsCount();
  if (allowed <= QuestManager->SlotsCount()) return;
  QuestManager->SetSlotsCount(allowed);
  OnSlotCountChanged();
  if (immediate) FillFreeSlots();
}

void QuestPassCardPromotion::FillFreeSlots() {
  const bool runs = Status() == PromotionStatus::showed || Status() == PromotionStatus::started;
  if (!runs && (HasEnded() || LevelIsFull() || !Staged || IsLastStage())) return;
  for (const int slot : QuestManager->FreeSlotIndexes()) QuestManager->ActivateQuestInFreeSlot(slot, Stage);
}

void QuestPassCardPromotion::InitTimer() {
  if (IntervalTimer || LevelIsFull() || QuestManager->SlotsCount() >= MaxQuestsCount) return;
  const double passed =
      std::max(0.0, std::ceil((DateTime::Now() - FromDate).TotalSeconds() / AddQuestInterval));
  // The count rises just after an interval is over.
  const DateTime next = FromDate + TimeSpan::Seconds(passed * AddQuestInterval + 1);
  IntervalTimer = TheProfile().TimerManager->MakeTimer(next);
  IntervalTimer->OnTimer.Add(this, [this] {
    RemoveTimer();
    UpdateMaxQuestsIfNeed(true);
    InitTimer();
  });
  Log("[QuestPassCardPromotion]: IntervalTimer Started {}", ToText(next));
  OnRefreshTimer();
}

void QuestPassCardPromotion::RemoveTimer() {
  const auto timer = std::exchange(IntervalTimer, nullptr);
  if (timer && timer->IsActive()) timer->Cancel();
}

bool QuestPassCardPromotion::HasAvailableQuest() const {
  const auto isReady = [](const auto& quest) { return quest->Exercises.at(0)->CanRemove(); };
  return !LevelIsFull() && std::ranges::any_of(QuestManager->Quests(), isReady);
}

void QuestPassCardPromotion::ClearSlots() {
  QuestManager->Dispose();
  QuestManager->Clear();
}

Event<>& QuestPassCardPromotion::OnNeedsUpdated() { return needItemsConsumer->OnNeedsUpdated(); }

const std::vector<NeededItem>& QuestPassCardPromotion::NeededItems() const {
  return needItemsConsumer->NeededItems();
}

const std::vector<NeededProduction>& QuestPassCardPromotion::NeededProductions() const {
  return needItemsConsumer->NeededProductions();
}

// --- Awards

void QuestPassCardPromotion::GetPassCardAward(int level, bool isExtra) {
  if (std::exchange(GettingAward, true)) return;
  OnGetPassCardAward(AwardOf(level, isExtra));
  CityServer().GetAward(AwardOf(level, isExtra).Id, {}, false, ShowAwardType::window,
                        {this, [=, this] { OnPassCardAwardGot(level, isExtra); }});
}

void QuestPassCardPromotion::OnPassCardAwardGot(int level, bool isExtra) {
  using namespace Vestra::AnalyticsController;
  ActionData& award = AwardOf(level, isExtra);
  GettingAward = false;
  GainedAward({award.Id});
  OnGetPassCardAward(award);
  Analytics::Instance->TrackGetPassCardAward(Id, isExtra, level);
  if (!isExtra) LogEvent_GetPassCardNodemalAward(level);
  LogCurrenciesEarned(award.Awards.value_or(Resources()), JewelEarnedBy::QuestPassCard,
                      CoinEarnedBy::QuestPassCard);
}

// --- Its window

QuestPasscardWindowTabType QuestPassCardPromotion::GetLastestTab() const {
  using enum QuestPasscardWindowTabType;
  return lastestTab.value_or(HasAnyAvailableAward() ? Passcard : Quests);
}

void QuestPassCardPromotion::SetAwardTutorialShown() {
  PassCardRecord record = Record();
  record.AwardTutorialShown = true;
  Save(record);
}

bool QuestPassCardPromotion::NeedShowPassCardTutorial() {
  return !TheClientVars().GetBool(FIRST_TUTORIAL_VAR);
}
void QuestPassCardPromotion::PassCardTutorialShown() { TheClientVars().SaveVar(FIRST_TUTORIAL_VAR, true); }
bool QuestPassCardPromotion::NeedShowPassCaesRewardTutorial() {
  return !TheClientVars().GetBool(REWARD_TUTORIAL_VAR);
}
void QuestPassCardPromotion::PassCardRewardTutorialShown() {
  TheClientVars().SaveVar(REWARD_TUTORIAL_VAR, true);
}

void QuestPassCardPromotion::FillBundles(BundleSet& bundleSet) const {
  PassCardTracks::FillBundles(bundleSet);
  bundleSet.FillByAsset(BuyPassCardWindowPrefabPath());
  bundleSet.FillByAsset(BankItemPrefabPath());
  for (const Actions* track : {&CommonAwards, &ExtraAwards}) {
    for (const auto& award : *track) bundleSet.FillByResources(award->Awards.value_or(Resources()));
  }
}

}  // namespace Ostrel
