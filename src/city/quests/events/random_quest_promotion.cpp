/*
 * Runs an event in which finished quests pay an item that is collected towards the awards of its
 * stages. The constructor restores the quests from the saved data, and SetState sets up the slots
 * when the event is shown or started and settles the leftover items when it ends. A finished quest
 * waits in unpaid_ until its items are taken, once, by a view that animates them or by the
 * coroutine at the end of the frame; Credit then adds them to the profile. The chain variant keeps
 * a need for each stage, shows counts summed over the stages, and joins a leaderboard group.
 */
#include "city/quests/events/random_quest_promotion.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/progress/actions_db.h"
#include "city/config/resource.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/promotions/triggers/triggers.h"
#include "city/quests/events/citizens/civilian_tooltips.h"
#include "city/quests/exercises/exercise.h"
#include "city/quests/slots/characters_controller.h"
#include "city/quests/slots/quest_apis.h"
#include "city/windows/window_manager.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

RandomQuestPromotion::RandomQuestPromotion(PromotionType type, const PromotionSource& source, Starts starts,
                                           std::string_view typePath)
    : Promotion(type, source, starts),
      TypePath(typePath),
      IconName(PrefabsPrefix + "Button"),
      NeedResource(NeedOfAward(GetCurrentAward())),
      api(New<RandomQuestPromoApi>(Id)),
      needItemsConsumer(New<NeedItemsConsumer>(Id, QuestType::RandomPromotion)) {
  const RandomQuestManagerState saved(source.Data, *api, 0, MAX_ONE_TIME_QUESTS);
  // The provider comes before the manager, which is given it, and both start from the same saved
  // state. FollowQuests needs the manager in turn.
  CooldownDataProvider = New<Ostrel::CooldownDataProvider>(saved.Quests);
  QuestManager =
      New<RandomQuestManager>(saved, api, MAX_ONE_TIME_QUESTS, CooldownDataProvider, needItemsConsumer);
  FollowQuests();

  const JsonObject parameters = source.Parameters();
  hasCutScene = parameters.GetBool("cutScene", false);
  unknownCharacterDisabled = parameters.GetBool("unknownCharacterDisabled", false);
  showCivilian = parameters.GetBool("showCivilian", false);
  DescKey = parameters.GetText("descKey");
  TutorialKey = parameters.GetText("tutorialKey");
  // Events without character parameters have no controller, so each use of it is guarded by a
  // test.
  if (const auto characters = CharactersControllerData::CreateIfSpecified(parameters, source.Vars)) {
    charactersController = New<CharactersController>(*characters, *api, showCivilian);
    charactersController->OnCanShowTooltip.Add(this, &RandomQuestPromotion::OnCanShowTooltip);
  }
  IsTimeOutObservable().Subscribe(this, [this](bool isOut) {
    if (isOut && TooltipController::Instance) SetAllCharactersTooltipsShown(false);
  });
}

RandomQuestPromotion::~RandomQuestPromotion() = default;

void RandomQuestPromotion::FollowQuests() {
  QuestManager->OnQuestCooldownSkipped.Add(this, [this](const QuestSkippedEvent& skip) {
    Analytics::Instance->TrackBuyQuestSpeedUp(skip.Cost, QuestType::RandomPromotion, Id);
  });
  QuestManager->ExerciseSkippedObservable().Subscribe(this, [this](const ExerciseSkippedEvent& skip) {
    Analytics::Instance->TrackBuyExercise(*skip.Exercise, skip.SkipCost, QuestType::RandomPromotion,
                                          skip.QuestId, skip.ExerciseInd, Id, skip.BoosterId);
  });
  // A quest that becomes ready to hand in, or ceases to be, counts as progress before any item has
  // been paid.
  QuestManager->OnCanRemoveChanged.Add(this, [this](const Ptr<RandomPromotionQuest>& quest) {
    OnProgress();
    OnQuestProgress(*quest);
  });
  QuestManager->OnQuestFinished.Add(this, [this](const QuestEventData& finished) {
    // Listed first, since TakeProgressAward pays only for quests found in unpaid_. The coroutine
    // then gives a view the rest of the frame to take the items.
    unpaid_.push_back(finished.Quest);
    CreditUnlessTaken(finished.Quest).OwnedBy(this);
    OnQuestFinished(*finished.Quest);
  });
}

