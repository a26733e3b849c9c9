#pragma once

#include "platform/stream/property.h"
#include "platform/ui/graphics/text.h"
#include "telemetry/analytics/button_categories.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
}

namespace Vestra {

class SettingsLocal;
class UserData;

// The two looks of a switch: off and on. A template may leave out either.
using SwitchLooks = std::vector<platform::Ref<platform::SceneObject>>;
void ShowSwitch(const SwitchLooks& looks, bool on);

class SettingsPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<SettingsPopup>);
  void OpenTownSettings();

 private:
  void Construct() override;
  void OnStartShow() override;
  void SetButtons();
  void SetTexts();
  void SetLoggedIn();
  void BindSwitch(const platform::Ref<platform::Button>& button,
                  platform::Property<bool> SettingsLocal::* option,
                  AnalyticsController::LobbyHUDButtonCategory off,
                  AnalyticsController::LobbyHUDButtonCategory on);

  platform::Need<UserData> _userData;

  SwitchLooks Obj_SoundEffect, Obj_BGM, Obj_Haptic;
  platform::Ref<platform::Button> Btn_SoundEffect, Btn_BGM, Btn_Haptic, Btn_Notification, Btn_Language,
      copyBtn;
  platform::Ref<platform::Text> Text_PlayerID, Text_UserName, Text_SaveProgress, Text_Version;
  platform::Ref<platform::SceneObject> Obj_Login, Obj_Logout, Obj_Facebook, Obj_Apple;
};

// Opens the settings from the lobby.
class SettingsButton final : public platform::Component {
 public:
  static void Describe(platform::Description<SettingsButton>);

 private:
  void OnStart() override;
};

ENUM(PlatformTarget, Android, iOS);

// Takes away what is for devices of another kind.
class PlatformItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<PlatformItemView>);

 private:
  void OnWake() override;

  PlatformTarget platformTarget = PlatformTarget::Android;
};

}  // namespace Vestra
