#pragma once

#include "city/social/friend.h"
#include "city/windows/base_window.h"

namespace platform {
class InputField;
class Text;
}  // namespace platform

namespace Ostrel {

class AudioInputField;
class FriendsSection;
class FriendsTab;
class MailTab;
class RequestTab;
class SearchTab;
class SocialTab;

ENUM(SocialWindowTab, Default, Friends, Search, Mail, Request);  // Default: the one with something new

// The player's friends, those who could be, and his mail.
class SocialWindow final : public BaseWindow, public IWindowFromData<SocialWindowTab> {
 public:
  static void Describe(platform::Description<SocialWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/SocialWindow/SocialWindow";
  static constexpr std::string_view FIRST_OPEN = "SOCIAL_WINDOW_FIRST_OPEN";
  using Tab = SocialWindowTab;
  static void AddToQueue(Tab tab = Tab::Default);  // unless it is queued or open

  void Init() override { Init(Tab::Default); }
  void Init(const Tab& tab) override;
  void OpenSearchTab();
  void OpenRequestTab();
  void SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo stepInfo) override;

 private:
  std::vector<platform::Ref<SocialTab>> Tabs() const;  // in the order of their kinds
  void SetLoading(bool isLoading);
  void OnLoaded(Tab tab);
  platform::Ref<SocialTab> PanelOf(Tab tab) const;
  Tab ChooseTab(Tab asked) const;
  void UpdateBadges();
  platform::Task<> Guide(platform::Ref<WindowedTutorialStep> step, TutorialStepInfo stepInfo);

  platform::Ref<FriendsTab> friendsTabPanel;
  platform::Ref<SearchTab> searchTabPanel;
  platform::Ref<MailTab> mailTabPanel;
  platform::Ref<RequestTab> requestTabPanel;
  platform::Ref<platform::Text> requestTabCountField, mailTabCountField;  // each is its badge
  platform::Ref<platform::Button> closeBtn;
  platform::Ref<platform::SceneObject> loaderPanel;
};

// A field that slides open for typing, and shut again.
class SearchPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<SearchPanel>);
  void Open();
  void Close();
  void OnOpened();  // at the ends of its movements
  void OnClosed();

 private:
  void OnWake() override;

  platform::Ref<platform::InputField> inputField;
  platform::Ref<platform::Button> openButton, closeButton;
  platform::Ptr<AudioInputField> inputAudioField;
};

// Finds a player by his number.
class SearchFriendWindow final : public BaseWindow {
 public:
  static void Describe(platform::Description<SearchFriendWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/SocialWindow/SearchFriendWindow";

  void Init() override;
  platform::Task<> OnSearchClick();

 private:
  std::optional<int> TypedId() const;
  void OnInputEndEdit(std::string typed);
  void SetupLoading(bool on);
  void ShowResult(const platform::Ptr<Friend>& found, std::string_view emptyKey);

  platform::Ref<platform::SceneObject> searchPanel, resultPanel, loadingPanel;
  platform::Ref<platform::Button> searchButton, closeButton;
  platform::Ref<platform::InputField> inputField;
  platform::Ref<platform::Text> emptyInfo;
  platform::Ref<FriendsSection> searchedFriendsLayout;
};

}  // namespace Ostrel
