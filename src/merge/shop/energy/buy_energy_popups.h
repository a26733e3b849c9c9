#pragma once

#include "merge/shop/shop_controller.h"
#include "telemetry/analytics/events/ad_events.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Vestra {

struct IContentPossible;
class ShopItemView;

// Energy for diamonds or for a film, and the ways to the booster and to the help of the guild.
class BuyEnergyPopup final : public platform::Extends<BasePopup, IShownGoods> {
 public:
  static void Describe(platform::Description<BuyEnergyPopup>);
  static constexpr std::string_view targetKey = "Energy_0", bannerTargetKey = "EnergyBooster_0";

  void Reset();
  void OnPurchaseButtonClicked();
  void OnAdWatchButtonClicked();
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const override;

  // The film that suits who has spent so many dollars; none when he has never paid.
  static BaseShopData ChooseAdEntry(std::optional<float> spent);

 private:
  using AdsButtonType = AnalyticsController::AdsButtonType;

  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  void ShowBanner();
  void ShowGuildHelp();
  platform::Task<> Buy(platform::Ref<ShopItemView> view, AdsButtonType way);

  platform::Ref<ShopItemView> shopItem1, shopItem2, shopItemAds, shopBannerItem;
  platform::Ref<platform::SceneObject> goEnergy, goEnergyAds, goShop, goGuildEnergyNoti;
  platform::Ref<platform::Button> Btn_GuildEnergy;
  platform::Ref<platform::Text> TxtGuildEnergy;
  platform::Need<ShopController> shop_;
  platform::Need<IContentPossible> guide_;
  platform::Need<UserData> userData_;

  platform::Ref<ShopItemView> GetItem;  // of the last purchase
  bool _isShowedAdsEnergy = false;
  AdsButtonType _adsButtonType{};
};

// A popup of one entry of the energy tab.
class EnergyOfferPopup : public platform::Extends<BasePopup, IShownGoods> {
 public:
  static void Describe(platform::Description<EnergyOfferPopup>);
  void OnPurchaseButtonClicked() { Buy().OwnedBy(this); }
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const override;

 protected:
  void ShowEntry(const BaseShopData& entry);
  virtual void AfterPurchase(const BaseShopData&) {}

 private:
  platform::Task<> Buy();

  platform::Ref<ShopItemView> shopItem;
};

// Energy comes back twice as fast for some days.
class BuyEnergyBoosterPopup final : public EnergyOfferPopup {
 public:
  static void Describe(platform::Description<BuyEnergyBoosterPopup>);

 private:
  void OnStartShow() override;
  void AfterPurchase(const BaseShopData& entry) override;

  platform::Ref<platform::Button> btn_Purchase;
  platform::Ref<platform::Text> text_BeforeCharge, text_AfterCharge;
};

class BuyEventBoardPopup final : public EnergyOfferPopup {
 public:
  static void Describe(platform::Description<BuyEventBoardPopup>);
  void Reset();

 private:
  void OnStartShow() override;
};

// How long a point of energy takes without the booster, or with it.
class EnergyBoosterChargeTimeText final : public platform::Component {
 public:
  static void Describe(platform::Description<EnergyBoosterChargeTimeText>);

 private:
  void OnEnable() override;

  bool isBefore = false;
};

// On the energy of a HUD: leads to the city's window for more, and shows the best way to get some.
class BuyEnergyButton final : public platform::Component {
 public:
  static void Describe(platform::Description<BuyEnergyButton>);

 private:
  enum class Offer { None, Gift, Film, Refill };

  void OnStart() override;
  void WatchFreeEnergy();
  Offer CurrentOffer() const;
  void UpdateButtons();
  void OnClick();

  platform::Ref<platform::Button> EnergyButton;
  platform::Ref<platform::SceneObject> ADButton, FreeButton, EnergyPlus;
};

}  // namespace Vestra
