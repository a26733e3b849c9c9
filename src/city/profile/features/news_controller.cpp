#include "city/profile/features/news_controller.h"

#include <algorithm>

#include "city/hud/sprites/sprite_cache.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/profile_controller.h"
#include "city/social/settings/settings_window.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "platform/data/json.h"
#include "platform/files/key_value_file.h"

namespace Ostrel {

using namespace platform;

namespace {

using NewsType = NewsItemData::NewsType;

constexpr std::string_view READMAIL = "#MAIL_";

std::string MailKey(int id) { return Format("{}{}", READMAIL, id); }
bool IsLetter(const NewsItemData& item) { return item.Type() == NewsType::Award; }

// Update notes first, letters last.
template <class Test>
NewsController::Items InOrderOfType(NewsController::Items items, Test isWanted) {
  std::erase_if(items, [&](const NewsItemData& item) { return !isWanted(item); });
  std::ranges::stable_sort(items, {}, &NewsItemData::Type);
  return items;
}

}  // namespace

NewsController::NewsController(const JsonObject& news) {
  const auto data = FromJson<NewsData>(news.ToJson());
  items = data.Items;
  read = {data.Read.begin(), data.Read.end()};
  awarded = {data.Awarded.begin(), data.Awarded.end()};
  UpdateUnreadCount();
  unawardedMailCount.Set(
      static_cast<int>(std::ranges::count_if(items, [this](const Item& item) { return IsUnAwarded(item); })));
  SpriteCache::DeleteExpired(SpriteCacheType::News,
                             [this](const std::string& path) { return IsCachedSpriteExpired(path); });
}

bool NewsController::IsItemUnread(const Item& item) const {
  return !read.contains(item.Id) && !IsLetter(item);
}

bool NewsController::IsUnAwarded(const Item& item) const {
  return item.HasAwards() && IsLetter(item) && !IsItemAwarded(item);
}

bool NewsController::AnyUpdateUnread() const {
  return std::ranges::any_of(
      items, [this](const Item& item) { return item.Type() == NewsType::Update && IsItemUnread(item); });
}

bool NewsController::IsItemIdExist(int id) const { return Vestra::Contains(items, id, &Item::Id); }

void NewsController::ShowWindow() {
  TheWindows().AddWindowToQueue(SettingsWindow::PREFAB_PATH, SettingsWindowTabType::News);
}

NewsController::Items NewsController::GetNews() const {
  Items news = InOrderOfType(items, [](const Item& item) { return !item.HasAwards(); });
  if (const auto gift = GetFirstNewsWithAward(false)) news.insert(news.begin(), *gift);
  for (const Item& item : InOrderOfType(promotionItems, [](const Item&) { return true; }))
    news.push_back(item);
  return news;
}

std::optional<NewsItemData> NewsController::GetFirstNewsWithAward(bool checkAwardType) const {
  const Items untaken = InOrderOfType(items, [&](const Item& item) {
    return item.HasAwards() && !IsItemAwarded(item) && IsLetter(item) == checkAwardType;
  });
  if (untaken.empty()) return {};
  return untaken.front();
}

void NewsController::UpdateUnreadCount() {
  const auto isUnread = [this](const Item& item) { return IsItemUnread(item); };
  unreadCount.Set(static_cast<int>(std::ranges::count_if(items, isUnread) +
                                   std::ranges::count_if(promotionItems, isUnread)));
}

void NewsController::ReadAll() {
  if (unreadCount.Get() <= 0) return;
  unreadCount.Set(0);
  for (const Item& item : items) {
    if (IsItemUnread(item)) read.insert(item.Id);
  }
  for (const Item& item : promotionItems) {
    if (!IsItemUnread(item)) continue;
    read.insert(item.Id);
    items2PromotionDict[item.Id]();
  }
  NetworkController::Instance->SendRequest(NetworkRequests::MarkNewsReadRequest());
}

void NewsController::AddPromotionNews(Item item, bool isNewsRead, Vestra::Callback<> newsRead) {
  if (isNewsRead) read.insert(item.Id);
  items2PromotionDict[item.Id] = std::move(newsRead);
  promotionItems.push_back(std::move(item));
}

// --- Letters. Their mark holds the player who has read them, since several may share a device.

bool NewsController::IsMailUnRead(const Item& item) {
  return Preferences().GetInt(MailKey(item.Id)) != TheProfile().PlayerId;
}

void NewsController::ReadMail(int id) { Preferences().Set(MailKey(id), TheProfile().PlayerId.value_or(0)); }

Ptr<Vestra::RequestResult<Resources>> NewsController::GiveAward(const Item& item) {
  if (!awarded.insert(item.Id).second) {
    Vestra::Report::Error("Award already given!");
    return {};
  }
  if (IsLetter(item)) unawardedMailCount.Set(unawardedMailCount.Get() - 1);
  const auto result = New<Vestra::RequestResult<Resources>>();
  NetworkController::Instance->SendRequest(NetworkRequests::GetNewsAwardRequest(
      item.Id, {this, [result](const Resources& awards) { result->OnResult(awards); }}));
  return result;
}

bool NewsController::IsCachedSpriteExpired(std::string_view path) const {
  const std::string_view file = path.substr(path.rfind('/') + 1);
  return !Vestra::Contains(items, file.substr(0, file.rfind('.')),
                           [](const Item& item) { return std::to_string(item.Id); });
}

NewsController& TheNews() { return *ProfileController::Instance->NewsController; }

}  // namespace Ostrel
