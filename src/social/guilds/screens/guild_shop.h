#pragma once

#include "merge/shop/lobby_column_button.h"
#include "merge/shop/packs/multiple_packs.h"

namespace Vestra {

class GuildShopButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<GuildShopButton>);

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::DateTime GetEndTime() override { return ShopController::GetGuildShopEndDate(); }
};

// A pack, and what each of the others gets when it is bought.
class GuildShopItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildShopItemView>);

  void SetView(const BaseShopData& pack, Callback<> onPurchase);

  platform::Ref<MultipleShopPackItemView> part;

 private:
  platform::Ref<MultipleItemInfoView> _uiItemInfoView_Guild;
  std::vector<platform::Ref<platform::SceneObject>>
      _goTitles;  // by the last digit of the pack's key, from 1 on
};

class GuildShopPopup final : public platform::Extends<BasePopup, IShownGoods> {
 public:
  static void Describe(platform::Description<GuildShopPopup>);
  static constexpr const char* ViewName = "GuildShop";

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;  // only to a member
  std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const override;

 private:
  void SetItems();

  std::vector<platform::Ref<GuildShopItemView>> _uiItemShops;
  platform::Ref<platform::Text> _textRemainTime;
  Countdown timer;
};

}  // namespace Vestra
