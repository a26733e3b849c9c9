/*
 * Shows one of four panels at a time, the main one or one of three category panels, and keeps the
 * row of page buttons in step with it. Every form of Init ties the listeners once and ends in
 * OpenShopPage, which the page buttons and some tutorial steps use too. The static curPage
 * outlives the window, so a later opening without data returns to the same page, while openPanel_
 * is the panel whose state gets saved on a change of page and on closing.
 */
#include "city/feature_windows/shop/shop_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/feature_windows/shop/category_panels.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CategoryItem) {
  BASE(Component);
  FIELDS(shopPage, Notifier, activeCategroy);
}
DESCRIBE(ShopWindow) {
  BASE(BaseWindow);
  FIELDS(MainPanel, CategoryPanel, DecorCategoryPanel, BlueprintCategoryPanel, categoryItems);
  OPERATIONS(Back, CloseByButton, OpenCashBank, OpenMoneyBank);
}

// The entity must exist and have shop data: value() throws when ShopData is empty.
static ShopPage PageOfEntity(int entityId) {
  return TheDataBase().GetEntityData(entityId)->ShopData.value().ShopPage;
}

Button& CategoryItem::Button() const { return *Object().Find<platform::Button>(); }

void CategoryItem::UpdateNotifier() {
  Notifier->SetActive(std::ranges::any_of(TheDataBase().GetShopNewEntities(shopPage),
                                          [](const auto& entity) { return ShopRules::IsNew(*entity); }));
}

// --- Opening

void ShopWindow::Init() {
  Listen();
  OpenShopPage(curPage, false);
}

void ShopWindow::Init(const ShopPage& page) {
  initPage = page;
  Listen();
  OpenShopPage(page, true);
}

// Delegates to the page form, so Listen still runs once and initPage becomes the page of this
// entity.
void ShopWindow::Init(const int& entityId) { Init(PageOfEntity(entityId)); }

void ShopWindow::Listen() {
  for (const Ref<CategoryItem>& item : categoryItems)
    item->Button().OnClick.Add(this, [this, page = item->shopPage] { OpenShopPage(page, true); });
  TheMap().EntityPlaceManager->OnPlaceEntityFromShop.Add(this, [this] { Close(); });
}

// --- Pages

CategoryPanel& ShopWindow::OpenShopPage(ShopPage page, bool resetPos) {
  curPage = page;
  PlayCitySound(AudioClipType::GenericClick);
  // Has to come before Init below: pages other than wonders and decor share one panel, and Init
  // would give it the new page before the old one was saved.
  if (openPanel_) openPanel_->SaveState();
  openPanel_ = page == ShopPage::wonders ? BlueprintCategoryPanel
               : page == ShopPage::decor ? DecorCategoryPanel
                                         : CategoryPanel;
  SetCurrentPanel(openPanel_->Object());
  openPanel_->Init(page, resetPos);
  for (const Ref<CategoryItem>& item : categoryItems) {
    item->MarkOpenPage(page);
    item->UpdateNotifier();
  }
  return *openPanel_;
}

void ShopWindow::SetCurrentPanel(SceneObject& panel) {
  for (SceneObject* each : {&*MainPanel, &CategoryPanel->Object(), &DecorCategoryPanel->Object(),
                            &BlueprintCategoryPanel->Object()})
    each->SetActive(each == &panel);
}

void ShopWindow::Back() {
  SetCurrentPanel(*MainPanel);
  // An empty optional equals no page, so every item loses its mark. curPage and openPanel_ stay as
  // they are.
  for (const Ref<CategoryItem>& item : categoryItems) item->MarkOpenPage({});
  PlayCitySound(AudioClipType::GenericClick);
}

void ShopWindow::OpenCashBank() { BankWindow::OpenWindowOnTop(BankType::Cash); }

void ShopWindow::OpenMoneyBank() { BankWindow::OpenWindowOnTop(BankType::Coins); }

void ShopWindow::CloseByButton() {
  CloseSound = AudioClipType::ShopClose;
  Close();
}

void ShopWindow::OnClose() {
  if (openPanel_) openPanel_->SaveState();
}

// --- Tutorials

void ShopWindow::SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo info) {
  using enum TutorialStepInfo;
  if (info == none) return step.EndCurrentTutorial();
  if (info == shopSeaOrderBoard) return PointAtPage(step, initPage, true);
  if (info == shopInsideCategory || info == shopBuy)
    return OpenShopPage(PageOfEntity(id), true).SetTutorial(step, id, info == shopBuy);
  // For the remaining kinds of info, id is the number of a page and not of an entity.
  Back();
  PointAtPage(step, static_cast<ShopPage>(id), false);
}

void ShopWindow::PointAtPage(WindowedTutorialStep& step, ShopPage page, bool withHand) {
  const auto item = std::ranges::find(categoryItems, page, &CategoryItem::shopPage);
  if (item == categoryItems.end()) return step.AssertAndEnd(Format("the shop has no page {}", ToText(page)));
  Button& button = (*item)->Button();
  // The tie is kept so that UnSetTutorial can cut it; otherwise a later click on this button would
  // still call Finish on the step.
  tutorialClick_ = button.OnClick.Add(step, &TutorialStep::Finish);
  step.UnlockChildren({button.Object()});
  PointAt(step, button, {.hand = withHand, .darkens = withHand});
}

void ShopWindow::UnSetTutorial(WindowedTutorialStep&, int, TutorialStepInfo) {
  // The member is emptied before the cut, so a second call finds nothing to cut.
  if (tutorialClick_) std::exchange(tutorialClick_, {})->Cut();
  if (openPanel_) openPanel_->UnsetTutorial();
}

}  // namespace Ostrel
