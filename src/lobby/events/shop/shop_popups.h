/*
 * Declares the popup in which an event's points are spent, its Halloween and Christmas forms, and
 * the button that opens the first of them. The base popup owns the common course of showing,
 * hiding and buying; a derived one extends OnStartShow or OnStartHide by calling the base and must
 * say what its help button opens.
 */
#pragma once

#include "lobby/events/shop/shop_grid.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class SliderLobbyEventShopView;
class TextWriter;

// Where an event's points are spent. It closes when they can't be any more.
class LobbyEventShopPopup : public BasePopup, public IEventShop {
 public:
  static void Describe(platform::Description<LobbyEventShopPopup>);

  // Without init it comes back as it was left.
  void TryShowAsync(bool init, std::string groupKey = {});
  // Hands the purchase to _grid, with this popup as the shop that closes when a decoration is
  // looked at.
  void TryPurchase(const std::string& key, const platform::Image& picture) override;

 protected:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  virtual void OnHelpButtonClicked() = 0;

  platform::Ref<EventShopGrid> _grid;
  // The Christmas popup reads the first two entries by position and shows one of them.
  std::vector<ObjectRef> _goBGs;

 private:
  void SetTutorialView();

  TextRef Text_EventPoint, Text_RemainTime, Text_Title, Text_TutorialDesc;
  std::vector<TextRef> Texts_Desc;
  platform::Ref<platform::Button> Btn_Help;
  platform::Ref<SliderLobbyEventShopView> _sliderLobbyEventShop;
  // May be missing; the popup then has no tutorial.
  ObjectRef _goTutorial;

  Countdown countdown_;
  // Stays empty until a tutorial is first shown.
  platform::Ptr<TextWriter> _textWriter;
};

class HalloweenShopPopup final : public LobbyEventShopPopup {
 public:
  static void Describe(platform::Description<HalloweenShopPopup>);
  static constexpr const char* ViewName = "HalloweenShop";

 private:
  void OnStartShow() override;
  void OnStartHide() override;
  void OnHelpButtonClicked() override;
};

class ChristmasShopPopup final : public LobbyEventShopPopup {
 public:
  static void Describe(platform::Description<ChristmasShopPopup>);
  static constexpr const char* ViewName = "ChristmasShop";

 private:
  void OnStartShow() override;
  void OnHelpButtonClicked() override;
};

class HalloweenShopButton final : public LobbyEventButton {
 public:
  static void Describe(platform::Description<HalloweenShopButton>);

  bool CantEnable() override { return !LobbyEventController::CanUseEventPoint(_lobbyEvent); }
  void OnButtonClicked() override;
};

}  // namespace Vestra
