/*
 * Fills the two pages of the pass card window and keeps them up to date. A page is switched by its
 * toggle, and the one turned on is stored as the latest. The quest page keeps its own list of
 * slots, from which the recycling list draws rows on demand; events of the promotion, the quests
 * and the inventory refresh it. The awards page builds a row for each level once and then only
 * scrolls. Init comes before any other call, as it sets the promotion they read.
 */
#include "city/offer_windows/pass_card/pass_card_tabs.h"

#include <algorithm>

#include "city/economy/inventory.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/offer_windows/pass_card/pass_card_items.h"
#include "city/profile/profile_controller.h"
#include "city/quests/slots/random_quest_manager.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "core/widgets/lists/smooth_scroller.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(QuestPasscardPromotionWindowTab) {
  BASE(Component);
  FIELDS(tab, type);
}

void QuestPasscardPromotionWindowTab::Init(QuestPassCardPromotion& pass) {
  promotion = pass;
  // The toggle reports changes only, so the first state is taken from it by hand.
  Object().SetActive(IsCurrent());
  tab->OnValueChanged.Add(this, [this](bool isOn) {
    Object().SetActive(isOn);
    // The page being left hears of the change too; only the one opened plays the sound and is
    // stored.
    if (!isOn) return;
    CityAudioController::Instance->PlaySound(AudioClipType::QuestListSwitchQuest);
    promotion->SetLastestTab(type);
  });
}

// Goes through the toggle, so that the listener set in Init does the switching.
void QuestPasscardPromotionWindowTab::Show() { tab->SetOn(true); }

bool QuestPasscardPromotionWindowTab::IsCurrent() const { return tab->IsOn(); }

// --- A quest

DESCRIBE(PassCardQuestElement) {
  BASE(ExerciseView);
  FIELDS(questView, loadImage, hintButton, awardImg, icon, awardText, countField, descText, skipButton,
         reachObjs, buttonLayoutCanvasGroup);
  OPERATIONS(ShowHint);
}

void PassCardQuestElement::OnWake() { skipButton->Init(*this); }

void PassCardQuestElement::Init(QuestPassCardPromotion& pass, const Slot& slot) {
  promotion = pass;
  questView->SetActive(slot.IsActive());
  loadImage->SetActive(!slot.IsActive());
  // Rows are used again for other slots. A waiting slot has no quest to read, so the row lets go
  // of its former one and stops here.
  if (!slot.IsActive()) return Reset();

  const Ptr<Resource> points = pass.GetProgressAward(*slot.Quest).at(0);
  IconsManager::Instance->SetResourceToIcon(*awardImg, *points);
  awardText->SetText(Format("+{}", points->Count()));
  // Just the first exercise is shown and followed; further ones are logged and left out.
  if (slot.Quest->Exercises.size() > 1) LogError("[PassCard Quest]: exercises > 1");
  Bind(*slot.Quest->Exercises.at(0));
  // Tied to the binding that Bind has set up, so they end with it and do not pile up as the row
  // changes quests.
  for (Event<>* claim : {&pass.OnStartGettingAward, &pass.OnCompleteGettingAward})
    claim->Add(binding, [row = Ref(*this)] { row->UpdateButtonsLayoutState(); });
  Log("[PassCard] subscribe PassCard Quest Element");
}

void PassCardQuestElement::OnReset() { Log("[PassCard] unSubscribe PassCard Quest Element"); }

void PassCardQuestElement::UpdateData() {
  const ExerciseDescription& task = *exercise->Description;
  descText->SetText(task.GetDescriptionText());
  IconsManager::Instance->SetIconByExerciseDescription(*icon, task);
  countField->Object().SetActive(task.Value.has_value());
  // Ready means not finished yet but able to be handed in. A finished exercise shows neither the
  // button nor the marks.
  const bool isOpen = !exercise->IsFinished(), isReady = isOpen && exercise->CanRemove();
  UseButton->Object().SetActive(isReady);
  for (const auto& mark : reachObjs) mark->SetActive(isReady);
  hintButton->SetActive(isOpen && task.GetActionHintText());
  UpdateButtonsLayoutState();
  UpdateCount();
}

// The price of skipping falls with every unit that is no longer missing.
void PassCardQuestElement::UpdateCount() {
  countField->SetText(CountText(*exercise));
  // Nothing is left to pay for once the exercise is finished or can be handed in, so the skip
  // button goes.
  const auto cost = exercise->IsFinished() || exercise->CanRemove() ? std::nullopt : exercise->SkipCost();
  skipButton->Object().SetActive(cost.has_value());
  if (cost) skipButton->UpdatePrice(*cost, exercise->DisableBoosterSkip());
}

