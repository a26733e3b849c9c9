/*
 * Runs the part of an event's main window that the events share. Filling it starts the promotion,
 * lets the subclass lay out its quests, and then ties the bar, the gift, the hint and the rules to
 * the event. The hint and the rules each lock the rest of the window while they are up and release
 * it when they go. Once the stage's award can be taken, a refresh closes the window.
 */
#include "city/quests/events/event_window.h"

#include "city/quests/events/promotion_hints.h"
#include "city/quests/events/random_quest_promotion.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(EventRules) {
  BASE(Component);
  FIELDS(nextButton, backButton, closeButton);
  OPERATIONS(Close);
}

void EventRules::OnWake() {
  nextButton->OnClick.Add(this, &EventRules::NextStep);
  backButton->OnClick.Add(this, &EventRules::PrevStep);
  closeButton->OnClick.Add(this, &EventRules::Close);
}

// Stops at step 0; NextStep has no upper limit of its own, so the end of the walkthrough is left
// to SetStep, as is the change of currentStepIndex.
void EventRules::PrevStep() {
  if (currentStepIndex > 0) SetStep(currentStepIndex - 1);
}

DESCRIBE(EventWindow) {
  BASE(PromotionWindow);
  FIELDS(hintButton, progressPanel, giftView, giftPrefabs, progressSlider, progressText, rulesButton);
}

RandomQuestPromotion& EventWindow::TheEvent() const { return promotion->As<RandomQuestPromotion>(); }

void EventWindow::Fill() {
  // Has to be read before StartIfShown, which can move the status on.
  const bool hasJustStarted = promotion->Status() == PromotionStatus::showed;
  promotion->StartIfShown();
  FillQuests(hasJustStarted);
  TheEvent().OnProgress.Add(this, &EventWindow::OnProgressChanged);
  // The subscription brings only later changes, so the bar gets its first value here.
  OnProgressChanged();
  ShowGift();
  for (Button* button : {&*hintButton, &*giftView, &progressSlider->Object().FindOrAdd<Button>()})
    button->OnClick.Add(this, &EventWindow::ShowHint);
  rulesButton->OnClick.Add(this, &EventWindow::ShowRules);
  Rules().OnClosed.Add(this, [this] { UnlockAll(); });
  if (hasJustStarted) ShowRulesDelayed().OwnedBy(this);
  if (!promotion->Repeatable || !promotion->IsLastStage() || promotion->RepeatableTooltipShown) return;
  promotion->MarkRepeatableTooltipShown();
  ShowHint();
}

void EventWindow::Refresh() {
  if (promotion->Status() == PromotionStatus::canTakeAward) Close();
}

void EventWindow::OnProgressChanged() { progressSlider->SetNormalizedValue(TheEvent().Progress()); }

// A stage past the list simply has no gift: with three prefabs, stage 3 returns early. An empty
// entry within the list is an error and raises.
void EventWindow::ShowGift() {
  const int stage = promotion->Stage;
  if (stage >= std::ssize(giftPrefabs)) return;
  if (!giftPrefabs[stage])
    Raise("cannot find giftPrefabs component {} for stage {} in Main Window", promotion->PrefabsPrefix,
          stage);
  Instantiate(*giftPrefabs[stage], &giftView->Object());
}

void EventWindow::ShowHint() {
  if (promotionHint) return;
  promotionHint = RandomQuestPromotionHint::Open(TheEvent(), *progressPanel);
  CloseOnClickFree = false;
  LockAllExcept({promotionHint->Object()});
  promotionHint->OnDestroyed.Add(this, [this] {
    // Undoes both the lock and the CloseOnClickFree setting, however the hint came to be
    // destroyed.
    UnlockAll();
    CloseOnClickFree = true;
  });
}

Task<> EventWindow::ShowRulesDelayed() {
  co_await EndOfFrame();
  if (!TheEvent().IsTimeOut()) ShowRules();  // or they would lie below the question whether to go on
}

// The lock set here is released by the OnClosed handler that Fill adds.
void EventWindow::ShowRules() {
  if (Rules().IsOpen()) return;
  LockAllExcept({Rules().Object()});
  OpenRules();
}

void EventWindow::TryClose() {
  if (Rules().IsOpen()) return Rules().Close();
  PromotionWindow::TryClose();
}

}  // namespace Ostrel
