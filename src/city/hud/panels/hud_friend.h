/*
 * Declares the panel shown during a visit to another player's city: the prefabs it is made from,
 * the paths of single parts within it, the operations of its buttons, and references to the parts
 * it fills. The panel keeps the visited Friend in friend_, beside the widgets for name, level,
 * avatar and help energy.
 */
#pragma once

#include "city/hud/panels/hud_base.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Ostrel {

// These types occur here only in references, Ref and Ptr, so a declaration is enough; code that
// looks inside them needs their own headers.
class AvatarBehaviour;
class ElementNumberField;
class Entity;
class Friend;
class LocalizationComponent;
class NextFriendElement;
class RecommendedFriendPanel;

// The HUD of a visit: whose city this is, and how much help the player has left for it.
class HUDFriend final : public HudBase {
 public:
  static void Describe(platform::Description<HUDFriend>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/HUD/FriendHUD/FriendHUD";
  static constexpr std::string_view GREETING_MESSAGE_PREFAB_PATH = "Prefabs/UI/HUD/FriendHUD/FriendMessage";

  // Where tutorials find its parts.
  static constexpr std::string_view HOME_BUTTON_PREFAB_PATH = "BottomPanel/LeftBottomPanel/HomeButton";
  static constexpr std::string_view NEXT_FRIEND_BUTTON_PREFAB_PATH = "BottomPanel/MainPanel/NextFriendButton";
  static constexpr std::string_view NEXT_GOOD_FRIEND_BUTTON_PREFAB_PATH =
      "BottomPanel/MainPanel/NextGoodFriendButton";
  // The compiler doesn't check these paths: whoever renames or moves an object in the prefab has
  // to change its path here too.
  static constexpr std::string_view ENERGY_BUTTON_PREFAB_PATH = "TopPanel/EnergyPanel";
  static constexpr std::string_view ADD_TO_FRIEND_PREFAB_PATH =
      "BottomPanel/RecommendedFriendPanel/Background/BottomLayout/ButtonsLayout/FriendButton";

  using HudBase::Init;
  // This Init would hide the overloads of the same name in HudBase; the using line above keeps
  // them callable on a HUDFriend.
  void Init(Friend& visited);

  void RemoveFriend();
  void OpenSocials();
  void OpenMap();
  void OnHomeClick();
  bool GoBack() override;

  platform::Ref<ElementNumberField> EnergyPanel;
  platform::Ref<platform::SceneObject> ThanksMessage;
  platform::Ref<platform::Button> HomeButton;

 private:
  bool IsFriend() const;
  bool CanStillHelp() const;
  void UpdateView();
  void UpdateEnergyTray();
  void UpdateHomeButton();
  void OnHelpEnergyUsed(Entity& entity);
  void TryToShowNextFriendButton(bool showAnimation);
  void OnGreetingButtonClicked();
  void OpenGreetingPanel(bool autoClose);

  platform::Ref<platform::Text> CityNameField, FriendName;
  platform::Ref<AvatarBehaviour> FriendAvatar;
  platform::Ref<LocalizationComponent> FriendLevel;
  platform::Ref<platform::Button> RemoveButton, GreetingButton, AvatarButton;
  platform::Ref<platform::SceneObject> BlueHomeButtonBg, GoldenHomeButtonBg;
  // The member bears the name of its type, so the type needs its namespace in front.
  platform::Ref<Ostrel::RecommendedFriendPanel> RecommendedFriendPanel;
  platform::Ref<Ostrel::NextFriendElement> NextFriendElement, NextBestFriendElement;
  platform::Ptr<Friend> friend_;
};

}  // namespace Ostrel
