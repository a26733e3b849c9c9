/*
 * Splits a pack into parts that are sold separately within one popup. The part view knows nothing
 * of its popup except a name and a callback, so popups with different rules can share it.
 * MultiplePackPopup fills the parts and closes after a purchase; subclasses change how the key
 * arrives, what follows a purchase and when the time is up.
 */
#pragma once

#include "merge/shop/countdown.h"
#include "merge/shop/offers/pack_cells.h"
#include "merge/shop/shop_controller.h"
#include "savedata/tables/shop/data_shop.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class ShineEffect;
}  // namespace platform

namespace Vestra {

class ShopItemView;

// One part of a pack, with its own price.
class MultipleShopPackItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<MultipleShopPackItemView>);

  // Can be called at every show: it replaces the key, the callback and the cells of the last one.
  void SetView(const std::string& targetKey, Callback<> onPurchaseAction);
  // TryPurchase is told this name, so it has to be set before the player can buy.
  void SetViewName(std::string name) { _viewName = std::move(name); }
  void SetItems(const BaseShopData& entry) {
    // Not detailed, so each cell follows its own viewType.
    image_Items = FillCells(_itemInfos, entry, {.isDetailed = false});
  }
  void CheckDisable();
  platform::Task<> OnPurchaseButtonClicked();
  void OnPreviewButtonClicked();

  platform::Ref<ShopItemView> GetItem() const { return shopItem; }
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const;

 private:
  // The buttons are connected here and not in SetView, which runs at each show and would add a
  // further handler every time.
  void OnWake() override;

  platform::Ref<ShopItemView> shopItem;
  platform::Ref<platform::Button> btn_Purchase, btn_PreviewObject;
  PackCells _itemInfos;
  platform::Ref<platform::ShineEffect> _uiShiny;
  std::vector<platform::Ref<platform::SceneObject>> _goPurchasable, _goPurchased;

  // By index of the good, as FillCells gave them; PlaceOfGood reads them.
  PackPictures image_Items;
  std::string _targetKey, _viewName;
  // Called only after a purchase that succeeded, when it is already saved.
  Callback<> onPurchase_;
};

// Sells the parts of a pack side by side, and closes when one is bought.
class MultiplePackPopup : public platform::Extends<BasePopup, IShownGoods> {
 public:
  static void Describe(platform::Description<MultiplePackPopup>);

  virtual void SetView(std::string targetKey);  // and shows it
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const override;

 protected:
  void Construct() override;
  void OnStartShow() override;
  // Override it to keep the popup open after a part is bought.
  virtual void OnPurchaseFinished() { Close(); }
  void StartTimer(platform::DateTime endTime);  // it closes then
  // A copy of the pack's entry, looked up at each call. It raises an error if the shop does not
  // have the key.
  BaseShopData Pack() const;

  // The whole pack, not a part. It arrives through SetView, through the arguments of Show or from
  // _shopKey, depending on the class.
  std::string _targetKey;

 private:
  platform::Ref<platform::Button> _btnTryHide;
  platform::Ref<platform::Text> _textRemainTime;
  // Their number need not match that of the parts; OnStartShow repeats the last part in the views
  // left over.
  std::vector<platform::Ref<MultipleShopPackItemView>> _itemMultipleShopPacks;
  Countdown countdown_;
};

// Of an offer; it opens with its shop key.
class ShopPackMultiplePopup : public MultiplePackPopup {
 public:
  static void Describe(platform::Description<ShopPackMultiplePopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  platform::Ref<ShopViewAdvancedItemView> _uiItemShopViewAdvanced;
};

// The anniversary begins with a gift.
class ShopPackMultiple1stAnnivPopup final : public ShopPackMultiplePopup {
 public:
  static void Describe(platform::Description<ShopPackMultiple1stAnnivPopup>);

 private:
  void OnStartShow() override;
  // Runs at each show and again when the gift has been taken.
  void ShowGiftOrPacks();

  // Set up apart from the packs, since its callback differs from theirs.
  platform::Ref<MultipleShopPackItemView> _uiItem1stFree;
  platform::Ref<platform::SceneObject> _goFree, _goPremium, _goPremiumText;
};

class ChristmasMultiplePackPopup final : public MultiplePackPopup {
 public:
  static void Describe(platform::Description<ChristmasMultiplePackPopup>);
  static constexpr std::string_view ViewName = "ChristmasMultiplePack";
};

// Stays open after a purchase, and shows the bonus that comes with the last part.
class TriplePackPopup : public MultiplePackPopup {
 public:
  static void Describe(platform::Description<TriplePackPopup>);

 protected:
  void OnStartShow() override;
  // The start of the show asks for this once, so a later change has no effect until the next show.
  virtual platform::DateTime GetEndTime() const { return {}; }

 private:
  // Whether the bonus is received may have changed with this purchase, so it is asked and drawn
  // again.
  void OnPurchaseFinished() override { SetBonusReward(); }
  void SetBonusReward();

  // A described field, which lets this popup open without being given a key.
  std::string _shopKey;
  // Exactly one of the two groups is on, depending on whether the bonus is received.
  std::vector<platform::Ref<platform::SceneObject>> _goBonusRewardsBefore, _goBonusRewardsAfter;
  platform::Ref<platform::Component> _offMask;
  PackCells _bonusInfos;
};

class ChristmasTriplePackPopup final : public TriplePackPopup {
 public:
  static void Describe(platform::Description<ChristmasTriplePackPopup>);
  static constexpr const char* ViewName = "ChristmasTriplePack";

 private:
  void OnStartShow() override;
  platform::DateTime GetEndTime() const override;
};

}  // namespace Vestra
