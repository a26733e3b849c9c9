/*
 * Lets the player put grown flowers into a store and take them out again. The board's button tests
 * and stores what is dropped on it, the popup numbers its slot views on opening, and each view
 * turns taps and drags into changes of the stack with its number. The contents live in the
 * inventory controller that all three share. Views read them by slot number and draw them again
 * when the controller tells of a change, so a view's number must be set before it is used.
 */
#include "lobby/passes/flower_garden/flower_inventory.h"

#include "core/resources/atlas_config.h"
#include "merge/board/board_cells.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/in_out_effect.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/loop/frame.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FlowerGardenInventoryButton) {
  BASE(DropZone);
  FIELDS(_effectInOut, _effectStore);
}
DESCRIBE(FlowerGardenInventoryItemView) {
  BASE(Component);
  FIELDS(_imageIcon, _textCount);
}
DESCRIBE(FlowerGardenInventoryPopup) { BASE(BasePopup); }

// --- The button

void FlowerGardenInventoryButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [] {
    CountPress(BoardPress::FlowerInventory);
    PlayClick();
    UIViewController::ShowView("FlowerGardenInventory");
  });
}

// An empty facade is refused before its type is read. Hovering and dropping both ask here, so the
// effect never invites an item that the drop would turn down at this check.
bool FlowerGardenInventoryButton::Takes(ItemFacade& dragged) const {
  const auto item = dragged.Item();
  return item && _inventoryManager->PossibleAddItem(item->ItemType()) && item->InventoryCanBeAdded();
}

void FlowerGardenInventoryButton::In(ItemFacade& dragged) {
  if (Takes(dragged)) _effectInOut->In();
}

void FlowerGardenInventoryButton::Out(ItemFacade&) { _effectInOut->Out(); }

// Asked after a refusal. An item from outside the garden gets its own text whatever its level; a
// garden item at its top level is told of a full store, one below it that it has not grown.
static std::string_view ReasonNotToTake(ItemType type) {
  if (!DataItem::IsFlowerGardenItem(type)) return "Board_BagNotNow";
  return DataItem::IsMaxLevel(type) ? "FlowerStore_Full" : "FlowerStore_NotGrown";
}

bool FlowerGardenInventoryButton::Drop(ItemFacade& dragged) {
  const ItemType type = dragged.Item()->ItemType();
  // AddItem runs only if Takes agrees, and may still refuse. The item leaves the board after the
  // store has accepted it, so a refusal loses nothing.
  if (!Takes(dragged) || !_inventoryManager->AddItem(type)) {
    ShowToast(ReasonNotToTake(type));
    return false;
  }
  TheBoard().ItemContentManager->Remove(*dragged.Item()->ItemLocal);
  PlaySfx(SFX::xu_faming_zai);
  // Switching it off first starts the effect again if it is still on from the last drop.
  _effectStore->SetActive(false);
  _effectStore->SetActive(true);
  return true;
}

// --- A stack

void FlowerGardenInventoryItemView::SetInfo(int slotIndex) {
  slotIndex_ = slotIndex;
  // The popup may have closed during a drag or a slide, so both are ended here and the view
  // returns to its parent's origin.
  pointer_.reset();
  StopTweens(Object());
  Object().SetLocalPosition({});
  InfoValidate();
}

// Draws the contents without touching the position, so it can run during a drag or a slide. A view
// without a stack is switched off and keeps its old icon.
void FlowerGardenInventoryItemView::InfoValidate() const {
  const auto stack = _inventoryManager->GetSlot(slotIndex_);
  Object().SetActive(stack.has_value());
  if (!stack) return;
  _imageIcon->SetSprite(AtlasConfig::Instance->GetItemIcon(stack->first));
  _textCount->SetText(std::to_string(stack->second));
}

void FlowerGardenInventoryItemView::OnPointerClick(const PointerEvent&) {
  // A click during a drag must not also put a flower on the board.
  if (pointer_) return;
  PlayClick();
  Pop();
}

void FlowerGardenInventoryItemView::Pop() const {
  const auto stack = _inventoryManager->GetSlot(slotIndex_);
  const auto board = MergeBoardController::Instance->Content();
  // Nothing has changed up to the check of the cell, so a missing stack, a missing board or a full
  // one costs no flower.
  if (!stack || !board) return;
  const auto cell = board->SlotManager->GetEmptyAnyRandom();
  if (!cell) return ShowToast("SpaceNotEnough_Tips_01");
  board->ItemContentManager->CreateByInventory(*MergeItemLocalFactory::CreateDefault(stack->first), *cell);
  _inventoryManager->RemoveItem(slotIndex_, 1);
  GetEffectController::Instance->PopFlowerInventory(stack->first, Home());
  PlaySfx(SFX::xu_faming_chuqu);
}

