#pragma once

#include "merge/shop/lobby_column_button.h"

namespace Vestra {

class GDEShop_AdvancedData;
class ShopItemAdvancedButton;

// Dresses the button of an offer as its row says.
class ShopViewAdvancedButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ShopViewAdvancedButton>);
  platform::Ref<platform::Text> SetView(std::string_view key);  // gives the text for its time, if it has one

 private:
  using Objects = std::vector<platform::Ref<platform::SceneObject>>;

  platform::Ref<platform::Image> _imageBG;
  Objects _goDecoList, _goJewelList, _goCoinList, _goEnergyList;
  std::vector<platform::Ref<platform::Text>> _textTimes;  // one for each decoration
};

// Stands in the lobby while an offer runs, and ends the offer when its time is up or it is sold.
class ShopItemAdvancedButton : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<ShopItemAdvancedButton>);

  virtual void OpenShopItem(const std::string& key);
  void OnButtonClicked() override;
  bool CantEnable() override;

 protected:
  void Construct() override;

  std::string _targetKey;

 private:
  platform::DateTime GetEndTime() override;
  TimeForm GetTimeForm() const override { return TimeForm::Seconds; }
  void OnTimeUp() override { TimerComplete(); }
  void TryTimerComplete(const std::string& boughtKey);
  void TimerComplete();
};

}  // namespace Vestra
