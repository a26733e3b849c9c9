/*
 * Takes items that are dropped on the bag, opens the bag on a press and keeps a view on the shelf
 * for the stored items. The three views share ItemInventoryController, which decides what fits and
 * holds the list. A drop runs through the base class first, and the button adds its effect only if
 * the item was taken.
 */
#include "merge/board_views/bag/bag_buttons.h"

#include "merge/board/board_messages.h"
#include "merge/board/item_inventory_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/in_out_effect.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/guide/guide_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(BoardInventoryButton) { BASE(DropZone); }
DESCRIBE(InventoryButton) {
  BASE(BoardInventoryButton);
  FIELDS(_effectInOut, _effectStore, guideHand);
}
DESCRIBE(BoardInventoryPopup) {
  BASE(Component);
  FIELDS(Scroller);
}

// Both streams must say true for the view to be shown. The subscription is tied to the view and
// not to the time it is active, or a hidden view could not come back.
static void ShowWithBag(Component& view, const GuideController& guide, const ItemInventoryController& bag) {
  CombineLatest(std::logical_and(), guide.ObsPossibleInventory(), bag.EnableInventory())
      .Subscribe(view, [view = &view](bool show) { view->Object().SetActive(show); });
}

bool BoardInventoryButton::Drop(ItemFacade& dragged) {
  // If the bag still has room, the refusal is about this item; otherwise the bag is full.
  if (!_inventoryManager->CheakToPush(*dragged.Item())) {
    ShowToast(_inventoryManager->PossiblePush() ? "Board_BagNotNow" : "Board_BagFull");
    return false;
  }
  _inventoryManager->Push(*dragged.Item());
  PlaySfx(SFX::xu_faming_zai);
  return true;
}

void InventoryButton::OnWake() {
  ShowWithBag(*this, *guide_, *_inventoryManager);
  Object().Find<Button>()->OnClick.Add(this, [this] { OnClick().OwnedBy(this); });
  Receive<GuideHand>().Subscribe(this, [this](const GuideHand& hand) {
    if (hand.TargetType != GuideHandType::MainPlate_InventroyButton) return;
    guideHand->SetAnimation(hand.AnimationType);
    guideHand->Object().SetActive(hand.ShowValue);
  });
}

void InventoryButton::OnDisable() {
  // A hand left on would make the next press count as wasSent.
  if (guideHand) guideHand->Object().SetActive(false);
}

// Who was sent here for lack of room, and has bought the large board, is shown the way to a larger bag.
Task<> InventoryButton::OnClick() {
  // Read before the view opens, as this button may be disabled by then and OnDisable switches the
  // hand off.
  const bool wasSent = guideHand->Object().IsSwitchedOn();
  CountPress(BoardPress::Inventory);
  PlayClick();
  UIViewController::ShowView("Inventory");
  if (!wasSent || _inventoryManager->PossiblePush() || !_inventoryManager->PossibleExpand() ||
      !TheSave().Shop->CheckBoardExpand())
    co_return;
  // The expansion button in the popup subscribes when it wakes, so a message published before the
  // popup is up could be missed.
  co_await Until([] { return UIViewController::CheckView("Inventory"); });
  Publish(GuideHand{true, GuideHandType::StorePopup_BuyExpandButton, -1});
}

void InventoryButton::In(ItemFacade& dragged) {
  if (_inventoryManager->CheakToPush(*dragged.Item())) _effectInOut->In();
}

void InventoryButton::Out(ItemFacade&) { _effectInOut->Out(); }

bool InventoryButton::Drop(ItemFacade& dragged) {
  if (!BoardInventoryButton::Drop(dragged)) return false;
  // Switching it off first starts the effect again even if it is still on from the last drop.
  _effectStore->SetActive(false);
  _effectStore->SetActive(true);
  return true;
}

SceneObject& BoardInventoryPopup::Content() const { return Scroller->Content()->Object(); }

void BoardInventoryPopup::OnWake() {
  Instance = *this;
  ShowWithBag(*this, *guide_, *_inventoryManager);
}

void BoardInventoryPopup::OnEnable() {
  // Several changes of the boards in one frame lead to a single Fill.
  boards_->BoardContainer().Values().GatherPerFrame().Subscribe(TiesWhileActive(), [this] { Fill(); });
}

void BoardInventoryPopup::Fill() {
  if (MergeBoardController::Current() != MergeBoardIdent::Main) return;
  MergeItemContentController& items = *boards_->Content()->ItemContentManager;
  for (const auto& stored : _inventoryManager->Inventory()) {
    // Items that already have a content are passed over, so Fill can run repeatedly without making
    // second views.
    if (!items.Contains(*stored)) items.CreateByWarehouse(*stored).Facade()->EnterBag({});
  }
}

}  // namespace Vestra
