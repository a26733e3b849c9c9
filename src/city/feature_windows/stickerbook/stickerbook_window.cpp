/*
 * Runs the sticker book window: picks the first page, moves between pages and keeps tabs, arrows
 * and avatar up to date. OpenPage opens the new page and then either completes at once or lets the
 * pages animation play; both ways lead to OnPageOpenComplete, which closes the old page, moves
 * currentPage on and raises OnPageOpened. Until that moment currentPage is still the page being
 * left. Tutorials and BackMain can skip the turn and complete directly. One class serves two
 * templates, so some parts are tested for presence before use.
 */
#include "city/feature_windows/stickerbook/stickerbook_window.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/stickers/stickers_db.h"
#include "city/feature_windows/stickerbook/categories_page.h"
#include "city/feature_windows/stickerbook/collection_page.h"
#include "city/feature_windows/stickerbook/collection_tabs.h"
#include "city/feature_windows/stickerbook/pages_animation_controller.h"
#include "city/feature_windows/stickerbook/stickerbook_awards.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/hud/ui_controller.h"
#include "city/hud/widgets/swipe_listeners.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

using enum StickerbookPageType;

// Takes the id of a collection, not its place in the book: id 7 gives
// "#MOBILE_STICKERBOOK_COLLECTION_7".
std::string GetCollectionLocTag(int collectionId) {
  return Format("#MOBILE_STICKERBOOK_COLLECTION_{}", collectionId);
}

// --- A page

DESCRIBE(StickerbookPage) { BASE(Component); }

void StickerbookPage::Init(StickerbookWindow& owner) {
  // The owner is set before OnInit, so a derived page can already reach its window there. The page
  // then stays hidden until Open.
  window = owner;
  OnInit();
  Object().SetActive(false);
}

void StickerbookPage::Open(int pageId) {
  Object().SetActive(true);
  IsOpened = true;
  // Runs last, so the page's hook finds its object active and IsOpened true. Opening a page that
  // is already open runs the hook again, and OpenCollection relies on that.
  OnPageOpen(pageId);
}

void StickerbookPage::Close() {
  IsOpened = false;
  Object().SetActive(false);
}

// --- The window

DESCRIBE(StickerbookWindow) {
  BASE(BaseWindow);
  FIELDS(avatar, pages, tabs, closeButton, AwardButton, prevPageButton, nextPageButton, cityInfoButton,
         categoriesButton, pagesAnimation, swipeListener);
  OPERATIONS(OnClickPrev, OnClickNext, OnClickCityInfo, OnClickCategories, BackMain);
}

void StickerbookWindow::Open(StickerbookPageType pageType) {
  Ostrel::WindowManager& windows = TheWindows();
  // CityInfo has a template of its own; the other page types share the album.
  const std::string_view path = pageType == CityInfo ? PREFAB_PATH : PREFAB_PATH_MAIN;
  // A card that is queued or open blocks both templates, and an album blocks a second album. An
  // album does not block the card, since both tests then look at the card's path.
  if (windows.IsWindowInQueueOrOpen(PREFAB_PATH) || windows.IsWindowInQueueOrOpen(path)) return;
  windows.AddWindowToQueue(path, pageType);
}

void StickerbookWindow::Init(const StickerbookPageType& pageType) {
  // Has to be stored before Init() runs, because Init() reads it to choose the first page. When
  // Init() is called by itself the value stays empty and the default page is used.
  initPageType = pageType;
  Init();
}

void StickerbookWindow::Init() {
  BaseWindow::Init();
  for (const auto& page : pages) page->Init(*this);
  // The template is recognised by its parts: a single page without tabs is the card, anything more
  // is the album.
  const bool isMain = pages.size() > 1 || !tabs.empty();
  StickerbookPageType first = isMain ? Categories : CityInfo;
  InitTabs();
  UpdateAvatar();
  // While the book is still locked, the requested page and any news are passed over, and it opens
  // on the default page of its template.
  if (!TheStickerbook().IsLocked) {
    const auto& collections = TheDataBase().StickerbookData->Collections;
    const auto news = std::ranges::find_if(
        collections, [](const auto& one) { return TheStickerbook().HaveCollectionNotification(*one); });
    // Only the first collection with news is remembered. It matters if the Collection page is the
    // first to open; see OpenPage.
    if (news != collections.end()) collectionToOpen = *news;
    first = initPageType.value_or(first);
  }
  // Comes after the test of IsLocked, which needs the state from before this visit.
  TheStickerbook().Unlock();
  // There is no current page yet, so this completes at once without a turn and does not need the
  // animation events that are subscribed below.
  OpenPage(first);
  closeButton->OnClick.Add(this, [this] { Close(); });
  TheProfile().OnAvatarChanged.Add(this, &StickerbookWindow::UpdateAvatar);
  if (!pagesAnimation) return;
  pagesAnimation->OnPageOpenComplete.Add(this, &StickerbookWindow::OnPageOpenComplete);
  pagesAnimation->OnButtonsUpdated.Add(this, &StickerbookWindow::UpdateButtons);
}

