/*
 * Runs the window of an event whose stages are filled by citizens' quests, along with its time-out
 * panel, rules, building buttons and contest tab. FillQuests wires the parts together, and after
 * that slot ids from the quest manager refresh single rows while progress changes refresh the
 * counter and the leaderboard. The leaderboard comes later from a fetch, and its tab shows a
 * loader until then. The panels share the chain promotion, and the rules read the window's tabs
 * flag in their Init, so ShowTabs has to run before it.
 */
#include "city/quests/events/citizens/citizen_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/info_panels.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/events/promotion_hints.h"
#include "city/social/leaderboards/leaderboard_views.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "core/results/request_result.h"
#include "core/time/time_formatter.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/quest_events.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ActionPanel) {
  BASE(Component);
  FIELDS(showOrderboardButton, showCraftButton, showQuestsButton);
}

void ActionPanel::Init(CitizenQuestPromotionWindow& window, Promotion& promotion) {
  showQuestsButton->OnClick.Add(window, &CitizenQuestPromotionWindow::ShowQuestsPanel);
  // The cast gives null for an event that is not a craft chain. The id is then 0 and the two
  // building buttons get no handler, while the quests button still works.
  const auto* chain = dynamic_cast<const CraftChainPromotion*>(&promotion);
  for (const auto& [button, type] :
       {std::pair(showOrderboardButton, BuildingType::Orderboard), {showCraftButton, BuildingType::Craft}}) {
    // GetEntityId also answers 0 when the chain has no building of that type, so one test covers
    // both cases. The id is copied into the handler because it must outlive this loop.
    if (const int id = chain ? chain->GetEntityId(type) : 0; id > 0)
      button->OnClick.Add(this, [id] { TheTutorials().StartShowBuilding(id); });
  }
}

// --- The time is up

DESCRIBE(CitizenQuestTimeoutPanel) {
  BASE(Component);
  FIELDS(description, itemText, restartTime, timeText, restartButtonText, prolongButtonText,
         prolongButtonCost, itemIcon, prolongation, restartButton, prolongButton);
}

void CitizenQuestTimeoutPanel::Init(RandomQuestPromotion& event) {
  // The handlers below and Show read this field, so it is set before the subscription that may
  // call them.
  promotion = event;
  restartButton->OnClick.Add(this, [this] {
    promotion->Restart();
    OnRestarted();
  });
  prolongButton->OnClick.Add(this, [this] { promotion->Prolong(); });
  // It stays for one who cannot pay.
  promotion->IsTimeOutObservable().Subscribe(this, [this](bool isOut) {
    // The panel follows the time-out state in both directions: a prolonged or restarted stage
    // hides it when the state turns false. The texts are filled on the way in, so they show the
    // costs and holdings of that moment.
    Object().SetActive(isOut);
    if (isOut) Show();
  });
}

static std::string AddedTime(TimeSpan time) { return WithSign("+", TimeFormatter::StaticTimeToString(time)); }

void CitizenQuestTimeoutPanel::Show() {
  description->SetText(Localization::Loc("#MOBILE_UFO_TIMES_UP"));
  restartTime->SetText(AddedTime(promotion->RestartTime()));
  timeText->SetText(AddedTime(promotion->ProlongTime));
  restartButtonText->SetText(Localization::Loc("#RESTART"));
  prolongButtonText->SetText(Localization::Loc("#PROLONG"));
  prolongButtonCost->SetText(std::to_string(promotion->ProlongCostSuperbacks));

  // A restart may take items away. When it takes none, the count, the icon and the offer to
  // prolong are all hidden, and the item list must not be read because front() needs an element.
  const bool costsItems = !promotion->RemoveItemsAtRestart.empty();
  SetShown(*itemText, costsItems);
  SetShown(*itemIcon, costsItems);
  prolongation->SetActive(costsItems);
  if (!costsItems) return;
  // What earlier stages took is paid for: only what he holds can be lost.
  const int id = promotion->RemoveItemsAtRestart.front(), lost = TheInventory().GetItemCount(id);
  // With 3 of the item in the inventory the text reads "-3" and the offer stays. With none it
  // reads "0" and the offer is withdrawn, though restarting remains possible.
  prolongation->SetActive(lost > 0);
  itemText->SetText(std::to_string(-lost));
  IconsManager::Instance->SetItemIconToImage(*itemIcon, id);
}

// --- The tab of the contest

DESCRIBE(LeaderboardTab::Content) { FIELDS(container, rankLabel, higherRankContainer, lowerRankContainer); }

