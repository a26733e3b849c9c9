/*
 * Runs the main window of an event whose quests sit in slots, and the rules that can be laid over
 * it. The window builds an object for each slot, refills it when a quest starts there and lets an
 * icon fly from it when one finishes. Opening the rules exchanges the live quest objects with a
 * fresh set, and closing them swaps back and destroys the copies. While the rules are open, a
 * change to quests, icon or counter therefore has to reach both places.
 */
#include "city/quests/events/random_quest_window.h"

#include "city/config/languages/localization_component.h"
#include "city/hud/icons/icons_manager.h"
#include "city/quests/events/citizens/citizen_list.h"
#include "city/quests/events/quest_views.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "core/widgets/city_texts.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- The rules

DESCRIBE(RandomQuestRules) {
  BASE(EventRules);
  FIELDS(rulesTextField, nextButtonTitle, giftView, progressText, progressItemIcon, sourceTimerLayout,
         sourceQuestsLayout, giftLayout, timerLayout, questsLayout, progressLayout);
}

// The player goes on with the live quests up here; the window gets a second set meanwhile.
void RandomQuestRules::Show(RandomQuestPromotionWindow& window, const RandomQuestPromotion& promotion) {
  tutorialKey_ = promotion.TutorialKey;
  for (const auto& layout : {timerLayout, questsLayout, progressLayout})
    layout->FindOrAdd<CanvasGroup>().SetAlpha(0);
  Object().SetActive(true);
  // The fresh set must be there before the swap, which needs as many children on one side as on
  // the other.
  window.CreateQuestObjects(*questsLayout);
  SwapQuests();
  Utils::CopyTo(*giftView, *giftLayout);
  Utils::CopyTo(*progressItemIcon, *progressLayout);
  ProgressText = Utils::CopyTo(*progressText, *progressLayout);
  SetStep(Progress);
}

// Each pass appends the first child of the rules to the window's layout and takes the window's
// first child in return. With three on each side, three passes exchange the sets and keep their
// order, so a slot id still works as a child index. A second call undoes the first.
void RandomQuestRules::SwapQuests() {
  for (int left = questsLayout->ChildCount(); left > 0; --left) {
    questsLayout->Child(0).SetParent(&*sourceQuestsLayout, Keep::Local);
    sourceQuestsLayout->Child(0).SetParent(&*questsLayout, Keep::Local);
  }
}

// The window's icon may arrive after Show has copied it, so the copy is given it here.
void RandomQuestRules::SetProgressIcon(const Ptr<Sprite>& icon) {
  if (IsOpen()) IconsManager::FindSpinnerAndSetIcon(*progressLayout, icon);
}

void RandomQuestRules::NextStep() {
  if (currentStepIndex + 1 == stepsCount) return Close();
  EventRules::NextStep();
}

// Step 1, for instance, shows the text with the key suffix "_2", and clears "close" on giftLayout
// alone.
void RandomQuestRules::SetStep(int index) {
  SetShown(*backButton, index > 0);
  nextButtonTitle->SetAsLangKey(index + 1 == stepsCount ? "#BINGO_FULL_RULES_CLOSE"
                                                        : "#BINGO_FULL_RULES_NEXT");
  rulesTextField->SetAsLangKey(Format("{}_{}", tutorialKey_, index + 1));
  // The order here must match StepType, as the position in this list is compared with the step.
  for (int step = 0; const auto& layout : {progressLayout, giftLayout, questsLayout, timerLayout})
    layout->Find<Animator>()->SetFlag("close", step++ != index);
  questsLayout->FindOrAdd<CanvasGroup>().SetBlocksTouches(index == Quests);
  // The second set would otherwise show beneath the live quests on their own step.
  sourceQuestsLayout->FindOrAdd<CanvasGroup>().SetAlpha(index == Quests ? 0 : 1);
  if (index == Timer) {
    Utils::MoveAllChildren(*sourceTimerLayout, *timerLayout, true);
  } else {
    // The timer is moved, not copied, so each other step hands it back to the window.
    Utils::MoveAllChildren(*timerLayout, *sourceTimerLayout, true);
  }
  currentStepIndex = index;
}