void StickerbookWindow::InitTabs() {
  // The id counts from 1 and grows only while collections remain. With 3 collections and 5 tabs,
  // the tabs get ids 1, 2 and 3; the id then stays at 4, so the last two tabs are disabled and
  // call NoShow.
  for (int id = 1; const auto& tab : tabs) {
    const bool exists = id <= CollectionPage::CollectionsCount();
    tab->button->SetInteractable(exists);
    if (exists) {
      tab->UpdateView(id);
      tab->Setcomple(id++);
    } else {
      tab->NoShow();
    }
  }
}

void StickerbookWindow::UpdateAvatar() {
  if (avatar) avatar->SetAvatar(TheProfile().Avatar());
}

// An award that was left in its window can be asked for again.
void StickerbookWindow::WindowComeOnTop() {
  // Coming on top also happens around opening and closing; the page is refreshed only while the
  // window is fully open.
  if (State() != WindowState::Opened) return;
  if (auto* page = dynamic_cast<CollectionPage*>(&*currentPage)) page->UpdateView();
  if (auto* page = dynamic_cast<CategoriesPage*>(&*currentPage)) page->UpdateStageAwardButton();
}

void StickerbookWindow::OnClose() {
  // The profile is not part of this window, so its event must not keep a handler of a closed one.
  TheProfile().OnAvatarChanged.Remove(this, &StickerbookWindow::UpdateAvatar);
  for (const auto& page : pages) page->OnWindowClose();
}

// The score is shown here at once: the server has it, and it may win the stage.
void StickerbookWindow::GiveStickerAwards(const StickerData& sticker, Vector3 position) {
  // Without an AwardController, or while the application quits, nothing is given, and the score is
  // not added either.
  if (UIController::IsApplicationQuitting() || !AwardController::Instance) return;
  Resources flying;
  for (const Ptr<Resource>& award : sticker.Awards) {
    if (award->Type == AwardType::collection_score) {
      TheStickerbook().AddCollectionScore(award->Count());
    } else {
      flying.push_back(award);
    }
  }
  // A sticker whose awards are all collection_score has had them added above and needs no flight.
  if (flying.empty()) return;
  // An open window can serve as the starting place of the flight; otherwise the awards are given
  // without a window or position.
  if (State() == WindowState::Opened) return AwardController::Instance->GiveAwards(flying, *this, position);
  AwardController::Instance->GiveAwards(flying);
}

// --- From page to page

StickerbookPage& StickerbookWindow::GetPage(StickerbookPageType type) const {
  // Pages are matched by their Type(), so their order in the template is free.
  const auto found = std::ranges::find(pages, type, [](const auto& page) { return page->Type(); });
  if (found == pages.end()) Raise("No page with type {}", NameOf(type));
  return **found;
}

void StickerbookWindow::OpenPage(StickerbookPageType type, int pageId) {
  StickerbookPage& page = GetPage(type);
  // A request made during a turn is dropped, not queued.
  if (pagesAnimation && pagesAnimation->IsInProgress) return;
  if (type == Collection) {
    if (TheDataBase().StickerbookData->Collections.empty()) return;
    // Only the very first page of the window follows the news, and it overrides pageId. The id is
    // turned into an index, because pageId means a place in the book.
    if (!currentPage && collectionToOpen) pageId = CollectionPage::GetCollectionIndex(collectionToOpen->Id);
    // Cleared on the first opening of the Collection page, used or not, so later openings obey
    // pageId.
    collectionToOpen = {};
  }
  // Opened before the animation starts, so both pages are there during the turn. The old one is
  // closed in OnPageOpenComplete.
  page.Open(pageId);
  if (!currentPage || currentPage == &page || !pagesAnimation)
    return OnPageOpenComplete(std::to_underlying(type));
  pagesAnimation->PlayOpen(std::to_underlying(currentPage->Type()), std::to_underlying(type), *currentPage,
                           page);
}

void StickerbookWindow::OpenPageTest(StickerbookPageType type, int pageId) {
  // The limit counts collections, whatever the type: with 5 of them index 4 is the last accepted,
  // and with none even index 0 is refused.
  if (pageId >= CollectionPage::CollectionsCount()) return;
  GetPage(type).Open(pageId);
  OnPageOpenComplete(std::to_underlying(type));
}

void StickerbookWindow::OnPageOpenComplete(int index) {
  const auto type = static_cast<StickerbookPageType>(index);
  StickerbookPage& page = GetPage(type);
  // A page opened again over itself must stay open, hence the comparison.
  if (currentPage && currentPage != &page) currentPage->Close();
  currentPage = page;
  for (const auto& tab : tabs) tab->UpdateNotifier();
  page.OnOpenComplete();
  // The arrows depend on which collection the page shows, so they are updated after the page has
  // completed its opening.
  UpdateButtons(index, false);
  // Raised last, so listeners such as the tutorial step find the new page current and the buttons
  // set.
  OnPageOpened(type);
}

