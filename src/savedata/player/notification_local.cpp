/*
 * Builds the texts and times of device notifications and files them for saving. The texts are made
 * when a notification is added, so a later change of language does not alter the stored ones.
 * General notifications are filed by type and item notifications by item id, and a new one
 * replaces the old under the same key.
 */
#include "savedata/player/notification_local.h"

#include "platform/object/described.h"
#include "savedata/tables/rows/items.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::string_view chinese = "zh-CN";

// Every notification says the same in Chinese too.
std::string InBothLanguages(std::string_view text, std::string_view chineseText) {
  // The Chinese part follows directly in its own color, after the text in the current language.
  return Format("{}<color=#723703>中文：{}</color>", text, chineseText);
}

std::string_view TextKey(LocalPushType type) {
  switch (type) {
    case LocalPushType::Chest:
      return "Notification_Chest";
    case LocalPushType::Energy:
      return "Notification_Energy";
    case LocalPushType::DailyDeals:
      return "Notification_DailyDeals";
  }
  // An empty key makes the constructor leave viewText empty.
  return {};
}

std::string ItemText(const GDEItemCategoryData& chain, std::string_view language) {
  // The chain's name is translated first and then put into the sentence, both in the same
  // language.
  return AppUtils::I2FormatByLanguage("Notification_ItemActivationReady", language,
                                      AppUtils::I2FormatByLanguage(chain.NameKey, language));
}

}  // namespace

DESCRIBE(NotificationItem) { FIELDS(titleText, viewText, showTime); }
DESCRIBE(NotificationItemSpecific) {
  // Takes in the title, text and time of the base, which would otherwise be missing from the saved
  // item.
  BASE(NotificationItem);
  FIELDS(category, itemID);
}
DESCRIBE(NotificaltionLocal) { FIELDS(notifications, itemNotifications); }

NotificationItem::NotificationItem(LocalPushType type, DateTime time)
    : titleText(AppUtils::I2Format("App_Name")), showTime(time.ToNumber()) {
  const auto key = TextKey(type);
  if (!key.empty()) {
    viewText = InBothLanguages(AppUtils::I2Format(key), AppUtils::I2FormatByLanguage(key, chinese));
  }
}

NotificationItemSpecific::NotificationItemSpecific(ItemCategory itemCategory, std::int64_t itemID,
                                                   DateTime time)
    : category(itemCategory), itemID(itemID) {
  // Set in the body, because a constructor cannot initialize its base's members in its own list.
  titleText = AppUtils::I2Format("App_Name");
  showTime = time.ToNumber();
  const std::string key = ToText(itemCategory);
  for (const GDEItemCategoryData& chain : GDEDataManager::GetAllItems<GDEItemCategoryData>()) {
    // Chains are matched by the category's name; if none matches, viewText stays empty.
    if (chain.Key != key) continue;
    viewText = InBothLanguages(ItemText(chain, Terms::Language()),
                               Format("{} + {} ", ItemText(chain, chinese), key));
  }
}

void NotificaltionLocal::AddNotification(LocalPushType type, DateTime time) {
  // Chest, for example, is filed under 100.
  notifications.Set(static_cast<int>(type), Record(New<NotificationItem>(type, time)));
}

void NotificaltionLocal::AddNotification(ItemCategory itemCategory, std::int64_t itemID, DateTime time) {
  itemNotifications.Set(itemID, Record(New<NotificationItemSpecific>(itemCategory, itemID, time)));
}

}  // namespace Vestra
