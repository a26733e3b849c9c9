/*
 * Runs the HUD buttons for the workshop and the order board of a craft chain. UpdateState follows
 * promotion statuses: it removes the button of an ended chain, and through Hold makes one for a
 * running chain and lets the subclass subscribe to events. Those events lead to MakeMessage, which
 * turns the sign on and may show a bubble; a click or a viewed board turns the sign off again.
 * promotion and button are set and cleared together, and the handlers rely on both.
 */
#include "city/quests/events/progress_buttons.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/craft_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/feature_windows/craft/craft_window.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/events/orderboard_window.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/tooltips/tooltip_message.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AbstractProgressView) {
  BASE(Component);
  FIELDS(progressIndicator, messageController);
}

void AbstractProgressView::SetProgressActive(bool value) { progressIndicator->SetActive(value); }

void AbstractProgressView::ClearMessageTooltips() {
  if (IsWindowInQueueOrOpen()) return messageController->ClearAll();
  messageController->ClearActive(true);
}

void AbstractProgressView::SetupButton(Button& clicked) {
  button = clicked;
  clicked.OnClick.Add(this, [this] { SetProgressActive(false); });
}

void AbstractProgressView::MakeMessage(std::string_view locTag) {
  if (IsWindowInQueueOrOpen()) return;
  // Stands before the tutorial check, so a running tutorial holds back the bubble but not the
  // sign.
  SetProgressActive(true);
  if (TheTutorials().IsActive()) return;
  const Vestra::Callback<> click(this, [this] {
    // Runs the button's own handlers, so a click on the bubble does what a press does: the sign
    // goes off and the window opens. The button may be gone by then, hence the test.
    if (button) button->OnClick();
  });
  messageController->Show({.Text = Localization::Loc(locTag), .Callback = click, .Duration = 5});
}

// The handlers act on this view but last as long as until, which for the order board is the button
// made by Hold.
void AbstractProgressView::FollowOrders(RandomQuestManager& orders, Counted& until) {
  orders.OnQuestStarted.Add(until, Vestra::Callback<>(this, [this] { MakeMessage(NEW_QUEST_MESSAGE); }));
  orders.OnCanRemoveChanged.Add(until, Vestra::Callback<>(this, [this] { MakeMessage(PROGRESS_MESSAGE); }));
  orders.OnQuestProgressViewed.Add(until, Vestra::Callback<>(this, [this] { SetProgressActive(false); }));
}

// --- Those of a craft chain

DESCRIBE(AdditionalPromotionButton) {
  BASE(AbstractProgressView);
  FIELDS(buttonLayout);
}

void AdditionalPromotionButton::Init() {
  UpdateState();
  ThePromotions().OnPromotionStatusChanged.Add(this, [this](const Promotion& changed) {
    if (changed.Type == PromotionType::craft_chain) UpdateState();
  });
}

void AdditionalPromotionButton::UpdateState() {
  SetProgressActive(HaveProgress());
  // The ended chain is let go first, so that one call can pass from it to a new one.
  if (promotion && promotion->HasEnded()) {
    // Emptying the member before the object is destroyed keeps MakeMessage from pressing a dead
    // button. promotion is cleared last because the handlers that end with the button read it.
    std::exchange(button, nullptr)->Object().DestroyNow();
    promotion = nullptr;
  }
  // A chain already held is kept. If Hold finds no prefab, promotion stays null, this object is
  // hidden below and the next status change tries again.
  if (const auto running = ThePromotions().GetActivePromotion<CraftChainPromotion>(); running && !promotion)
    Hold(*running);
  Object().SetActive(static_cast<bool>(promotion));
}

// What it listens to ends with the button that it makes.
void AdditionalPromotionButton::Hold(CraftChainPromotion& running) {
  const Ref<SceneObject> made = ResourcesManagerExt::TryInstantiatePrefab(
      *ResourcesManager::Instance, GetButtonPrefabPath(running), &*buttonLayout);
  if (!made) return;
  promotion = running;
  made->MoveFirst();
  SetupButton(*made->Find<Button>());
  button->OnClick.Add(this, &AdditionalPromotionButton::OpenWindow);
  Subscribe(*button);
}

DESCRIBE(CraftButton) { BASE(AdditionalPromotionButton); }

