#pragma once

#include "merge/shop/tabs/shop_tabs.h"
#include "platform/loop/task.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Button;
class Image;
class OutlineEffect;
class Text;
class VerticalGroup;
}  // namespace platform

namespace Vestra {

class ShopItemView;

// Up to three entries side by side.
class ShopRowItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<ShopRowItemView>);

  void SetView(const ShopSection::Row& row, const IShopPopup& host);
  platform::Ref<ShopItemView> GetItem(std::string_view shopKey) const;
  platform::Ref<ShopItemView> GetItem(int index) const;

 private:
  std::vector<platform::Ref<ShopItemView>> shopItems;
};

// One tab in a list: its title, its time, its rows, and the button for new goods. Templates:
// Prefabs/Shop/ShopTab, and Prefabs/Shop/ShopTabWithoutTitle for passes.
class ShopTabView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<ShopTabView>);

  void SetView(platform::Ref<IShopPopup> host, ShopSection section);
  platform::Ref<ShopItemView> GetItem(std::string_view shopKey) const;
  void RefreshCellView() override;

  bool CheckCanRefresh() const;
  platform::Task<> OnRefreshBtnClicked();

 private:
  void OnWake() override;
  void OnDisable() override;

  void SetTabImage();
  void SetTitleState();
  void SetRefresh();
  void SpawnItems();
  void FillRows();
  void SetTabSubDatas();
  void SetRemainTime();
  void SetRemainTimeObj(bool isShown);
  void Tick();
  void ShowRefreshPrice(const GDEShop_BaseData& price);

  template <class T>
  using Faces = std::vector<platform::Ref<T>>;  // while no refresh is left, and while one is

  platform::Ref<platform::Text> Text_Name, Text_RemainTime;
  platform::Ref<platform::SceneObject> Obj_RemainTime, Obj_Title, Obj_Parent, news;
  platform::Ref<platform::VerticalGroup> bg_verticalLayout;
  platform::Ref<platform::Image> titleBg;
  platform::Ref<platform::OutlineEffect> titleOutline;
  Faces<platform::Button> Btn_Refresh;
  Faces<platform::Text> Text_Refresh, Text_RefreshPrice;
  Faces<platform::Image> Img_RefreshAds, Img_RefreshCurrency;

  platform::Ref<IShopPopup> UIShop;
  ShopSection dataSet;
  std::string tabKey;
  std::vector<platform::Ref<ShopRowItemView>> _rowShops;
  platform::DateTime _endTime;
  platform::Ptr<platform::Tie> tabTimer;
  platform::Ref<platform::Text> Text_RemainTemp;  // its own clock, or that of its first entry
  platform::Ref<platform::SceneObject> Obj_RemainTemp;
};

}  // namespace Vestra
