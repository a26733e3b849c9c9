/*
 * Shows the bingo as its controller's status has it: the choice of a card, the card with its
 * quests, or the reward. Init() draws the first state and subscribes; from then on status and
 * quest events redraw the parts they touch. A choice passes through OnChooseTable() and
 * OnChosen(), and isChoosingComplete holds back the playing area until the choice has played out.
 * Under a tooltip or another window Freeze() puts a screenshot in place of the live meshes, and
 * Unfreeze() brings them back. Tutorial steps enter through SetTutorial(), which keeps the step
 * for the LeadTo methods.
 */
#include "city/quests/bingo/bingo_window.h"

#include "city/feature_windows/shop/shop_window.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_card_views.h"
#include "city/quests/bingo/bingo_panels.h"
#include "city/quests/bingo_shop/bingo_shop_bingo_window.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/widgets/ui_screen_shot_maker.h"
#include "city/windows/window_manager.h"
#include "core/graphics/meshes.h"
#include "core/resources/resources_manager_ext.h"
#include "merge/guide/guide_hand.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BingoWindow) {
  BASE(BaseWindow);
  FIELDS(TableObject, ActiveContainer, ChooseBingoTables, GetRewardObject, RewardButton, QuestsLayout,
         BingoHelpContainer, MiddlePositions, chestButton, waitingSpinner, rewardInfo, rulePanel, ruleTip,
         ruleAnim, fadeInAnim, chooseHideAnim, loader, skipAnim, heightOfChoice);
  OPERATIONS(OnShowRewards, OnTakeReward, JumpBlueprint);
}

// While a bingo shop is on, the window has that shop's prefab. The check for an open window and
// the tutorial steps ask here as well, so that all of them mean the same window.
std::string BingoWindow::CurrentPath() {
  const auto shop = BingoController::BingoShop();
  return shop ? BingoShopBingoWindow::GetPrefabPath(*shop) : std::string(PREFAB_PATH);
}

void BingoWindow::CreateAndShow() {
  if (!TheWindows().IsWindowInQueueOrOpen(CurrentPath())) TheWindows().AddWindowToQueue(CurrentPath());
}

// Slots without a middle position of their own get the window itself, so that OnQuestFinished()
// can index the list by the id of any card.
void BingoWindow::Init() {
  BaseWindow::Init();
  while (MiddlePositions.size() < questCards_.size()) MiddlePositions.push_back(Object());
  bingoController = TheProfile().BingoController;
  // Taken before UpdateView(), which may set the height for the choice of a card.
  // ShowPlayingArea() needs this size to go back to.
  size_ = RectTransform::Of(Object()).Size();
  UpdateView(true);
  bingoController->OnQuestStarted.Add(this, &BingoWindow::OnQuestStarted);
  bingoController->OnQuestFinished.Add(this, &BingoWindow::OnQuestFinished);
  // Cut off as soon as closing starts, so a late status does not redraw a window on its way out.
  bingoController->OnMainStatusChangedObservable()
      .Until(StartCloseObservable())
      .Subscribe(this, &BingoWindow::OnMainStatusChanged);
  ruleTip->OnClick.Add(this, [this] { ShowRules(true); });
  rulePanel->OnClick.Add(this, [this] { ShowRules(false); });
  rewardInfo->OnClick.Add(this, &BingoWindow::OnShowRewards);
  MarkQuestsViewed();
}

// --- What it shows

void BingoWindow::UpdateView(bool initTable) {
  using enum MainBingoStatus;
  // With initTable the table object is filled from the controller's table. After a choice it is
  // false, because OnChosen() has already put the chosen card in its place.
  const MainBingoStatus status = bingoController->MainBingoStatus();
  if (initTable) ActiveContainer->SetActive(false);
  GetRewardObject->SetActive(false);
  if (status == Playing || status == ReadyToReward || status == WatingReward) ShowPlayingArea(initTable);
  if (status == ReadyToReward || status == WatingReward) ShowAwardState();
  if (status == WatingReward) waitingSpinner->SetWaiting(true);
  // Opened in the middle of the wait, the window has no choice of its own to play out. Without
  // this flag OnMainStatusChanged() would ignore the Playing that follows.
  if (status == ChoosingWait) isChoosingComplete = true;
  if (status != Choosing) return;
  TableObject->Object().SetActive(false);
  ChooseBingoTables->Init(*this);
  RectTransform::Of(Object()).SetLength(Axis::Vertical, heightOfChoice);
}