// --- Its item

Ptr<ItemResource> RandomQuestPromotion::NeedOfAward(int awardId) {
  // Only the first need of the award counts. The result is null for an unknown award, for one
  // without needs, and when that first need is not an item.
  const Ptr<ActionData> action = TheDataBase().GetActionData(awardId);
  if (!action || !action->NeedResources) return {};
  return dynamic_cast<ItemResource*>(action->NeedResources->front().Get());
}

int RandomQuestPromotion::GetHaveResource() const {
  return TheInventory().GetItemCount(NeedResource->ItemId);
}

int RandomQuestPromotion::GetNeedResource() const { return NeedOfAward(GetCurrentAward())->Count(); }

Resources RandomQuestPromotion::GetProgressAward(const RandomPromotionQuest& quest) {
  // Filters a copy, so the quest keeps its full award. From 5 items and 100 coins only the 5 items
  // remain.
  Resources items = quest.Award;
  std::erase_if(items, [](const Ptr<Resource>& award) { return award->Type != AwardType::item; });
  return items;
}

Resources RandomQuestPromotion::TakeProgressAward(const RandomPromotionQuest& quest) {
  // The items are read before the erase, which can release the list's hold on the quest. The erase
  // also decides who is paid: the first call removes the entry and gets the items, a second one
  // removes nothing and gets an empty list.
  const Resources items = GetProgressAward(quest);
  return std::erase_if(unpaid_, [&](const auto& one) { return one.Get() == &quest; }) > 0 ? items
                                                                                          : Resources();
}

// The quest is taken by value so that it outlives the wait. If a view has taken the items by then,
// the list is empty and Credit does nothing.
Task<> RandomQuestPromotion::CreditUnlessTaken(Ptr<RandomPromotionQuest> quest) {
  co_await EndOfFrame();
  Credit(TakeProgressAward(*quest));
}

void RandomQuestPromotion::Credit(const Resources& items) {
  // A view also calls this from its OnDestroy, when the profile controller can be gone already.
  if (items.empty() || !ProfileController::Instance) return;
  TheProfile().AddResources(items);
  OnProgress();
}

// For items that go by the rules of the event and not by a purchase, so no message is shown.
void RandomQuestPromotion::TakeSilently(Ptr<ItemResource> items) {
  TheCurrencies().TryToUseResources({items}, {.CancelObservable = PriceAlwaysHolds(), .ShowMsg = false});
}

void RandomQuestPromotion::OnNewStage(bool) {
  // The trigger is built from NeedResource, so an override that changes the need has to do so
  // before calling this.
  AddTrigger(PromotionStatus::canTakeAward, New<CollectItemsTrigger>(*NeedResource));
  if (charactersController) charactersController->currentStage = Stage;
}

// --- Its slots

void RandomQuestPromotion::SetState(PromotionStatus state, bool initial) {
  using enum PromotionStatus;
  // Stays set until ShowWindow clears it; WindowPrefabPath heeds it only while the status is
  // showed.
  if (state == showed || state == canTakeAward) needCutScene = true;
  if (state == showed || state == started) SetUpSlots();
  if (HasEnded() && initial) End(state);
}

