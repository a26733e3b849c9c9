#include "backend/account_buttons/platform_button.h"

#include "app/title/start_scene.h"
#include "backend/saves/nakama_storage_api.h"
#include "core/constants/environment.h"
#include "core/reactive/click_streams.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_assistant.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "scene/text_binding.h"
#include "telemetry/analytics/events/lobby_events.h"
#include "ui/popups/dialog_popups.h"
#include "ui/restart/restart_popups.h"
#include "ui/title/save_choice.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PlatformButton) {
  BASE(Component);
  FIELDS(_textStatus, _termLogin, _termAlreadyLogin);
}
DESCRIBE(GoogleButton) { BASE(PlatformButton); }
DESCRIBE(FacebookButton) { BASE(PlatformButton); }
DESCRIBE(AppleButton) { BASE(PlatformButton); }
DESCRIBE(DeleteAccountButton) {
  BASE(Component);
  FIELDS(Btn_Manage, Btn_Delete);
}

namespace {

constexpr bool isAndroid = BuildConfig::Platform == BuildKinds::BuildPlatform::Android;

// Terms by the platform: Google, Apple, Facebook.
std::string_view TermOf(PlatformLoginType platform, std::initializer_list<std::string_view> terms) {
  const auto index = static_cast<std::size_t>(platform) - 1;
  if (index >= terms.size()) Raise("There is no platform {}", index + 1);
  return terms.begin()[index];
}

// While the player decides which save is kept, none is sent.
void HoldSaves(bool on) {
  if (const auto saves = UserProfileSaveServerController::Instance) saves->Hold(on);
}

void ShowMessage(std::string_view message, std::string_view title) {
  if (DialogPopup::Instance) DialogPopup::Instance->DialogForget(message, title);
}

}  // namespace

void PlatformButton::OnStart() {
  const auto button = Object().Find<Button>();
  if (!button) return;
  UniRxAssistant::OnClickSoundAsObservable(*button).Subscribe(this, [this] {
    if (TakesClicks()) OnClick();
  });
}

void PlatformButton::OnEnable() {
  AppUtils::I2Format(_textStatus, IsLogin() ? _termAlreadyLogin : _termLogin);
}

void GoogleButton::OnClick() {
  if (IsLogin()) return AlreadyLogin();
  TryLogin().OwnedBy(this);
}
void FacebookButton::OnClick() {
  if (IsLogin()) return TryLogout();
  TryLogin().OwnedBy(this);
}

void AppleButton::OnClick() {
  if (IsLogin()) return TryLogout();
  TryLogin().OwnedBy(this);
}
void AppleButton::OnWake() {
  if (isAndroid) Object().Destroy();
}

Task<> PlatformButton::TryLogin() {
  const ScopeLockIndicator busy = _indicator->ScopeLock();
  const PlatformLogin login = co_await Login();
  if (login.id.empty()) {
    FailedLogin();
    co_return;
  }
  bool isLinked = false;
  HoldSaves(true);
  const Finally sendAgain([&] {
    if (!isLinked) HoldSaves(false);  // also when the button goes meanwhile
  });
  isLinked = co_await AsyncServerOrLog(login);
  if (isLinked) {
    SetId(login.id);
  } else {
    FailedLogin();
  }
}