void FlowerGardenInventoryItemView::OnBeginDrag(const PointerEvent& event) {
  StopTweens(Object());
  // The slot itself moves behind its siblings in order, so that they don't cover the dragged
  // stack. The popup's list was gathered earlier and keeps its numbering.
  Object().Parent()->MoveLast();
  pointer_ = event.position;
}

void FlowerGardenInventoryItemView::OnUpdate() {
  constexpr float speed = 25;
  if (!pointer_) return;
  const Vector3 place = Object().Position(), target{pointer_->x, pointer_->y, place.z};
  // The stack trails the pointer by a share of the distance: at 60 frames a second 25/60, about
  // 0.42. From 0.04 seconds a frame the share is held at 1, so it never overshoots.
  Object().SetPosition(place + (target - place) * std::min(FrameStep() * speed, 1.0f));
}

void FlowerGardenInventoryItemView::OnEndDrag(const PointerEvent& event) {
  pointer_.reset();
  // The pointer decides, not the trailing view. Home's depth is used so that z adds nothing to the
  // distance.
  const auto other = Object().FindAbove<FlowerGardenInventoryPopup>()->SlotAt(
      {event.position.x, event.position.y, Home().z});
  if (!other || other == this) return MoveHomeFrom(Object().Position());
  DropTo(*other);
}

// The views stay with their slots: it is their contents that seem to travel.
void FlowerGardenInventoryItemView::DropTo(FlowerGardenInventoryItemView& other) {
  // Kept before the views are moved, as the slides below start from here.
  const Vector3 dropped = Object().Position();
  if (_inventoryManager->IsSameType(slotIndex_, other.slotIndex_)) {
    // The icon is fetched before Merge can empty this slot. If some flowers stay behind, the view
    // slides back with them; otherwise a separate icon flies to the other slot, since this view is
    // hidden by then.
    const Ptr<Sprite> icon = _imageIcon->GetSprite();
    if (_inventoryManager->Merge(slotIndex_, other.slotIndex_)) return MoveHomeFrom(dropped);
    SetInfo(slotIndex_);  // it is empty now
    GetEffect& lastOfIt = GetEffect::Spawn(icon, dropped, *other.Object().Parent());
    lastOfIt.SetScaleMergeOutEffect(other.Home()).OwnedBy(lastOfIt);
  } else {
    _inventoryManager->Swap(slotIndex_, other.slotIndex_);
    // After the swap the other view already shows the dragged stack and slides home from where it
    // was dropped, while this one slides in from the other's home. To the eye the stacks change
    // places.
    other.MoveHomeFrom(dropped);
    MoveHomeFrom(other.Home());
  }
}

void FlowerGardenInventoryItemView::MoveHomeFrom(const Vector3& place) const {
  InfoValidate();
  // A slide that is still running would pull the view away from the new starting place.
  StopTweens(Object());
  Object().SetPosition(place);
  MoveLocalTo(Object(), {}, 0.4f);
}

// --- All of them

void FlowerGardenInventoryPopup::Construct() {
  // Views of empty slots are switched off; leaving them out would shift the numbers and make empty
  // slots impossible to drop on.
  _slots = Object().FindAllBelow<FlowerGardenInventoryItemView>(Inactive::Include);
  _inventoryManager->ObservableChanged().Subscribe(this, [this] {
    // A closed popup can skip the change, because opening it draws all slots again.
    if (!IsShown()) return;
    for (const auto& slot : _slots) slot->InfoValidate();
  });
}

void FlowerGardenInventoryPopup::OnStartShow() {
  BasePopup::OnStartShow();
  for (int index = 0; const auto& slot : _slots) slot->SetInfo(index++);
}

Ref<FlowerGardenInventoryItemView> FlowerGardenInventoryPopup::SlotAt(const Vector3& place) const {
  const auto distance = [&](const auto& slot) { return (slot->Home() - place).Length(); };
  const auto nearest = std::ranges::min(_slots, {}, distance);
  // The first two slots give the spacing, so there must be at least two. With a spacing of 200 the
  // reach is 150: a drop 140 away from the nearest slot counts, one 160 away gives null.
  const float spacing = (_slots.at(1)->Home() - _slots.at(0)->Home()).Length();
  return distance(nearest) <= 0.75f * spacing ? nearest : nullptr;
}

}  // namespace Vestra