void RandomQuestRules::Close() {
  // Must come before the layouts are emptied, or the live quest objects would be destroyed with
  // the copies.
  SwapQuests();
  // Closing during the Quests step would otherwise leave the window's quests invisible.
  sourceQuestsLayout->FindOrAdd<CanvasGroup>().SetAlpha(1);
  Utils::MoveAllChildren(*timerLayout, *sourceTimerLayout, true);
  for (const auto& layout : {giftLayout, questsLayout, progressLayout}) Utils::DestroyAllChildren(*layout);
  Object().SetActive(false);
  OnClosed();
}

// --- The window

DESCRIBE(RandomQuestPromotionWindow) {
  BASE(EventWindow);
  FIELDS(itemPrefab, questsLayout, progressItemIcon, rules);
}

void RandomQuestPromotionWindow::FillQuests(bool) {
  IconsManager::Instance->SetItemIconToImage(
      *progressItemIcon, TheEvent().NeedResource->ItemId,
      {this, [this] { rules->SetProgressIcon(progressItemIcon->GetSprite()); }});
  CreateQuestObjects(*questsLayout);
  RandomQuestManager& quests = *TheEvent().QuestManager;
  // The handlers find a quest object by its slot id, so they are added only once the objects
  // exist.
  quests.OnQuestFinished.Add(this, &RandomQuestPromotionWindow::OnQuestFinished);
  quests.OnQuestStarted.Add(this, [this](const Ptr<RandomPromotionQuest>& quest) {
    ReuseQuestObject(quest->SlotId, *questsLayout);
    if (rules->IsOpen()) ReuseQuestObject(quest->SlotId, rules->QuestsLayout());
  });
}

void RandomQuestPromotionWindow::CreateQuestObjects(SceneObject& layout) {
  for (const auto& slot : TheEvent().QuestManager->Slots()) {
    RandomPromotionQuestObject::Create(layout, *slot, TheEvent(), *itemPrefab, 0, true)
        .Object()
        .SetName(NameForSlot("RandomQuestObject", slot->Id));
  }
}

void RandomQuestPromotionWindow::ReuseQuestObject(int slotId, SceneObject& layout) {
  layout.Child(slotId).Find<RandomPromotionQuestObject>()->Reuse(
      TheEvent(), TheEvent().QuestManager->GetSlot(slotId), 0, true);
}

void RandomQuestPromotionWindow::OnQuestFinished(const QuestEventData& finished) {
  const SceneObject& layout = rules->IsOpen() ? rules->QuestsLayout() : *questsLayout;
  layout.Child(finished.Slot->Id)
      .Find<RandomPromotionQuestObject>()
      ->MakeIconFly(progressItemIcon->Object().Position(), {}, *finished.Quest, Object());
}

void RandomQuestPromotionWindow::OnProgressChanged() {
  EventWindow::OnProgressChanged();
  for (const Ref<Text>& text : {progressText, rules->ProgressText}) {
    // The rules have no counter of their own until they are first shown.
    if (text)
      Utils::SetCounterColorsWithOutline(*text, TheEvent().GetHaveResource(), TheEvent().GetNeedResource(),
                                         true, false);
  }
}

DESCRIBE(HalloweenPromotionWindow) {
  BASE(RandomQuestPromotionWindow);
  FIELDS(lamps);
}

void HalloweenPromotionWindow::FillQuests(bool hasJustStarted) {
  RandomQuestPromotionWindow::FillQuests(hasJustStarted);
  for (int stage = 0; const auto& lamp : lamps) {
    lamp->FindChild("LampOn")->SetActive(stage < promotion->Stage);
    // The index goes up only here, so both lines see the same lamp. At Stage 2 lamps 0 and 1 burn,
    // and the rest are dark.
    lamp->FindChild("LampOff")->SetActive(stage++ >= promotion->Stage);
  }
}

}  // namespace Ostrel