std::string CraftButton::GetPrefabPath(std::string_view promotionPrefabPrefix) {
  return Format("Prefabs/UI/HUD/CraftButtons/{}CraftButton", promotionPrefabPrefix);
}

std::string CraftButton::GetButtonPrefabPath(const CraftChainPromotion& promo) const {
  return GetPrefabPath(promo.PrefabsPrefix);
}

bool CraftButton::IsWindowInQueueOrOpen() const { return promotion->IsWorkshopOpen(); }

void CraftButton::OpenWindow() {
  // With no such workshop in the city, a press opens nothing.
  if (const Ptr<Entity> workshop = OwnCity().GetEntityByEntityId(promotion->CraftEntityId()))
    CraftWindow::Open(*workshop->As<CraftEntity>());
}

void CraftButton::Subscribe(Counted& until) {
  TheWindows().OnWindowOpened.Add(until,
                                  Vestra::Callback<const BaseWindow&>(this, [this](const BaseWindow& opened) {
                                    const auto* workshop = dynamic_cast<const CraftWindow*>(&opened);
                                    // The id is compared too, so that the craft window of another
                                    // entity leaves the sign alone.
                                    if (workshop && workshop->EntityId() == promotion->CraftEntityId())
                                      SetProgressActive(haveProgress = false);
                                  }));
  // A new stage or quest can make a recipe unlocked or wanted without any change in the
  // ingredients, which the subscriptions below would miss.
  promotion->startNewStage.Add(until, Vestra::Callback<>(this, [this] { CheckAllRecipes(); }));
  promotion->QuestManager->OnQuestStarted.Add(until, Vestra::Callback<>(this, [this] { CheckAllRecipes(); }));
  for (const Ptr<CraftData>& recipe : TheDataBase().GetEntityCrafts(promotion->CraftEntityId())) {
    TheCurrencies()
        .ObserveHaveResources(recipe->Ingredients)
        .Subscribe(until, Vestra::Callback<bool>(
                              this, [this, recipe](bool haveAll) { CheckRecipe(*recipe, haveAll); }));
  }
}

void CraftButton::CheckAllRecipes() {
  for (const Ptr<CraftData>& recipe : TheDataBase().GetEntityCrafts(promotion->CraftEntityId()))
    CheckRecipe(*recipe, TheCurrencies().HaveResources(recipe->Ingredients));
}

// It speaks once for each time that the ingredients of something wanted come together.
void CraftButton::CheckRecipe(const CraftData& recipe, bool haveAll) {
  // Leaving here keeps the record as it was. A recipe that first gets its ingredients while it is
  // locked is still on record as lacking them, so it can speak on the first check after it is
  // unlocked and wanted.
  if (!recipe.IsAvailable() || !promotion->IsCraftUnlocked(recipe.Id) ||
      !TheProfile().ConsumersManager->IsWaitingForItem(recipe.Production->ItemId))
    return;
  const bool hadAll = std::exchange(craftsHaveAllById[recipe.Id], haveAll);
  // The tests run from left to right, so haveProgress is raised only by a change from lacking to
  // having. Of the answers true, true, false, true, the first and the last can speak, and the last
  // does so only if the workshop window was opened in between and cleared haveProgress.
  if (haveAll && !hadAll && !std::exchange(haveProgress, true)) MakeMessage(PROGRESS_MESSAGE);
}

DESCRIBE(OrderboardButton) { BASE(AdditionalPromotionButton); }

std::string OrderboardButton::GetPrefabPath(std::string_view promotionPrefabPrefix) {
  return Format("Prefabs/UI/HUD/OrderboardButtons/{}OrderboardButton", promotionPrefabPrefix);
}

std::string OrderboardButton::GetButtonPrefabPath(const CraftChainPromotion& promo) const {
  return GetPrefabPath(promo.PrefabsPrefix);
}

bool OrderboardButton::HaveProgress() const {
  return promotion && promotion->OrdersManager->IsAnyQuestProgressUnviewed();
}

bool OrderboardButton::IsWindowInQueueOrOpen() const {
  return TheWindows().IsWindowInQueueOrOpen(OrderboardWindow::GetPrefabPath(promotion->PrefabsPrefix));
}

void OrderboardButton::Subscribe(Counted& until) { FollowOrders(*promotion->OrdersManager, until); }

void OrderboardButton::OpenWindow() { OrderboardWindow::Open(*promotion); }

}  // namespace Ostrel
