/*
 * Shows the orders of a craft chain as one item per slot, with a row of counters for the items
 * that orders pay. Each OrderItem redraws itself from its slot when the chain's orders manager
 * reports a change, and recolours when the inventory changes. Its use button asks the currency
 * manager for what the order wants and finishes the order if the answer is that there is enough.
 * GiveAwards sends awards from an order's place to the counter of the same resource. An item needs
 * Init first, since it sets the slot and chain that the other methods read.
 */
#include "city/quests/events/orderboard_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/quests/exercise_description.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/widgets/resource_counter.h"
#include "city/hud/widgets/need_resource_widget.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/award.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/events/promotion_hints.h"
#include "city/quests/events/quest_views.h"
#include "city/quests/exercises/exercise.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "core/resources/resources_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "core/results/request_result.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// Makes one entry per task and does not merge them: two tasks for the same item, needing 2 and 3,
// give two entries, not one of 5.
Resources AskedBy(const RandomPromotionQuest& order) {
  Resources asked;
  for (const auto& task : order.Exercises)
    asked.push_back(New<ItemResource>(task->Description->ItemId, task->Need()));
  return asked;
}

class ToCounters final : public AwardRoute {
 public:
  explicit ToCounters(std::vector<Ref<ResourceCounter>> counters) : counters_(std::move(counters)) {}

  // Gives no destination when the part is not a resource award or no counter shows its type. A
  // failed cast leaves award null, which the loop tests before it reads the type.
  std::optional<Vector3> DestinationOf(const AwardPart& part) const override {
    const auto* award = dynamic_cast<const ResourceAwardPart*>(&part);
    for (const auto& counter : counters_) {
      if (award && counter && counter->ResourceType() == award->Resource->ResourceType())
        return counter->FlyTargetPosition();
    }
    return {};
  }

 private:
  const std::vector<Ref<ResourceCounter>> counters_;
};

}  // namespace

// --- An order

DESCRIBE(OrderItem) {
  BASE(Component);
  FIELDS(awardItemPrefab, craftIngridientAwardItemPrefab, exerciseItemPrefab, activeState, cooldownState,
         awardsLayout, exercisesLayout, dropButton, useButton, speedUpButton, timer, speedUpCost,
         getQuestLoader, characterPlaceholder, backImage, backCompleteColor);
}

void OrderItem::Init(CraftChainPromotion& chain, PromotionQuestSlot& shown) {
  promotion = chain;
  slot = shown;
  useButton->OnClick.Add(this, &OrderItem::Use);
  // The press drops nothing by itself: it opens a window that gets the slot and the cooldown data.
  dropButton->OnClick.Add(this, [this] {
    TheWindows().OpenWindowOnTop(
        CitizenQuestSkipWindow::Data(*promotion, *slot, *promotion->OrdersCooldownDataProvider));
  });
  speedUpButton->OnClick.Add(this, [this] {
    if (slot->IsResting()) promotion->OrdersManager->SpeedUpGetQuest(*slot, promotion->Stops());
  });
  // Of any slot: what is delivered for one order may be missing for another.
  RandomQuestManager& orders = *chain.OrdersManager;
  orders.OnQuestStarted.Add(this, &OrderItem::Refresh);
  orders.OnQuestFinished.Add(this, &OrderItem::Refresh);
  orders.OnQuestDropped.Add(this, &OrderItem::Refresh);
  orders.OnFreeSlot.Add(this, &OrderItem::Refresh);
  TheInventory().OnItemCountChanged.Add(this, &OrderItem::ShowWhetherReady);
  Refresh();
}

// A slot is shown in one of three ways: an active one shows its order, a resting one the timer and
// the price of skipping it, and one that is neither shows the spinner. An active slot must hold a
// quest, as it is dereferenced here.
void OrderItem::Refresh() {
  activeState->SetActive(slot->IsActive());
  cooldownState->SetActive(!slot->IsActive());
  if (slot->IsActive()) return ShowOrder(*slot->Quest);
  getQuestLoader->SetWaiting(!slot->IsResting());
  SetShown(*timer, slot->IsResting());
  if (!slot->IsResting()) return;
  timer->SetTimer(*slot->Timer);
  speedUpCost->SetText(std::to_string(promotion->OrdersCooldownDataProvider->GetSkipCost(*slot)));
}

void OrderItem::ShowOrder(const RandomPromotionQuest& order) {
  SetShown(*dropButton, order.CanRemove);
  // Refresh also comes for events of other slots, so the old elements go first or they would pile
  // up.
  for (const auto& layout : {awardsLayout, exercisesLayout, characterPlaceholder})
    Utils::DestroyAllChildren(*layout);
  for (const Ptr<Resource>& award : order.Award) {
    const bool isIngredient =
        award->Type == AwardType::item && TheDataBase().CraftDB->IsCraftIngredient(*award->ResourceType().Id);
    AddResourceElements({award}, *(isIngredient ? craftIngridientAwardItemPrefab : awardItemPrefab),
                        *awardsLayout);
    // The element just made is the last child. Moving it to the front puts ingredients before
    // other awards and reverses them among themselves: coins, A, B become B, A, coins.
    if (isIngredient) awardsLayout->Children().back()->MoveFirst();
  }
  for (const Ptr<Resource>& asked : AskedBy(order))
    Instantiate(*exerciseItemPrefab, &*exercisesLayout).Find<NeedResourceWidget>()->Init(asked);
  // Stands before the return below, so that an order without a character is coloured too.
  ShowWhetherReady();
  if (!slot->Character) return;
  ResourcesManagerExt::InstantiatePrefab(
      *ResourcesManager::Instance,
      PromotionUiPathsResolver::GetOrderboardCharacterResourcePath(promotion->Type, promotion->PrefabsPrefix,
                                                                   slot->Character->Id()),
      &*characterPlaceholder);
}

