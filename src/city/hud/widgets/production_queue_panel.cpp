/*
 * Draws the production queue of a building and turns clicks on its slots into actions. UpdateSlots
 * runs once in Init and again at each change of the slots, giving each item either a slot state or
 * a price. A click comes back through the item to OnSlotClick, which buys, speeds up or collects.
 * The panel doesn't alter the items after such an action, but relies on the building to announce
 * the change.
 */
#include "city/hud/widgets/production_queue_panel.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/states/production_queue_state.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/windows/base_window.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

using namespace platform;

namespace {

// Takes for granted that the building's data has production slots. The position in this list is
// the slot index used everywhere in the panel.
const std::vector<ProductionSlotData>& SlotsOf(const Entity& workshop) {
  return workshop.Data->BuildingData->ProductionSlots.value();
}

}  // namespace

DESCRIBE(ProductionSlotItem) {
  BASE(Component);
  FIELDS(button, progressImage, progressTimer, inQueueIconImage, inProgressIconImage, completeIconImage,
         slotPriceTextField, skipPriceTextField);
  FIELDS(progressStatesContainer, inProgressContainer, completeContainer, emptyStatesContainer,
         inQueueContainer, slotPriceContainer, loaderContainer);
}

void ProductionSlotItem::Init(ProductionQueueEntity& building) {
  entity = building;
  button->OnClick.Add(this, [this] { OnClick(*this); });
}

void ProductionSlotItem::Fill(Ptr<ProductionSlotState> slotState) {
  using enum ProductionSlotStateType;
  // The timer and the tick subscription of the previous state must end before the state is
  // replaced. The tick handler reads slotState_, which may be empty from here on.
  progressTimer->Clear();
  if (ticks_) ticks_->Cut();
  slotState_ = std::move(slotState);
  // An empty slot is drawn like a waiting one, just without the product icon.
  const ProductionSlotStateType type = slotState_ ? slotState_->Type() : InQueue;

  ShowFace(type == InProgress || type == Complete);
  completeContainer->SetActive(type == Complete);
  inProgressContainer->SetActive(type == InProgress);
  inQueueContainer->SetActive(true);
  slotPriceContainer->SetActive(false);
  loaderContainer->SetActive(type == Prepare);
  inQueueIconImage->Object().SetActive(static_cast<bool>(slotState_));
  // What follows reads the product from the state, so an empty slot has to stop here.
  if (!slotState_) return;

  ShowProduct(type == Complete     ? *completeIconImage
              : type == InProgress ? *inProgressIconImage
                                   : *inQueueIconImage);
  // No ticks are followed for a finished slot, so its bar is filled here.
  if (type == Complete) progressImage->SetFillAmount(1);
  if (type == InProgress) FollowProgress();
}

void ProductionSlotItem::Fill(const Resources& price) {
  ShowFace(false);
  inQueueContainer->SetActive(false);
  loaderContainer->SetActive(false);
  slotPriceContainer->SetActive(true);
  // Only the cash part of the price is shown, and a price without one reads 0.
  const auto cash =
      std::ranges::find_if(price, [](const Ptr<Resource>& part) { return part->Type == AwardType::cash; });
  slotPriceTextField->SetText(std::to_string(cash == price.end() ? 0 : (*cash)->Count()));
}

void ProductionSlotItem::ShowFace(bool isBegun) {
  progressStatesContainer->SetActive(isBegun);
  // The two containers exclude each other. Finished slots count as begun as well and so take the
  // larger size, 180 against 140.
  emptyStatesContainer->SetActive(!isBegun);
  Object().FindOrAdd<LayoutElement>().SetPreferred(Vector2::One *
                                                   (isBegun ? IN_PROGRESS_SIZE : IN_QUEUE_SIZE));
}

void ProductionSlotItem::ShowProduct(Image& icon) const {
  IconsManager::Instance->SetItemIconToImage(icon, entity->GetProductionIconName(slotState_->ProductionId));
}

void ProductionSlotItem::FollowProgress() {
  const Ref<ProductionQueueState> queue = entity->StateAs<ProductionQueueState>();
  if (!queue->Timer) return;
  progressTimer->SetTimer(*queue->Timer);
  ticks_ = queue->Timer->ObserveTimeLeft().Subscribe(this, [this, queue](TimeSpan left) {
    // The bar grows as the time left shrinks: with 15 of 60 seconds left it stands at 1 - 15/60 =
    // 0.75.
    progressImage->SetFillAmount(1 - left.TotalSeconds() / slotState_->Duration.TotalSeconds());
    // The queue state is held by a Ref and tested at each tick, as it may be gone by then.
    if (queue) skipPriceTextField->SetText(std::to_string(queue->SpeedUpCost()));
  });
}

