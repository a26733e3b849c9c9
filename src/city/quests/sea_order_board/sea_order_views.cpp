/*
 * Draws the slots of the sea order board as list items and map marks, and turns the player's
 * clicks into calls on the order or its manager. A view is given a slot through SetData and then
 * redraws itself when the manager reports a change or the count of an item changes. Finishing an
 * order pays its awards, with copies of the award views flying out while the board is the current
 * window. Dropping one goes through a second window that asks first.
 */
#include "city/quests/sea_order_board/sea_order_views.h"

#include "city/economy/inventory.h"
#include "city/economy/pay/pay_data.h"
#include "city/feature_windows/widgets/buy_with_cash_button.h"
#include "city/feature_windows/widgets/tween_templates.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/ways_out.h"
#include "city/hud/widgets/need_resource_widget.h"
#include "city/hud/widgets/resource_element.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/award_part.h"
#include "city/profile/profile_controller.h"
#include "city/quests/sea_order_board/sea_order_board_window.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;

namespace {

// The id of each slot in which something happens.
Stream<int> ChangedSlots(RandomQuestManager& orders) {
  // Finished and dropped quests come with their slot, a started one with its own SlotId, and a
  // freed slot as a bare id. Mapping them all to an int lets one subscription serve the four
  // events.
  const auto slotOf = [](const QuestEventData& ended) { return ended.Slot->Id; };
  return Merge(orders.QuestStartedObservable().Map([](const auto& order) { return order->SlotId; }),
               orders.FreeSlotObservable(), orders.QuestFinishedObservable().Map(slotOf),
               orders.QuestDroppedObservable().Map(slotOf));
}

std::vector<Ptr<ItemResource>> MissingFor(const RandomPromotionQuest& order) {
  std::vector<Ptr<ItemResource>> missing;
  for (const auto& task : order.Exercises) {
    const int item = task->Description->ItemId;
    // Needing 5 with 3 in stock gives 2 still to get; with 7 in stock the result is -2 and the
    // item is left out.
    const int lack = task->Need() - TheInventory().GetItemCount(item);
    if (lack > 0) missing.push_back(New<ItemResource>(item, lack));
  }
  return missing;
}

void LogSeaEarnings(const Resources& awards) {
  using namespace Vestra::AnalyticsController;
  for (const auto& award : awards) {
    if (award->Type == AwardType::cash)
      LogEvent_Currency_JewelEarned(award->Count(), true, JewelEarnedBy::SeaOrder);
    if (award->Type == AwardType::money)
      LogEvent_Currency_CoinEarned(award->Count(), CoinEarnedBy::SeaOrder, true);
  }
}

// Each award flies as a copy of its own view.
class FromOrdersViews final : public AwardRoute {
 public:
  explicit FromOrdersViews(std::vector<Ref<ResourceElement>> views) : views_(std::move(views)) {}

  Ref<SceneObject> TemplateOf(const AwardPart& part) const override {
    const auto* award = dynamic_cast<const ResourceAwardPart*>(&part);
    for (const auto& view : views_)
      if (award && view && view->ResourceType() == award->Resource->ResourceType()) return view->Object();
    return {};
  }

 private:
  const std::vector<Ref<ResourceElement>> views_;
};

}  // namespace

// --- SeaOrderItem

DESCRIBE(SeaOrderItem) {
  BASE(Component);
  FIELDS(activeState, cooldownState, lockedState, lockLevel, exercisesLayout, awardsLayout, useButton,
         buyButton, dropButton, lockedItems, timer, speedUpButton, speedUpCost, getQuestLoader);
  OPERATIONS(Animate);
}

void SeaOrderItem::OnWake() {
  useButton->OnClick.Add(this, &SeaOrderItem::Use);
  dropButton->OnClick.Add(this, &SeaOrderItem::Drop);
  speedUpButton->OnClick.Add(this, &SeaOrderItem::SpeedUp);
}

void SeaOrderItem::SetData(SeaOrderBoardController& controller, PromotionQuestSlot& shown) {
  // The ties of an earlier slot go first, or a view that is used again would still answer to them.
  StopFollowing();
  board = controller;
  slot = shown;
  Object().SetName(Format("Order{}", shown.Id));
  UpdateView();
  following_ = ChangedSlots(*controller.OrdersManager).Subscribe(this, [this](int id) {
    if (id == slot->Id) UpdateView();
  });
  // What one order pays or takes, another may need.
  goods_ = TheInventory().ItemCountChangedObservable().Subscribe(this, &SeaOrderItem::ShowButtons);
}