void OrderItem::ShowWhetherReady() {
  if (!backImage || !slot->IsActive()) return;
  const bool isAllAtHand = TheCurrencies().HaveResources(AskedBy(*slot->Quest));
  backImage->SetColor(isAllAtHand ? backCompleteColor : Color::White);
}

void OrderItem::Use() {
  // Raised before any check, so the tutorial step that waits for it finishes on the press itself,
  // whatever becomes of the delivery.
  OnUse();
  const Ptr<RandomPromotionQuest> order = slot->Quest;
  if (!order) return;
  // The merged signal lets a dropped order or a stopped chain call the request off.
  TheCurrencies()
      .TryToBuyResIfNotEnough(AskedBy(*order), true,
                              Merge(order->DroppedObservable().Signal(), promotion->Stops()))
      ->AddCompleted(order, [order = Ref(*order)](CanPayResult answer) {
        // The answer may come later than the press, so the order is asked again whether it is
        // still open before it is finished.
        if (answer == CanPayResult::EnoughResources && order->IsOpen()) order->FinishQuest();
      });
}

// --- The board

OrderboardData::OrderboardData(CraftChainPromotion& promotion)
    : DefaultWindowInitializer(OrderboardWindow::GetPrefabPath(promotion.PrefabsPrefix)),
      Promotion(promotion) {}

DESCRIBE(OrderboardWindow) {
  BASE(BaseWindow);
  FIELDS(orderItemPrefab, counterPrefab, ordersLayout, countersLayout);
}

// OrderboardButton looks the window up by this same path, so both must take it from here. The
// prefix "Farm" gives a path that ends in "CraftChain/Farm/Orderboard/OrderboardWindow".
std::string OrderboardWindow::GetPrefabPath(std::string_view prefix) {
  return Format("Prefabs/UI/Windows/Promotions/CraftChain/{}/Orderboard/OrderboardWindow", prefix);
}

void OrderboardWindow::Open(CraftChainPromotion& promotion) {
  if (promotion.Status() == PromotionStatus::showed) return promotion.ShowWindow();
  TheWindows().AddWindowToQueue(Data(promotion));
}

void OrderboardWindow::Init(const Data& data) {
  CraftChainPromotion& promotion = *data.Promotion;
  for (const auto& slot : promotion.OrdersManager->Slots()) {
    SceneObject& order = Instantiate(*orderItemPrefab, &*ordersLayout);
    order.SetName(Format("Order{}", slot->Id));
    // GiveAwards uses a slot id as an index into this list, so the ids must run from 0 in the
    // order of Slots().
    orderItems.emplace_back(order.Find<OrderItem>())->Init(promotion, *slot);
  }
  for (const int id : promotion.QuestsAwardItemIds()) {
    // Award items with another source get no counter, so ToCounters finds no destination for them.
    if (TheDataBase().GetItemData(id)->Source == ItemSource::Orderboard)
      Instantiate(*counterPrefab, &*countersLayout).Find<ResourceCounter>()->Init(ItemResourceType(id), true);
  }
  promotion.OrdersManager->SetAllQuestsProgressViewed();
  promotion.Stops().Subscribe(this, [this] { Close(); });
}

void OrderboardWindow::GiveAwards(const Resources& awards, int slotId) {
  AwardController::Instance->GiveAwards(awards, *this, orderItems.at(slotId)->Object().Position(),
                                        New<ToCounters>(countersLayout->FindAllBelow<ResourceCounter>()));
}

// Takes the first match in slot order and compares the type alone, not the amount. A slot without
// a quest has no awards and is passed over. With no match the result is empty, which the caller
// must test.
Ref<OrderItem> OrderboardWindow::GetOrderWithAward(int itemId) const {
  for (const Ref<OrderItem>& order : orderItems) {
    if (std::ranges::count(order->Awards(), ResourceType(ItemResourceType(itemId)), &Resource::ResourceType) >
        0)
      return order;
  }
  return {};
}

void OrderboardWindow::TutorialStep::OnStartWindowStep() {
  const Ref<OrderItem> order = dynamic_cast<OrderboardWindow&>(*window).GetOrderWithAward(itemId);
  // With no such order there is nothing to press, so the step ends at once instead of holding the
  // player.
  if (!order) return Finish();
  UnlockChildren({order->UseButton().Object()});
  PointAt(*this, order->UseButton(), {.side = 90});
  order->OnUse.Add(this, &TutorialStep::Finish);
}

}  // namespace Ostrel
