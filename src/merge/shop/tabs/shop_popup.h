#pragma once

#include "city/offer_windows/bank_type.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/tabs/shop_tabs.h"
#include "platform/ui/layout/recycling_list.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
}

namespace Vestra {

class GuideController;
class ScreenController;
class ShopItemView;
class ShopTabView;

// All tabs of the shop in one list. It opens with the tab to begin at, and with the name of a ShopFrom.
class ShopPopup final : public platform::Extends<BasePopup, IShopPopup, IShownGoods, platform::IListSource> {
 public:
  static void Describe(platform::Description<ShopPopup>);
  static constexpr std::string_view ViewName = "Shop";

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  platform::Task<> ShowTab(std::string tab);
  void ResetView() override;
  void RefreshCells();
  void JumpToData(const std::string& tab, float time);

  platform::Ref<ShopItemView> GetItem(std::string_view shopKey) const;  // while its tab is in view
  platform::Ref<platform::Button> GetHideButton() const { return _btnHide; }
  ShopFrom GetShopFrom() const override { return shopFrom; }
  bool IsFromMissionGame() const { return shopFrom > ShopFrom::Lobby; }
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const override;

 private:
  void OnStartShow() override;
  void OnStartHide() override;
  void OnDisable() override;
  int GetNumberOfCells(platform::RecyclingList&) override { return static_cast<int>(dataSet.size()); }
  float GetCellViewSize(platform::RecyclingList&, int row) override { return dataSet[row].HeightInPopup(); }
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;
  float ScrollTargetOf(const std::string& tab) const;

  platform::Ref<ShopTabView> _tabCell, _tabCellWithoutTitle;
  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ref<platform::Button> _btnHide;

  std::vector<ShopSection> dataSet;
  std::string tabTarget;
  ShopFrom shopFrom = ShopFrom::Lobby;
  platform::Tween scrollerTweener;
  double openTime = 0;
};

// On a board it opens the city's bank at one of its pages.
class ShopButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ShopButton>);
  static ShopFrom OriginOf(MergeBoardIdent board);
  static void OpenBank(
      Ostrel::BankType page);  // popups close: the back key is for them, and not for the bank

 private:
  void OnWake() override;
  void OnClick();

  Ostrel::BankType TabType = Ostrel::BankType::Material;
  platform::Need<GuideController> guide_;
  platform::Need<ScreenController> screens_;
};

// Its object is there from the order on that opens the shop.
class ObjectShopTutorialOnOff final : public platform::Component {
 public:
  static void Describe(platform::Description<ObjectShopTutorialOnOff>);

 private:
  void OnWake() override;

  platform::Need<GuideController> guide_;
};

}  // namespace Vestra