void SeaOrderItem::SetData(const SlotsCountPerLevel& level) {
  // slot and board keep their former values here. With the ties cut, no event can bring the old
  // order back over the locked state.
  StopFollowing();
  ShowOnly(*lockedState);
  lockLevel->SetText(std::to_string(level.Level));
}

void SeaOrderItem::StopFollowing() {
  for (const auto& earlier : {following_, goods_})
    if (earlier) earlier->Cut();
}

void SeaOrderItem::ShowOnly(const SceneObject& state) {
  for (const auto& one : {activeState, cooldownState, lockedState}) one->SetActive(&*one == &state);
}

void SeaOrderItem::UpdateView() {
  // cooldownState stands for every slot without an active order. What tells these apart is the
  // timer, on while the slot rests, and the loader, which waits while it is free.
  ShowOnly(slot->IsActive() ? *activeState : *cooldownState);
  if (slot->IsActive()) ShowOrder(*slot->Quest);
  timer->Object().SetActive(slot->IsResting());
  if (slot->Timer) {
    timer->SetTimer(*slot->Timer);
    speedUpCost->SetText(std::to_string(board->CooldownDataProvider->GetSkipCost(*slot)));
  }
  getQuestLoader->SetWaiting(slot->IsFree());
}

void SeaOrderItem::ShowOrder(RandomPromotionQuest& order) {
  ShowButtons();
  dropButton->Object().SetActive(order.CanRemove);
  // Being drawn counts as being seen. SeaOrderMapMark asks its manager for IsQuestUnviewed when it
  // decides on its progress indicator.
  board->OrdersManager->SetQuestProgressViewed(order);

  const auto awards = ViewsIn<ResourceElement>(*awardsLayout, order.Award.size());
  for (std::size_t i = 0; i < awards.size(); ++i)
    awards[i]->Init(*order.Award[i], ResourceElementType::small);
  const auto needs = ViewsIn<NeedResourceWidget>(*exercisesLayout, order.Exercises.size());
  for (std::size_t i = 0; i < needs.size(); ++i)
    needs[i]->Init(New<ItemResource>(order.Exercises[i]->Description->ItemId, order.Exercises[i]->Need()));
  for (std::size_t i = 0; i < lockedItems.size(); ++i) {
    // With three placeholders and two needs, the first two go off and the third stays on. Moving
    // each to the end in turn keeps their order among themselves.
    lockedItems[i]->SetActive(i >= needs.size());
    lockedItems[i]->MoveLast();
  }
}

void SeaOrderItem::ShowButtons() {
  // Changes of the stock arrive here at any time, also while the slot has no active order whose
  // tasks could be read.
  if (!slot->IsActive()) return;
  const auto missing = MissingFor(*slot->Quest);
  useButton->Object().SetActive(missing.empty());
  buyButton->Object().SetActive(!missing.empty());
  if (missing.empty()) return;
  buyButton->SetData(missing, {this, [this](const BuyWithCashButton::BoughtData& bought) {
                                 Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(
                                     bought.cashPrice, "",
                                     Vestra::AnalyticsController::JewelSpent::BuySeaOrderMissingItem);
                                 Use();
                               }});
}

void SeaOrderItem::Animate() {
  for (const auto& award : awardsLayout->FindAllBelow<ResourceElement>())
    TweenTemplates::CreateSqueeze(award->Object());
  for (const auto& need : exercisesLayout->FindAllBelow<NeedResourceWidget>())
    TweenTemplates::CreateSqueeze(need->Object());
}

void SeaOrderItem::Use() {
  // This copy keeps the order alive, as its awards are still read after FinishQuest, when the slot
  // may have let go of it.
  const Ptr<RandomPromotionQuest> order = slot->Quest;
  if (!order || !MissingFor(*order).empty()) return UpdateView();
  // The views are gathered before FinishQuest, because a finished event makes this item redraw
  // itself.
  const auto route = New<FromOrdersViews>(awardsLayout->FindAllBelow<ResourceElement>());
  order->FinishQuest();
  LogSeaEarnings(order->Award);
  if (auto* window = dynamic_cast<SeaOrderBoardWindow*>(TheWindows().CurrentWindow().Get()))
    return AwardController::Instance->GiveSingleAwards(order->Award, *window, Object().Position(), route);
  AwardController::Instance->GiveAwards(order->Award);
}

