/*
 * Shows a promotion whose awards are earned through quests, and the card that hands out the award
 * of a stage. The window fills itself with texts, pictures and quest progress, and its button
 * starts the quests if needed and then leads to the first unfinished one. The card builds one
 * element per award, asks the promotion for the claim, and closes the window and itself when the
 * claim completes. Its animation steps use the list of elements as a queue, so LoadPrefabs has to
 * run before PlayUE.
 */
#include "city/offer_windows/chains/quest_chain_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/actions_db.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/hud/widgets/entity_yield.h"
#include "city/offer_windows/widgets/offer_contents.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/quest_chain_promotion.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/quests/quest_manager.h"
#include "city/windows/widgets/part_award_element.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(QuestChainPromotionWindow) {
  BASE(AwardPromotionWindow);
  FIELDS(CaptureButton, yields, bgImagePlaceholder);
  OPERATIONS(OnShow);
}

void QuestChainPromotionWindow::Fill() {
  AwardPromotionWindow::Fill();
  const auto& chain = promotion->As<QuestChainPromotion>();
  ShowTexts({chain.HeaderKey, chain.DescKey});
  CaptureButton->SetAsLangKey(chain.QuestsStarted ? "#SHOW" : "#START");
  ShowPictures();
  // Hidden first, so the list stays out of sight when the chain has no EntityId or the entity has
  // no BuildingData.
  SetShown(*yields, false);
  if (chain.EntityId) {
    const Ptr<EntityData> building = TheDataBase().GetEntityData(*chain.EntityId);
    if (building->BuildingData) yields->Show(*building, EntityYield::OfFirstProduction(*building));
  }
  // The quest ids are copied into the handler when the window is filled. The direct call below
  // draws the first state, since the event only tells of quests that finish later.
  const auto showProgress = [this, quests = chain.QuestIds()] { ShowQuestProgress(quests); };
  TheQuests().OnQuestFinished.Add(this, showProgress);
  showProgress();
}

void QuestChainPromotionWindow::ShowPictures() {
  const auto& chain = promotion->As<QuestChainPromotion>();
  const Ref<SceneObject> picture = ShowContent(chain.WindowImageName(), *promoImagePlaceholder);
  // Both the picture and an AwardsWindowImage on it are optional; without either, no prizes are
  // filled in.
  if (const auto prizes = picture ? picture->Find<AwardsWindowImage>() : nullptr)
    prizes->Init(*chain.ActionData);
  if (!chain.CustomBg) return;
  const std::string path =
      PromotionUiPathsResolver::GetContentResourcePath(chain.Type, chain.BackgroundImageName());
  // If the sprite can't be loaded, the placeholder keeps the one it has.
  if (const auto ground = ResourcesManager::Instance->TryLoadAsset<Sprite>(path))
    bgImagePlaceholder->SetSprite(ground);
}

void QuestChainPromotionWindow::OnShow() {
  auto& chain = promotion->As<QuestChainPromotion>();
  if (!chain.QuestsStarted) chain.EnableQuests();
  Close();
  // The first unfinished quest ends the loop. When all are finished, the window has closed and
  // nothing opens in its place.
  for (const int id : chain.QuestIds()) {
    if (!TheQuests().IsQuestFinished(id)) return QuestsWindow::OpenWindow(id);
  }
}

// --- The card of an award

DESCRIBE(UniversalQuestChainPromotionAward) {
  BASE(Component);
  FIELDS(front, back, top, stagesTriggerPostfix, okButton, animator, awardLayout, canvasGroup);
  OPERATIONS(OnAppeared, PlayUE, FadeOut, Close);
}

void UniversalQuestChainPromotionAward::Init(Promotion& claimed, BaseWindow& window) {
  promotion = claimed;
  promotionWindow = window;
  // Copied, so that the triggers keep the ending of this stage even if the promotion's Stage moves
  // on after the claim.
  promotionStage = claimed.Stage;
  LoadPrefabs();
  okButton->OnClick().Add(this, &UniversalQuestChainPromotionAward::GetAward);
  claimed.OnCompleteGettingAward.Add(this, &UniversalQuestChainPromotionAward::Close);
}

void UniversalQuestChainPromotionAward::LoadPrefabs() {
  _effects.clear();
  const Ptr<ActionData> action = TheDataBase().GetNonNullActionData(promotion->GetCurrentAward());
  const Ptr<Template> prefab = PartAwardElement::GetPrefab(RewardTemplateType::Promotion);
  // An action without awards yields an empty list, so no element is made and PlayUE goes straight
  // to FadeOut.
  for (const Ptr<Resource>& award : action->Awards.value_or(Resources())) {
    _effects.push_back(
        ResourcesManagerExt::TryInstantiatePrefab(prefab, &*awardLayout)->Find<PartAwardElement>());
    _effects.back()->Init(*award, true);
  }
}

void UniversalQuestChainPromotionAward::GetAward() {
  okButton->ShowSpinner(true);
  // A second tap during a running claim shows the spinner again but sends no further request.
  if (!promotion->GettingAward) promotion->GetAward();
}

void UniversalQuestChainPromotionAward::Close() {
  promotionWindow->Close();
  Object().Destroy();
}

void UniversalQuestChainPromotionAward::OnAppeared() {
  for (const Ref<SceneObject>& side : {front, back, top}) {
    if (side) side->SetActive(false);
  }
  StartTrigger("rotate");
}

void UniversalQuestChainPromotionAward::StartTrigger(const std::string& name) {
  // With two endings, stage 1 appends the second one, while stage 2 is past the end and uses the
  // bare trigger name.
  const bool hasEnding = promotionStage < std::ssize(stagesTriggerPostfix);
  animator->SetTrigger(hasEnding ? name + stagesTriggerPostfix[promotionStage] : name);
}

void UniversalQuestChainPromotionAward::PlayUE() {
  if (_effects.empty()) return FadeOut();
  // The element leaves the queue before it plays, because it receives this same method as its
  // callback. Two elements thus mean three calls, the last of which finds the queue empty and
  // fades.
  const Ref<PartAwardElement> next = _effects.front();
  _effects.pop_front();
  next->PlayUE({this, &UniversalQuestChainPromotionAward::PlayUE});
}

void UniversalQuestChainPromotionAward::FadeOut() {
  constexpr float moment = 1 / 6.0f;
  // The target is 1, full opacity, and the delay is as long as the fade itself.
  if (canvasGroup) FadeTo(*canvasGroup, 1, moment).Delayed(moment);
}

}  // namespace Ostrel
