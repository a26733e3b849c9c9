/*
 * Opens the prize tooltip by itself once, when the bingo is being played and at least two slots
 * are active. Init checks this at once and again at each status change or quest start, because
 * either condition may come later; the promotion keeps the mark that it has been done. The help
 * panel for the prizes gets one element for each award of the bingo.
 */
#include "city/quests/bingo_shop/bingo_shop_bingo_window.h"

#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/tutorials/tutorial_controller.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BingoShopBingoWindow) {
  BASE(BingoWindow);
  FIELDS(rewardTooltipPrefab);
}

std::string BingoShopBingoWindow::GetPrefabPath(const BingoShopPromotion& promotion) {
  // With the prefix "Gold" this gives "Prefabs/UI/Windows/Bingo/BingoShop/Gold/GoldBingoWindow".
  return Format("Prefabs/UI/Windows/Bingo/BingoShop/{0}/{0}BingoWindow", promotion.PrefabsPrefix);
}

void BingoShopBingoWindow::Init() {
  BingoWindow::Init();
  CheckBingoWindowFirstOpen();
  bingoController->OnMainStatusChanged.Add(this, &BingoShopBingoWindow::CheckBingoWindowFirstOpen);
  bingoController->OnQuestStarted.Add(this, &BingoShopBingoWindow::CheckBingoWindowFirstOpen);
}

void BingoShopBingoWindow::CheckBingoWindowFirstOpen() {
  const Ref<BingoShopPromotion> shop = BingoShopPromotion::Started();
  if (!shop || !shop->BingoWindowFirstOpen() ||
      bingoController->MainBingoStatus() != MainBingoStatus::Playing ||
      bingoController->SlotsController->ActiveSlotsCount() < 2)
    return;
  // The introduction leads to the prizes itself, and they would cover what it explains first.
  if (!TheTutorials().IsActive()) ShowRewardsNextFrame().OwnedBy(this);
  // Marked even if a running tutorial kept the prizes back, so they do not pop up later on their
  // own.
  shop->SetBingoWindowFirstOpenDone();
}

Task<> BingoShopBingoWindow::ShowRewardsNextFrame() {
  // Lets the frame finish first, then waits for a quest card, which may not have been made yet
  // when the check succeeds.
  co_await EndOfFrame();
  co_await Until([this] { return !!Object().FindBelow<BingoQuestObject>(); });  // his card is there
  OnShowRewards();
}

TooltipPanel& BingoShopBingoWindow::CreateRewardsTooltip(SceneObject& parent) {
  return *Instantiate(*rewardTooltipPrefab, &parent).Find<TooltipPanel>();
}

DESCRIBE(BingoShopBingoAwardElement) {
  BASE(Component);
  FIELDS(iconImage, countTextField);
}

void BingoShopBingoAwardElement::Init(const ResourceRate& award) {
  IconsManager::Instance->SetResourceToIcon(*iconImage, award.ResourceType);
  // A rate from 5 to 10 reads "5-10".
  countTextField->SetText(Format("{}-{}", award.Rate.Min, award.Rate.Max));
}

DESCRIBE(BingoShopBingoRewardHelpPanel) {
  BASE(TooltipPanel);
  FIELDS(elementsLayout, elementPrefab);
}

void BingoShopBingoRewardHelpPanel::Init(const OpenButtons& openButtons) {
  TooltipPanel::Init(openButtons);
  for (const ResourceRate& award : TheBingo().Awards)
    Instantiate(*elementPrefab, &*elementsLayout).Find<BingoShopBingoAwardElement>()->Init(award);
}

}  // namespace Ostrel