void SeaOrderItem::Drop() {
  TheWindows().OpenWindowOnTop(SeaOrderSkipWindow::Data(*slot, *board->CooldownDataProvider));
}

void SeaOrderItem::SpeedUp() {
  if (slot->IsResting()) board->OrdersManager->SpeedUpGetQuest(*slot, PriceAlwaysHolds());
}

// --- SeaOrderSkipWindow

SeaOrderSkipData::SeaOrderSkipData(PromotionQuestSlot& slot, ICooldownDataProvider& cooldowns)
    : DefaultWindowInitializer(SeaOrderSkipWindow::PREFAB_PATH),
      Slot(slot),
      CooldownDataProvider(cooldowns) {}

DESCRIBE(SeaOrderSkipWindow) {
  BASE(BaseWindow);
  FIELDS(timer, skipQuest);
}

void SeaOrderSkipWindow::Init(const Data& data) {
  BaseWindow::Init();
  const Ptr<RandomPromotionQuest> order = data.Slot->Quest;
  const auto wait = TheProfile().TimerManager->MakeTimer(
      data.CooldownDataProvider->GetQuestCooldown(*order, RandomQuestsState::Deleted));
  // The timer is made only to show a length of time, so it is paused at once and does not run down
  // while the player decides.
  wait->Pause();
  timer->SetTimer(*wait);
  skipQuest->OnClick.Add(this, [this, order] {
    // The lambda holds the order that was there when the window opened, not whatever the slot has
    // by now. If it is no longer open nothing is dropped, and the window closes all the same.
    if (order->IsOpen()) order->Drop(true);
    Close();
  });
}

// --- SeaOrderMapMark

DESCRIBE(SeaOrderMapMark) {
  BASE(Component);
  FIELDS(showOnTimer, showOnActive, showOnComplete, showOnSelected, icon, clock, progressIndicator);
}

void SeaOrderMapMark::SetData(PromotionQuestSlot& shown, RandomQuestManager& manager) {
  if (following_) following_->Cut();
  slot = shown;
  orderManager = manager;
  UpdateView();
  // Signal drops the values, so that both streams can be merged. The mark redraws at a change in
  // any slot, not just its own.
  following_ = Merge(ChangedSlots(manager).Signal(), TheInventory().ItemCountChangedObservable().Signal())
                   .Subscribe(this, &SeaOrderMapMark::UpdateView);
}

void SeaOrderMapMark::UpdateView() {
  const auto show = [](const Parts& parts, bool on) {
    for (const auto& part : parts) part->SetActive(on);
  };
  const Ptr<RandomPromotionQuest> order = slot->Quest;
  show(showOnSelected, selected);
  show(showOnTimer, !order);
  show(showOnActive, order && !order->CanComplete());
  show(showOnComplete, slot->CanComplete());
  clock->SetActive(!order);
  icon->Object().SetActive(slot->IsActive());
  progressIndicator->SetActive(order && !selected && orderManager->IsQuestUnviewed(*order));
  if (!order) return;
  const auto item =
      std::ranges::find_if(order->Award, [](const auto& award) { return award->Type == AwardType::item; });
  // The first award of type item gives the icon; an order that pays only money, say, falls back to
  // a money icon. The temporary Resource lives until the call returns.
  IconsManager::Instance->SetResourceToIcon(
      *icon, item != order->Award.end() ? **item : *New<Resource>(AwardType::money, 1));
}

void SeaOrderMapMark::SetSelected(bool isSelected, bool jump) {
  selected = isSelected;
  UpdateView();
  if (!selected || !jump) return;
  for (const auto& part : showOnSelected) TweenTemplates::CreateSqueeze(*part);
}

Task<> SeaOrderMapMark::Jump() {
  const Ref<Animator> anim = Object().Find<Animator>();
  if (!anim) co_return;
  anim->SetTrigger(MapMarkerJumpTrigger);
  // The trigger takes effect with the animator's next step. Without this frame's wait, the time
  // read below could be that of the state before, and already be 1.
  co_await NextFrame();
  co_await Until([&] { return anim->NormalizedTime() >= 1; });
}

}  // namespace Ostrel