DESCRIBE(ProductionQueuePanel) {
  BASE(Component);
  FIELDS(slotsLayout, slotItemPrefab, occupied);
}

void ProductionQueuePanel::Init(ProductionQueueEntity& building, BaseWindow& owner) {
  entity = building;
  window = owner;
  UpdateSlots();
  // Redrawing ends when the window starts to close, not when it is gone.
  building.SlotsChangedObservable()
      .Until(owner.StartCloseObservable())
      .Subscribe(this, &ProductionQueuePanel::UpdateSlots);
}

void ProductionQueuePanel::UpdateSlots() {
  const auto* queue = entity->StateAs<ProductionQueueState>();
  const std::vector<ProductionSlotData>& slots = SlotsOf(*entity);
  const int owned = entity->ProductionSlotsCount();
  const JsonObject places{{"taken", queue ? queue->SlotsCount() : 0}, {"all", owned}};
  occupied->SetText(Localization::LocEx("#CRAFT_QUEUE", places));
  for (int index = 0; index < std::ssize(slots); ++index) {
    // Only the first slot not yet owned is offered. With 6 slots and 3 owned, items 0 to 2 show
    // states, item 3 shows its price and the last two get no item. With all owned, the loop simply
    // runs out.
    if (index == owned) return ItemAt(index).Fill(slots[index].Price);
    ItemAt(index).Fill(queue ? queue->GetSlotState(index) : nullptr);
  }
}

ProductionSlotItem& ProductionQueuePanel::ItemAt(int index) {
  // Items are made once and then reused. A new one is appended, so indexes must be asked for in
  // rising order without gaps, as UpdateSlots does.
  if (index < std::ssize(slotItems)) return *slotItems[index];
  ProductionSlotItem& item =
      *slotItems.emplace_back(Instantiate(*slotItemPrefab, &*slotsLayout).Find<ProductionSlotItem>());
  item.Init(*entity);
  // The index can be captured for good because an item keeps its place in slotItems.
  item.OnClick.Add(this, [this, index](ProductionSlotItem& clicked) { OnSlotClick(clicked, index); });
  return item;
}

void ProductionQueuePanel::OnSlotClick(ProductionSlotItem& item, int index) {
  // Must come first, since an item for sale has no state to examine. It also makes a bought slot
  // react as an owned one without a new handler.
  if (index >= entity->ProductionSlotsCount()) return BuySlot(index);
  const Ptr<ProductionSlotState> slot = item.SlotState();
  if (!slot) return;
  if (slot->Type() == ProductionSlotStateType::InProgress) return SpeedUp(*slot);
  // Waiting and preparing slots ignore clicks.
  if (slot->Type() != ProductionSlotStateType::Complete) return;
  if (const auto awards = entity->LootProductionSlot(index))
    AwardController::Instance->GiveAwards(*awards, *window, item.Object().Position());
}

// What has been paid for reaches the workshop also when the window has closed meanwhile.
void ProductionQueuePanel::BuySlot(int index) {
  // Captures the building and the index instead of the panel, so that the handler needs nothing of
  // the window.
  const auto onPaid = [workshop = entity, index](PayResult result) {
    if (result == PayResult::Success) workshop->BuyProductionSlot(index);
  };
  TheCurrencies().TryToUseResources(SlotsOf(*entity)[index].Price, {entity, onPaid},
                                    {.CancelObservable = PriceAlwaysHolds()});
}

void ProductionQueuePanel::SpeedUp(const ProductionSlotState& slot) {
  const auto onPaid = [workshop = entity](PayResult result, const Ptr<Request>& request) {
    if (result == PayResult::Success) workshop->SpeedUpProduction(*request);
  };
  // The purchase is tied to the slot as it is now. Once its type or the state of the building
  // changes, the cost worked out below may no longer fit, so either signal cancels it.
  const PayData payData{.CancelObservable = Merge(slot.TypeChangedObservable(),
                                                  entity->EntityStateChangedObservable().Signal())};
  TheCurrencies().TryToBuySpeedUpProduction(*entity, entity->StateAs<ProductionQueueState>()->SpeedUpCost(),
                                            {entity, onPaid}, payData, false);
}

}  // namespace Ostrel
