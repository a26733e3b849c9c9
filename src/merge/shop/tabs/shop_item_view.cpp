/*
 * Fills the shop's entries from rows of shop data and starts the purchase when a button is tapped.
 * SetView is the way in: it keeps a copy of the row, resets the button, then lets stock, name,
 * goods, price and sale tag shape the view, where later steps build on or override earlier ones.
 * The goods are drawn by small item views, one to a slot. The derived entries add badges, pictures
 * or durations around the base SetView, and what the base must read is set before it. Views are
 * filled again and again, so each pass must also undo what the last row left.
 */
#include "merge/shop/tabs/shop_item_view.h"

#include "backend/api/country_code_utils.h"
#include "core/collections/sequences.h"
#include "core/resources/atlas_config.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/board/board_messages.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/presses.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/shop_currency.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/shop/goods.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/data_item.h"
#include "scene/fades.h"
#include "scene/game_log.h"
#include "telemetry/analytics/events/shop_view_events.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

static Ptr<Sprite> SmallIcon(Currencies currency) {
  return AtlasConfig::Instance->GetShopIcon(ShopCurrency::Of(currency)->icon);
}

// --- One good

DESCRIBE(ShopItemInfoView) {
  BASE(Component);
  FIELDS(Btn_Image, Btn_Information, Img_ItemIcon, Img_EnergyIcon, Img_ItemCount, BG_ItemCount,
         Text_ItemCount);
  FIELDS(updated, showCount, showCountPlus, SetPosY);
}

void ShopItemInfoView::OnWake() {
  for (const Ref<Button>& button : {Btn_Image, Btn_Information}) {
    if (!button) continue;
    button->OnClick.Add(this, [this] {
      // The type is read at the tap, not when the handler is added, so a slot that was refilled
      // opens the item it shows now.
      if (type == ItemType::None) return;
      PlayClick();
      ItemInfoPopup::CheckAndShow(type);
    });
  }
}

// Both ways to the detail follow the item. The image button is only disabled, since it is part of
// the picture, while the information button is switched off altogether.
void ShopItemInfoView::OfferDetail(ItemType item) {
  type = item;
  if (Btn_Image) Btn_Image->SetEnabled(item != ItemType::None);
  Switch(Btn_Information, item != ItemType::None);
}

// The two icons take turns: whoever shows one must switch the other off, or a slot that last held
// energy would show both.
void ShopItemInfoView::ShowIcon(Ptr<Sprite> icon) {
  Switch(Img_EnergyIcon, false);
  Switch(Img_ItemIcon, true);
  Img_ItemIcon->SetSprite(std::move(icon));
}

void ShopItemInfoView::SetItemInfo(std::string_view key, int count) {
  if (!updated) return;
  // Detail, count and count image are reset first, and the branches below change only what their
  // key needs. With showCountPlus on, 500 of a currency reads "+500" and 3 of an item read "x3".
  OfferDetail(ItemType::None);
  SetItemCount(count, CurrenciesData::CheckCurrency(key) ? "+" : "x");
  SetItemCountImage(nullptr);
  if (key == CurrenciesData::Diamond) return ShowIcon(SmallIcon(Currencies::Diamond));
  if (key == CurrenciesData::Coin) return ShowIcon(CurrenciesData::GetCoinShopIcon(count));
  // Energy has a picture object of its own, so no sprite is set and the item icon goes off.
  if (key == CurrenciesData::Energy) {
    Switch(Img_ItemIcon, false);
    return Switch(Img_EnergyIcon, true);
  }
  // Here the count is a number of minutes, so the plain number written above is replaced by a
  // duration.
  if (key == CurrenciesData::huoli_wuqiong) {
    ShowIcon(ShopDataUtils::TryGetSprite(key, 1));
    return Say(Text_ItemCount, "DurationInfo_Minutes", count);
  }
  ItemType item = ItemType::None;
  // What is left must be the name of an item. An unknown key is logged, and the slot offers no
  // detail.
  if (!FromName(key, item)) return AppUtils::Error(Format("the shop shows {}, which is no item", key));
  ShowIcon(AtlasConfig::Instance->GetItemIcon(item));
  OfferDetail(item);
}

