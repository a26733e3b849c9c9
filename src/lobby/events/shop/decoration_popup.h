#pragma once

#include "lobby/events/event_widgets.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace Vestra {

class ChangeObjectController;
class ChangeablePressInteractionObj;
class GDEChangeableObjectData;
class GDELobbyEventShopData;
class GDELobbyEventShopRewardData;
class GetEffectController;
class LobbyEventShopItemView;
class SliderLobbyEventShopView;
class TextWriter;
class UserData;

// Shows a decoration of an event's shop at its place in the garden, and sells it there. It takes no part in
// the stack of popups, so that the garden stays in sight.
class LobbyEventChangeObjectPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<LobbyEventChangeObjectPopup>);
  static constexpr std::string_view ViewName = "LobbyEventChangeObject";

  static void Open(const std::string& shopKey);
  void SetView(const std::string& key);
  void OnPurchaseButtonClicked();
  void OnCancelButtonClicked();

 private:
  using Level = GDELobbyEventShopRewardData;

  // The place of the decoration. The garden may lack its object, and the tables its look.
  struct Target {
    platform::Ref<GDELobbyEventShopData> good;
    LobbyEvent event{};
    platform::Ref<GDEChangeableObjectData> looks;
    int look = -1;
    platform::Ref<ChangeablePressInteractionObj> object;
  };
  static Target TargetOf(const std::string& shopKey);

  void Construct() override;
  void ShowTarget() const;
  void RestoreTarget() const;
  void SetTutorialView();
  void ShowChoice(bool isOpen);
  void TryShow();
  void TryHide(bool isChanged);
  void ShowPopup() const;

  bool Pay();
  void PutUp();
  platform::Ref<Level> GrantRewardLevel();
  platform::Task<> Celebrate(Target target, platform::Ref<Level> reached);
  platform::Task<> StartEffectAsync();
  platform::Task<> TryShowEffect(Target target);
  void MarkChosen(const std::string& lobbyObject) const;
  void ShowRewards(const Level& level);

  platform::Ref<SliderLobbyEventShopView> _sliderLobbyEventShop;
  platform::Ref<LobbyEventShopItemView> _uiItemLobbyEventShop;
  ObjectRef _textEffectPos, _goTutorial;
  platform::Ref<platform::Button> _btnOK, _btnCancel;
  TextRef Text_TutorialDesc;
  platform::Ref<platform::Image> priceIcon;

  platform::Need<UserData> _userData;
  platform::Need<LobbyEventController> _lobbyEventManager;
  platform::Need<GetEffectController> _getEffectManager;
  platform::Need<ChangeObjectController> _changeObjectManager;
  Target target_;
  platform::Ptr<TextWriter> _textWriter;
  bool isChoosing_ = false, wasGardenShown_ = false, IsShowingEffect = false;
};

}  // namespace Vestra
