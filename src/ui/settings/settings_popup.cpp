/*
 * Runs the settings popup: switches for sound, music and haptics, ways to the notification and
 * language popups, and texts about the player and his login. Construct subscribes the controls,
 * and OnStartShow redraws looks, texts and login marks. A switch click counts the event where it
 * applies, flips the stored option and redraws. ShowSwitch also serves the notification popup, and
 * the button that opens this popup is here too.
 */
#include "ui/settings/settings_popup.h"

#include "backend/logins/login_platform_controller.h"
#include "city/social/settings/settings_window.h"
#include "city/windows/window_manager.h"
#include "core/reactive/click_streams.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/player/settings_local.h"
#include "scene/text_binding.h"
#include "social/profile/town_profile.h"
#include "ui/screens/screen_controller.h"
#include "ui/settings/identifier_labels.h"

namespace Vestra {

using namespace platform;
using AnalyticsController::LobbyHUDButtonCategory;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(SettingsPopup) {
  BASE(BasePopup);
  FIELDS(Obj_SoundEffect, Obj_BGM, Obj_Haptic, Btn_SoundEffect, Btn_BGM, Btn_Haptic, Btn_Notification,
         Btn_Language);
  FIELDS(copyBtn, Text_PlayerID, Text_UserName, Text_SaveProgress, Text_Version, Obj_Login, Obj_Logout);
  FIELDS(Obj_Facebook, Obj_Apple);
  OPERATIONS(OpenTownSettings);
}
DESCRIBE(SettingsButton) { BASE(Component); }
DESCRIBE(PlatformItemView) {
  BASE(Component);
  FIELDS(platformTarget);
}

namespace {

// Only clicks in the lobby count.
void CountClick(LobbyHUDButtonCategory category) {
  const auto screen = ScreenController::Instance;
  if (!screen || screen->ScreenState().Get() != ScreenState::Lobby || !UserData::Instance) return;
  TheSave().AppEventData->AddLobbyDailyData(category);
}

void SetActive(const Ref<SceneObject>& object, bool active) {
  if (object) object->SetActive(active);
}

}  // namespace

void ShowSwitch(const SwitchLooks& looks, bool on) {
  // The first object is the look for off, the second for on. A list of one shows that object while
  // off; an empty list changes nothing.
  if (looks.size() > 0) SetActive(looks[0], !on);
  if (looks.size() > 1) SetActive(looks[1], on);
}

void SettingsPopup::BindSwitch(const Ref<Button>& button, Property<bool> SettingsLocal::* option,
                               LobbyHUDButtonCategory off, LobbyHUDButtonCategory on) {
  if (!button) return;
  OnClickSoundAsObservable(*button).Subscribe(this, [this, option, off, on] {
    Property<bool>& isOn = (*_userData->Settings).*option;
    // Counted before the flip, so the category is chosen from the old value: with music on, a
    // click counts BGM_Off and then stores false.
    CountClick(isOn.Get() ? off : on);
    isOn.Set(!isOn.Get());
    SetButtons();
  });
}

void SettingsPopup::Construct() {
  using enum LobbyHUDButtonCategory;
  BindSwitch(Btn_SoundEffect, &SettingsLocal::OptionSoundEffect, Effect_Off, Effect_On);
  BindSwitch(Btn_BGM, &SettingsLocal::OptionBGM, BGM_Off, BGM_On);
  // Both directions count under one category here, unlike the two switches above.
  BindSwitch(Btn_Haptic, &SettingsLocal::OptionHaptic, ETC, ETC);
  OnClickSoundAsObservable(*Btn_Notification).Subscribe(this, [] {
    CountClick(Push);
    UIViewController::ShowView("Notification");
  });
  OnClickSoundAsObservable(*Btn_Language).Subscribe(this, [] { UIViewController::ShowView("Language"); });
  // The identifier is read at the click, so a change after Construct is copied correctly.
  copyBtn->OnClick.Add(this, [] { TheDevice().SetClipboard(UidController::Instance->Id); });
  // A new nickname rewrites the texts even while the popup stays open.
  _userData->ProfileData->NickName.Subscribe(this, &SettingsPopup::SetTexts);
}

void SettingsPopup::OnStartShow() {
  BasePopup::OnStartShow();
  SetButtons();
  SetTexts();
  SetLoggedIn();
}

void SettingsPopup::OpenTownSettings() {
  Close();
  Ostrel::TheWindows().OpenWindowOnTop(Ostrel::SettingsWindow::PREFAB_PATH);
}

void SettingsPopup::SetButtons() {
  const SettingsLocal& settings = *_userData->Settings;
  ShowSwitch(Obj_SoundEffect, settings.OptionSoundEffect.Get());
  ShowSwitch(Obj_BGM, settings.OptionBGM.Get());
  ShowSwitch(Obj_Haptic, settings.OptionHaptic.Get());
}

void SettingsPopup::SetTexts() {
  const bool isSafe = TheLogins().IsLogin();
  AppUtils::I2SetFont(Text_UserName, TownProfile::ShownName());
  AppUtils::I2Format(Text_PlayerID, "UISettings_PlayerID", UidController::Instance->Id);
  // This text follows IsLogin, whereas SetLoggedIn goes by the Facebook and Apple identifiers
  // alone, so the two can differ.
  AppUtils::I2Format(Text_SaveProgress, isSafe ? "UISettings_LoginDesc2" : "UISettings_LoginDesc");
  AppUtils::I2FormatSetParams(*Text_Version, VersionWithBuild());
}

// A Google account keeps the game safe too, but there is nothing here to show for it.
void SettingsPopup::SetLoggedIn() {
  const LoginPlatformController& accounts = TheLogins();
  const bool isFacebook = !accounts.FacebookId.empty(), isApple = !accounts.AppleId().empty();
  SetActive(Obj_Login, !isFacebook && !isApple);
  SetActive(Obj_Logout, isFacebook || isApple);
  if (!isFacebook && !isApple) return;
  SetActive(Obj_Facebook, isFacebook);
  // At least one of the two accounts is present here, so the lack of a Facebook one means Apple.
  // With both present, the Facebook mark alone is shown.
  SetActive(Obj_Apple, !isFacebook);
}

void SettingsButton::OnStart() {
  const auto button = Object().Find<Button>();
  // Without a Button on the same object the component does nothing.
  if (!button) return;
  OnClickSoundAsObservable(*button).Subscribe(this, [] {
    CountClick(LobbyHUDButtonCategory::Option);
    UIViewController::ShowView("Settings");
  });
}

void PlatformItemView::OnWake() {
  // Decided by the value set on the item alone; the device it runs on is not asked.
  if (platformTarget == PlatformTarget::iOS) Object().Destroy();
}

}  // namespace Vestra
