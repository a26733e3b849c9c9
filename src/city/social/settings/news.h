#pragma once

#include "city/net/objects/news_data.h"
#include "city/social/settings/settings_window.h"

namespace platform {
class Image;
}

// The news of the game: a tab of the settings, and the letters behind the HUD's button.
namespace Ostrel {

class CachedImage;
class HorizontalSwipeRect;
class LocalizationComponent;
class SwipeDotController;
class TileList;

// The text of a message, and the award that comes with it.
class NewsItem : public platform::Component {
 public:
  static void Describe(platform::Description<NewsItem>);
  void Init(const NewsItemData& news);
  void OnClickAction();
  void OnClickGetAward();

  platform::Event<> OnAwardAsked, OnAwardGiven;

 private:
  static platform::Task<> GiveAward(NewsItemData news, platform::Ref<NewsItem> view);
  static void StartTutorial(const std::string& name);
  void ClearAwards();

  platform::Ref<LocalizationComponent> messageTextField;
  platform::Ref<CachedImage> picture;
  platform::Ref<platform::SceneObject> actionButton, getAwardButton, waitingSpinner, AwardPanel;
  NewsItemData data;
};

// A page for each. Those with awards share one, and take turns.
class NewsTab final : public SettingsWindowTab {
 public:
  static void Describe(platform::Description<NewsTab>);
  void Init() override;

 private:
  void OnStateChanged(bool show) override;
  void FillNextNews(NewsItem& page);
  void SetDot();

  platform::Ptr<platform::Template> newsItemPrefab;
  platform::Ref<HorizontalSwipeRect> swipeRect;
  platform::Ref<SwipeDotController> swipeDotController;
  platform::Ref<platform::SceneObject> noNewsContainer;
  platform::Ref<platform::Text> notifier;
  int pages_ = 0;
};

class MailItem final : public platform::Component {
 public:
  static void Describe(platform::Description<MailItem>);
  void Init(const NewsItemData& mail);
  void Read();

 private:
  void OnWake() override;
  void Refresh();

  platform::Ref<platform::SceneObject> unreadBg, mailIcon, awardedPoint;
  platform::Ref<platform::Image> awardImg;
  platform::Ref<platform::Text> count, titleSub;
  std::optional<NewsItemData> data;
};

class MailListWindow final : public BaseWindow, public IWindowFromData<std::vector<NewsItemData>> {
 public:
  static void Describe(platform::Description<MailListWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/MailListWindow";

  using BaseWindow::Init;
  void Init(const std::vector<NewsItemData>& data) override;

 private:
  platform::Ref<TileList> extList;
  platform::Ref<platform::SceneObject> emptyGO;
};

class MailWindow final : public BaseWindow, public IWindowFromData<NewsItemData> {
 public:
  static void Describe(platform::Description<MailWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/MailWindow";

  using BaseWindow::Init;
  void Init(const NewsItemData& data) override;

 private:
  platform::Ref<NewsItem> letter;
};

}  // namespace Ostrel
