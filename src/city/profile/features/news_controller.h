#pragma once

#include <set>

#include "city/net/objects/news_data.h"
#include "core/reactive/read_only_property.h"
#include "core/results/callback.h"
#include "core/results/request_result.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// The news and the letters of the game, with what the player has read and taken.
class NewsController final : public platform::Counted {
 public:
  using Item = NewsItemData;
  using Items = std::vector<Item>;

  explicit NewsController(const platform::JsonObject& news);

  Vestra::ReadOnlyRxProperty<int> UnreadCount() const { return Vestra::ReadOnlyRxProperty(unreadCount); }
  Vestra::ReadOnlyRxProperty<int> UnAwardedMailCount() const {
    return Vestra::ReadOnlyRxProperty(unawardedMailCount);
  }
  bool AnyUpdateUnread() const;
  bool IsItemIdExist(int id) const;
  void ShowWindow();

  Items GetNews() const;  // as the news tab lists them
  // Among the letters, or among the others.
  std::optional<Item> GetFirstNewsWithAward(bool checkAwardType) const;
  const Items& GetAllMail() const { return items; }

  bool IsItemUnread(const Item& item) const;
  bool IsItemAwarded(const Item& item) const { return awarded.contains(item.Id); }
  bool IsUnAwarded(const Item& item) const;
  static bool IsMailUnRead(const Item& item);  // on this device

  void ReadAll();
  static void ReadMail(int id);
  // The caller gives what comes. Empty when it has been taken before.
  platform::Ptr<Vestra::RequestResult<Resources>> GiveAward(const Item& item);

  // A promotion remembers by itself whether its news has been read.
  void AddPromotionNews(Item item, bool isNewsRead, Vestra::Callback<> newsRead);
  void UpdateUnreadCount();

  bool IsCachedSpriteExpired(std::string_view path) const;

 private:
  Items items, promotionItems;
  std::set<int> read, awarded;
  platform::OrderedMap<int, Vestra::Callback<>> items2PromotionDict;
  platform::Property<int> unreadCount, unawardedMailCount;
};

NewsController& TheNews();

}  // namespace Ostrel
