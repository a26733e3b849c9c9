#include "city/social/settings/settings_window.h"

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/economy/client_settings.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/notifications/push_notifications.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/hud/widgets/language_buttons.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/news_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/accounts/networks.h"
#include "city/social/social_controller.h"
#include "city/social/windows/friend_elements.h"
#include "city/tutorials/hole.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/snowfall_controller.h"
#include "city/windows/window_parts.h"
#include "core/behaviours/game_load.h"
#include "core/constants/environment.h"
#include "core/constants/settings.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/player/settings_local.h"
#include "telemetry/logger.h"
#include "ui/popups/ui_view_controller.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SettingsWindowTab) {
  BASE(Component);
  FIELDS(type, tab);
}

DESCRIBE(SettingsWindow) {
  BASE(BaseWindow);
  FIELDS(tabs);
  OPERATIONS(OpenGardenSettings);
}

DESCRIBE(NetworkRow) {
  BASE(Component);
  FIELDS(network, rival, logInButton, logInLabel, loader, logOutContainer, avatar, nameField);
  OPERATIONS(LogIn, LogOut);
}

DESCRIBE(DefaultSettings) {
  BASE(Component);
  FIELDS(musicToggle, soundsToggle, superBucksToggle, seasonToggle, seasonPanel, facebook, googlePlay);
  FIELDS(userIdTextField, versionTextField, helpCenterButton, helpShiftNotifier);
}

DESCRIBE(LanguageSettings) {
  BASE(Component);
  FIELDS(layout, languages);
}

DESCRIBE(SettingsTab) {
  BASE(SettingsWindowTab);
  FIELDS(defaultSettings, languageSettings);
  OPERATIONS(ShowLanguages, CopyUserIdentity);
}

DESCRIBE(CommunityTab) {
  BASE(SettingsWindowTab);
  FIELDS(fbPopup, rewardReceived);
  OPERATIONS(OnClickForum, OnClickFacebook, OnClickInstagram, OnClickTwitter);
}

namespace {

void LogSettings(std::string_view line) { Logger::Report(Format("DefaultSettings: {}", line)); }
void OpenPage(std::string_view address) { TheDevice().OpenAddress(address); }

std::string PlayerIdText() {
  const std::optional<int> id = TheProfile().PlayerId;
  return id ? std::to_string(*id) : "";
}

}  // namespace

// --- The window

void SettingsWindowTab::OnToggleChanged(bool value) {
  if (value) PlayCitySound(AudioClipType::QuestListSwitchQuest);
  Object().SetActive(value);
  OnStateChanged(value);
}

void SettingsWindow::Init() {
  const bool hasNews = TheNews().UnreadCount().Value() > 0;
  Init(hasNews ? SettingsWindowTabType::News : SettingsWindowTabType::Settings);
}

void SettingsWindow::Init(const SettingsWindowTabType& initTabType) {
  GetTab(initTabType).tab->SetOn(true);
  for (const Ref<SettingsWindowTab>& page : tabs) {
    page->Init();
    page->OnToggleChanged(page->type == initTabType);
    page->tab->OnValueChanged.Add(page, &SettingsWindowTab::OnToggleChanged);
  }
}

void SettingsWindow::OpenGardenSettings() {
  Close();
  Vestra::UIViewController::ShowView("Settings");
}

SettingsWindowTab& SettingsWindow::GetTab(SettingsWindowTabType type) const {
  const auto found = std::ranges::find(tabs, type, &SettingsWindowTab::type);
  if (found == tabs.end()) Raise("The settings have no tab {}", ToText(type));
  return **found;
}

void SettingsWindow::TutorialStep::OnStartWindowStep() {
  static_cast<SettingsWindow&>(*window).GetTab(SettingsWindowTabType::Settings).tab->SetOn(true);
  InNextFrame(this, [this] { PointAtTarget(); });
}

void SettingsWindow::TutorialStep::PointAtTarget() {
  const DefaultSettings& settings = *window->Object().FindBelow<DefaultSettings>();
  Button& logIn = *settings.facebook->logInButton;
  if (type == TutorialType::Music) {
    UnlockChildren({settings.musicToggle->Object()});
    CreateHole().SetTo(*settings.musicToggle, {.canPass = CanPass});
    settings.musicToggle->OnValueChanged.Add(this, &TutorialStep::Finish);
  } else if (logIn.Object().IsActive()) {
    UnlockChildren({logIn.Object()});
    CreateHole().SetTo(logIn, {.canPass = CanPass});
    logIn.OnClick.Add(this, &TutorialStep::Finish);
  } else {
    Finish();
  }
}

// --- Accounts

void NetworkRow::Init() {
  TheSocial().AddOnLoggedIn(this, [this](Socials finished, bool success) {
    if (finished == network) LogSettings(Format("OnLogInFinished: {} success: {}", NameOf(network), success));
    UpdateSocial();
  });
  for (Event<Socials>* change :
       {&TheSocial().OnLoggedOut, &TheSocial().OnConflict, &TheSocial().OnConflictResolved})
    change->Add(this, &NetworkRow::UpdateSocial);
  UpdateSocial();
}

void NetworkRow::UpdateSocial() {
  const SocialController& social = TheSocial();
  LogSettings(Format("UpdateSocial: status: {} conflict: {}", NameOf(social.GetSocialStatus(network)),
                     social.HaveConflict(network)));
  const Ptr<ISocial> account = social.GetSocial(network);
  Object().SetActive(account || !social.IsLoggedIn(rival));
  logInButton->Object().SetActive(!account);
  logInButton->SetInteractable(!social.IsBusy(network) && !social.IsBusy(rival));
  logInLabel->SetActive(!social.IsBusy(network));
  loader->SetActive(social.IsBusy(network));
  logOutContainer->SetActive(account != nullptr);
  if (!account || !avatar) return;
  avatar->SetAvatar(account->Avatar());
  nameField->SetText(account->Name().value_or(""));
}