// Nothing is looked up as a good here, so there is no detail to open and the count has no prefix.
// A small diamond or coin joins the count when the icon key contains the matching part; any other
// key hides that image.
void ShopItemInfoView::SetShopInfo(std::string_view iconKey, int count) {
  if (!updated) return;
  OfferDetail(ItemType::None);
  SetItemCount(count, "");
  ShowIcon(AtlasConfig::Instance->GetShopIcon(iconKey));
  SetItemCountImage(iconKey.contains("zuanshi_dengji")  ? SmallIcon(Currencies::Diamond)
                    : iconKey.contains("yingbi_dengji") ? SmallIcon(Currencies::Coin)
                                                        : nullptr);
}

void ShopItemInfoView::SetItemCount(int count, std::string_view prefix) {
  if (!updated || !Text_ItemCount) return;
  // A count of 1 is hidden unless showCount is set, and its background is hidden even then. With
  // showCountPlus off the prefix is dropped whatever it is, so 5 with "x" reads "5".
  Switch(Text_ItemCount, count != 1 || showCount);
  Write(Text_ItemCount, Format("{}{}", showCountPlus ? prefix : "", count));
  Switch(BG_ItemCount, count != 1);
}

void ShopItemInfoView::SetItemCountImage(Ptr<Sprite> sprite) {
  // The sprite is tested before the next line moves it away; afterwards it would count as empty.
  Switch(Img_ItemCount, static_cast<bool>(sprite));
  if (Img_ItemCount) Img_ItemCount->SetSprite(std::move(sprite));
}

void ShopItemInfoView::SetIconPosY(float offset) {
  if (!Img_ItemIcon || !SetPosY) return;
  RectTransform& rect = RectTransform::Of(Img_ItemIcon->Object());
  // The template's height is remembered once and offsets are counted from it, not from the present
  // place. If it is 10, an offset of -20 gives -10 and a later 0 gives 10 again. Without the
  // memory a reused slot would drift by 20 at each such filling.
  if (!posY_ItemIcon) posY_ItemIcon = rect.AnchoredPosition().y;
  rect.SetAnchoredPosition({rect.AnchoredPosition().x, *posY_ItemIcon + offset});
}

Vector3 ShopItemInfoView::GetIconPos() const {
  // Without an item icon the slot's own place stands in, so the caller gets a position either way.
  return (Img_ItemIcon ? Img_ItemIcon->Object() : Object()).Position();
}

// --- An entry

DESCRIBE(ShopItemView) {
  BASE(Component);
  FIELDS(Btn_Purchase, Img_Button, Img_Price, Text_Price, Text_PriceDisabled, Text_PriceSaled, Go_PriceSaled);
  FIELDS(Text_ShopName, Text_ShopDesc, Text_LeftCount, Go_SaleTag, Text_Sale, Text_SaleDescription,
         Go_SoldOut);
  FIELDS(Obj_RedDot, Obj_Timer, Text_Timer, GuideHand, ItemInfos, CanEarnEventPointsObjView,
         SetButtonsOnStart);
}

void ShopItemView::OnWake() {
  if (SetButtonsOnStart) SetButtons();
  // Each entry that has woken hears this message and decides by its row whether it is meant. The
  // row is looked up when the message comes, because the view may have been refilled since. The
  // popup sends the same message with false when it is disabled, which takes the hand away.
  Receive<Vestra::GuideHand>().Subscribe(this, [this](const Vestra::GuideHand& hand) {
    const bool sellsRow =
        shopData && (shopData->Key == "BoardExpand_0" || shopData->Key == "EventBoardExpand_0");
    if (hand.TargetType == GuideHandType::Shop_ExpandBoard && sellsRow) Switch(GuideHand, hand.ShowValue);
  });
}

// Notes a pack in the save only if it is sold for real money and its key contains both "Coins_"
// and "Diamonds_". It starts now and ends when the shop says the row ends.
static void NoteMixedPack(const BaseShopData& data) {
  if (data.PurchaseType != PurchaseType::InApp || !data.Key.contains("Coins_") ||
      !data.Key.contains("Diamonds_"))
    return;
  UserData& save = TheSave();
  save.EventDataLocal->TryAddActivityData(data.Key, DateTime::UtcNow(), save.Shop->GetEndTime(data.Key),
                                          Format("{}", data.InAppUSD));
}

