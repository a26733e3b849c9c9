/*
 * Shows the box of a won stage and claims its award. Init stores the event, window and stage and
 * fills in the prizes, with the button locked until OnAppeared. GetAward then starts the claim,
 * its completion triggers the hiding animation, and Close destroys the box. The flag closeCutScene
 * decides whether the window closes right after the claim or together with the box.
 */
#include "city/quests/events/stage_awards.h"

#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/offer_windows/chains/quest_chain_window.h"
#include "city/quests/events/promotion_hints.h"
#include "city/quests/events/random_quest_promotion.h"
#include "core/resources/resources_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RandomQuestAwardBehaviour) {
  BASE(Component);
  FIELDS(back, prize, front, top, animator, button, waitingSpinner);
  OPERATIONS(GetAward, OnAppeared, Close);
}

void RandomQuestAwardBehaviour::CreateBeside(BaseWindow& scene, std::string_view path, Promotion& promotion) {
  ResourcesManagerExt::InstantiatePrefab<RandomQuestAwardBehaviour>(*ResourcesManager::Instance, path,
                                                                    scene.Object().Parent())
      ->Init(promotion, scene, false);
}

void RandomQuestAwardBehaviour::Init(Promotion& claimed, BaseWindow& window, bool) {
  promotion = claimed;
  promotionWindow = window;
  // Copied, because the layers and HideTrigger still need the won stage after the claim, when the
  // event may have moved on.
  stage = claimed.Stage;
  button->SetInteractable(false);
  ShowPrizes();
  ShowLayers();
}

// Stages count from 0 and the scene's names from 1: stage 0 fills Count1 and Image1 of "prize_1"
// with its first award. A place that the prefab lacks is skipped.
void RandomQuestAwardBehaviour::ShowPrizes() {
  const Ref<SceneObject> prizes = prize->FindChild(Format("prize_{}", stage + 1));
  if (!prizes) return;
  for (int place = 0;
       const Ptr<Resource>& award : AwardsOfStage(promotion->As<RandomQuestPromotion>(), stage)) {
    if (const auto count = prizes->FindChild(Format("Count{}", ++place)))
      count->Find<Text>()->SetText(Format("+{}", award->Count()));
    if (const auto icon = prizes->FindChild(Format("Image{}", place)))
      IconsManager::Instance->SetResourceToIcon(*icon->Find<Image>(), *award);
  }
}

// Stage 1 shows the children ending in "_2". Once the box has appeared, only the one in the prize
// layer stays visible.
void RandomQuestAwardBehaviour::ShowLayers() {
  if (!HasLayers()) return;
  for (const auto& [layer, name] :
       {std::pair(back, "back"), {prize, "prize"}, {front, "front"}, {top, "top"}}) {
    for (const Ptr<SceneObject>& child : layer->Children())
      child->SetActive(child->Name() == Format("{}_{}", name, stage + 1) && (!appeared || layer == prize));
  }
}

void RandomQuestAwardBehaviour::OnAppeared() {
  // Set before ShowLayers, which reads it.
  appeared = true;
  ShowLayers();
  animator->SetTrigger("rotate");
  button->SetInteractable(true);
}

void RandomQuestAwardBehaviour::GetAward() {
  waitingSpinner->SetWaiting(true);
  // While a claim is running, another tap neither starts a second one nor subscribes again.
  if (promotion->GettingAward) return;
  // A second window of the same stage comes too late.
  if (promotion->Status() != PromotionStatus::canTakeAward) return OnCompleteGettingAward();
  // Subscribed first, so that a claim which completes at once is still heard.
  promotion->OnCompleteGettingAward.Add(this, &RandomQuestAwardBehaviour::OnCompleteGettingAward);
  promotion->GetAward();
}

// Also called straight from GetAward when the stage can no longer be claimed, so the box goes away
// in that case too.
void RandomQuestAwardBehaviour::OnCompleteGettingAward() {
  promotion->OnCompleteGettingAward.Remove(this, &RandomQuestAwardBehaviour::OnCompleteGettingAward);
  animator->SetTrigger(HideTrigger());
  if (closeCutScene && promotionWindow) promotionWindow->Close();
}

void RandomQuestAwardBehaviour::Close() {
  if (!closeCutScene && promotionWindow) promotionWindow->Close();
  Object().Destroy();
}

DESCRIBE(NewYearAwardAnimationHelper) { BASE(RandomQuestAwardBehaviour); }

void NewYearAwardAnimationHelper::Init(Promotion& claimed, BaseWindow& window, bool closesAtOnce) {
  // The base sets the stage, on which HasLayers depends, so it has to run before the trigger is
  // chosen. Stage 3 gets "startFinal", the earlier ones "start".
  RandomQuestAwardBehaviour::Init(claimed, window, closesAtOnce);
  closeCutScene = closesAtOnce;
  animator->SetTrigger(HasLayers() ? "start" : "startFinal");
}

DESCRIBE(RandomQuestAwardWindow) {
  BASE(BaseWindow);
  FIELDS(awardManager);
}

void RandomQuestAwardWindow::Init(const Ptr<Promotion>& promotion) {
  awardManager->Init(*promotion, *this, false);
}

DESCRIBE(UniversalQuestAwardWindow) {
  BASE(BaseWindow);
  FIELDS(awardManager);
  OPERATIONS(PlayUE);
}

void UniversalQuestAwardWindow::Init(const Ptr<Promotion>& promotion) {
  awardManager->Init(*promotion, *this);
}

void UniversalQuestAwardWindow::PlayUE() { awardManager->PlayUE(); }

}  // namespace Ostrel