void NetworkRow::LogIn() {
  LogSettings(network == Socials::Facebook ? "OnClickFacebookLogIn" : "OnClickGooglePlayLogIn");
  LogSettings(Format("LogIn {}", NameOf(network)));
  TheSocial().LogInAndResolve(network).OwnedBy(TheSocial());
  for (const Ref<NetworkRow>& row : Object().Parent()->FindAllBelow<NetworkRow>()) row->UpdateSocial();
}

void NetworkRow::LogOut() {
  LogSettings(network == Socials::Facebook ? "OnClickFacebookLogOut" : "OnClickGooglePlayLogOut");
  LogSettings(Format("LogOut {}", NameOf(network)));
  MessageWindow::MakeMessage(Localization::Loc("#FACEBOOK_LOG_OUT_DESC_MOBILE"), MessageButtons::YES_NO,
                             {TheSocial(), [leaving = network](bool isSure) {
                                if (isSure) TheSocial().LogOut(leaving);
                              }});
}

// --- Switches

void DefaultSettings::Init() {
  LogSettings("Init");
  userIdTextField->SetText(PlayerIdText());
  versionTextField->SetText(Vestra::GlobalVars::Version());
  helpShiftNotifier->SetActive(HelpShiftController::Instance->HaveUnreadMessages());
  helpCenterButton->OnClick.Add(this, [] { OpenPage(Vestra::Settings::Get().FbSupportUrl); });
  seasonPanel->SetActive(TheProfile().IsWinter);

  Bind(*musicToggle, TheClientSettings().Music(), [](bool isOn) { TheClientSettings().SetMusic(isOn); });
  Bind(*soundsToggle, TheClientSettings().Sound(), [](bool isOn) { TheClientSettings().SetSound(isOn); });
  Bind(*superBucksToggle, TheClientSettings().SuperBucksConfirmation(),
       [](bool isOn) { TheClientSettings().SetSuperBucksConfirmation(isOn); });
  Bind(*seasonToggle, SnowfallController::IsSnowOn(), [](bool) { SnowfallController::ToggleSnowfall(); });
  facebook->Init();
  googlePlay->Init();
}

void DefaultSettings::OnDestroy() { LogSettings("Unsubscribe"); }

void DefaultSettings::Bind(Toggle& toggle, bool isOn, void (*changed)(bool)) {
  toggle.SetOnSilently(isOn);
  toggle.OnValueChanged.Add(this, [changed](bool value) {
    PlayCitySound(value ? AudioClipType::SettingsCheck : AudioClipType::SettingsUncheck);
    changed(value);
  });
}

void LanguageSettings::Init() {
  for (const Language language : languages) {
    if (!IsCanSwitchToLanguage(language)) continue;
    LanguageButtonController::CreateButton(language, *layout)
        .OnClickHandler.Add(this, [this](Language chosen) { SwitchTo(chosen).OwnedBy(this); });
  }
}

Task<> LanguageSettings::SwitchTo(Language language) {
  if (language == Localization::CurrentLanguage().Value()) co_return;
  layout->FindOrAdd<CanvasGroup>().SetInteractable(false);
  co_await Localization::SetCurrentLanguage(language);
  layout->FindOrAdd<CanvasGroup>().SetInteractable(true);
}

void SettingsTab::Init() {
  defaultSettings->Init();
  languageSettings->Init();
}

void SettingsTab::ShowLanguages(bool show) {
  languageSettings->Object().SetActive(show);
  defaultSettings->Object().SetActive(!show);
}

void SettingsTab::CopyUserIdentity() {
  TheDevice().SetClipboard(Format("PlatformId: {}\nPlayerId: {}\nAppsFlyerId: {}\nIDFA: {}\nMergeId:{}",
                                  Vestra::GameLoad::Instance->PlatformId, PlayerIdText(),
                                  ProfileController::getAppsFlyerId(), ProfileController::getIDFA(),
                                  Vestra::TheSave().UDID.value_or("")));
  Vestra::BubbleupNoticeView::Toast(Localization::Loc(COPYTIP_KEY));
}

// --- The community

void CommunityTab::Init() {
  tab->Object().SetActive(!Localization::IsChinaDevice);
  RefreshFbPopupShow();
}

void CommunityTab::RefreshFbPopupShow() {
  const bool isTaken = Preferences().GetInt(APP_CONNECT_FB_FAN) != 0;
  fbPopup->SetActive(!isTaken);
  rewardReceived->SetActive(isTaken);
}

void CommunityTab::OnClickForum() { OpenPage(Vestra::Settings::Get().FORUM_URL); }
void CommunityTab::OnClickInstagram() { OpenPage(Vestra::Settings::Get().INSTAGRAM_COMMUNITY_URL); }
void CommunityTab::OnClickTwitter() { OpenPage(Vestra::Settings::Get().TWITTER_URL); }

void CommunityTab::OnClickFacebook() {
  FacebookSocial::OpenCommunity();
  if (Preferences().GetInt(APP_CONNECT_FB_FAN) != 0) return;
  Preferences().Set(APP_CONNECT_FB_FAN, 1);
  Preferences().Flush();
  RefreshFbPopupShow();
  CityServer().GetFbFanAward({ProfileController::Instance, [](const JsonObject& answer) {
                                const Resources awards =
                                    Resource::DeserializeAwardsFromJsonObj(answer).value_or(Resources());
                                if (!awards.empty())
                                  AwardController::GiveAwards(awards, ShowAwardType::window);
                              }});
}

}  // namespace Ostrel