bool ShopItemView::CallsForAttention(const BaseShopData& data) {
  // A free row counts only while it has a limit and something is left of it. A free row without a
  // limit would otherwise call for ever.
  return data.IsNewItem || (data.PurchaseType == PurchaseType::Free && data.PurchaseCount > 0 &&
                            ShopController::Instance->GetPurchasableCount(data.Key) > 0);
}

void ShopItemView::SetView(const BaseShopData& data) {
  // The copy comes first because GetPoint, SetText and the tap handler read it, and GetShopData
  // throws while there is none.
  shopData = data;
  // The button is switched on before the stock is looked at. ShowStock only ever switches it off,
  // so the other order would revive a sold-out entry.
  SetButton(true);
  Switch(Obj_RedDot, CallsForAttention(data));
  // This has to run before ShowGoods, which looks at whether the stock line is on to place the
  // icons.
  ShowStock(data);
  ShowName(data);
  Fence([&] { ShowGoods(data); });
  // This comes after ShowStock, since it may switch the sold-out mark on for a guild offer and
  // ShowStock would set it anew.
  SetPurchaseType(data);
  SetSaleTag(data);
  SetText(GetPoint());
  if (DataShop::IsLimitedTimeTab(data.TabID)) AnalyticsController::LogEvent_VIEW_SHOP_PACKAGE(data.Key);
  NoteMixedPack(data);
}

void ShopItemView::ShowStock(const BaseShopData& data) {
  const ShopController& shop = *ShopController::Instance;
  const bool hasLimit = data.PurchaseCount > 0;
  const int left = shop.GetPurchasableCount(data.Key);
  // With a limit the remaining count decides, so a limit of 3 with 2 left is on sale and with 0
  // left is not. Without a limit the count means nothing here, and the shop is asked whether the
  // row can be bought.
  const bool isSoldOut = hasLimit ? left < 1 : !shop.IsPurchasable(data);
  Switch(Go_SoldOut, isSoldOut);
  Switch(Text_LeftCount, hasLimit);
  // The button needs no change on this path, as SetView has already switched it on.
  if (!isSoldOut) return Say(Text_LeftCount, "UIShop_ItemLeft", left);
  SetButton(false);
  Switch(GuideHand, false);
  Say(Text_LeftCount, "UIShop_OutOfStock");
}

void ShopItemView::ShowName(const BaseShopData& data) {
  // A missing name or description switches its text off, so a reused view doesn't keep the words
  // of its former row.
  Switch(Text_ShopName, !data.NameKey.empty());
  if (!data.NameKey.empty()) Say(Text_ShopName, data.NameKey);
  Switch(Text_ShopDesc, !data.DescKey.empty());
  if (!data.DescKey.empty()) Say(Text_ShopDesc, data.DescKey);
  // An event extension with nothing left says so in place of its name and is marked sold out,
  // whether or not the row has a limit.
  if (!IsEventProlong(data.Key) || ShopController::Instance->GetPurchasableCount(data.Key) > 0) return;
  Say(Text_ShopName, "UIShop_OutOfStock");
  Switch(Go_SoldOut, true);
}

void ShopItemView::ShowGoods(const BaseShopData& data) {
  const bool showsStock = Text_LeftCount && Text_LeftCount->Object().IsSwitchedOn();
  for (std::size_t i = 0; i < ItemInfos.size(); ++i) {
    const Ref<ShopItemInfoView>& slot = ItemInfos[i];
    // The number of counts, not of keys, decides how many slots are on. With 2 counts and 4 slots
    // the last two go off; goods beyond the slots are not drawn.
    Switch(slot, i < data.ItemCount.size());
    if (!slot || i >= data.ItemCount.size()) continue;
    const int count = data.ItemCount[i];
    // Only the first slot can take the shop's own picture. The others need the key of a good, as
    // does the first when the row has no picture.
    if (i == 0 && !data.ItemIcon.empty()) {
      slot->SetShopInfo(data.ItemIcon, count);
    } else if (i < data.ItemKey.size() && !data.ItemKey[i].empty()) {
      slot->SetItemInfo(data.ItemKey[i], count);
    } else {
      AppUtils::Error("ShopKey Null " + data.Key);
      continue;
    }
    // With neither a stock line nor a visible count the icon stands alone and is shifted by -20.
    // Otherwise 0 puts it back at the template's height, which a reused slot needs.
    const bool standsAlone = !showsStock && count == 1 && !slot->ShowsEveryCount();
    slot->SetIconPosY(standsAlone ? -20 : 0);
  }
}

