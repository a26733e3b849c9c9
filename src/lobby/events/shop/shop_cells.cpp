/*
 * Draws the goods of an event's shop as rows of cells and passes a press on to the shop that holds
 * them. A row makes its cells when it first needs them and deals each one its data; an empty entry
 * leaves a blank cell. SetData derives the whole look from the data and the save, so it is simply
 * run again after a purchase. The flash shop's cell builds on it with the stock that is left and
 * the time of the next restock.
 */
#include "lobby/events/shop/shop_cells.h"

#include "core/reactive/click_streams.h"
#include "core/time/time_util.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/shop/shop_grid.h"
#include "merge/guide/guide_hand.h"
#include "merge/presses.h"
#include "platform/container/container.h"
#include "platform/draw/sprite.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/currencies_data.h"
#include "scene/game_log.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(LobbyEventShopItemView) {
  BASE(Component);
  FIELDS(btn_Purchase, BG, img_Object, img_Item, text_Name, text_Count, text_Cost, go_Price, go_Purchased,
         go_Locked, listHideObjects);
}
DESCRIBE(SummerFlashShopItemView) {
  BASE(LobbyEventShopItemView);
  FIELDS(_goPremiums, _goNormals, _goLines, _textCost2, _textRemainCount1, _textRemainCount2,
         _textRewardAmount, _imgItemSoldout);
}
DESCRIBE(LobbyEventShopRowItemView) {
  BASE(ListCell);
  FIELDS(_lobbyEvent);
}

// --- A cell

void LobbyEventShopItemView::OnWake() {
  // A cell without a button only shows its goods, and no press is listened for.
  if (!btn_Purchase) return;
  UniRxAssistant::OnClickSoundAsObservable(*btn_Purchase)
      .Subscribe(this, &LobbyEventShopItemView::OnTryPurchaseButtonClicked);
}

// Needs _data, because the event is read from the table row of the cell's key.
LobbyEventKey LobbyEventShopItemView::Event() const {
  return GDEDataManager::Get<GDELobbyEventShopData>(_data->Key)->LobbyEvent;
}

void LobbyEventShopItemView::SetView(EventShopCell data) {
  _data = std::move(data);
  BG->SetEnabled(_data.has_value());
  ShowIf(std::vector{text_Name, text_Cost}, _data.has_value());
  ShowIf(listHideObjects, _data.has_value());
  // Every method that reads _data without a check depends on this return: SetData must not run for
  // an empty cell.
  if (!_data) return SetEmpty();
  SetData();
}

void LobbyEventShopItemView::SetEmpty() {
  ShowIf(std::vector{img_Item, img_Object}, false);
  ShowIf(std::vector{go_Locked, go_Price, go_Purchased}, false);
  ShowIf(text_Count, false);
}

void LobbyEventShopItemView::SetData() {
  const bool isDecoration = _data->GetItemRewardViewType() == ItemRewardViewType::LobbyObject;
  ShowIf(img_Object, isDecoration);
  ShowIf(img_Item, !isDecoration);
  // Kept for later: the press hands this picture to the shop, and the flash cell copies its
  // sprite.
  _imgTarget = isDecoration ? img_Object : img_Item;
  _imgTarget->SetSprite(_data->GetSprite());
  text_Name->SetText(I2Format(_data->GetNameKey()));
  ShowIf(text_Count, _data->ItemCount > 0);
  if (text_Count) text_Count->SetText(std::to_string(_data->ItemCount));

  const bool isFree = _lobbyEventManager->IsFreeTutorialShopItem(_data->Key);
  const bool isLocked = IsLocked(), isSoldOut = IsPurchased();
  text_Cost->SetText(isFree ? I2Format("Text_Free") : std::to_string(_data->Cost));
  // Just one of the three is shown. A lock goes before a sale, and the price appears only when
  // neither holds.
  ShowIf(go_Locked, isLocked);
  ShowIf(go_Purchased, !isLocked && isSoldOut);
  ShowIf(go_Price, !isLocked && !isSoldOut);
  if (isFree && btn_Purchase && !isLocked && !isSoldOut) GuideHandClick::Spawn(Object());
}

// Both parts are needed: goods that can't be bought for another reason, but never were, don't
// count as sold.
bool LobbyEventShopItemView::IsPurchased() const {
  return !_lobbyEventManager->IsShopItemPurchasable(Event(), _data->Key) &&
         _lobbyEventManager->HasPurchased(Event(), {_data->Key});
}

bool LobbyEventShopItemView::NeedToCompleteQuests() const {
  return !LobbyEventController::AreCompleted(_data->NeedCompleteQuest);
}

bool LobbyEventShopItemView::NeedToPurchaseItems() const {
  return !_lobbyEventManager->HasPurchased(Event(), _data->NeedPurchaseItems);
}