DESCRIBE(LeaderboardTab) {
  BASE(ToggleHider);
  FIELDS(loaderContainer, disabledButton, lockContainer, contentList);
}

// A disabled tab swaps its toggle for a separate button, so that a tap on the locked tab can still
// answer with a hint.
void LeaderboardTab::Init(CitizenQuestPromotionWindow& window, bool isEnabled) {
  lockContainer->SetActive(!isEnabled);
  SetShown(*disabledButton, !isEnabled);
  for (const Content& content : contentList) content.container->SetActive(isEnabled);
  Toggle->SetEnabled(isEnabled);
  disabledButton->OnClick.Add(
      this, [this, window = Ref(window)] { window->ShowLeaderboardLockedHint(*disabledButton); });
}

// A null leaderboard means that it is still being fetched: the loader takes the place of the
// contents and the toggle cannot be used. Every content in the list gets the same rank and arrows.
void LeaderboardTab::UpdateTab(RandomQuestChainPromotion& promotion, const GroupLeaderboard* leaderboard) {
  Toggle->SetInteractable(leaderboard);
  loaderContainer->SetActive(!leaderboard);
  for (const Content& content : contentList) content.container->SetActive(leaderboard);
  if (!leaderboard) return;
  const int rank = leaderboard->GetRankByPlayerId(TheProfile().PlayerId.value_or(0));
  // Without a remembered rank the current one stands in, so neither arrow shows. A smaller number
  // is a better rank: going from 8 to 5 makes before > rank and shows the higher mark, going from
  // 5 to 8 shows the lower one.
  const int before = promotion.LastRankViewed().value_or(rank);
  for (const Content& content : contentList) {
    content.rankLabel->SetText(std::to_string(rank));
    content.lowerRankContainer->SetActive(before < rank);
    content.higherRankContainer->SetActive(before > rank);
  }
  // Stored after the comparison, or the arrows could never appear. A second update with the same
  // rank therefore hides both.
  promotion.SetLastRankViewed(rank);
}

// --- The rules

DESCRIBE(CitizenQuestRules) {
  BASE(EventRules);
  FIELDS(rulesTextField, questAnimator, progresAnimator, completeButton, progresSource, progresContainer,
         stepsContainer, listController, locKeys);
}

void CitizenQuestRules::Init(const CitizenQuestPromotionWindow& window) {
  // The steps move aside by the tabs' offset when tabs are present. The shift is added to the
  // current position, so each further call would move them again.
  if (window.TabsEnabled() && stepsContainer)
    stepsContainer->SetLocalPosition(stepsContainer->LocalPosition() + Vector3{window.TabsOffset(), 0, 0});
  completeButton->OnClick.Add(this, &CitizenQuestRules::Close);
}

void CitizenQuestRules::Show() {
  // The rules show a copy of the progress bar, so their animations leave the real one alone. Close
  // destroys the copy, which keeps copies from piling up when the rules are opened again.
  Utils::CopyTo(RectTransform::Of(*progresSource), *progresContainer);
  Object().SetActive(true);
  // Set before SetStep so that the index is seen as unchanged and no step animation is triggered
  // on opening.
  currentStepIndex = 0;
  SetStep(0);
}

void CitizenQuestRules::SetProgressIcon(const Ptr<Sprite>& icon) {
  // The copied bar exists while the rules are open. An icon that loads earlier goes to the real
  // bar and is copied along with it by Show.
  if (IsOpen()) IconsManager::FindSpinnerAndSetIcon(*progresContainer, icon);
}

void CitizenQuestRules::NextStep() {
  // Stops at the last step: from 0 the test is 1 < 2 and the step is made, from 1 it is 2 < 2 and
  // nothing happens.
  if (currentStepIndex + 1 < STEPS_COUNT) EventRules::NextStep();
}

// Step 0 shows the next button alone, step 1 the back and complete buttons. The index must have an
// entry in locKeys, since at() throws otherwise.
void CitizenQuestRules::SetStep(int index) {
  const bool isLast = index + 1 == STEPS_COUNT;
  SetShown(*nextButton, !isLast);
  SetShown(*completeButton, isLast);
  SetShown(*backButton, index > 0);
  rulesTextField->SetText(Localization::Loc(locKeys.at(index)));
  // The direction comes from comparing with the old index, so currentStepIndex may be updated only
  // after this.
  if (index != currentStepIndex)
    questAnimator->SetTrigger(index > currentStepIndex ? "nextStep" : "prevStep");
  progresAnimator->SetFlag("close", !isLast);
  currentStepIndex = index;
}