// An error must not leave the saves unsent.
Task<bool> PlatformButton::AsyncServerOrLog(PlatformLogin login) {
  try {
    co_return co_await AsyncServer(login);
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return false;
}

Task<bool> PlatformButton::AsyncServer(PlatformLogin login) {
  const auto answer = co_await NakamaStorageApi::Instance->SyncDataWithAuth(login.id, Type(), login.token);
  if (!answer) co_return false;
  _viewManager->HideAll();
  Ptr<UserData> cloudSave;
  std::optional<NakamaSessionApi::UserMetadata> metadata;
  if (!NakamaStorageApi::ParseUserData(*answer, cloudSave, metadata)) co_return co_await LinkAccount(login);

  const auto choice = UIViewController::ShowView<UserProfileSelectPopup>("UserDataDiff");
  const Ptr<UserData> deviceSave = _localUserData;
  Ptr<UserData> kept;
  {
    _indicator->Dec();  // the player is waited for now, and it would cover what he has to choose
    const Finally busyAgain([this] { _indicator->Inc(); });
    kept = co_await choice->Show(deviceSave, cloudSave);
  }
  const bool keepsDevice = kept == deviceSave;
  AnalyticsController::LogEvent_ProfileSave_SelectProfile(Type(), keepsDevice);
  if (!keepsDevice) co_return co_await SetAsSecondaryDevice(login, cloudSave);
  if (!co_await LinkAccount(login)) co_return false;
  UserProfileAssistant::TakeOverPurchases(*deviceSave, *cloudSave, false);
  UserProfileSaveController::SaveBeforeLeaving();
  co_return true;
}

Task<bool> PlatformButton::SetAsSecondaryDevice(PlatformLogin login, Ptr<UserData> chosen) {
  const auto idOf = [&](PlatformLoginType platform) {
    return GetPlatformType() == platform ? login.id : std::string();
  };
  const bool isSet = co_await NakamaSessionApi::Instance->SetAsSecondaryDevice(
      idOf(PlatformLoginType::Facebook), idOf(PlatformLoginType::Google), idOf(PlatformLoginType::Apple), "");
  if (!isSet) co_return false;
  AnalyticsController::LogEvent_ProfileSave_LinkAcount(Type(), login.id);
  AsyncLoginSuccessMoveTitle();
  Debug::LogError("SetAsSecondaryDevice success and will quit.");
  NakamaSessionApi::Instance->Invalidate();
  UserProfileSaveController::ClearSave();
  UserProfileAssistant::TakeOverPurchases(*chosen, *_localUserData, false);
  UserProfileAssistant::MoveToCity(*chosen, _localUserData->UDID.value_or(""));
  UserProfileSaveController::Save(*chosen, true);
  StartScene::QuitGame();
  co_return true;
}

Task<bool> PlatformButton::LinkAccount(PlatformLogin login) {
  if (!co_await HijackLink(login)) co_return false;
  AnalyticsController::LogEvent_ProfileSave_LinkAcount(Type(), login.id);
  AsyncLoginSuccessMoveTitle();
  co_return true;
}

Task<bool> PlatformButton::HijackLink(PlatformLogin login) const {
  NakamaSessionApi& session = *NakamaSessionApi::Instance;
  switch (GetPlatformType()) {
    case PlatformLoginType::Google:
      return session.HijackGoogleLink(login.id, login.token);
    case PlatformLoginType::Apple:
      return session.HijackAppleLink(login.id, login.token);
    case PlatformLoginType::Facebook:
      return session.HijackFacebookLink(login.id, login.token);
  }
  Raise("There is no such platform");
}

void PlatformButton::TryLogout() {
  const auto request = UIViewController::ShowView<RequestPopup>("Request");
  if (!request) return;
  // He is signed out before the settings come back, which read then what he is.
  request->DialogForgetNo("Popup_desc_logout_try", "Popup_btn_logout", "Popup_btn_logout", "Text_Cancel",
                          {this, [this] {
                             const ScopeLockIndicator busy = _indicator->ScopeLock();
                             TheLogins().LogoutAll();
                           }});
}

void PlatformButton::FailedLogin() const { ShowMessage("Popup_desc_loginerr", "Popup_title_loginerr"); }

void PlatformButton::AlreadyLogin() const {
  ShowMessage(TermOf(GetPlatformType(),
                     {"Popup_desc_alreadygoogle", "Popup_desc_alreadyapple", "Popup_desc_alreadyfb"}),
              "Popup_title_alreadylogin");
}

void PlatformButton::AsyncLoginSuccessMoveTitle() const {
  const auto dialog =
      UIViewController::GetView<DialogPlatformLoginSuccessPopup>("DialogPlatformLoginSuccess");
  if (!dialog) return;
  dialog->Show(TermOf(GetPlatformType(),
                      {"Popup_desc_googlesuccess", "Popup_desc_applesuccess", "Popup_desc_fbsuccess"}));
}

void DeleteAccountButton::OnWake() {
  if (isAndroid) Object().Destroy();
}

void DeleteAccountButton::OnStart() {
  UniRxAssistant::OnClickSoundAsObservable(*Btn_Manage).Subscribe(this, [this] {
    Btn_Delete->Object().SetActive(true);
  });
  Btn_Delete->OnClick.Add(this, [this] {
    Btn_Delete->Object().SetActive(false);
    UIViewController::ShowView("GameLeave");
  });
}

void DeleteAccountButton::OnEnable() { Btn_Delete->Object().SetActive(false); }

}  // namespace Vestra