// A finished event takes just the need of its stage here, any other end takes all that is held.
// The goodbye is decided before the items go, because the count it looks at falls with them.
void RandomQuestPromotion::End(PromotionStatus state) {
  if (state == PromotionStatus::finished) {
    TheCurrencies().TryToUseResources({NeedResource}, {.CancelObservable = PriceAlwaysHolds()});
  } else {
    // Who has ignored it needs no message.
    if (GetHaveResource() > 0 || (WindowManager::Instance && IsWindowOpen()))
      SayGoodbye("#EVENT_OVER_GIFTS", Stage + StageRepeatCount).OwnedBy(this);
    // The qualified call counts the inventory alone. The chain's own count adds what earlier
    // stages have taken: with 60 handed in and 5 held it says 65, but only 5 are there to take.
    TakeSilently(New<ItemResource>(NeedResource->ItemId, RandomQuestPromotion::GetHaveResource()));
  }
  RemoveAllOf(RemoveItemsAtEnd);  // what he has earned beyond the last stage, as the server does
  QuestManager->Dispose();
  if (charactersController) charactersController->DestroyCharacters();
}

void RandomQuestPromotion::SetUpSlots() {
  // Both showed and started lead here, and the guard lets only the first through. A second pass
  // would subscribe twice and activate two quests for each freed slot.
  if (std::exchange(inited, true)) return;
  QuestManager->InitSlots();
  if (charactersController) charactersController->Init(*QuestManager, Stage, true);
  // The subscription below tells only of slots freed later, so those free already are handled
  // here, after the manager and the characters are ready.
  for (const int slotIndex : QuestManager->FreeSlotIndexes()) OnSlotFree(slotIndex);
  QuestManager->FreeSlotObservable().Subscribe(this, [this](int slotIndex) {
    if (charactersController) charactersController->CreateNewCharacter(slotIndex);
    OnSlotFree(slotIndex);
  });
}

// Otherwise it stays free until the player meets its citizen.
void RandomQuestPromotion::OnSlotFree(int slotIndex) {
  // With characters in a started event, a quest comes at once only if one of the two parameters
  // asks for it. Without characters, or while the event is merely shown, nothing has to be met
  // first.
  if (!charactersController || Status() == PromotionStatus::showed || unknownCharacterDisabled ||
      showCivilian)
    ActivateQuestInFreeSlot(slotIndex);
}

void RandomQuestPromotion::ActivateQuestInFreeSlot(int slotIndex) {
  // A staged event goes on giving quests while an award waits to be taken, as there are stages
  // left to collect for. On the last stage quests come only while the event is shown or started.
  const bool isRunning = Status() == PromotionStatus::showed || Status() == PromotionStatus::started;
  if (isRunning || (Staged && !IsLastStage())) QuestManager->ActivateQuestInFreeSlot(slotIndex, Stage);
}

void RandomQuestPromotion::OnCanShowTooltip(PromotionQuestSlot& slot) {
  // A slot can lack a character, and a character can lack its unit on the map; the tooltip needs
  // both.
  if (IsTimeOut() || !slot.Character || !slot.Character->Unit) return;
  TooltipController::Instance->CivilianTooltipController->CreateTooltip(*slot.Character->Unit, *this, slot);
}

// Can be repeated without harm: showing skips slots that have a tooltip or are resting, and hiding
// touches only tooltips that exist.
void RandomQuestPromotion::SetAllCharactersTooltipsShown(bool shown) {
  for (const auto& slot : QuestManager->Slots()) {
    const Ref<CivilianTooltip> tooltip = CivilianTooltip::Of(*slot);
    if (shown && !tooltip && !slot->IsCooldown()) OnCanShowTooltip(*slot);
    if (!shown && tooltip) tooltip->Close();
  }
}

// --- Its windows

std::string RandomQuestPromotion::PathOf(std::string_view window) const {
  // The directory path is joined without a slash, so it has to bring its own. With a TypePath of
  // "Chain" and a prefix of "Spring", "Hint" becomes that path followed by "Chain/Spring/Hint".
  return Format("{}{}/{}/{}", PromotionUiPathsResolver::PREFABS_DIRECTORY_PATH, TypePath, PrefabsPrefix,
                window);
}

std::string RandomQuestPromotion::WindowPrefabPath() const {
  if (needCutScene && hasCutScene && Status() == PromotionStatus::showed) return CutScenePrefabPath();
  return PathOf(Status() == PromotionStatus::canTakeAward ? "AwardWindow" : "MainWindow");
}

