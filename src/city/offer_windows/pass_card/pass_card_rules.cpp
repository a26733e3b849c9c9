/*
 * Leads the player through the pass card window with coroutines, and turns the pages of a short
 * guide. A walk is a chain of steps: each locks the window to the control it is about, points at
 * it, waits, then clears text, hand and hole again. The steps share one flag, isBackgroundTapped,
 * which bgClick raises and each wait lowers first, so just one step may wait at a time. They share
 * one hole too.
 */
#include "city/offer_windows/pass_card/pass_card_rules.h"

#include "city/config/languages/localization_component.h"
#include "city/hud/ui_controller.h"
#include "city/offer_windows/pass_card/pass_card_tabs.h"
#include "city/offer_windows/pass_card/pass_card_windows.h"
#include "city/tutorials/hole.h"
#include "city/windows/window_manager.h"
#include "merge/guide/guide_hand.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/quest_events.h"

namespace Ostrel {

using namespace platform;
using Vestra::GuideHandClick;

// --- The pages

DESCRIBE(QuestPassCardGuidePanel) {
  BASE(Component);
  FIELDS(guideContentList);
  OPERATIONS(Hide, OnClickNextPage, OnClickLastPage);
}

// Stays subscribed while the panel is closed; the check in Hide keeps a back key press from
// raising OnHidden then.
void QuestPassCardGuidePanel::OnWake() {
  TheWindows().OnBackButton.Add(this, &QuestPassCardGuidePanel::Hide);
}

void QuestPassCardGuidePanel::Open() {
  Object().SetActive(true);
  OnSetPageState(0);
}

void QuestPassCardGuidePanel::Hide() {
  if (!IsOpen()) return;
  Object().SetActive(false);
  OnHidden();
}

void QuestPassCardGuidePanel::OnSetPageState(int page) {
  // The buttons may ask for a page past either end: with three pages, 3 becomes 2 and -1 becomes
  // 0. The list needs at least one page, or the upper bound falls below the lower.
  pageNum = std::clamp(page, 0, static_cast<int>(guideContentList.size()) - 1);
  for (int i = 0; i < std::ssize(guideContentList); ++i) guideContentList[i]->SetActive(i == pageNum);
}

// --- The walks

DESCRIBE(QuestPassCardRules) {
  BASE(Component);
  FIELDS(window, awardsTab, guidePopup, rulesText, rulesPanel, backgroundBtn, buyButton, closeButton);
  OPERATIONS(bgClick);
}

Task<> QuestPassCardRules::Show() {
  co_await Say(std::string(locTag));
  guidePopup->Open();
  // Watches the panel itself, so it makes no difference which button or key put the pages away.
  co_await Until([&] { return !guidePopup->IsOpen(); });
  // LeadToAwards sets no text of its own, so this one stays up during that step and is cleared by
  // its StopPointing.
  SetRuleText(Format("{}_2", locTag));
  if (!co_await LeadToAwards(true)) co_return;
  co_await awardsTab->ShowAwardTutorialScroll();
  co_await LeadToBuyButton(Format("{}_3", locTag), true);
  // Leaving at the buy button counts as finishing as well, since that step returns no result.
  // Leaving at the tab does not get here.
  Vestra::AnalyticsController::LogEvent_Tutorial_Finish("quest_pass_card_tutorial_shown_ver2");
}

Task<> QuestPassCardRules::ShowAwardTutorial(std::string tutorialKey) {
  co_await Say(tutorialKey);
  if (!co_await LeadToAwards(false)) co_return;
  co_await awardsTab->ShowAwardTutorialScroll();
  co_await Say(Format("{}_2", locTag));
  co_await LeadToBuyButton(Format("{}_5", locTag), false);
}

Task<> QuestPassCardRules::ShowRewardTutorial(bool isExtraForSale) {
  if (!co_await LeadToAwards(false)) co_return;
  // The award is pointed at only after the list has come to rest, so that the hole is not set on a
  // moving button.
  awardsTab->ScrolltoCurrentLevel(false);
  co_await Until([&] { return !awardsTab->IsScrolling(); });
  co_await Seconds(0.3f);
  co_await PointAtAward(false);
  if (!isExtraForSale) co_return;
  // The tap before may have claimed the common award, so the second step waits until the window is
  // undisturbed.
  co_await Until([&] { return window->IsUndisturbed(); });
  SetRuleText(locRewardTag);
  co_await PointAtAward(true);
}

// --- Their steps. Each leaves the window locked, with nothing shown.

Task<> QuestPassCardRules::WaitForBackground() {
  // A tap left over from an earlier step would otherwise end this one at once.
  isBackgroundTapped = false;
  backgroundBtn->SetActive(true);
  co_await Until([&] { return isBackgroundTapped; });
  backgroundBtn->SetActive(false);
  StopPointing();
}

Task<> QuestPassCardRules::Say(std::string key) {
  LockTo();
  SetRuleText(key);
  co_await WaitForBackground();
}

// The control keeps its own action, and who does not care to look taps the X or presses the back key.
void QuestPassCardRules::LockToOrLeave(SceneObject& control) {
  // These steps can be declined, so the X is both shown and kept out of the lock.
  ShowWayOut(true);
  window->LockAllExcept({Object(), control, closeButton->Object()});
}

template <class Test>
Task<> QuestPassCardRules::WaitUntilLeftOr(Test isDone) {
  // Hooked for this step alone. If the ties were not cut below, the X or the back key would raise
  // the flag during later steps too.
  const Ref<Tie> endings[] = {closeButton->OnClick.Add(this, &QuestPassCardRules::bgClick),
                              TheWindows().OnBackButton.Add(this, &QuestPassCardRules::bgClick)};
  isBackgroundTapped = false;
  co_await Until([&] { return isBackgroundTapped || isDone(); });
  for (const Ref<Tie>& ending : endings) {
    if (ending) ending->Cut();
  }
}

// False when he leaves.
Task<bool> QuestPassCardRules::LeadToAwards(bool byHand) {
  if (!awardsTab->IsCurrent()) {
    Toggle& tab = awardsTab->GetToggle();
    LockToOrLeave(tab.Object());
    if (byHand) {
      GuideHandClick::Spawn(tab.Object(), {.offset = {30, -20}, .moveTo = Vector2{80, -70}});
    } else {
      // A tap outside the arrow raises the flag like the X does, so it ends the walk unless the
      // tab is open by then.
      CreateHole().SetTo(tab, {.side = 180});
      hole->onArrowOutside = {this, &QuestPassCardRules::bgClick};
    }
    co_await WaitUntilLeftOr([this] { return awardsTab->IsCurrent(); });
  }
  StopPointing();
  // Answers by the tab and not by the flag, so a player who did open the page goes on however the
  // wait ended.
  co_return awardsTab->IsCurrent();
}

// Who has the extra card already is not told of it, and a purchase that is credited meanwhile takes the
// button away.
Task<> QuestPassCardRules::LeadToBuyButton(std::string key, bool byHand) {
  if (!buyButton->Object().IsActive()) co_return;
  SetRuleText(key);
  LockToOrLeave(buyButton->Object());
  if (byHand) {
    GuideHandClick::Spawn(buyButton->Object(), {.offset = {30, -20}, .moveTo = Vector2{70, -70}});
  } else {
    CreateHole().SetTo(*buyButton, {.side = 180});
    hole->onArrowOutside = {this, &QuestPassCardRules::bgClick};
  }
  // The purchase is the button's own action; this second listener merely ends the step.
  const Ref<Tie> tap = buyButton->OnClick.Add(this, &QuestPassCardRules::bgClick);
  co_await WaitUntilLeftOr([this] { return !buyButton->Object().IsActive(); });
  if (tap) tap->Cut();
  StopPointing();
}

// A tap on the award claims it; any other just goes on.
Task<> QuestPassCardRules::PointAtAward(bool isExtra) {
  Button& award = awardsTab->GetCurrentLevelRewardButton(isExtra);
  CreateHole().SetTo(award, {.side = 180});
  hole->onArrowOutside = {this, &QuestPassCardRules::bgClick};
  const Ref<Tie> tap = award.OnClick.Add(this, &QuestPassCardRules::bgClick);
  // The common award alone is let through the lock here. For the extra one the lock is not
  // widened.
  if (!isExtra) LockTo(award.Object());
  isBackgroundTapped = false;
  co_await Until([&] { return isBackgroundTapped; });
  if (tap) tap->Cut();
  StopPointing();
}

void QuestPassCardRules::ShowWayOut(bool show) { closeButton->Object().SetActive(show); }

void QuestPassCardRules::SetRuleText(std::string_view key) {
  rulesPanel->SetActive(!key.empty());
  if (!key.empty()) rulesText->SetAsLangKey(key);
}

void QuestPassCardRules::LockTo(Ref<SceneObject> control) {
  // The list takes two entries, so without a control this object is named twice and all else stays
  // locked.
  window->LockAllExcept({Object(), control ? *control : Object()});
}

// Made at first use, then taken again for each later step.
Hole& QuestPassCardRules::CreateHole() {
  if (!hole) {
    hole = Instantiate(*Template::Load(Hole::PATH_PREFAB), &UIController::Instance->UI()).Find<Hole>();
    hole->Init();
  }
  hole->Reuse();
  return *hole;
}

// Every step that points or speaks ends here. It also copes with a step that showed nothing, as
// when the awards page was open already.
void QuestPassCardRules::StopPointing() {
  SetRuleText({});
  GuideHandClick::Despawn();
  if (hole) hole->Deactivate();
  ShowWayOut(false);
  // Locks again between two steps. No walk lifts this lock at its end.
  LockTo();
}

void QuestPassCardRules::OnDestroy() {
  // The hole hangs under the common UI and not under this object, so it would outlive the window.
  if (hole) hole->Object().Destroy();
}

}  // namespace Ostrel