void CitizenQuestRules::Close() {
  listController.Clear();
  Utils::DestroyAllChildren(*progresContainer);
  Object().SetActive(false);
  OnClosed();
  Vestra::AnalyticsController::LogEvent_Tutorial_Finish("citizen_quest_tutorial");
}

// --- The window

DESCRIBE(CitizenQuestPromotionWindow) {
  BASE(EventWindow);
  FIELDS(stageAwardViews, progressItemIcon, listItemPrefab, listController, buildingTip, tipPrefab, tipLayout,
         rules, questsPanel, actionPanel, timeoutPanel);
  FIELDS(tabsOffset, tabsPanel, questsTab, leaderboardHintPrefab, leaderboardLockedHintPrefab,
         leaderboardHintLayout, leaderboardPanel, leaderboardTab);
  OPERATIONS(JumpToBlueprint);
}

RandomQuestChainPromotion& CitizenQuestPromotionWindow::Chain() const {
  return promotion->As<RandomQuestChainPromotion>();
}

// Order matters here: ShowTabs sets the flag that the rules' Init reads for its offset. The join
// event is bound to ShowTabs too, so a player who gets a group while the window is open sees the
// contest tab unlock.
void CitizenQuestPromotionWindow::FillQuests(bool hasJustStarted) {
  RandomQuestChainPromotion& chain = Chain();
  if (actionPanel) actionPanel->Init(*this, chain);
  questsPanel->SetActive(true);
  SetShown(*leaderboardPanel, false);
  ShowTabs();
  chain.OnGroupJoined.Add(this, &CitizenQuestPromotionWindow::ShowTabs);

  // The callback passes the finished sprite on to the rules, whose copied bar would otherwise keep
  // the icon it had when it was copied.
  IconsManager::Instance->SetItemIconToImage(
      *progressItemIcon, chain.NeedResource->ItemId,
      {this, [this] { rules->SetProgressIcon(progressItemIcon->GetSprite()); }});
  // The counter runs along with the views, so at stage 2 the third view is active and the others
  // are off.
  for (int stage = 0; const auto& view : stageAwardViews) view->SetActive(stage++ == chain.Stage);
  if (buildingTip) buildingTip->OnClick.Add(this, &CitizenQuestPromotionWindow::ShowBuildHint);
  if (hasJustStarted || HasNewsInSlots()) ShowQuestsPanel();
  listController.Init(*this, chain, *listItemPrefab);
  FollowSlots();
  // An event that cannot be prolonged leaves the panel without its handlers and its time-out
  // subscription.
  if (chain.CanProlongOnTimeout()) timeoutPanel->Init(chain);
  timeoutPanel->OnRestarted.Add(this, &CitizenQuestPromotionWindow::OnProgressChanged);
  rules->Init(*this);
  // The animations of the rules may have hidden them.
  rules->OnClosed.Add(this, [this] { listController.SetActive(true); });
}

bool CitizenQuestPromotionWindow::HasNewsInSlots() const {
  const RandomQuestManager& quests = *Chain().QuestManager;
  // A slot without a quest counts as news too, as does a quest with progress that the player has
  // not looked at. One such slot is enough to bring the quests tab to the front.
  return std::ranges::any_of(quests.Slots(), [&](const auto& slot) {
    return !slot->Quest || quests.IsQuestProgressUnviewed(*slot->Quest);
  });
}

void CitizenQuestPromotionWindow::FollowSlots() {
  RandomQuestManager& quests = *Chain().QuestManager;
  const auto slotOf = [](const QuestEventData& ended) { return ended.Slot->Id; };
  // Started, finished and dropped quests and freed slots are all reduced to a slot id, so one
  // handler can redraw just that row. The stream ends when the window starts to close, before its
  // rows go away.
  Merge(quests.QuestStartedObservable().Map([](const auto& quest) { return quest->SlotId; }),
        quests.QuestFinishedObservable().Map(slotOf), quests.QuestDroppedObservable().Map(slotOf),
        quests.FreeSlotObservable())
      .Until(StartCloseObservable())
      .Subscribe(this, [this](int slotId) {
        listController.Refresh(slotId);
        // The rules keep their own rows, filled by OpenRules and cleared by Close, so they are
        // refreshed only while open.
        if (rules->IsOpen()) rules->listController.Refresh(slotId);
      });
}