void BingoWindow::ShowPlayingArea(bool initTable) {
  constexpr float untilRules = 1, seconds = 0.2f, untilItStands = 0.4f;
  ActiveContainer->SetActive(true);
  // Freeze() takes no picture before this time. It is longer than the 0.2 that the resizing takes.
  standsStillFrom = GameTime() + untilItStands;
  if (RectTransform& panel = RectTransform::Of(Object()); panel.Size() != size_)
    ResizeTo(panel, size_, seconds).OwnedBy(this);
  // Set by OnChosen() and cleared here, so the fade from the choice to the card plays once.
  if (std::exchange(hasAnim, false)) {
    chooseHideAnim->SetTrigger("FadeOut");
    fadeInAnim->SetTrigger("fadeIn");
  }
  // LeadThroughRules() looks at hasTutor again, because the step can end during the delay.
  if (hasTutor) InSeconds(untilRules, this, [this] { LeadThroughRules(); });
  if (initTable) TableObject->Init(*bingoController->Table);
  // Quest cards are built only while playing. In the two reward states the method stops here, and
  // ShowAwardState() takes over.
  if (bingoController->MainBingoStatus() != MainBingoStatus::Playing) return;
  // A repeated call would otherwise leave the old cards in the layout beside the new ones.
  RemoveQuestCards();
  for (const auto& slot : bingoController->SlotsController->Slots())
    questCards_[slot->Id] = BingoQuestObject::Create(*QuestsLayout, *slot, *this);
  TableObject->Refresh(*bingoController->Table);
}

// The references stay in the array and are tested before use, so calling this twice does no harm.
void BingoWindow::RemoveQuestCards() {
  for (const auto& card : questCards_)
    if (card) card->Object().DestroyNow();
}

void BingoWindow::ShowAwardState() {
  // Reached from UpdateView() and from a landing ball. The flag lets the animation start only
  // once.
  if (std::exchange(readyToRewardInited, true)) return;
  RemoveQuestCards();
  GetRewardObject->SetActive(true);
  ActiveContainer->Find<Animator>()->SetTrigger("ShowReward");
  TableObject->SetLineComplete(*bingoController->Table);
}

void BingoWindow::ShowRules(bool show) {
  rulePanel->Object().SetActive(show);
  // While the rules are up, a click on free space must not close the window beneath them.
  CloseOnClickFree = !show;
  if (show) ruleAnim->Play("Init");
}

// Held back while a tooltip that blocks the quests is up. CreateTooltip() calls this again when
// such a tooltip is destroyed.
void BingoWindow::MarkQuestsViewed() {
  if (blockingTooltips == 0) bingoController->SetQuestsViewed(true);
}

// --- What the bingo does meanwhile

void BingoWindow::OnMainStatusChanged(MainBingoStatus status) {
  using enum MainBingoStatus;
  // A Playing that arrives before the choice has played out is dropped here. OnChosen() makes up
  // for it by passing on the status once more.
  if (status == Playing && isChoosingComplete) UpdateView(!ChooseBingoTables->SelectedTable());
  if (status == ChoosingWait)
    ChooseBingoTables->CompleteObservable()
        .Until(StartCloseObservable())
        .Subscribe(this, &BingoWindow::OnChosen);
  if (status == Waiting || status == UpdatingData) Close();
  if (status != UpdatingData) return;
  // The window is closing, so the controller owns this subscription and the lambda holds only the
  // controller. The next change of status opens the window again.
  bingoController->OnMainStatusChangedObservable().First().Subscribe(
      bingoController, [bingo = bingoController] { bingo->ShowWindow(); });
}

void BingoWindow::OnChooseTable(Vestra::Callback<> callBackAnim) {
  // Stays on until OnChosen() takes it away.
  loader->SetActive(true);
  bingoController->GetNewTable(std::move(callBackAnim));
  CityAudioController::Instance->PlaySound(AudioClipType::BingoChoose);
}

void BingoWindow::OnChosen() {
  loader->SetActive(false);
  // Must be set before the call of OnMainStatusChanged() below, which ignores Playing without it.
  isChoosingComplete = true;
  hasAnim = !skipAnim;
  TableObject = ChooseBingoTables->SetTable(*bingoController->Table);
  OnMainStatusChanged(bingoController->MainBingoStatus());
}

void BingoWindow::OnQuestStarted(BingoQuest& quest) {
  Ref<BingoQuestObject>& card = questCards_.at(quest.Id);
  // The quest's id is also the index of its slot. A slot without a card, as in the reward state,
  // gets none.
  if (card) {
    card->Object().DestroyNow();
    card =
        BingoQuestObject::Create(*QuestsLayout, bingoController->SlotsController->GetSlot(quest.Id), *this);
  }
  OnRefresh();
  MarkQuestsViewed();
}