void ShopItemView::SetSaleTag(const BaseShopData& data) {
  Switch(Go_SaleTag, data.DiscountedRate > 0);
  if (data.DiscountedRate > 0) ShowDiscount(data.DiscountedRate, Text_Sale, Text_SaleDescription);
}

std::optional<Vector3> ShopItemView::PlaceOfGood(int index) const {
  // An index past the slots, or a slot left empty in the template, gives no place instead of an
  // error.
  if (index >= std::ssize(ItemInfos) || !ItemInfos[index]) return std::nullopt;
  return ItemInfos[index]->GetIconPos();
}

int ShopItemView::GetPoint() {
  // Points are shown only while an event that counts shop purchases is running. Before the first
  // SetView there is no row, and the answer is 0.
  const bool isEarned =
      shopData && !LobbyEventController::GetCurrentEvents(EventPointEarnedCategory::Shop).empty();
  return isEarned ? shopData->LobbyEventPoint : 0;
}

void ShopItemView::SetText(int point) {
  if (!CanEarnEventPointsObjView) return;
  CanEarnEventPointsObjView->SetApplyMultiple(LobbyEventController::IsApplyMultiple(GetShopData().InAppKey));
  CanEarnEventPointsObjView->SetText(point);
}

// --- Its price

void ShopItemView::ShowPriceIcon(std::string_view sprite) {
  Switch(Img_Price, !sprite.empty());
  if (Img_Price) Img_Price->SetSprite(AtlasConfig::Instance->GetShopIcon(sprite));
}

void ShopItemView::SayPrice(std::string_view term) {
  // SetButton shows one of these two texts and hides the other, so both must carry the same price
  // for the button to change its state without asking again.
  for (const Ref<Text>& text : {Text_Price, Text_PriceDisabled}) Say(text, term);
}

void ShopItemView::SetPurchaseType(const BaseShopData& data) {
  const ShopController& shop = *ShopController::Instance;
  const bool hasFormerPrice = data.PurchaseType == PurchaseType::InApp && !data.SalePriceKey.empty();
  // The texts stop following the former row's prices first; otherwise a late price of that product
  // could overwrite what is written for this one.
  prices_.Clear();
  // No price icon is the default, and only the advert and currency cases below put one back.
  ShowPriceIcon({});
  Switch(Go_PriceSaled, hasFormerPrice);
  Switch(Text_PriceSaled, hasFormerPrice);
  // A guild offer that has run out leaves before any price is set, so both price texts say it is
  // out of stock.
  if (data.Key.starts_with("Guild_Offer_") && shop.GetPurchasableCount(data.Key) <= 0) {
    Switch(Go_SoldOut, true);
    return SayPrice("UIShop_OutOfStock");
  }
  switch (data.PurchaseType) {
    case PurchaseType::Free:
      return SayPrice("Text_Free");
    case PurchaseType::AD:
      ShowPriceIcon("Icon_AD");
      return SayPrice("UIBuyEnergy_WatchAds");
    case PurchaseType::Coin:
    case PurchaseType::Diamond:
      ShowPriceIcon(ShopCurrency::Of(data.PurchaseType)->icon);
      for (const Ref<Text>& text : {Text_Price, Text_PriceDisabled})
        Write(text, std::to_string(static_cast<int>(shop.GetCost(data))));
      return;
    case PurchaseType::InApp:
      // The price is followed, not read once, so a text can still change after the entry is shown.
      for (const Ref<Text>& text : {Text_Price, Text_PriceDisabled})
        prices_.Follow(text, shop.ObsLocalizedPrice(data.InAppKey));
      // The former price is the price of another store product, so it arrives in the player's
      // currency just as the real one does.
      if (hasFormerPrice) prices_.Follow(Text_PriceSaled, shop.ObsLocalizedPrice(data.SalePriceKey));
      return;
    case PurchaseType::None:
      return;
  }
}