bool LobbyEventShopItemView::TryPurchase() const {
  if (!IsLocked()) return true;
  // When quests and earlier purchases are both lacking, the message speaks of the quests.
  if (!NeedToCompleteQuests()) {
    ShowToast("LobbyObjectShop_NeedToPurchaseItems");
  } else if (_data->Key == "Summer_0_FrontGate_Main") {
    ShowToast("LobbyObjectShop_NeedToCompleteQuests_SummerGate");
  } else {
    ShowToast(_data->ItemKey.empty() ? "LobbyObjectShop_NeedToCompleteQuests"
                                     : "LobbyObjectShop_NeedToCompleteQuestsItems");
  }
  return false;
}

// Goods with a daily reset return at a midnight reckoned from their latest saved reset. The others
// get the last day of 9999, which stands for never.
DateTime LobbyEventShopItemView::GetResetTime() const {
  constexpr int everyDay = 1;
  if (_data->GetPurchaseResetType() != everyDay) return DateTime(9999, 12, 31);
  LobbyEventData& saved = *TheSave().LobbyEventLocal->TryAddLobbyEventData(Event());
  return TimeUtil::Midnight(saved.GetLatestResetTime(_data->Key), 1);
}

void LobbyEventShopItemView::OnTryPurchaseButtonClicked() {
  if (!_data || !TryPurchase()) return;
  GuideHandClick::Despawn();
  const std::string key = _data->Key;  // a purchase deals the cells anew
  Object().FindAbove<IEventShop>()->TryPurchase(key, *_imgTarget);
  // The shop may have dealt this cell other goods or none by now, so _data is looked at again.
  if (_data) SetData();
}

// --- A cell of the flash shop

void SummerFlashShopItemView::OnEnable() {
  // Listens only while the cell is active. Once the restock time is reached, SetData reads the
  // stock anew and drops the time if the goods can be bought again.
  TimeUtil::IntervalRemainTime().Subscribe(TiesWhileActive(), [view = Ref(*this)] {
    if (view->restocksAt_ && AppUtils::GetGameTime() >= *view->restocksAt_) view->SetData();
  });
}

void SummerFlashShopItemView::SetData() {
  // Comes first, because the lines below read _imgTarget and text_Cost, which it fills.
  LobbyEventShopItemView::SetData();
  ShowIf(_goPremiums, _isPremium);
  ShowIf(_goNormals, !_isPremium);
  if (_imgItemSoldout) _imgItemSoldout->SetSprite(_imgTarget->GetSprite());
  if (_textRewardAmount) _textRewardAmount->SetText(AmountText());
  if (_textCost2) _textCost2->SetText(text_Cost->GetText());

  // Only sold out goods have a restock time, and the text below uses it to tell whether any are
  // left.
  restocksAt_ = IsPurchased() ? std::optional(GetResetTime()) : std::nullopt;
  // A count of -1 means no limit: no lines and no text. With two left the text gets a 2; when sold
  // out the lines stay, but the text is empty.
  const bool isLimited = _data->GetPurchasableCount() != -1;
  const std::string left =
      isLimited && !restocksAt_
          ? I2Format("UIShop_ItemLeft", _lobbyEventManager->GetPurchasableCount(Event(), _data->Key))
          : "";
  ShowIf(_goLines, isLimited);
  for (const TextRef& text : {_textRemainCount1, _textRemainCount2}) {
    if (text) text->SetText(left);
  }
}

// A single piece needs no number. Three pieces of an item give "x3", 50 of a currency give "50",
// and huoli_wuqiong counts in minutes.
std::string SummerFlashShopItemView::AmountText() const {
  const int count = _data->ItemCount;
  if (count <= 1) return {};
  if (_data->ItemKey == CurrenciesData::huoli_wuqiong) return I2Format("DurationInfo_Minutes", count);
  const bool isCurrency = _data->GetItemRewardViewType() == ItemRewardViewType::Currency;
  return Format(isCurrency ? "{}" : "x{}", count);
}

// --- A row

void LobbyEventShopRowItemView::SetView(const EnhancedScrollerCellRow<EventShopCell>& datas) {
  _datas = datas;
  RefreshCellView();
}

void LobbyEventShopRowItemView::RefreshCellView() {
  // Cells are kept when the row gets other goods, so templates are loaded only for those it lacks:
  // with two cells and three goods, one more is made.
  while (std::ssize(shopItems) < _datas.Count()) {
    const Ptr<Template> cell = Template::Load("Events/" + GetTemplateName());
    shopItems.push_back(_container->Instantiate(cell->Root(), &Object()).Find<LobbyEventShopItemView>());
  }
  for (int i = 0; i < _datas.Count(); ++i) shopItems[i]->SetView(_datas[i]);
}

// RefreshCellView looks the name up under "Events/", and the template must hold a
// LobbyEventShopItemView.
std::string LobbyEventShopRowItemView::GetTemplateName() const {
  if (_lobbyEvent == LobbyEvent::Summer_0) return "UIItemSummerShop";
  if (_lobbyEvent == LobbyEvent::Christmas_0) return "UIItemChristmasShop";
  // An event without a cell of its own is reported here, before the Halloween name is returned for
  // it.
  if (_lobbyEvent != LobbyEvent::Halloween_0)
    AppUtils::Error(Format("the shop of {} has no cell of its own", ToText(_lobbyEvent)));
  return "HalloweenShopItemView";
}

}  // namespace Vestra