void BingoWindow::OnQuestFinished(BingoSlot& slot, int number, BingoTable&, BingoQuest& quest) {
  const Ref<BingoQuestObject> card = questCards_.at(slot.Id);
  // Without a card there is nowhere for the ball to start from.
  if (!card) return;
  // The cell and the reward wait for the ball to land, though the controller's table may already
  // be marked. The status is read at the landing, not when the quest finished.
  const Vestra::Callback<> onLanded(this, [this] {
    if (bingoController->MainBingoStatus() == MainBingoStatus::ReadyToReward) ShowAwardState();
    TableObject->Refresh(*bingoController->Table);
  });
  card->CreatAndPlayBall(number, Object(), TableObject->GetPos(number, quest.Letter), onLanded,
                         MiddlePositions[slot.Id]->Position());
}

// --- Under a hint or another window it is a still picture, and its meshes need no drawing

void BingoWindow::Freeze(Vestra::Callback<> next) {
  UIScreenShotMaker& camera = *UIController::Instance->UIScreenShotMaker;
  // One picture serves for everything that covers the window, so next can run at once.
  if (camera.HaveScreenshot()) return next();
  // What still fades would stay half faded.
  if (const double left = standsStillFrom - GameTime(); left > 0)
    return void(InSeconds(static_cast<float>(left), this, [this, next] { Freeze(next); }));
  // Runs when the picture is taken. Only images that were enabled are switched off and remembered,
  // so Unfreeze() does not light up one that was hidden for another reason. next() runs before the
  // last check because it may set currentTooltip, which that check reads.
  const auto still = [this, next] {
    for (const Ref<Vestra::CustomMeshImage>& image : Object().FindAllBelow<Vestra::CustomMeshImage>()) {
      if (!image->IsEnabled()) continue;
      image->SetEnabled(false);
      disabledMeshImages.push_back(image);
    }
    next();
    if (!isWindowDown && !currentTooltip) Unfreeze();  // what covered it has gone already
  };
  camera.DoScreenshot(Object(), BingoHelpContainer->SiblingIndex())->AddCompleted(this, still);
}

void BingoWindow::Unfreeze() {
  UIController::Instance->UIScreenShotMaker->DestroyScreenshot();
  // The list is emptied as it is read, so a second call finds nothing to enable. An image may have
  // been destroyed meanwhile, such as one on a replaced quest card.
  for (const auto& image : std::exchange(disabledMeshImages, {}))
    if (image) image->SetEnabled(true);
}

void BingoWindow::WindowComeDown() {
  // Set before Freeze(), whose last check would otherwise take the window for uncovered and undo
  // the freeze.
  isWindowDown = true;
  Freeze();
}

void BingoWindow::WindowComeOnTop() {
  // Set first, so that a picture still in the making finds the window uncovered when it is done,
  // and thaws it again.
  isWindowDown = false;
  Unfreeze();
}

// --- Its buttons

void BingoWindow::CreateTooltip(std::function<Ref<TooltipPanel>()> make, bool blocksQuestsView, Keep keep) {
  // make() runs only after the freeze, so the tooltip does not get into the picture behind it.
  Freeze({this, [=, this] {
            BingoHelpContainer->MoveLast();
            const Ref<TooltipPanel> tooltip = make();
            // Nothing is counted or remembered for a tooltip that was not made.
            if (!tooltip) return;
            tooltip->Object().SetParent(&*BingoHelpContainer, keep);
            currentTooltip = tooltip;
            // Adds 1 or 0. It is a count and not a flag because one tooltip can open before
            // another has gone.
            blockingTooltips += blocksQuestsView;
            tooltip->OnDestroyed.Add(this, [this, blocksQuestsView, closed = tooltip.Get()] {
              blockingTooltips -= blocksQuestsView;
              MarkQuestsViewed();
              // If a newer tooltip has taken over, the picture stays for that one. It stays too
              // while another window covers this one. The pointer is only compared, never
              // followed.
              if (currentTooltip && currentTooltip != closed) return;
              currentTooltip = nullptr;
              if (!isWindowDown) Unfreeze();
            });
          }});
}

TooltipPanel& BingoWindow::CreateRewardsTooltip(SceneObject& parent) {
  return *ResourcesManagerExt::InstantiatePrefab<BingoRewardHelpPanel>(*ResourcesManager::Instance,
                                                                       BingoRewardHelpPanel::PATH, &parent);
}