// --- Its button

void ShopItemView::SetButton(bool on) {
  // This is the lasting state, with look, price text and whether a tap is taken. SetButtonEnable
  // works on a separate switch of the same button, so the end of a brief lock doesn't make a
  // sold-out entry tappable.
  isButtonOn = on;
  if (Btn_Purchase) Btn_Purchase->SetInteractable(on);
  if (Img_Button) Img_Button->SetLook(on ? "leaf" : "mist");
  Switch(Text_Price, on);
  Switch(Text_PriceDisabled, !on);
}

void ShopItemView::SetButtonEnable(bool on) {
  // A pending unlock is dropped with every explicit change. Otherwise the timer of an earlier lock
  // could enable a button that was disabled after it, and a second lock would end with the first
  // one's half second.
  if (unlock_) unlock_->Cut();
  if (Btn_Purchase) Btn_Purchase->SetEnabled(on);
}

void ShopItemView::LockButtonBriefly() {
  SetButtonEnable(false);
  unlock_ = InSeconds(0.5f, this, [this] { SetButtonEnable(true); });
}

void ShopItemView::SetButtons() {
  if (!Btn_Purchase) return;
  Btn_Purchase->OnClick.Add(this, [this] {
    if (!shopData) return;
    // A row with a detail popup opens that instead of buying at once.
    const std::string_view detail = DataShop::GetShopDetailPopup(shopData->Key);
    if (detail.empty()) return OnPurchaseButtonClicked();
    UIViewController::ShowView(detail);
  });
}

// A film or a payment goes on when its window has closed.
void ShopItemView::OnPurchaseButtonClicked() {
  LockButtonBriefly();
  Buy().OwnedBy(ShopController::Instance);
}

Task<> ShopItemView::Buy() {
  PlayClick();
  // Row and place are copied before the wait, because the view may show another row, or be gone
  // from its place, by the time the purchase ends. After the co_await only these locals are used,
  // and new code there should keep to that.
  const BaseShopData data = GetShopData();
  const Vector3 place = Btn_Purchase ? Btn_Purchase->Object().Position() : Vector3();
  if (co_await ShopController::Instance->TryPurchase(data, _shopFrom)) {
    LobbyEventController::Instance->ShowEventPointAddFX(data.LobbyEventPoint, data.InAppKey, place,
                                                        EventPointEarnedCategory::Get_Gift);
  } else if (const auto currency = ShopCurrency::Of(data.PurchaseType)) {
    // Only a price in one of the shop's currencies can be met with too little of it. Other kinds
    // of purchase that fail end here without a toast.
    ShowToast(currency->notEnough);
  }
}

// --- Money for money

DESCRIBE(ShopInAppItemView) {
  BASE(ShopItemView);
  FIELDS(Text_CoinText, Text_JewelText, Obj_Best, Obj_Most, Obj_Energy, floor);
}

// A country may have a list of its own.
static bool IsListedIn(const std::string& setting, const std::string& shopKey) {
  // The country's list replaces the general one and is not merged with it. For "InApp_BestProduct"
  // and a code "XX" the key "InApp_BestProduct_XX" is tried first, then the bare name. If neither
  // exists the configuration is broken, and that raises.
  auto list = GDEDataManager::Get<GDEShop_BaseData>(setting + "_" + CountryCodeUtils::GetCode());
  if (!list) list = GDEDataManager::Get<GDEShop_BaseData>(setting);
  if (!list) Raise("the shop has no setting {}", setting);
  return Contains(list->Var_1, shopKey);
}