std::string RandomQuestPromotion::HintWindowPrefabPath() const {
  // A last stage that repeats has one hint prefab shared by all events; otherwise each event
  // brings its own.
  if (Staged && IsLastStage() && Repeatable)
    return "Prefabs/UI/Windows/Promotions/RandomQuest/RepeatableStageHint";
  return PathOf("Hint");
}

bool RandomQuestPromotion::IsWindowOpen() const {
  // The award window is not among these, so having it open does not count in End as taking part.
  constexpr std::array windows{"MainWindow", "QuestWindow", "Orderboard/OrderboardWindow"};
  return std::ranges::any_of(
      windows, [this](const char* window) { return TheWindows().IsWindowOpen(PathOf(window)); });
}

void RandomQuestPromotion::ShowWindow() {
  Promotion::ShowWindow();
  // Cleared after the base call, so that a path asked for during the opening can still be that of
  // the cut scene. Later openings get the main window.
  needCutScene = false;
}

// --- The chain

LeaderboardsData::LeaderboardsData(const JsonObject& json) : Stage(json.GetInt("stage", -1)) {
  // Group can stay empty, which is why FillBundles tests it. A missing stage reads as -1 and
  // matches no stage, so OnNewStage then never joins a group.
  Fence([&] { Group = New<GroupLeaderboard>(json); });
}

RandomQuestChainPromotion::RandomQuestChainPromotion(PromotionType type, const PromotionSource& source,
                                                     std::string_view typePath)
    : RandomQuestPromotion(type, source, Starts::ByItsWindow, typePath),
      RepeatableTooltipKey(source.Parameters().GetText("repeatableTooltipKey")),
      GroupId(source.Vars ? source.Vars->GetInt(VAR_GROUP_ID) : std::nullopt) {
  if (const auto contest = source.Parameters().GetObject("leaderboards")) leaderboardsData.emplace(*contest);
  // Awards are listed by stage, so the index in needResources is the stage number.
  for (const int id : Awards) {
    // Without it the later stages would ask for the wrong counts.
    if (!needResources.emplace_back(NeedOfAward(id)))
      Raise("RandomQuestChainPromotion: Unknown awardId {}", id);
  }
  // These come on top of the base class's subscriptions to the same events and report the spent
  // currency to a second tracker.
  QuestManager->OnQuestCooldownSkipped.Add(this, [this](const QuestSkippedEvent& skip) {
    Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(
        skip.Cost, std::to_string(Id), Vestra::AnalyticsController::JewelSpent::CitizenQuestCooldownSpeedUp);
  });
  QuestManager->ExerciseSkippedObservable().Subscribe(this, [](const ExerciseSkippedEvent& skip) {
    // Skips that were free or used a booster have spent no currency.
    if (skip.SkipCost > 0 && !skip.BoosterId)
      Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(
          skip.SkipCost, std::to_string(skip.Exercise->AnaliticsItemId()),
          Vestra::AnalyticsController::JewelSpent::CitizenBuyExercise);
  });
}

RandomQuestChainPromotion::~RandomQuestChainPromotion() = default;

void RandomQuestChainPromotion::OnNewStage(bool onNewStage) {
  // Comes first because the base method builds its trigger from NeedResource.
  NeedResource = needResources.at(Stage);
  RandomQuestPromotion::OnNewStage(onNewStage);
  // Takes what the stage just completed has cost. On moving from stage 1 to 2 that is entry 1;
  // when the last stage, say 3, starts over, Stage stays 3 and entry 3 is taken. `onNewStage` must
  // be false on the first entry to stage 0, where Stage - 1 would be out of range and at() throws.
  if (onNewStage) TakeSilently(needResources.at(Repeatable && StageRepeatCount > 0 ? Stage : Stage - 1));
  if (leaderboardsData && leaderboardsData->Stage == Stage) JoinGroup();
}

