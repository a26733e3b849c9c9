#pragma once

#include "core/reactive/obscured_property.h"
#include "lobby/events/event_widgets.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
}

namespace Vestra {

class EnergyController;
class GetEffectController;

// Thanks the player with energy and turns the points that he has left into coins. He has both once it is
// open.
class LobbyEventEndPopup : public BasePopup {
 public:
  static void Describe(platform::Description<LobbyEventEndPopup>);
  static constexpr int ThanksEnergy = 50;
  static int CoinsFor(int points, float rate, int most);
  static int ExchangePoints(const LobbyEventKey& event);  // all that are left; gives the coins

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 protected:
  void Construct() override;
  void OnStartHide() override;
  virtual void Pay();
  virtual void OnGetButtonClicked();
  virtual void LeadToPass();
  void LetEnergyFly();

  platform::Need<EnergyController> _energyManager;

 private:
  std::string GetPopupName() const;
  bool GetNeedToShowLobbyEventPass() const;
  platform::Task<> StartExchangeFXAsync();

  LobbyEvent _lobbyEvent{};
  platform::Ref<platform::Image> Img_Item;
  TextRef Text_EventPoint, Text_Coin;
  ObjectRef Go_Exchange, Rect_EventPoint, Rect_Coin, Rect_ExchangeArrow;
  platform::Ref<platform::Button> Btn_Get;

  platform::Need<GetEffectController> _getEffectManager;
  platform::Need<LobbyEventController> _lobbyEventManager;
  int coinValue = 0;
  ObscuredIntReactiveProperty _eventCoinValue, _coinValue;  // as they are shown
  bool isEffecting = false;
};

class HalloweenEndPopup final : public LobbyEventEndPopup {
 public:
  static void Describe(platform::Description<HalloweenEndPopup>);

 private:
  void Pay() override;
  void OnGetButtonClicked() override;
};

// Christmas has no pass of its own: the season's ends with it.
class ChristmasEndPopup final : public LobbyEventEndPopup {
 public:
  static void Describe(platform::Description<ChristmasEndPopup>);

 private:
  void LeadToPass() override;
};

}  // namespace Vestra
