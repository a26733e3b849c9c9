/*
 * Declares the pages of the sticker book, the window that holds them, and the tutorial steps that
 * work with it. A page is bound to its window by Init and then goes through Open, OnOpenComplete
 * and Close, with virtual hooks for what is special to it. The window finds pages by type and
 * tracks the one that is current. Page ids are places in the book, counted from 0, while
 * collections have ids of their own.
 */
#pragma once

#include "city/config/stickers/stickerbook_data.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/base_window.h"

namespace Ostrel {

class AvatarBehaviour;
class CollectionAwardButton;
class CollectionTab;
class PagesAnimationController;
class ScreenSwipeListener;
class StickerData;
class StickerbookWindow;

// The order matters: OnClickNext adds one to the value of Categories to reach Collection. The
// values also travel as plain ints through the pages animation.
ENUM(StickerbookPageType, CityInfo, Categories, Collection);

using Stickerbook::StickerbookCollection;

std::string GetCollectionLocTag(int collectionId);

class StickerbookPage : public platform::Component {
 public:
  static void Describe(platform::Description<StickerbookPage>);

  // Has to be unique among the pages of one template, since GetPage takes the first match.
  virtual StickerbookPageType Type() const = 0;
  // Set by Open and Close. During a turn it is true for both the old page and the new one.
  bool IsOpened = false;

  void Init(StickerbookWindow& owner);
  void Open(int pageId);
  void Close();
  // Runs once the page is current, after a turn if there was one, whereas OnPageOpen runs before
  // the turn. When OpenCollection goes through several collections, OnPageOpen runs for each and
  // this only once, at the end.
  virtual void OnOpenComplete() {}
  // Called for each page in the window, also for those that were not opened.
  virtual void OnWindowClose() {}

 protected:
  virtual void OnInit() {}
  // For the Collection page the id is an index into the book, not the id of a collection.
  virtual void OnPageOpen(int /*pageId*/) {}

  platform::Ref<StickerbookWindow> window;
};

// One template of it is the album with its collections, the other the card of the player and his city.
class StickerbookWindow final : public BaseWindow, public IWindowFromData<StickerbookPageType> {
 public:
  static void Describe(platform::Description<StickerbookWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/StickerbookWindow/StickerbookWindow";
  static constexpr std::string_view PREFAB_PATH_MAIN =
      "Prefabs/UI/Windows/StickerbookWindow/StickerbookWindowMain";
  class OpenPageTutorialStep;

  static void Open(StickerbookPageType pageType);
  void Init(const StickerbookPageType& pageType) override;
  void Init() override;

  // --- Pages
  StickerbookPage& GetPage(StickerbookPageType type) const;  // raises when the template lacks it
  void OpenPage(StickerbookPageType type, int pageId = 0);   // with a turn, when another one is shown
  void OpenCollectionTest(int pageId);                       // at once, by its place in the book
  // The argument is a fallback: collections with news take precedence over it, and it may be
  // empty.
  void OpenCollection(platform::Ptr<StickerbookCollection> collection);
  void BackMain();
  // Raised for each completed opening, also when the current page is opened again.
  platform::Event<StickerbookPageType> OnPageOpened;

  void OnClickPrev();
  void OnClickNext();
  void OnClickCityInfo();
  void OnClickCategories();

  // --- For its pages
  void GiveStickerAwards(const StickerData& sticker, platform::Vector3 position);
  platform::Ref<PagesAnimationController> PagesAnimation() const { return pagesAnimation; }
  platform::Ref<ScreenSwipeListener> PagesSwipeListener() const { return swipeListener; }

 private:
  void InitTabs();
  void OpenPageTest(StickerbookPageType type, int pageId);
  void OnPageOpenComplete(int index);
  void UpdateButtons(int index, bool isCollectionFlip);
  void UpdateAvatar();
  void WindowComeOnTop() override;
  void OnClose() override;

  std::vector<platform::Ref<StickerbookPage>> pages;
  std::vector<platform::Ref<CollectionTab>> tabs;
  platform::Ref<platform::Button> closeButton;
  // Each template has some of these.
  platform::Ref<AvatarBehaviour> avatar;
  // BackMain uses it without a test, so a template that calls BackMain has to contain it.
  platform::Ref<CollectionAwardButton> AwardButton;
  platform::Ref<platform::Button> prevPageButton, nextPageButton, cityInfoButton, categoriesButton;
  platform::Ref<PagesAnimationController> pagesAnimation;
  platform::Ref<ScreenSwipeListener> swipeListener;

  // Empty until the first page has completed, which is how OpenPage knows the first opening. It
  // changes at the end of a turn, not at its start.
  platform::Ref<StickerbookPage> currentPage;
  std::optional<StickerbookPageType> initPageType;
  // The collection with news found by Init, kept until the Collection page is first opened through
  // OpenPage.
  platform::Ptr<StickerbookCollection> collectionToOpen;
};

// Brings the album to a given page and ends when OnPageOpened is raised, or at once if that page
// is already current.
class StickerbookWindow::OpenPageTutorialStep final : public WindowedTutorialStep {
 public:
  explicit OpenPageTutorialStep(StickerbookPageType pageType,
                                platform::Ptr<StickerbookCollection> collectionToOpen = {});

 private:
  void OnStartWindowStep() override;
  void OnEndStep() override;

  const StickerbookPageType pageType;
  const platform::Ptr<StickerbookCollection> collectionToOpen;
  platform::Ptr<platform::Tie> waiting_;
};

// What the tutorial steps of the pages share.
class StickerbookPageStep : public WindowedTutorialStep {
 protected:
  using WindowedTutorialStep::WindowedTutorialStep;

  // The cast is to a reference, so a step whose window is of another class throws instead of going
  // on with a null.
  StickerbookWindow& Book() const { return dynamic_cast<StickerbookWindow&>(*window); }
  template <class Page>
  Page& PageOf(StickerbookPageType type) const {
    return dynamic_cast<Page&>(Book().GetPage(type));
  }
};

}  // namespace Ostrel
