#pragma once

#include "merge/shop/offers/offer_popups.h"

// The packs that events of the lobby sell.
namespace Vestra {

// The pack of a season, in a simple and a premium size.
class LobbyEventPackPopup : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<LobbyEventPackPopup>);
  INNER_ENUM(PackageType, None, Pack599, Pack999);
  static constexpr const char *packageSimple_Christmas_0 = "ChristmasPack_599",
                              *packagePremium_Christmas_0 = "ChristmasPack_999",
                              *packageSimple_Halloween_0 = "HalloweenPack_599",
                              *packagePremium_Halloween_0 = "HalloweenPack_999";

  // The size that this player is offered now.
  static PackageType GetPackageType(std::string_view packageSimple, std::string_view packagePremium);
  virtual void SetView(PackageType packageType);  // and shows it

 protected:
  void Choose(LobbyEvent season, PackageType packageType, const char* simple, const char* premium);

 private:
  void InitializeView() override;

  LobbyEvent season_{};
  platform::Ref<platform::Text> _textTitle;
};

class ChristmasPackPopup final : public LobbyEventPackPopup {
 public:
  static void Describe(platform::Description<ChristmasPackPopup>);
  void SetView(PackageType packageType) override;
};

class HalloweenPackPopup final : public LobbyEventPackPopup {
 public:
  static void Describe(platform::Description<HalloweenPackPopup>);
  void SetView(PackageType packageType) override;
};

// A pack that an event's shop has opened. When its own time is over, its follow-up takes its place.
class LobbyEventShopPackPopup : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<LobbyEventShopPackPopup>);
  void SetView(std::string_view shopKey);  // and shows it

 protected:
  void OnStartShow() override;
  void OnStartHide() override;
  virtual void SetBGs();

  platform::Ref<platform::Image> _imageBG;
  std::vector<platform::Ptr<platform::Sprite>> _spritesBG;

 private:
  void Construct() final;
  void AfterPurchaseAction() override;
  void SetItems();

  platform::Ref<platform::Text> _textTitle, _textDesc, _textLobbyObjectDesc, _textSaledDesc;
  PackCells _itemInfos, _itemInfos_LobbyObject;
  platform::Ref<platform::Button> _btnTryHide;
  platform::Ref<platform::SceneObject> _goLobbyObject, _goDefaultObject;
  platform::DateTime _endTime;
};

class ChristmasShopPackPopup final : public LobbyEventShopPackPopup {
 public:
  static void Describe(platform::Description<ChristmasShopPackPopup>);

 private:
  void SetBGs() override;  // each pack has its own picture
};

// Opens the popup that sells this pack of the Christmas event.
void ShowChristmasPack(const BaseShopData& pack);

}  // namespace Vestra