void PassCardQuestElement::UpdateButtonsLayoutState() {
  // No button of the row reacts while an award is being claimed; the end of the claim calls this
  // again.
  buttonLayoutCanvasGroup->SetInteractable(!promotion->GettingAward);
}

void PassCardQuestElement::ShowHint() {
  // Calls the hint text without a test, which holds because UpdateData hides the button when there
  // is none.
  HintPanel::CreateExerciseHint(*hintButton, exercise->Description->GetActionHintText()());
}

void PassCardQuestElement::Skip(std::optional<int> boosterId) {
  using namespace Vestra::AnalyticsController;
  // Only a skip that has come about has cost anything.
  const Ref<Tie> report =
      exercise->OnSkip.Add(binding, [item = exercise->AnaliticsItemId()](OnSkipEventArgs skip) {
        // A skip that cost no jewels is not reported.
        if (skip.SkipCost >= 1)
          LogEvent_Currency_JewelSpent(skip.SkipCost, std::to_string(item), JewelSpent::PassCardBuyExercise);
      });
  // An earlier try may have come to nothing and still be listening. Left in place, it would report
  // the next skip a second time.
  if (const auto earlier = std::exchange(skipReport, report)) earlier->Cut();
  // Started after the listener is in place, so that a skip that comes about at once is reported
  // too.
  FollowSkip(*binding, exercise->ObserveSkip(boosterId));
}

// --- The quests

DESCRIBE(PasscardQuestPanel) {
  BASE(QuestPasscardPromotionWindowTab);
  FIELDS(_scroller, _listItemCellView, intervalTimer, levelMaxLabel, timePanel, questContainer, _normalPass,
         _premiumLockPass, _premiumUnLockPass);
}

void PasscardQuestPanel::Init(QuestPassCardPromotion& pass) {
  // Comes first, since NextLevel reads the promotion it sets.
  QuestPasscardPromotionWindowTab::Init(pass);
  _normalPass->Init(pass, pass.LevelCount(), false);
  _premiumLockPass->Init(pass, pass.LevelCount(), true);
  // The exchange gives false for the first item and true from the second on, so the list must hold
  // the common award first.
  for (bool isExtra = false; const auto& award : _premiumUnLockPass)
    award->Init(pass, NextLevel(), std::exchange(isExtra, true));
  _scroller->SetSource(*this);

  AddOpenSlots();
  // The share done: 3 of 4 gives 0.75 and comes before 1 of 5 with 0.2. A finished quest counts as
  // 1, and a slot without a quest as -1, which puts it last.
  const auto progressOf = [](const SlotPtr& slot) {
    if (!slot->Quest) return -1.0f;
    const Exercise& task = *slot->Quest->Exercises.at(0);
    return task.IsFinished() ? 1
                             : static_cast<float>(task.GetStrictCount()) / static_cast<float>(task.Need());
  };
  // Sorted once, when the page is set up, so rows do not change places while the player looks at
  // them. Equal ones keep the order of the slots.
  std::ranges::stable_sort(_questSlots, std::ranges::greater(), progressOf);

  pass.OnRefreshTimer.Add(this, &PasscardQuestPanel::UpdateProgress);
  // Stands before the Reload below, which must already find the new slot in the list.
  pass.OnSlotCountChanged.Add(this, &PasscardQuestPanel::AddOpenSlots);
  pass.OnSlotCountChanged.Add(this, &PasscardQuestPanel::Reload);
  pass.QuestManager->OnQuestStarted.Add(this, &PasscardQuestPanel::Reload);
  pass.QuestManager->OnQuestFinished.Add(this, [this](const QuestEventData& finished) {
    // AddOpenSlots only ever adds, so a finished slot has to be taken out here.
    std::erase(_questSlots, finished.Slot);
    Reload();
  });
  TheInventory().OnItemCountChanged.Add(this, &PasscardQuestPanel::UpdateProgress);
  Reload();
}

// Its rows let their quests go while it is hidden.
void PasscardQuestPanel::OnEnable() {
  // The page can be enabled before Init has given it a promotion.
  if (promotion) Reload();
}

void PasscardQuestPanel::AddOpenSlots() {
  for (const SlotPtr& slot : promotion->QuestManager->Slots()) {
    // Runs again at each change of the slot count, so slots already listed are passed over and
    // keep their place.
    if (!slot->IsResting() && std::ranges::count(_questSlots, slot) == 0) _questSlots.push_back(slot);
  }
}

