/*
 * Lists the places of the bag, gives stored items back and sells further places. A row or the
 * button only asks ItemInventoryController for the change; the popup listens to the amounts there
 * and reloads the whole list, which hands the rows their new data. The order of the items is read
 * from the views on the shelf, so BoardInventoryPopup::Instance must be set before the popup loads
 * its list.
 */
#include "merge/board_views/bag/inventory_popup.h"

#include "city/tutorials/in_time_tutorial_controller.h"
#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_inventory_controller.h"
#include "merge/board_views/bag/bag_buttons.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/input/double_click.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(InventoryScrollerRowCellItemView) {
  BASE(Component);
  FIELDS(_goExist, _expandEffect, _buttonIcon, _buttonInfo);
}
DESCRIBE(InventoryExpansionButton) {
  BASE(Component);
  FIELDS(_textPrice, _goDisable, GuideHand);
}
DESCRIBE(InventoryPopup) {
  BASE(BasePopup);
  FIELDS(_slot, _scroller);
}

void InventoryScrollerRowCellItemView::OnWake() {
  OnClickSoundAsObservable(*_buttonIcon).Subscribe(this, &InventoryScrollerRowCellItemView::OnClick);
  OnClickSoundAsObservable(*_buttonInfo).Subscribe(this, [this] {
    ItemInfoPopup::CheckAndShow(_data->ItemType);
  });
}

void InventoryScrollerRowCellItemView::SetData(Ref<MergeItemLocal> item) {
  _data = item;
  _goExist->SetActive(static_cast<bool>(item));
  if (item)
    _buttonIcon->Object().Find<Image>()->SetSprite(AtlasConfig::Instance->GetItemIcon(item->ItemType));
}

void InventoryScrollerRowCellItemView::OnClick() {
  // Pop changes the inventory, and the reload that follows can put another item or none into
  // _data, while the effect below still needs the type of this one.
  const Ref<MergeItemLocal> item = _data;  // the list closes up at once
  if (!_inventoryManager->Pop(*item, false)) return;
  DoubleClick::CountsOnce();
  GetEffectController::Instance->PopInventory(item->ItemType, _buttonIcon->Object().Position());
  PlaySfx(SFX::xu_faming_chuqu);
}

void InventoryScrollerRowCellItemView::ShowExpandEffect() {
  PlayClick();
  _expandEffect->SetActive(true);
}

void InventoryExpansionButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, &InventoryExpansionButton::OnClickExtensions);
  // The button hides itself here, and the same subscription shows it again, so it must not end
  // when the object is switched off.
  _inventoryManager->Amount().Subscribe(this, [this] {
    const bool canGrow = _inventoryManager->PossibleExpand() && _inventoryManager->PossibleExpansion();
    Object().SetActive(canGrow);
    _goDisable->SetActive(!canGrow);
    _textPrice->SetText(std::to_string(_inventoryManager->ExpansionGold()));
  });
  Receive<Vestra::GuideHand>().Subscribe(this, [this](const Vestra::GuideHand& hand) {
    if (hand.TargetType == GuideHandType::StorePopup_BuyExpandButton) GuideHand->SetActive(hand.ShowValue);
  });
}

void InventoryExpansionButton::OnClickExtensions() {
  // The toast only informs the player. TryExpansion is still called, and its result alone decides
  // whether the effect is shown.
  if (!FundController::Instance->EnoughGold(_inventoryManager->ExpansionGold()))
    ShowToast("CoinNotEnough_Tips_01");
  if (!_inventoryManager->TryExpansion()) return PlayClick();
  InventoryPopup::Instance->ShowExpandEffect();
  PlaySfx(SFX::xu_faming_kuozhang);
}

void InventoryPopup::Construct() {
  Instance = *this;
  Merge(_inventoryManager->ObservableTotalAmount(), _inventoryManager->Inventory().SizeChanges())
      .Subscribe(this, [this] {
        // A hidden popup can skip this, as OnStartShow reloads in any case.
        if (IsShown()) ReloadScroll();
      });
}

void InventoryPopup::OnStartShow() {
  BasePopup::OnStartShow();
  ReloadScroll();
}

void InventoryPopup::OnFinishedShow() {
  if (_inventoryManager->Inventory().IsEmpty() && CanShowTutorial())
    UIViewController::ShowView("GuideDialogInventoryEmpty");
}

void InventoryPopup::OnFinishedHide() {
  // Takes back the hand that InventoryButton asked for, so that it does not point at the button
  // the next time the bag opens.
  Publish(GuideHand{false, GuideHandType::StorePopup_BuyExpandButton, -1});
}

bool InventoryPopup::CanShowTutorial() {
  GuideController& guide = *GuideController::Instance;
  // True while at least one of the three steps is open, false once all are done.
  return !guide.IsFinish(TutorialStep::Merge_4_Lemon01) || !guide.IsFinish(TutorialStep::UnlockBook) ||
         !Ostrel::InTimeTutorialController::IsCompleted(
             Ostrel::InTimeTutorialController::STICKERBOOK_CITY_INFO);
}

// In the order in which they stand on the shelf.
void InventoryPopup::ReloadScroll() {
  std::vector<Ref<MergeItemLocal>> places;
  for (const auto& view : BoardInventoryPopup::Instance->Content().FindAllBelow<ItemFacade>()) {
    if (view->Item()->ItemLocal->Stored) places.push_back(view->Item()->ItemLocal);
  }
  // Free places are empty entries behind the items: 3 items with 6 places give 6 rows, the last 3
  // of them free. The maximum keeps items from being cut off if there are more of them than
  // places.
  places.resize(std::max<std::size_t>(places.size(), _inventoryManager->TotalAmount()));
  slots_.Show(*container_, *_slot, places, [](auto& slot, const auto& item) { slot.SetData(item); });
}

void InventoryPopup::ShowExpandEffect() {
  // The effect goes to the last row, since free places are listed last. At least one row must
  // exist.
  if (!IsShown()) return;
  (*std::prev(slots_.end()))->ShowExpandEffect();
  // Waits a frame so that the added row can count in the height of the list.
  InNextFrame(this, [this] { _scroller->SetNormalizedPosition(0, Axis::Vertical); });
}

}  // namespace Vestra
