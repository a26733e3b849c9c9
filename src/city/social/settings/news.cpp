#include "city/social/settings/news.h"

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/feature_windows/widgets/horizontal_swipe_rect.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/panels/hud_buttons.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/hud/ui_controller.h"
#include "city/offer_windows/widgets/progress_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/news_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/lists/tile_list.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(NewsItem) {
  BASE(Component);
  FIELDS(messageTextField, picture, actionButton, getAwardButton, waitingSpinner, AwardPanel);
  OPERATIONS(OnClickAction, OnClickGetAward);
}

DESCRIBE(NewsTab) {
  BASE(SettingsWindowTab);
  FIELDS(newsItemPrefab, swipeRect, swipeDotController, noNewsContainer, notifier);
}

DESCRIBE(MailItem) {
  BASE(Component);
  FIELDS(unreadBg, mailIcon, awardedPoint, awardImg, count, titleSub);
  OPERATIONS(Read);
}

DESCRIBE(MailListWindow) {
  BASE(BaseWindow);
  FIELDS(extList, emptyGO);
}

DESCRIBE(MailWindow) {
  BASE(BaseWindow);
  FIELDS(letter);
}

namespace {

std::string FirstWordsOf(const NewsItemData& mail) {
  constexpr int most = 15;
  const std::string text = Localization::Loc(mail.MessageKey);
  if (CountLetters(text) <= most) return text;
  return InReadingOrder({Trimmed(FirstLetters(text, most)), "..."});
}

// It is kept as long as its news is.
struct NewsCachedSprite final : CachedSprite {
  explicit NewsCachedSprite(const NewsItemData& news)
      : CachedSprite(SpriteCacheType::News, std::to_string(news.Id), news.ImageUrl, {}, "news_picture") {}
  bool IsExpired(const std::string& path) const override { return TheNews().IsCachedSpriteExpired(path); }
};

}  // namespace

// --- NewsItem

void NewsItem::Init(const NewsItemData& news) {
  data = news;
  messageTextField->SetAsLangKey(data.MessageKey);
  if (!data.ImageUrl.empty()) picture->Init(New<NewsCachedSprite>(data));
  const bool isBlocked = Localization::IsChinaDevice && data.Action &&
                         data.Action->Type() == NewsItemData::ActionType::OpenCommunity;
  const bool hasAward = data.HasAwards() && !TheNews().IsItemAwarded(data);
  actionButton->SetActive(data.Action && !isBlocked);
  getAwardButton->SetActive(hasAward);
  waitingSpinner->SetActive(false);
  ClearAwards();
  if (!hasAward) return;
  for (const Ptr<Resource>& award : *data.Awards())
    NeedResourceElement::Create(*award, *AwardPanel, ResourceElementType::news);
}

void NewsItem::ClearAwards() {
  for (const auto& element : AwardPanel->Children()) element->Destroy();
}

void NewsItem::OnClickAction() {
  const NewsItemData::ActionParams& wanted = data.Action->Params;
  switch (data.Action->Type()) {
    using enum NewsItemData::ActionType;
    case OpenCommunity:
      return TheDevice().OpenAddress(wanted.Url);
    case ShowEntity:
      if (wanted.EntityId) TheTutorials().StartShowBuilding(*wanted.EntityId);
      return;
    case NewsItemData::ActionType::StartTutorial:
      return NewsItem::StartTutorial(wanted.Tutorial);
  }
}

void NewsItem::StartTutorial(const std::string& name) {
  if (name == "ActivateHideWallsModeTutorial") return;
  if (name != "ShowStickerbookTutorial") Raise("Unsupported tutorial {}", name);
  const auto button = [] {
    const auto* hud = dynamic_cast<HudBehaviour*>(UIController::Instance->Hud().Get());  // also abroad
    return hud ? Ref(hud->StickerbookButton->Object()) : nullptr;
  };
  TheTutorials().StartTutorial(New<ButtonHudClickTutorial>(button, -45));
}

void NewsItem::OnClickGetAward() {
  ClearAwards();
  getAwardButton->SetActive(false);
  waitingSpinner->SetActive(true);
  OnAwardAsked();
  GiveAward(data, this).OwnedBy(ProfileController::Instance);
}

Task<> NewsItem::GiveAward(NewsItemData news, Ref<NewsItem> view) {
  const auto request = TheNews().GiveAward(news);
  if (OwnHud()) OwnHud()->UpdateMailReward();
  const Resources awards = request ? co_await *request : Resources();
  if (view) view->OnAwardGiven();
  if (request) AwardController::GiveAwards(awards, ShowAwardType::window);
}

// --- NewsTab

void NewsTab::Init() {
  for (const NewsItemData& news : TheNews().GetNews()) {
    if (news.Type() == NewsItemData::NewsType::Award) continue;
    const Ref<NewsItem> page = Instantiate(*newsItemPrefab, &swipeRect->Content().Object()).Find<NewsItem>();
    page->Init(news);
    page->OnAwardGiven.Add(this, [this, page] { FillNextNews(*page); });
    ++pages_;
  }
  SetDot();
  TheNews().UnreadCount().Subscribe(this, [this](int unread) {
    notifier->Object().SetActive(unread > 0);
    notifier->SetText(std::to_string(unread));
  });
}

void NewsTab::OnStateChanged(bool show) {
  if (show) TheNews().ReadAll();
}

void NewsTab::FillNextNews(NewsItem& page) {
  if (const auto next = TheNews().GetFirstNewsWithAward(false)) return page.Init(*next);
  page.Object().Destroy();
  --pages_;
  SetDot();
}

void NewsTab::SetDot() {
  noNewsContainer->SetActive(pages_ == 0);
  swipeDotController->Object().SetActive(pages_ > 1);
  if (pages_ > 1) swipeDotController->Init(*swipeRect, pages_);
}

// --- Letters

void MailItem::OnWake() { TheWindows().OnWindowClosed.Add(this, &MailItem::Refresh); }

void MailItem::Init(const NewsItemData& mail) {
  data = mail;
  Refresh();
}

void MailItem::Refresh() {
  if (!data) return;
  const bool hasAward = data->HasAwards() && !data->Awards()->empty();
  unreadBg->SetActive(NewsController::IsMailUnRead(*data));
  awardedPoint->SetActive(hasAward && !TheNews().IsItemAwarded(*data));
  mailIcon->SetActive(!hasAward);
  awardImg->Object().SetActive(hasAward);
  titleSub->SetText(FirstWordsOf(*data));
  if (!hasAward) return;
  IconsManager::Instance->SetResourceToIcon(*awardImg, *data->Awards()->front());
  count->SetText(std::to_string(data->Awards()->front()->Count()));
}

void MailItem::Read() {
  TheWindows().OpenWindowOnTop(MailWindow::PREFAB_PATH, *data);
  NewsController::ReadMail(data->Id);
  Refresh();
}

void MailListWindow::Init(const std::vector<NewsItemData>& data) {
  emptyGO->SetActive(data.empty());
  extList->Object().SetActive(!data.empty());
  extList->Show<MailItem>(this, data.size(), [data](MailItem& row, int index) { row.Init(data[index]); });
}

void MailWindow::Init(const NewsItemData& data) {
  letter->Init(data);
  letter->OnAwardAsked.Add(this, [this] { CloseOnClickFree = false; });
  letter->OnAwardGiven.Add(this, [this] { Close(); });
}

}  // namespace Ostrel
