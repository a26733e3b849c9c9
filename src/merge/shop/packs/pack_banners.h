#pragma once

#include <map>
#include <optional>

#include "merge/shop/shop_views.h"
#include "savedata/tables/shop/data_shop.h"
#include "ui/controls/simple_scroll_rect.h"

namespace platform {
class Button;
class Image;
class Sprite;
}  // namespace platform

// Pages that advertise packs on the screens of events.
namespace Vestra {

class PackBanner : public SimpleScrollItem {
 public:
  static void Describe(platform::Description<PackBanner>);

 protected:
  // Its name and its prices; the product may be that of one of its parts.
  void ShowPack(const BaseShopData& pack, const std::string& productId);

 private:
  platform::Ref<platform::Text> _textTitle, _textPrice, _textPriceBeforeSaled;
  platform::Ref<platform::SceneObject> _goSaledPrice;
  ShopViews::PriceTexts prices_;
};

// Of the pack that its template names, or of what can still be bought of it.
class LobbyEventShopPackScrollItemView final : public PackBanner {
 public:
  static void Describe(platform::Description<LobbyEventShopPackScrollItemView>);

  void SetView() override;
  bool IsAvailable() override;
  bool IsTripleComplete() const;
  void OnButtonClicked();

 private:
  void OnWake() override;
  void OnEnable() override { SetView(); }  // a page is seen while it slides in

  std::string _shopKey;
  platform::Ref<platform::SceneObject> _goItemInfo, _goTripleComplete;
};

// Of an offer that runs.
class SummerCalendarBannerItemView final : public PackBanner {
 public:
  static void Describe(platform::Description<SummerCalendarBannerItemView>);

  void SetData(BaseShopData data) { _data = std::move(data); }
  void SetView() override;
  bool IsAvailable() override;
  void OnButtonClicked();

 private:
  void OnWake() override;

  platform::Ref<platform::Button> Btn_Banner;
  std::map<std::string, platform::Ptr<platform::Sprite>> _bannerSprites;  // by shop key
  platform::Ref<platform::Image> _imageBanner;
  platform::Ref<platform::Text> _textSale, _textSaleDescription;
  std::optional<BaseShopData> _data;
};

// The strip of these in the summer's calendar; template Merge/Shop/SummerBanners.
class SummerCalendarBannerScrollerView final : public SimpleScrollRect {
 public:
  static void Describe(platform::Description<SummerCalendarBannerScrollerView>);
  void SetView(LobbyEvent lobbyEvent);  // it hides when there is nothing to buy

 private:
  platform::Ref<platform::SceneObject> _scrollContent;
};

}  // namespace Vestra
