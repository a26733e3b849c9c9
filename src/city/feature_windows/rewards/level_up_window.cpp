/*
 * Fills the window in Init with the city's awards, then the merge items, then the new buildings,
 * and settles both kinds of award in OnClose. For that it keeps the awards and, for each merge
 * item type, the element that shows it. A level pack sale can join at Init or at a later change of
 * promotion status, and blocks the OK button while a purchase runs.
 */
#include "city/feature_windows/rewards/level_up_window.h"

#include "city/config/languages/localization.h"
#include "city/feature_windows/shop/shop_tiles.h"
#include "city/hud/panels/hud_base.h"
#include "city/hud/ui_controller.h"
#include "city/offer_windows/offers/level_pack_views.h"
#include "city/profile/award_controller.h"
#include "city/promotions/kinds/level_pack_sale_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/widgets/part_award_element.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "merge/economy/get_effect.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(LevelUpWindow) {
  BASE(AppearingAwardsWindow);
  FIELDS(LevlText, OkButton, OkButtonText, newBuildingLayout, loading, lockText, unLockText, levelPack);
}

void LevelUpWindow::Init(const Data& data) {
  awards = data.CityAwards();
  LevlText->SetText(Localization::LocNumber(data.NewLevel));

  const auto prefab = ResourcesManager::Instance->LoadAsset<Template>(PATH_PREFAB_REWARD);
  // AddElement also queues the appearance, so the order of these two loops is the order in which
  // the player sees the awards.
  for (const Ptr<Resource>& award : awards) AddElement(*prefab).Init(*award, true);
  for (const auto& [type, count] : data.MergeItems()) {
    PartAwardElement& element = AddElement(*prefab);
    element.Init(type, true, count);
    // FlyMergeItems starts each item's flight from the place of this element.
    _mergeAwardElement[type] = element;
  }
  LoadEntities(data);
  SetShown(*levelPack, false);
  // Subscribes before the direct attempt, because a successful OfferLevelPack unsubscribes itself.
  // The other way round, a sale offered at once would leave the handler in place.
  ThePromotions().OnPromotionStatusChanged.Add(this, &LevelUpWindow::OfferLevelPack);
  OfferLevelPack();
}

// Once for each sale, which may begin only after this window has opened.
void LevelUpWindow::OfferLevelPack() {
  const auto sale = ThePromotions().GetActivePromotion<LevelPackSalePromotion>();
  // Returning here keeps the subscription, so the next status change tries again.
  if (!sale || sale->HasShowed()) return;
  ThePromotions().OnPromotionStatusChanged.Remove(this, &LevelUpWindow::OfferLevelPack);
  sale->Showed();
  levelPack->OnBuyingChanged.Add(this, [this](bool isBuying) { SetOKButton(!isBuying); });
  levelPack->Init(*sale, *this);
}

void LevelUpWindow::LoadEntities(const Data& data) {
  const auto add = [&](std::string_view path) -> SceneObject& {
    return ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance, path, &*newBuildingLayout);
  };
  const auto buildings = data.NewBuildings();
  for (const auto& building : buildings) add(PopularItem::PREFAB_PATH).Find<PopularItem>()->Init(*building);
  lockText->SetActive(!buildings.empty());
  unLockText->SetActive(buildings.empty());
  constexpr int placeholders = 2;
  // The condition on buildings is part of the loop: two placeholders when the list is empty, none
  // otherwise.
  for (int i = 0; buildings.empty() && i < placeholders; ++i) add(UNPREFAB_PATH);
}

void LevelUpWindow::SetOKButton(bool show) {
  OkButton->SetInteractable(show);
  SetShown(*OkButtonText, show);
  loading->SetActive(!show);
}

void LevelUpWindow::OnClose() {
  AwardController::Instance->GiveAwards(awards);
  FlyMergeItems();
}

void LevelUpWindow::FlyMergeItems() const {
  const bool onBoard = Vestra::ScreenController::Instance->ScreenState().Get() != Vestra::ScreenState::Lobby;
  // The flight's target in the lobby. If the button isn't found, the items fly without a given
  // target, as they do on any screen but the lobby.
  const Ref<SceneObject> wayToBoard =
      UIController::Instance->Hud()->Object().FindChild("BottomPanel/RightBottomPanel/ButtonBoardMain");
  for (const auto& [type, element] : _mergeAwardElement) {
    const Vector3 from = element->Object().Position();
    if (onBoard || !wayToBoard)
      Vestra::GetEffectController::Instance->Get(type, from);
    else
      Vestra::GetEffectController::Instance->Get(type, from, *wayToBoard);
  }
}

}  // namespace Ostrel
