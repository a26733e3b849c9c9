/*
 * Runs the buttons that act on the selected item, and the switches and the popup around selling.
 * SelectionButton holds the common path: a timer tick or a change of the selection leads to
 * Refresh, which shows the button if the item is offered and then lets Show write prices and
 * times. A click tests the offer again before Press hands the work to the item's parts or to a
 * controller. A sale may first pass through SaleConformPopup, which calls back on a yes.
 */
#include "merge/board_views/panel/selection_buttons.h"

#include "core/reactive/click_streams.h"
#include "core/time/time_util.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_sale_controller.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/items/item_changes.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/board_slots.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/economy/get_effect.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "savedata/tables/items/data_item.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/events/board_events.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(SelectionButton) {
  BASE(SelectionView);
  FIELDS(_textJewel, _textGold, _textTime);
}
DESCRIBE(SelectItemInfoButton) { BASE(SelectionButton); }
DESCRIBE(UnlockButton) { BASE(SelectionButton); }
DESCRIBE(SpeedUpButton) { BASE(SelectionButton); }
DESCRIBE(SpeedUpAdButton) { BASE(SelectionButton); }
DESCRIBE(ChestOpenButton) { BASE(SelectionButton); }
DESCRIBE(ChestSpeedUpButton) { BASE(SelectionButton); }
DESCRIBE(BubbleUnlockButton) { BASE(SelectionButton); }
DESCRIBE(ItemDumpButton) { BASE(SelectionButton); }
DESCRIBE(ItemSaleButton) { BASE(SelectionButton); }
DESCRIBE(SaleItemOnOff) { BASE(BoardSwitch); }
DESCRIBE(UndoSaleItemOnOff) {
  BASE(BoardSwitch);
  FIELDS(_textName);
}
DESCRIBE(ItemUndoSaleButton) { BASE(Component); }
DESCRIBE(SaleConformPopup) {
  BASE(BasePopup);
  FIELDS(_buttonSale, _buttonClose, _textDesc, _textDescBottom);
}

void SelectionButton::OnWake() {
  SelectionView::OnWake();
  // The base reacts to changes of the selection and of the item. Time left changes without any
  // such signal, so the ticks are needed too.
  TimeUtil::IntervalRemainTime().Subscribe(this, &SelectionButton::Refresh);
  Object().Find<Button>()->OnClick.Add(this, [this] {
    // The item is fetched and tested anew, since it may have changed after the last refresh.
    // Refresh follows in any case, because Press may have altered or removed it.
    if (const auto item = Selected(); item && IsOffered(*item)) Press(*item);
    Refresh();
  });
}

// Nobody pays diamonds for what a season has left behind.
bool SelectionButton::IsOffered(ItemContent& item) const {
  // A _textJewel that is set marks the button as one priced in diamonds. Without it, Fits alone
  // decides.
  return Fits(item) && !(_textJewel && SeasonPassController::Instance->IsOutlived(item.ItemType()));
}

void SelectionButton::Refresh() {
  const auto item = Selected();
  Object().SetActive(item && IsOffered(*item));
  // Show runs only for an offered item, because the subclasses use the lock, bubble or chest that
  // Fits has found without testing it again.
  if (Object().IsSwitchedOn()) Show(*item);
}

void SelectItemInfoButton::Press(ItemContent& item) {
  ItemInfoPopup::CheckAndShow(item.ItemType());
  PlayClick();
}

// --- Locks, bubbles and waits

bool UnlockButton::Fits(ItemContent& item) const {
  // The guide can hold back unlocking even when the item has a lock.
  return guide_->PossibleUnlockItem() && item.TryResolve<ItemLock>();
}

void UnlockButton::Show(ItemContent& item) {
  _textJewel->SetText(std::to_string(item.TryResolve<ItemLock>()->Jewel()));
}

void UnlockButton::Press(ItemContent& item) {
  PlayClick();
  item.TryResolve<ItemLock>()->TryUnlock();
}

bool BubbleUnlockButton::Fits(ItemContent& item) const { return static_cast<bool>(item.Bubble); }

void BubbleUnlockButton::Show(ItemContent& item) {
  _textTime->SetText(TimeUtil::ToTimeString(item.Bubble->Left()));
  _textJewel->SetText(std::to_string(item.Bubble->Jewel()));
}

