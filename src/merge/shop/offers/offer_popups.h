#pragma once

#include "merge/shop/countdown.h"
#include "merge/shop/offers/pack_cells.h"
#include "merge/shop/shop_controller.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
}

namespace Vestra {

class ShopItemView;

// The base of the popups that sell one entry. The template's button calls OnPurchaseButtonClicked, so the
// entry's view must not buy as well: its SetButtonsOnStart is false. Merge/Shop/OfferPopup has all that.
class ShopItemPopupBase : public platform::Extends<BasePopup, IShownGoods> {
 public:
  static void Describe(platform::Description<ShopItemPopupBase>);

  virtual void OnPurchaseButtonClicked() { Purchase().OwnedBy(this); }
  platform::Ref<ShopItemView> GetItem() const { return shopItem; }
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const override;

 protected:
  void OnStartShow() override;
  virtual void InitializeView() {}       // at each show, after the entry's view
  virtual void AfterPurchaseAction() {}  // it is closing, and the purchase is saved

  platform::Task<> Purchase(bool closesAtOnce = false);
  BaseShopData TargetEntry() const;
  // It closes at that time. An unset one hides the clock.
  void CountDownTo(platform::DateTime end, TimeForm form = TimeForm::Pack);

  std::string targetKey;  // the subclass sets it before the show
  platform::Ref<ShopItemView> shopItem;
  platform::Ref<platform::Button> btn_Purchase;
  PackPictures image_Items;
  platform::Ref<platform::Text> _textRemainTime;  // these two may be missing
  platform::Ref<platform::SceneObject> _goRemainTime;
  platform::Need<ShopController> shopManager;
  platform::Need<UserData> userData_;
  Countdown _timer;
};

// An offer without a clock. It opens with its shop key.
class ShopItemSimplePopup final : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<ShopItemSimplePopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  void AfterPurchaseAction() override;

  platform::Ref<ShopViewAdvancedItemView> _uiItemShopViewAdvanced;
};

// A pack for a limited time, or one that is offered only this once. It opens with its shop key.
class ShopPackTimeLimitPopup : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<ShopPackTimeLimitPopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  void OnHideButtonClicked();

 protected:
  virtual void SetItems() { ShowCells({}); }
  void ShowCells(PackFilling filling);

 private:
  void Construct() override;
  void InitializeView() override;
  void AfterPurchaseAction() override;
  bool ComesOnlyOnce() const;

  platform::Ref<ShopViewAdvancedItemView> _uiItemShopViewAdvanced;
  platform::Ref<platform::Button> Btn_Hide;
  platform::Ref<platform::Text> _textSaledDesc;
  PackCells _itemInfos;
  std::vector<platform::Ref<platform::SceneObject>> _itemDummys;  // each is there with its cell
};

// The same with a decoration, which has a large picture instead of a cell.
class ShopPackTimeLimit2Popup final : public ShopPackTimeLimitPopup {
 public:
  static void Describe(platform::Description<ShopPackTimeLimit2Popup>);

 private:
  void SetItems() override;

  platform::Ref<platform::Image> _imageDecoration;
};

class StarterPackPopup final : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<StarterPackPopup>);
  static constexpr std::string_view ShopKey = "StarterPack_0", ViewName = "StarterPack";

 private:
  void Construct() override { targetKey = ShopKey; }
  void InitializeView() override;
};

class BoosterPackPopup final : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<BoosterPackPopup>);

 private:
  void Construct() override { targetKey = "BoosterPack_0"; }
  void InitializeView() override;
};

// One more row for the main board.
class ExpandBoardPopup final : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<ExpandBoardPopup>);

 private:
  void Construct() override { targetKey = "BoardExpand_0"; }
};

}  // namespace Vestra
