#pragma once

#include <optional>

#include "core/constants/items.h"
#include "lobby/events/points/point_badges.h"
#include "merge/shop/shop_views.h"
#include "platform/object/implements.h"
#include "savedata/tables/shop/data_shop.h"

namespace platform {
class Button;
class Image;
class Sprite;
}  // namespace platform

namespace Vestra {

// One good of an entry, with its count. A tap on an item tells more of it.
class ShopItemInfoView final : public platform::Component {
 public:
  static void Describe(platform::Description<ShopItemInfoView>);

  void SetItemInfo(std::string_view key, int count);
  void SetShopInfo(std::string_view iconKey, int count);  // a picture of the shop in place of the good's
  void SetItemCount(int count, std::string_view prefix);
  void SetItemCountText(platform::Ref<platform::Text> text) { Text_ItemCount = std::move(text); }
  void SetItemCountImage(platform::Ptr<platform::Sprite> sprite);
  void SetIconPosY(float offset);

  platform::Ref<platform::Image> GetIcon() const { return Img_ItemIcon; }
  platform::Vector3 GetIconPos() const;
  bool ShowsEveryCount() const { return showCount; }

 private:
  void OnWake() override;
  void ShowIcon(platform::Ptr<platform::Sprite> icon);
  void OfferDetail(ItemType item);

  platform::Ref<platform::Button> Btn_Image, Btn_Information;
  platform::Ref<platform::Image> Img_ItemIcon, Img_EnergyIcon, Img_ItemCount;
  platform::Ref<platform::SceneObject> BG_ItemCount;
  platform::Ref<platform::Text> Text_ItemCount;
  bool updated = true;  // else it keeps what the template shows
  bool showCount = false, showCountPlus = true, SetPosY = true;

  ItemType type = ItemType::None;  // none: there is no detail
  std::optional<float> posY_ItemIcon;
};

// One entry of the shop with the button that buys it, in a tab or in a popup. Those of tabs come from a pool
// and are filled anew each time.
class ShopItemView : public platform::Extends<platform::Component, ICanEarnEventPoint> {
 public:
  static void Describe(platform::Description<ShopItemView>);

  static bool CallsForAttention(const BaseShopData& data);  // new, or a gift that waits

  virtual void SetView(const BaseShopData& data);
  void ResetViewAfterPurchase() { SetView(BaseShopData(GetShopData())); }
  void SetShopFrom(std::string origin) { _shopFrom = std::move(origin); }
  void SetShopItemInfoSlots(std::vector<platform::Ref<ShopItemInfoView>> slots) {
    ItemInfos = std::move(slots);
  }

  void SetButtons();
  void SetButton(bool on);  // how it looks
  void SetButtonEnable(bool on);
  void LockButtonBriefly();  // against a tap that was meant for what stood here before
  void OnPurchaseButtonClicked();

  int GetPoint() override;  // for the events that run
  void SetText(int point) override;

  bool HasShopData() const { return shopData.has_value(); }
  const BaseShopData& GetShopData() const { return shopData.value(); }
  bool IsButtonOn() const { return isButtonOn; }
  platform::Ref<platform::Button> GetPurchaseButton() const { return Btn_Purchase; }
  const std::vector<platform::Ref<ShopItemInfoView>>& GetItemInfos() const { return ItemInfos; }
  std::optional<platform::Vector3> PlaceOfGood(int index) const;

  platform::Ref<platform::SceneObject> Obj_Timer;  // its tab may count down on these
  platform::Ref<platform::Text> Text_Timer;

 protected:
  virtual void SetSaleTag(const BaseShopData& data);

 private:
  void OnWake() override;
  void ShowStock(const BaseShopData& data);
  void ShowName(const BaseShopData& data);
  void ShowGoods(const BaseShopData& data);
  void SetPurchaseType(const BaseShopData& data);
  void ShowPriceIcon(std::string_view sprite);
  void SayPrice(std::string_view term);
  platform::Task<> Buy();

  platform::Ref<platform::Button> Btn_Purchase;
  platform::Ref<platform::Image> Img_Button, Img_Price;
  platform::Ref<platform::Text> Text_Price, Text_PriceDisabled, Text_PriceSaled;
  platform::Ref<platform::Text> Text_ShopName, Text_ShopDesc, Text_LeftCount, Text_Sale, Text_SaleDescription;
  platform::Ref<platform::SceneObject> Go_PriceSaled, Go_SaleTag, Go_SoldOut, Obj_RedDot, GuideHand;
  std::vector<platform::Ref<ShopItemInfoView>> ItemInfos;
  platform::Ref<Vestra::CanEarnEventPointsObjView> CanEarnEventPointsObjView;
  bool SetButtonsOnStart = true;  // false where its popup buys by itself

  std::optional<BaseShopData> shopData;
  std::string _shopFrom = "ShopItemView";
  bool isButtonOn = false;
  ShopViews::PriceTexts prices_;
  platform::Ptr<platform::Tie> unlock_;
};

// Coins or diamonds for real money.
class ShopInAppItemView final : public ShopItemView {
 public:
  static void Describe(platform::Description<ShopInAppItemView>);
  void SetView(const BaseShopData& data) override;

 private:
  platform::Ref<platform::Text> Text_CoinText, Text_JewelText;
  platform::Ref<platform::SceneObject> Obj_Best, Obj_Most, Obj_Energy;
  platform::Ref<platform::Image> floor;
};

class ShopLimitedTimeItemView final : public ShopItemView {
 public:
  static void Describe(platform::Description<ShopLimitedTimeItemView>);
  void SetView(const BaseShopData& data) override;

 private:
  std::vector<platform::Ref<platform::Image>> images;
};

// More time for the story event that runs.
class ShopEventProlongItemView final : public ShopItemView {
 public:
  static void Describe(platform::Description<ShopEventProlongItemView>);
  void SetView(const BaseShopData& data) override;

 private:
  void ShowPeriod(int minutes, int index);

  platform::Ref<platform::Text> Text_Prolong0, Text_Prolong1;  // the amount and its unit
  platform::Ref<platform::Image> BG_Item;
  std::vector<std::string> BGSprite;  // looks of the theme
};

}  // namespace Vestra
