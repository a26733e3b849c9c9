/*
 * Keeps the fortune wheel's state in step with the player's coupons and the advertisement, and
 * gives the order boards their input handlers and tooltips. The wheel hears of coupons through a
 * subscription but polls for the advertisement with a timer. SetFirstState starts both and
 * StopWatching ends both.
 */
#include "city/entities/buildings/window_buildings.h"

#include "city/economy/fortune_wheel_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/surroundings.h"
#include "city/hud/tooltips/states/entity_tooltip_controllers.h"
#include "city/map/input/handlers/building_input_handlers.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "core/behaviours/game_load.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

void FortuneWheelEntity::SetFirstState() {
  // SetFirstState can run more than once, and without this the old timer and subscription would go
  // on beside the new ones.
  StopWatching();
  // The last step of its construction, or a friend's help, leaves a state behind that nothing else would end.
  if (IsIn(EntityStateType::Preparing) || IsIn(EntityStateType::Advertisement)) SetState({});
  // Has to come after the clearing above, as SetCouponState does nothing in the Preparing state.
  SetCouponState(TheInventory().GetItemCount(ItemID::COUPON_ID) > 0);
  couponWatch_ = TheInventory().OnItemCountChanged.Add(this, &FortuneWheelEntity::OnItemCountChanged);
  timer = Vestra::GameLoad::Instance->TimerManager->MakeTimer(TimeSpan::Seconds(checkTime));
  timer->OnTimer.Add(this, &FortuneWheelEntity::OnTimer);
}

void FortuneWheelEntity::SetCouponState(bool coupon) {
  if (IsIn(EntityStateType::Disastering) || IsIn(EntityStateType::Preparing)) return;
  if (coupon) return SetPlainState(EntityStateType::Coupon);
  if (IsIn(EntityStateType::Coupon)) SetState({});
}

void FortuneWheelEntity::OnItemCountChanged(int itemId, int count, int diff) {
  if (itemId != ItemID::COUPON_ID) return;
  // Equal numbers mean that there were none before: 2 with a diff of 2 came from 0, while 3 with a
  // diff of 1 came from 2 and changes nothing.
  if (count > 0 && count == diff) SetCouponState(true);
  if (count == 0 && diff < 0) SetCouponState(false);
}

void FortuneWheelEntity::OnTimer() {
  timer->Restart(TimeSpan::Seconds(checkTime));
  // Only a wheel without a state offers the advertisement, so it does not take the place of a
  // coupon.
  if (!State() && TheFortuneWheel().IsReadyToShowAd()) SetPlainState(EntityStateType::Advertisement);
}

void FortuneWheelEntity::StopWatching() {
  if (timer) std::exchange(timer, nullptr)->Cancel();
  if (couponWatch_) std::exchange(couponWatch_, nullptr)->Cut();
}

void FortuneWheelEntity::Destroy() {
  StopWatching();
  Entity::Destroy();
}

// --- Order boards

Ptr<BaseInputHandler> OrderboardEntity::CreateInputHandler() { return New<OrderboardInputHandler>(*this); }

Ptr<IEntityTooltipController> OrderboardEntity::CreateTooltipController() {
  // Without a promotion there is no order manager to show, hence no tooltip.
  if (const auto chain = CraftChainPromotion::Of(*this))
    return New<OrderboardTooltipController>(*this, *chain->OrdersManager);
  return {};
}

Ptr<BaseInputHandler> SeaOrderBoardEntity::CreateInputHandler() {
  return New<SeaOrderBoardInputHandler>(*this);
}

Ptr<IEntityTooltipController> SeaOrderBoardEntity::CreateTooltipController() {
  return New<OrderboardTooltipController>(*this, TheSeaOrders());
}

}  // namespace Ostrel
