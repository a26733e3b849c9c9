/*
 * Sells packs of the collect items. The window's current tab picks an entry of kCollectItems, and
 * TabChangeUpdate fills the pack views from it. A purchase runs from OnBuyClick through Pay to
 * FetchPaidPack: the price is checked, then spent, then the award is fetched and the window
 * closes. From Pay on, SetBuying keeps the window's buttons locked until payment fails or the
 * window closes.
 */
#include "city/feature_windows/collect/buy_collect_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/collect/collect_window.h"
#include "city/feature_windows/paying/not_enough_cash_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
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

DESCRIBE(BuyCollectItemView) {
  BASE(Component);
  FIELDS(Title, Price, Count, DescText, PricePanel, Icon, Lock, ButtonLoader, ItemIcon, BuyButton);
  OPERATIONS(OnBuyClick);
}
DESCRIBE(BuyCollectWindow) {
  BASE(BaseWindow);
  FIELDS(CountText, ItemIcon, BackButton, tabs, ItemViews);
  OPERATIONS(OnBackButtonClick);
}

// It is paid for, so it arrives also when its window has gone.
static void FetchPaidPack(int actionId, int itemId, int pack, Ref<BaseWindow> window) {
  ProfileController& player = TheProfile();
  player.ActionsEventsController->Use(actionId);
  // Copies all it needs, as it runs after this function has returned; the window reference is
  // tested because the player may have left by then.
  const auto onArrival = [=] {
    Analytics::Instance->BuyCollectItem(itemId, pack);
    if (window) window->Close();
  };
  CityServer().GetAward(actionId, {}, false, ShowAwardType::drop, {player, onArrival});
}

// --- A pack

void BuyCollectItemView::Init(int tab, int pack) {
  itemId_ = kCollectItems.at(tab).itemId;
  Idx = pack;
  const DataBaseController& tables = TheDataBase();
  // Packs count from 1 and the array from 0: tab 0 with pack 1 gives action 100128, tab 2 with
  // pack 3 gives 100138. A pack outside 1 to 3 throws.
  actionData = tables.GetNonNullActionData(kCollectItems[tab].packs.at(pack - 1));
  const int count = actionData->Awards.value().at(0)->Count();

  // Shown on the last pack alone, here the third.
  Icon->SetActive(pack == std::ssize(kCollectItems[tab].packs));
  // Tab and pack are simply joined: tab 1, pack 2 asks for #BUY_COLLECT_ITEM_PACK_12.
  Title->SetText(Localization::Loc(Format("#BUY_COLLECT_ITEM_PACK_{}{}", tab, pack)));
  DescText->SetText(Localization::Loc(Format("{}{}", kCollectItemDescription, tab)));
  IconsManager::Instance->SetIconToImage(*ItemIcon, Format("{}{}", kCollectItemPicture, tab));
  Price->SetText(std::to_string(actionData->NeedResources.value().at(0)->Count()));
  Count->SetText(Format("×{}", count));

  const int held = TheInventory().GetItemCount(itemId_);
  // Reaching the limit exactly is allowed. With a limit of 10 and a pack of 5, holding 5 leaves it
  // on sale, holding 6 locks it.
  exceedsLimit_ = held + count > tables.GetItemData(itemId_)->Limit;
  Lock->SetActive(exceedsLimit_);
  UpdateBuyState(true);
}

// The limit outranks the caller, so unlocking the window after a failed payment doesn't open a
// pack that wouldn't fit.
void BuyCollectItemView::UpdateBuyState(bool mayBuy) { BuyButton->SetInteractable(mayBuy && !exceedsLimit_); }

void BuyCollectItemView::OnBuyClick() {
  const Resource& price = *actionData->NeedResources->front();
  if (TheCurrencies().HaveResource(price)) return Pay();
  // Once the player has enough, the purchase goes on without a second tap. Going to the bank
  // closes this window; other results leave it as it is.
  const auto onResult = [this](NotEnoughCashResult result) {
    if (result == NotEnoughCashResult::Enough) Pay();
    if (result == NotEnoughCashResult::BankButtonClicked) Object().FindAbove<BaseWindow>()->Close();
  };
  TheWindows().OpenWindowOnTop(NotEnoughCashWindow::Data(price.Count(), {this, onResult}));
}

void BuyCollectItemView::Pay() {
  SetWaiting(true);
  // The answer may come when this view is gone, so the handler holds references it can test and
  // its own copies of the ids instead of the view itself.
  const auto onPaid = [view = Ref<BuyCollectItemView>(*this), window = Object().FindAbove<BaseWindow>(),
                       actionId = actionData->Id, itemId = itemId_, pack = Idx](PayResult result) {
    // The waiting state is kept on success: the pack is still to arrive, and the window closes
    // when it does.
    if (result == PayResult::Success) return FetchPaidPack(actionId, itemId, pack, window);
    if (view) view->SetWaiting(false);
  };
  ProfileController& player = TheProfile();
  player.CurrencyManager->TryToUseResources({actionData->NeedResources->front()}, {player, onPaid},
                                            {.CancelObservable = PriceAlwaysHolds()});
}

void BuyCollectItemView::SetWaiting(bool isWaiting) {
  Object().FindAbove<BuyCollectWindow>()->SetBuying(isWaiting);
  ButtonLoader->SetActive(isWaiting);
  PricePanel->SetActive(!isWaiting);
}

// --- The window

void BuyCollectWindow::OpenWindow(BuyCollecType type) { TheWindows().OpenWindowOnTop(PREFAB_PATH, type); }

void BuyCollectWindow::Init(const BuyCollecType& type) {
  TabChangeUpdate(static_cast<int>(type));
  for (int index = 0; index < std::ssize(tabs); ++index) {
    tabs[index]->SetOnSilently(index == tab_);
    tabs[index]->OnValueChanged.Add(this, [this, index](bool isOn) {
      // A switch of tabs also reports the one turned off, which must not refill the views.
      if (!isOn) return;
      PlayCitySound(AudioClipType::ShopTransition);
      TabChangeUpdate(index);
    });
  }
  TheInventory().OnItemCountChanged.Add(this, &BuyCollectWindow::RefreshItemCount);
}

void BuyCollectWindow::TabChangeUpdate(int index) {
  tab_ = index;
  // The views have to stand in pack order, and a fourth one would make Init throw, as an item has
  // three packs.
  for (int pack = 1; const Ref<BuyCollectItemView>& view : ItemViews) view->Init(index, pack++);
  IconsManager::Instance->SetItemIconToImage(*ItemIcon, kCollectItems[index].itemId);
  RefreshItemCount();
}

void BuyCollectWindow::RefreshItemCount() {
  const int held = TheInventory().GetItemCount(kCollectItems[tab_].itemId);
  CountText->SetText(
      Localization::LocEx("#COLLECT_ITEM_LEFT_COUNT", Format("<color=#fff700> {}</color>", held)));
}

void BuyCollectWindow::SetBuying(bool isBuying) {
  BackButton->SetInteractable(!isBuying);
  // Tabs are locked as well, because a switch would run Init on the views, and that makes their
  // buy buttons work again in the middle of a payment.
  for (const Ref<Toggle>& tab : tabs) tab->SetInteractable(!isBuying);
  for (const Ref<BuyCollectItemView>& view : ItemViews) view->UpdateBuyState(!isBuying);
}

void BuyCollectWindow::OnBackButtonClick() {
  CollectWindow::OpenWindow();
  Close();
}

}  // namespace Ostrel