void RandomQuestChainPromotion::OnRestart() {
  RandomQuestPromotion::OnRestart();
  // Unlike in OnNewStage the stage does not matter here; the group is asked for anew, as it can
  // have changed. OnProlong does the same.
  if (leaderboardsData) JoinGroup();
}

void RandomQuestChainPromotion::OnProlong() {
  RandomQuestPromotion::OnProlong();
  if (leaderboardsData) JoinGroup();
}

void RandomQuestChainPromotion::JoinGroup() {
  const auto onAnswer = [this](const JsonValue& id) {
    // An answer that is not a whole number leaves the present group as it is.
    if (id.Kind() != JsonKind::Whole) return;
    // Compared before GroupId is overwritten; an empty GroupId differs from any number. With group
    // 7, an answer of 7 only fetches the table again, while 9 also resets what the player has
    // viewed and calls OnGroupJoined.
    const bool isNew = GroupId != id.ToInt();
    GroupId = id.ToInt();
    TheProfile().LeaderboardsController->Fetch(*GroupId);
    if (!isNew) return;
    SetLastRankViewed(0);
    SetLeaderboardTabViewed(false);
    OnGroupJoined();
  };
  NetworkController::Instance->SendRequest(
      NetworkRequests::Promotion::GetPromotionVarRequest(Id, VAR_GROUP_ID, {this, onAnswer}), true, true);
}

// Sums what the completed stages have taken from the inventory. With needs of 10, 20 and 30, at
// stage 2 after one repeat, it is 30 + 10 + 20 = 60.
int RandomQuestChainPromotion::HandedIn() const {
  int count = StageRepeatCount * needResources.back()->Count();
  for (int stage = 0; stage < Stage; ++stage) count += needResources[stage]->Count();
  return count;
}

// Have and need both include HandedIn, so the gap between them stays that of the stage. In the
// example above, 5 held items give 65 of 90, and 25 are missing, as with 5 of 30.
int RandomQuestChainPromotion::GetHaveResource() const {
  return HandedIn() + RandomQuestPromotion::GetHaveResource();
}

int RandomQuestChainPromotion::GetNeedResource() const {
  return HandedIn() + needResources.at(Stage)->Count();
}

std::optional<int> RandomQuestChainPromotion::LastRankViewed() const {
  const int rank = clientVars->GetInt(VAR_LAST_RANK_VIEWED);
  // Zero, which JoinGroup stores for a new group, means that no rank has been viewed yet.
  return rank > 0 ? std::optional(rank) : std::nullopt;
}

void RandomQuestChainPromotion::SetLastRankViewed(int rank) {
  clientVars->SaveVar(VAR_LAST_RANK_VIEWED, rank);
}

bool RandomQuestChainPromotion::LeaderboardTabViewed() const {
  return clientVars->GetBool(VAR_LEADERBOARD_TAB_VIEWED);
}

void RandomQuestChainPromotion::SetLeaderboardTabViewed(bool viewed) {
  clientVars->SaveVar(VAR_LEADERBOARD_TAB_VIEWED, viewed);
}

void RandomQuestChainPromotion::FillBundles(BundleSet& bundleSet) const {
  RandomQuestPromotion::FillBundles(bundleSet);
  if (leaderboardsData && leaderboardsData->Group) leaderboardsData->Group->FillBundles(bundleSet);
}

void RandomQuestChainPromotion::BeginGetAward(int awardId) {
  using namespace Vestra::AnalyticsController;
  // Nothing is paid here: cash and money are reported to analytics and other types are passed
  // over. An award without a list counts as empty.
  for (const auto& award : TheDataBase().GetNonNullActionData(awardId)->Awards.value_or(Resources())) {
    if (award->Type == AwardType::cash)
      LogEvent_Currency_JewelEarned(award->Count(), true, JewelEarnedBy::Citizen);
    if (award->Type == AwardType::money)
      LogEvent_Currency_CoinEarned(award->Count(), CoinEarnedBy::Citizen, true);
  }
}

}  // namespace Ostrel
