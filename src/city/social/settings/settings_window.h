#pragma once

#include "city/social/socials.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/base_window.h"

namespace platform {
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class AvatarBehaviour;
enum class Language;

ENUM(SettingsWindowTabType, Settings, News, Community);

class SettingsWindowTab : public platform::Component {
 public:
  static void Describe(platform::Description<SettingsWindowTab>);
  SettingsWindowTabType type = SettingsWindowTabType::Settings;
  platform::Ref<platform::Toggle> tab;

  virtual void Init() {}
  void OnToggleChanged(bool value);

 private:
  virtual void OnStateChanged(bool /*show*/) {}
};

class SettingsWindow final : public BaseWindow, public IWindowFromData<SettingsWindowTabType> {
 public:
  static void Describe(platform::Description<SettingsWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/SettingsWindow/SettingsWindow";
  class TutorialStep;

  void Init() override;  // on the news, when some are unread
  void Init(const SettingsWindowTabType& initTabType) override;
  SettingsWindowTab& GetTab(SettingsWindowTabType type) const;
  void OpenGardenSettings();

 private:
  std::vector<platform::Ref<SettingsWindowTab>> tabs;
};

class SettingsWindow::TutorialStep final : public WindowedTutorialStep {
 public:
  enum class TutorialType { Music, Facebook };
  explicit TutorialStep(TutorialType type) : WindowedTutorialStep(PREFAB_PATH), type(type) {}

 private:
  void OnStartWindowStep() override;
  void PointAtTarget();

  const TutorialType type;
};

// Logs in to one network, and out again.
class NetworkRow final : public platform::Component {
 public:
  static void Describe(platform::Description<NetworkRow>);
  Socials network = Socials::Facebook;
  platform::Ref<platform::Button> logInButton;

  void Init();
  void LogIn();
  void LogOut();

 private:
  void UpdateSocial();

  Socials rival = Socials::GooglePlayGameServices;  // only one of the two is used at a time
  platform::Ref<platform::SceneObject> logInLabel, loader, logOutContainer;
  platform::Ref<AvatarBehaviour> avatar;  // only where the network has pictures and names
  platform::Ref<platform::Text> nameField;
};

class DefaultSettings final : public platform::Component {
 public:
  static void Describe(platform::Description<DefaultSettings>);
  void Init();

  platform::Ref<platform::Toggle> musicToggle, soundsToggle, superBucksToggle, seasonToggle;
  platform::Ref<NetworkRow> facebook, googlePlay;

 private:
  void Bind(platform::Toggle& toggle, bool isOn, void (*changed)(bool));
  void OnDestroy() override;

  platform::Ref<platform::Text> userIdTextField, versionTextField;
  platform::Ref<platform::Button> helpCenterButton;
  platform::Ref<platform::SceneObject> helpShiftNotifier, seasonPanel;
};

// Offers the languages in which the whole game can be read.
class LanguageSettings final : public platform::Component {
 public:
  static void Describe(platform::Description<LanguageSettings>);
  void Init();

 private:
  platform::Task<> SwitchTo(Language language);

  platform::Ref<platform::SceneObject> layout;
  std::vector<Language> languages;
};

class SettingsTab final : public SettingsWindowTab {
 public:
  static void Describe(platform::Description<SettingsTab>);
  static constexpr std::string_view COPYTIP_KEY = "#UID_COPIED";

  void Init() override;
  void ShowLanguages(bool show);
  void CopyUserIdentity();

  platform::Ref<DefaultSettings> defaultSettings;

 private:
  void OnStateChanged(bool) override { ShowLanguages(false); }

  platform::Ref<LanguageSettings> languageSettings;
};

// The game's pages on the web. A look at the first is rewarded once.
class CommunityTab final : public SettingsWindowTab {
 public:
  static void Describe(platform::Description<CommunityTab>);
  static constexpr std::string_view APP_CONNECT_FB_FAN = "APP_CONNECT_FB_FAN";

  void Init() override;
  void OnClickForum();
  void OnClickFacebook();
  void OnClickInstagram();
  void OnClickTwitter();

 private:
  void RefreshFbPopupShow();

  platform::Ref<platform::SceneObject> fbPopup, rewardReceived;
};

}  // namespace Ostrel
