/*
 * Shows the collect items the player holds, uses them and leads to their shop. Each row finds its
 * item by its place in kCollectItems and follows the inventory to keep its count right. Using an
 * item goes from the row to the window, because the rows must be locked together until
 * UseInventoryItem reports back. The ways to the shop open BuyCollectWindow and close this one.
 */
#include "city/feature_windows/collect/collect_window.h"

#include "city/config/languages/localization.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/collect/buy_collect_window.h"
#include "city/feature_windows/inventory/use_item.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CollectItemView) {
  BASE(Component);
  FIELDS(Name, DescText, CountText, ButtonText, Icon, UseButton, BuyButton, ButtonLoader);
  OPERATIONS(OnUseButtonClick, OnBuyButtonClick);
}
DESCRIBE(CollectWindow) {
  BASE(BaseWindow);
  FIELDS(BuyButton, ItemViews);
  OPERATIONS(OnBuyButtonClick);
}

// --- An item

int CollectItemView::ItemId() const { return kCollectItems.at(index).itemId; }

void CollectItemView::Init(int place) {
  // Set before anything else, since ItemId and the text and picture names depend on it.
  index = place;
  Name->SetText(Localization::Loc(Localization::GetItem(ItemId())));
  DescText->SetText(Localization::Loc(Format("{}{}", kCollectItemDescription, index)));
  IconsManager::Instance->SetIconToImage(*Icon, Format("{}{}", kCollectItemPicture, index));
  UpdateUseState(false);
  RefreshItemCount();
  TheInventory().OnItemCountChanged.Add(this, &CollectItemView::RefreshItemCount);
}

void CollectItemView::RefreshItemCount() {
  const int held = TheInventory().GetItemCount(ItemId());
  CountText->SetText(Format("x{}", held));
  // With none held the button is hidden, not just disabled, and it comes back when the count rises
  // above zero.
  SetShown(*UseButton, held > 0);
}

void CollectItemView::UpdateUseState(bool isUsing) {
  UseButton->SetInteractable(!isUsing);
  BuyButton->SetInteractable(!isUsing);
  ButtonLoader->SetActive(isUsing);
  SetShown(*ButtonText, !isUsing);
}

void CollectItemView::OnUseButtonClick() { Object().FindAbove<CollectWindow>()->UseItem(*this); }

void CollectItemView::OnBuyButtonClick() {
  // The cast works because rows, kCollectItems and BuyCollecType share one order: row 2 opens the
  // Addstuff tab.
  BuyCollectWindow::OpenWindow(static_cast<BuyCollecType>(index));
  Analytics::Instance->ClickBuyCollectItemTrack(ItemId());
  Object().FindAbove<CollectWindow>()->Close();
}

// --- The window

void CollectWindow::OpenWindow() { TheWindows().AddWindowToQueue(PREFAB_PATH); }

void CollectWindow::Init() {
  // Views have to stand in the order of kCollectItems; a fifth one would throw in ItemId.
  for (int place = 0; const Ref<CollectItemView>& view : ItemViews) view->Init(place++);
}

void CollectWindow::UseItem(const CollectItemView& view) {
  // Locks before the request, so that a callback which came at once would still find the lock to
  // lift.
  SetUsing(true);
  UseInventoryItem(view.ItemId(), {this, [this] {
                                     SetUsing(false);
                                     Close();
                                   }});
}

void CollectWindow::SetUsing(bool isUsing) {
  for (const Ref<CollectItemView>& view : ItemViews) view->UpdateUseState(isUsing);
  BuyButton->SetInteractable(!isUsing);
}

void CollectWindow::OnBuyButtonClick() {
  // This button belongs to no single item, so it opens the first tab, while a row's button opens
  // its own.
  BuyCollectWindow::OpenWindow(BuyCollecType::Collet);
  Analytics::Instance->ClickBuyCollectTrack();
  Close();
}

}  // namespace Ostrel