void StickerbookWindow::OpenCollectionTest(int pageId) { OpenPageTest(Collection, pageId); }

// Of the collections with news the last one stays open.
void StickerbookWindow::OpenCollection(Ptr<StickerbookCollection> collection) {
  // Each collection with news is opened in turn, so that the page's hook runs for it. With news at
  // indexes 1 and 3, the page opens 1, then 3, and finally 3 again through OpenPageTest, which
  // completes the opening.
  std::optional<int> shown;
  for (const auto& one : TheDataBase().StickerbookData->Collections) {
    if (!TheStickerbook().HaveCollectionNotification(*one)) continue;
    shown = CollectionPage::GetCollectionIndex(one->Id);
    GetPage(Collection).Open(*shown);
  }
  // Without news the given collection is shown, and without that the first one.
  OpenPageTest(Collection,
               shown.value_or(collection ? CollectionPage::GetCollectionIndex(collection->Id) : 0));
}

void StickerbookWindow::BackMain() {
  auto& categories = dynamic_cast<CategoriesPage&>(GetPage(Categories));
  categories.SetScoreValue(TheStickerbook().CollectionScore());
  categories.Open(0);
  // The tooltip does not go away by itself, so it is removed when the collection is left.
  AwardButton->DestrucTooltip();
  OnPageOpenComplete(std::to_underlying(Categories));
}

void StickerbookWindow::UpdateButtons(int index, bool isCollectionFlip) {
  // The index has two meanings: the number of a page type, or during a flip the place of a
  // collection. A flip to a collection whose index equals the value of Categories must not be
  // taken for that page.
  const bool isOnCategories = !isCollectionFlip && index == std::to_underlying(Categories);
  if (tabs.empty()) {
    if (cityInfoButton && !isCollectionFlip) SetShown(*cityInfoButton, isOnCategories);
    // A template without tabs needs no arrows set, and leaving here keeps the code below from
    // touching buttons it may lack.
    return;
  }
  // During a flip the target index decides: with 5 collections, index 4 gives 4 + 1 == 5 and the
  // next button is hidden. Otherwise the page itself is asked.
  const bool isOnLast = isCollectionFlip
                            ? index + 1 == CollectionPage::CollectionsCount()
                            : dynamic_cast<CollectionPage&>(GetPage(Collection)).IsLastCollection();
  SetShown(*prevPageButton, !isOnCategories);
  SetShown(*categoriesButton, !isOnCategories);
  // From Categories the next button leads to the Collection page, so it is shown there even when
  // that page stands on its last collection.
  SetShown(*nextPageButton, isOnCategories || !isOnLast);
}

void StickerbookWindow::OnClickPrev() {
  auto* collections = dynamic_cast<CollectionPage*>(&*currentPage);
  // Before the first collection comes the Categories page. On other pages the click does nothing.
  if (collections && !collections->TryOpenPrevCollection()) OpenPage(Categories);
}

void StickerbookWindow::OnClickNext() {
  if (auto* collections = dynamic_cast<CollectionPage*>(&*currentPage)) {
    collections->TryOpenNextCollection();
  } else {
    // Goes by the order of StickerbookPageType, in which Collection follows Categories.
    OpenPage(static_cast<StickerbookPageType>(std::to_underlying(currentPage->Type()) + 1));
  }
}

void StickerbookWindow::OnClickCityInfo() {
  OpenPage(CityInfo);
  PlayCitySound(AudioClipType::StickerbookButton);
}

void StickerbookWindow::OnClickCategories() {
  OpenPage(Categories);
  PlayCitySound(AudioClipType::StickerbookButton);
}

// --- For tutorials

StickerbookWindow::OpenPageTutorialStep::OpenPageTutorialStep(StickerbookPageType pageType,
                                                              Ptr<StickerbookCollection> collectionToOpen)
    : WindowedTutorialStep(PREFAB_PATH_MAIN),
      pageType(pageType),
      collectionToOpen(std::move(collectionToOpen)) {}

void StickerbookWindow::OpenPageTutorialStep::OnStartWindowStep() {
  auto& book = dynamic_cast<StickerbookWindow&>(*window);
  if (book.currentPage->Type() == pageType) return Finish();
  // Subscribed before the page is opened, because the opening may complete within the call and the
  // event would be missed.
  waiting_ = book.OnPageOpened.Add(this, [this] { Finish(); });
  if (pageType == Collection) return book.OpenCollection(collectionToOpen);
  book.OpenPage(pageType);
}

void StickerbookWindow::OpenPageTutorialStep::OnEndStep() {
  // Empty when the step finished at once. Otherwise the tie is cut, so that later page changes do
  // not finish a step that has ended.
  if (waiting_) waiting_->Cut();
  WindowedTutorialStep::OnEndStep();
}

}  // namespace Ostrel