void BubbleUnlockButton::Press(ItemContent& item) {
  PlayClick();
  item.Bubble->TryUnlock();
}

bool SpeedUpButton::Fits(ItemContent& item) const { return static_cast<bool>(item.PossibleSpeedUp()); }

void SpeedUpButton::Show(ItemContent& item) {
  _textJewel->SetText(std::to_string(item.PossibleSpeedUp()->JewelSpeedUp()));
  // The time text is optional here, while the price text must be set.
  if (_textTime) _textTime->SetText(TimeUtil::ToTimeString(item.PossibleSpeedUp()->LeftTime()));
}

void SpeedUpButton::Press(ItemContent& item) {
  PlayClick();
  item.PossibleSpeedUp()->TrySpeedUp();
}

// A bubble must not burst while the film is starting.
static bool OffersFilm(const ItemContent& item) {
  // With 15 seconds left the bubble no longer gets the offer, with 16 it still does, and an item
  // without a bubble has no such limit. The season is tested here and not left to IsOffered,
  // because ItemSaleButton asks this function too.
  return item.PossibleSpeedUpAd() && (!item.Bubble || item.Bubble->Left() > TimeSpan::Seconds(15)) &&
         !SeasonPassController::Instance->IsOutlived(item.ItemType());
}

bool SpeedUpAdButton::Fits(ItemContent& item) const { return OffersFilm(item); }

void SpeedUpAdButton::Press(ItemContent& item) { item.PossibleSpeedUpAd()->TrySpeedUpAd(); }

// --- Chests

static bool IsChestIn(ChestState state, const ItemContent& item) {
  const auto chest = item.TryResolve<ItemChest>();
  // A chest that is locked or inside a bubble counts as being in no state at all, so neither chest
  // button appears for it.
  return chest && chest->ChestState().Get() == state && !item.ItemLocal->Lock &&
         !item.ItemLocal->InsideBubble;
}

bool ChestOpenButton::Fits(ItemContent& item) const {
  // One chest opens at a time: while any is opening, this button is gone from the others.
  return IsChestIn(ChestState::NotOpen, item) && !chests_->OpeningChest().Get();
}

void ChestOpenButton::Show(ItemContent& item) {
  _textTime->SetText(TimeUtil::ToTimeString(item.TryResolve<ItemChest>()->OpenTime()));
}

void ChestOpenButton::Press(ItemContent& item) {
  PlayClick();
  item.TryResolve<ItemChest>()->TryOpen();
}

bool ChestSpeedUpButton::Fits(ItemContent& item) const { return IsChestIn(ChestState::Opening, item); }

void ChestSpeedUpButton::Show(ItemContent& item) {
  const ItemChest& chest = *item.TryResolve<ItemChest>();
  // During the tutorial the price is shown as 0.
  _textJewel->SetText(std::to_string(chest.TryTutorialing() ? 0 : chest.JewelSpeedUp()));
  _textTime->SetText(TimeUtil::ToTimeString(chest.LeftTime()));
}

void ChestSpeedUpButton::Press(ItemContent& item) {
  PlayClick();
  item.TryResolve<ItemChest>()->TrySpeedUp();
}

// --- Selling

static int SaleGoldOf(const ItemContent& item) { return DataItem::GetData(item.ItemType())->SaleGold; }

// Dumping and selling share this test, and the price parts them: an item with SaleGold 0 can be
// dumped, one with 1 or more can be sold, so the two are never offered together.
static bool CanBeGivenAway(const ItemContent& item) {
  const MergeItemLocal& saved = *item.ItemLocal;
  return !saved.Lock && !saved.InsideBubble && saved.Visibility == ItemVisibility::Visible && !saved.Booster;
}

bool ItemDumpButton::Fits(ItemContent& item) const {
  return guide_->PossibleShopSale() && CanBeGivenAway(item) && SaleGoldOf(item) == 0;
}

void ItemDumpButton::Press(ItemContent& item) {
  PlayClick();
  CountPress(BoardPress::Dump);
  // The effect needs the cell, so it starts before the item is removed. An item without a cell
  // goes without an effect.
  if (const auto cell = item.Cell())
    GetEffectController::Instance->ScaledOut(item.ItemType(),
                                             BoardSlotController::Instance->PositionOf(*cell));
  TheBoard().ItemContentManager->Remove(*item.ItemLocal);
}