void BingoWindow::OnShowRewards() {
  if (bingoController->MainBingoStatus() != MainBingoStatus::Playing) return;
  // Switched off right away and not in make(), which may have to wait for the screenshot. It comes
  // back when the tooltip is destroyed.
  CloseOnClickFree = false;
  const auto make = [this] {
    TooltipPanel& rewards = CreateRewardsTooltip(*BingoHelpContainer);
    rewards.Init({RewardButton->Object(), chestButton->Object()});
    rewards.OnDestroyed.Add(this, [this] { CloseOnClickFree = true; });
    return Ref(rewards);
  };
  CreateTooltip(make, true, Keep::Local);
}

void BingoWindow::OnTakeReward() {
  CityAudioController::Instance->PlaySound(AudioClipType::AwardButtonClick);
  // UpdateView() sets the same spinner for a window that opens while the reward is still awaited.
  waitingSpinner->SetWaiting(true);
  bingoController->TakeReward();
}

void BingoWindow::JumpBlueprint() {
  TheWindows().OpenWindowOnTop(ShopWindow::PREFAB_PATH, ShopPage::wonders, true);
}

// --- Tutorials. What listens for a step ends with that step.

void BingoWindow::SetTutorial(WindowedTutorialStep& step, int, TutorialStepInfo alternative) {
  // Stored first, as the LeadTo methods work on it.
  tutorialStep = step;
  if (alternative == TutorialStepInfo::bingoRewardQuest) LeadToQuestReward();
  if (alternative == TutorialStepInfo::bingoShowReward) LeadToRewards();
  if (alternative == TutorialStepInfo::bingoShowChooseCard) LeadToChoice();
  // Only a flag: the rules follow one second after the playing area is shown, and not while a card
  // is still being chosen.
  if (alternative == TutorialStepInfo::bingoShowRule) hasTutor = true;
}

void BingoWindow::UnSetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo alternative) {
  tutorialStep = nullptr;
  // Keeps a delayed LeadThroughRules() from going on without a step.
  hasTutor = false;
  BaseWindow::UnSetTutorial(step, id, alternative);
}

// Unlocks this one button and lets its click finish the step. The step is captured itself, since
// tutorialStep may be null or another one by the time of the click.
void BingoWindow::FinishStepOn(Button& button) {
  tutorialStep->UnlockChildren({button.Object()});
  button.OnClick.Add(tutorialStep, [step = tutorialStep] { step->Finish(); });
}

void BingoWindow::LeadToQuestReward() {
  const auto ready = std::ranges::find_if(questCards_, [](const auto& card) {
    return card && card->Quest() && card->Quest()->State == RandomQuestsState::Completed;
  });
  // With no completed quest on a card there is no button to point at, so the step ends.
  if (ready == questCards_.end()) return tutorialStep->AssertAndEnd("");
  FinishStepOn(*(*ready)->RewardButton);
  tutorialStep->CreateHole().SetTo(*(*ready)->RewardButton, {.side = 90, .canPass = tutorialStep->CanPass});
}

void BingoWindow::LeadToRewards() {
  // Nobody could go on from a step whose button is not there.
  if (!rewardInfo->Object().IsActive()) return tutorialStep->Finish();
  Vestra::GuideHandClick::Spawn(
      rewardInfo->Object(),
      {.offset = {-50, -30}, .moveTo = Vector2(-200, -110), .angle = 15, .isFlip = true});
  // The hand is spawned apart from the step, so the click that finishes the step has to remove it
  // as well.
  rewardInfo->OnClick.Add(tutorialStep, [] { Vestra::GuideHandClick::Despawn(); });
  FinishStepOn(*rewardInfo);
}

void BingoWindow::LeadToChoice() {
  if (bingoController->MainBingoStatus() != MainBingoStatus::Choosing)
    return tutorialStep->AssertAndEnd("bingoController.MainBingoStatus != MainBingoStatus.Choosing");
  const Ostrel::ChooseBingoTables& cards = *ChooseBingoTables;
  tutorialStep->UnlockChildren({cards.Left->Object(), cards.Right->Object(), cards.Center->Object()});
  bingoController->OnMainStatusChanged.Add(tutorialStep, [window = Ref(*this)](MainBingoStatus status) {
    // Either status means that a card has been chosen. Other changes leave the step waiting.
    if (status != MainBingoStatus::ChoosingWait && status != MainBingoStatus::Playing) return;
    window->UnlockAll();
    window->tutorialStep->Finish();
  });
}

void BingoWindow::LeadThroughRules() {
  // The step may have been unset during the delay. tutorialStep is null then, and FinishStepOn()
  // would follow it.
  if (!hasTutor) return;
  ShowRules(true);
  UnlockAll();
  // Init() has its own listener on this panel, so one click both hides the rules and finishes the
  // step.
  FinishStepOn(*rulePanel);
}

}  // namespace Ostrel