void CitizenQuestPromotionWindow::OnProgressChanged() {
  EventWindow::OnProgressChanged();
  // There is no leaderboard before the fetch completes. Its Refreshed event leads back to
  // UpdateLeaderboardTab.
  if (leaderboard) leaderboard->Refresh();
  // With 3 of 10 collected the text is "3/10", the 3 in yellow.
  progressText->SetText(
      Format("<color=yellow>{}</color>/{}", Chain().GetHaveResource(), Chain().GetNeedResource()));
}

void CitizenQuestPromotionWindow::OpenRules() {
  // The quests tab comes first because the rules explain what is on it.
  ShowQuestsPanel();
  rules->Show();
  rules->listController.Init(*this, Chain(), *listItemPrefab);
}

void CitizenQuestPromotionWindow::ShowQuestsPanel() { questsTab->SetOn(true); }

// Of the last building that the last stage gives.
void CitizenQuestPromotionWindow::ShowBuildHint() {
  for (const Ptr<Resource>& award :
       AwardsOfStage(Chain(), std::ssize(promotion->Awards) - 1) | std::views::reverse) {
    const auto* item = dynamic_cast<const ItemResource*>(award.Get());
    // Awards are walked from the end, skipping those that are no items or do not stand for an
    // entity. The first match returns, and with no match no tip appears.
    if (!item || !item->IsEntityResource()) continue;
    const Ptr<EntityData> building =
        TheDataBase().GetEntityData(std::optional<int>(item->Data()->EntityId).value());
    return Instantiate(*tipPrefab, &*tipLayout).Find<DropTooltip>()->Init(*building, {giftView->Object()});
  }
}

void CitizenQuestPromotionWindow::JumpToBlueprint() {
  Close();
  WindowManager->OpenWindowOnTop(ShopWindow::PREFAB_PATH, ShopPage::wonders, true);
}

// --- The contest

void CitizenQuestPromotionWindow::ShowTabs() {
  const std::optional<int> group = Chain().GroupId;
  // Tabs are useful when there is a contest group or a panel of buildings. With the panel alone
  // the leaderboard tab is shown locked, and no fetch is made.
  tabsEnabled_ = group || actionPanel;
  tabsPanel->SetActive(tabsEnabled_);
  leaderboardTab->Init(*this, group.has_value());
  if (group) FindLeaderboard(*group);
}

void CitizenQuestPromotionWindow::FindLeaderboard(int groupId) {
  // Dropping the old board first puts the tab back into its loading state until the answer comes.
  leaderboard = nullptr;
  UpdateLeaderboardTab();
  TheProfile().LeaderboardsController->Fetch(groupId)->AddCompleted(
      this, &CitizenQuestPromotionWindow::OnLeaderboardFetched);
}

void CitizenQuestPromotionWindow::OnLeaderboardFetched(const Ptr<GroupLeaderboard>& board) {
  leaderboard = board;
  board->Refreshed.Add(this, &CitizenQuestPromotionWindow::UpdateLeaderboardTab);
  // The tab is updated by hand here, since Refreshed reports later changes and not this first
  // arrival.
  UpdateLeaderboardTab();
  leaderboardPanel->Init(*board);
  // The hint is shown once, as the viewed flag is set before it opens. When the award timer has
  // stopped the flag stays unset.
  if (Chain().LeaderboardTabViewed() || !board->AwardTimer->IsActive()) return;  // it may be over by now
  Chain().SetLeaderboardTabViewed(true);
  ShowLeaderboardHint();
}

void CitizenQuestPromotionWindow::UpdateLeaderboardTab() {
  leaderboardTab->UpdateTab(Chain(), leaderboard.Get());
}

void CitizenQuestPromotionWindow::ShowLeaderboardHint() {
  const Ref<TooltipPanel> hint =
      Instantiate(*leaderboardHintPrefab, &*leaderboardHintLayout).Find<TooltipPanel>();
  hint->Init(TooltipPanel::OpenButtons());
  // The button in the hint does the same as a tap on the tab, then removes the hint.
  hint->Object().FindBelow<Button>()->OnClick.Add(this, [this, hint] {
    leaderboardTab->Toggle->SetOn(true);
    hint->Close();
  });
}

void CitizenQuestPromotionWindow::ShowLeaderboardLockedHint(Button& button) {
  Instantiate(*leaderboardLockedHintPrefab, &*leaderboardHintLayout)
      .Find<TooltipPanel>()
      ->Init(TooltipPanel::OpenButtons{button.Object()});
}

}  // namespace Ostrel