bool ItemSaleButton::Fits(ItemContent& item) const {
  return guide_->PossibleShopSale() && CanBeGivenAway(item) && SaleGoldOf(item) > 0 && !OffersFilm(item);
}

void ItemSaleButton::Show(ItemContent& item) { _textGold->SetText(std::to_string(SaleGoldOf(item))); }

void ItemSaleButton::Press(ItemContent& item) {
  PlayClick();
  CountPress(BoardPress::Sell);
  const int question = DataItem::GetData(item.ItemType())->SaleConform;
  // No question is asked if the table has 0 for this item, or if one of its type has been sold
  // before.
  if (question == 0 || _itemSaleManager->HasBeenSold(item.ItemType())) return _itemSaleManager->Sale(item);
  const auto sell = [this, item = Ref(item)] {
    if (item && item->Cell()) _itemSaleManager->Sale(*item);  // it may have gone meanwhile
  };
  // If the popup can't be had, nothing is sold.
  if (const auto popup = UIViewController::GetView<SaleConformPopup>("SellCheck"))
    popup->Ask(item.ItemType(), question, {this, sell});
}

void SaleItemOnOff::OnWake() {
  // This looks at the price and the guide only. For a locked item that has a price it is on,
  // although ItemSaleButton is not offered.
  ShowWhile(selection_->Select().Values().Map([this](const Ref<ItemContent>& item) {
    return item && guide_->PossibleShopSale() && SaleGoldOf(*item) > 0;
  }));
}

void UndoSaleItemOnOff::OnWake() {
  ShowWhile(sales_->PossibleUndoSale());
  // Present lets only real sales through, so the name can be read without a test for null.
  sales_->LastSale().Values().Present().Subscribe(this, [this](const Ptr<MergeItemLocal>& sold) {
    _textName->SetText(DataItem::GetNameLoc(sold->ItemType));
  });
}

void ItemUndoSaleButton::OnWake() {
  OnClickSoundAsObservable(*Object().Find<Button>(), 0.1f).Subscribe(this, [this] { sales_->UndoSale(); });
}

void SaleConformPopup::Construct() {
  OnClickSoundAsObservable(*_buttonClose, 0.5f).Subscribe(this, [this] { Hide(); });
  // The yes must come before Hide. OnStartHide answers no, and that has an effect only while the
  // question is open.
  OnClickSoundAsObservable(*_buttonSale, 0.5f).Subscribe(this, [this] {
    Answer(true);
    Hide();
  });
}

void SaleConformPopup::Ask(ItemType type, int saleType, Callback<> onSale) {
  // The two types choose between the two texts below. A 0 doesn't get here from the sale button,
  // which then sells at once. Other values are raised before the popup has changed anything.
  if (saleType != 1 && saleType != 2) Raise("Item sale confirmation type");
  _textDescBottom->SetEnabled(MergeBoardController::Current() == MergeBoardIdent::Main);
  _item = type;
  _onSale = std::move(onSale);
  // Opens the question. The flag is true at the start and after each answer, and left so it would
  // swallow the next one.
  checkAppEvent = false;
  _textDesc->SetText(
      AppUtils::I2Format(saleType == 1 ? "Popup_itemsellcheck_lowlevel" : "Popup_itemsellcheck_highlevel",
                         DataItem::GetNameLoc(type)));
  Show();
}

void SaleConformPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // Closing by any way other than the sale button counts as a no.
  Answer(false);
}

void SaleConformPopup::Answer(bool yes) {
  // The first answer wins. After a yes, Answer(true) finds false and goes on; the Answer(false)
  // from hiding then finds true and returns. So one question gives one count, one log entry and at
  // most one sale.
  if (std::exchange(checkAppEvent, true)) return;
  CountPress(yes ? BoardPress::AlertPopupYes : BoardPress::AlertPopupNo);
  AnalyticsController::LogEvent_MissionGame_SaleConform(DataItem::GetName(_item), yes);
  if (yes) _onSale();
}

}  // namespace Vestra
