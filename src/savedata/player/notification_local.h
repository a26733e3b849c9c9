/*
 * Describes the notifications that are saved for the device to show. NotificaltionLocal keeps two
 * maps, one for general kinds and one for items on boards, and its two AddNotification() methods
 * fill them.
 */
#pragma once

#include <string>

#include "core/constants/items.h"
#include "platform/loop/time.h"
#include "savedata/record.h"

namespace Vestra {

// These numbers serve as keys in the saved map of notifications, so changing one would orphan its
// entries.
ENUM(LocalPushType, Chest = 100, Energy = 200, DailyDeals = 300);

// What the device is to show later.
class NotificationItem : public platform::Counted {
 public:
  static void Describe(platform::Description<NotificationItem>);
  NotificationItem() = default;
  NotificationItem(LocalPushType type, platform::DateTime time);

  std::string titleText;
  std::string viewText;
  // Written with ToNumber(); ShowTime() turns it back into a time.
  std::int64_t showTime = 0;  // its number

  platform::DateTime ShowTime() const { return platform::DateTime::FromNumber(showTime); }
};

// The same for one item on a board.
class NotificationItemSpecific final : public NotificationItem {
 public:
  static void Describe(platform::Description<NotificationItemSpecific>);
  NotificationItemSpecific() = default;
  NotificationItemSpecific(ItemCategory itemCategory, std::int64_t itemID, platform::DateTime time);

  ItemCategory category{};
  std::int64_t itemID = 0;
};

class NotificaltionLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<NotificaltionLocal>);

  platform::ReactiveMap<int, Record<NotificationItem>> notifications;  // one of each LocalPushType
  // Keyed by itemID, so an item has at most one notification waiting.
  platform::ReactiveMap<std::int64_t, Record<NotificationItemSpecific>> itemNotifications;

  void AddNotification(LocalPushType type, platform::DateTime time);
  void AddNotification(ItemCategory itemCategory, std::int64_t itemID, platform::DateTime time);
};

}  // namespace Vestra