void ShopInAppItemView::SetView(const BaseShopData& data) {
  Switch(Obj_Energy, std::ranges::count(data.ItemKey, CurrenciesData::Energy) > 0);
  // The lines below read the first key, so a row without goods leaves here, before the base view
  // is filled.
  if (data.ItemKey.empty()) return;
  const bool isCoins = data.ItemKey.front().contains("Coin");
  if (isCoins || data.ItemKey.front().contains("Diamond")) {
    Switch(Text_CoinText, isCoins);
    Switch(Text_JewelText, !isCoins);
    // The first slot is given its count text before the base SetView runs, since that is where the
    // count gets written. Later it would land in the text of the former currency.
    GetItemInfos().at(0)->SetItemCountText(isCoins ? Text_CoinText : Text_JewelText);
    if (floor) floor->SetLook(isCoins ? "cell" : "tealCard");
  }
  Switch(Obj_Best, IsListedIn("InApp_BestProduct", data.Key));
  Switch(Obj_Most, IsListedIn("InApp_MostProduct", data.Key));
  ShopItemView::SetView(data);
}

// --- For a limited time

DESCRIBE(ShopLimitedTimeItemView) {
  BASE(ShopItemView);
  FIELDS(images);
}

void ShopLimitedTimeItemView::SetView(const BaseShopData& data) {
  ShopItemView::SetView(data);
  for (std::size_t i = 0; i < std::min(images.size(), data.ItemKey.size()); ++i) {
    // Each picture shows the row's first good, except where the good at its own place has a key
    // containing both parts. With keys A, B and such a key C, the three pictures show A, A and C.
    const bool isFlowerPouch = data.ItemKey[i].contains("xiaodai") && data.ItemKey[i].contains("hua");
    images[i]->SetSprite(ShopDataUtils::TryGetSprite(data.ItemKey[isFlowerPouch ? i : 0], 1));
  }
}

// --- More time

DESCRIBE(ShopEventProlongItemView) {
  BASE(ShopItemView);
  FIELDS(Text_Prolong0, Text_Prolong1, BG_Item, BGSprite);
}

void ShopEventProlongItemView::SetView(const BaseShopData& data) {
  // The first count is the length of the extension in minutes.
  if (!data.ItemCount.empty()) ShowPeriod(data.ItemCount.front(), data.Index);
  if (BG_Item && !BGSprite.empty())
    BG_Item->SetLook(BGSprite[static_cast<std::size_t>(data.Index) % BGSprite.size()]);
  ShopItemView::SetView(data);
}

void ShopEventProlongItemView::ShowPeriod(int minutes, int index) {
  constexpr int hour = 60, day = 24 * hour;
  // The largest unit that fits at least once is used and the rest is cut off: 2880 minutes read
  // "+2" days, 1440 "+1" day, 90 "+1" hour and 45 "+45" minutes. Days and hours have a singular
  // term, minutes don't.
  const int unit = minutes >= day ? day : minutes >= hour ? hour : 1;
  const bool isOne = minutes / unit == 1;
  Write(Text_Prolong0, Format("+{}", minutes / unit));
  Say(Text_Prolong1, unit == day    ? isOne ? "DurationInfo_JustDay" : "DurationInfo_JustDays"
                     : unit == hour ? isOne ? "DurationInfo_JustHour" : "DurationInfo_JustHours"
                                    : "DurationInfo_JustMinutes");

  static const std::pair<Color, Color> lettersAndRims[] = {
      {Color::Bytes(0xFD, 0xE2, 0x8B), Color::Bytes(0xBC, 0x39, 0x11)},
      {Color::Bytes(0xFF, 0xBE, 0xB1), Color::Bytes(0xB0, 0x1A, 0x5A)},
      {Color::Bytes(0xEB, 0xBD, 0xFF), Color::Bytes(0x7F, 0x22, 0xA6)}};
  // The colours go by the row's index. One outside the table leaves the texts in the colours they
  // have.
  if (index < 0 || index >= std::ssize(lettersAndRims)) return;
  const auto& [letters, rim] = lettersAndRims[index];
  for (const Ref<Text>& text : {Text_Prolong0, Text_Prolong1}) {
    text->SetColor(letters);
    AppCommonUtils::SetSubColor(*text, rim, rim);
  }
}

}  // namespace Vestra