void PasscardQuestPanel::Reload() {
  // Must come first: it switches the quest container, which the next line asks about. The list
  // then reloads at its present position.
  UpdateProgress();
  if (questContainer->IsActive()) _scroller->ReloadData(_scroller->NormalizedScrollPosition());
}

int PasscardQuestPanel::NextLevel() const {
  // Level 0 gives 1 and level 5 gives 6. With 30 levels, level 30 is held at 29 and gives 30, so
  // the last award stays shown. At least one level is needed.
  return std::clamp(promotion->GetPassCardLevel(), 0, promotion->LevelCount() - 1) + 1;
}

void PasscardQuestPanel::UpdateProgress() {
  for (const auto& award : _premiumUnLockPass) award->ShowLevel(NextLevel());
  const bool isFull = promotion->LevelIsFull();
  levelMaxLabel->SetActive(isFull);
  questContainer->SetActive(!isFull);
  // The wait is shown only when there is no quest to do and a level still to reach.
  timePanel->SetActive(!isFull && _questSlots.empty() && promotion->IntervalTimer);
  if (promotion->IntervalTimer) intervalTimer->SetTimer(*promotion->IntervalTimer);
}

float PasscardQuestPanel::GetCellViewSize(RecyclingList&, int) {
  // Read off the prefab, so the rows are all of one height.
  return RectTransform::Of(_listItemCellView->Object()).SizeDelta().y;
}

ListCell& PasscardQuestPanel::GetCellView(RecyclingList& list, int row) {
  ListCell& cell = list.TakeCell(*_listItemCellView);
  // The row is an index into _questSlots as last counted, so whoever changes that list has to call
  // Reload.
  cell.Object().Find<PassCardQuestElement>()->Init(*promotion, *_questSlots[row]);
  return cell;
}

// --- The awards

DESCRIBE(PasscardAwardPanel) {
  BASE(QuestPasscardPromotionWindowTab);
  FIELDS(itemPrefab, LastReward, scrollRect, duration);
}

void PasscardAwardPanel::Init(QuestPassCardPromotion& pass) {
  QuestPasscardPromotionWindowTab::Init(pass);
  // Levels count from 1 and views from 0, so level n is at n - 1. With 30 levels, 29 rows use the
  // common prefab and the last has its own.
  for (int level = 1; level <= pass.LevelCount(); ++level) {
    const auto& prefab = level < pass.LevelCount() ? itemPrefab : LastReward;
    views.emplace_back(Instantiate(*prefab, &scrollRect->Content()->Object()))->Init(pass, level);
  }
  scrollController = TwoDirectionsSmoothScroller::Create(*scrollRect, duration, Axis::Vertical);
}

// The last level is seen below the one before it.
int PasscardAwardPanel::CurrentRow() const {
  // With 30 levels, level 0 and level 1 give row 0, level 12 gives 11 and level 30 gives 28.
  return std::max(0, std::min(promotion->GetPassCardLevel(), promotion->LevelCount() - 1) - 1);
}

void PasscardAwardPanel::ScrolltoCurrentLevel(bool toTop, Vestra::Callback<> done) {
  // Rows of a page that has just been shown may not be laid out yet, and the scroller needs their
  // places.
  RebuildLayout();
  // The callback belongs to the scroll to the current level; on the way to the top it is not
  // called.
  if (toTop) return scrollController->SmoothScrollToTop();
  scrollController->SmoothScrollTo(CurrentRow(), std::move(done));
}

// Jumps there without the movement of ScrolltoCurrentLevel.
void PasscardAwardPanel::SetScrollerToIndex() {
  RebuildLayout();
  scrollController->ScrollToPosition(CurrentRow());
}

bool PasscardAwardPanel::IsScrolling() const { return scrollController->IsScrolling(); }

Task<> PasscardAwardPanel::ShowAwardTutorialScroll() {
  scrollController->ScrollToTop();
  co_await Seconds(1.5f);
  scrollController->SmoothScrollTo(static_cast<int>(views.size()) - 1);
  // A fixed wait that does not ask IsScrolling, so a change of duration has to be weighed against
  // it.
  co_await Seconds(2);
}

Button& PasscardAwardPanel::GetCurrentLevelRewardButton(bool isExtra) const {
  // Needs the rows built by Init, as at throws on an empty list.
  const PassCardPairItem& row = *views.at(CurrentRow());
  return (isExtra ? row.extraItem : row.commonItem)->MainButton();
}

}  // namespace Ostrel
