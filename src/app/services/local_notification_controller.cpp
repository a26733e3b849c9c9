/*
 * Keeps the notifications that wait on the device in step with the save. Each pause clears the
 * controller's own channel and fills it anew from the recorded times and the player's wishes, and
 * each return clears it again. Quitting goes the same way as pausing.
 */
#include "app/services/local_notification_controller.h"

#include "core/time/time_util.h"
#include "merge/shop/shop_controller.h"
#include "platform/device/services.h"
#include "platform/scenes/application.h"
#include "savedata/document/user_data.h"
#include "savedata/player/notification_local.h"
#include "savedata/player/settings_local.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

// The city leaves word of its own.
static constexpr std::string_view ownChannel = "Custom Data";

static Notifications& TheService() { return *Services::Instance()->notifications; }

LocalNotificationController::LocalNotificationController(bool isEnabled) {
  // Set before the check, so the instance can be reached even when notifications are switched off.
  Instance = *this;
  if (!isEnabled) return;
  TheService().CancelChannel(ownChannel);
  Application::OnPause().Add(this, &LocalNotificationController::OnPause);
  Application::OnQuit().Add(this, [this] { OnPause(true); });
}

void LocalNotificationController::OnPause(bool pause) {
  // Clearing on both ways keeps a second pause from leaving the same word twice.
  TheService().CancelChannel(ownChannel);
  if (pause) Schedule();
}

void LocalNotificationController::RemovePast() {
  const auto forget = [now = TimeUtil::Now()](auto& recorded) {
    // The loop runs over a copy, because Remove changes the container itself.
    for (const auto& [key, item] : std::vector(recorded.begin(), recorded.end())) {
      if (item->ShowTime() < now) recorded.Remove(key);
    }
  };
  forget(_userData->Notification->notifications);
  forget(_userData->Notification->itemNotifications);
}

void LocalNotificationController::Schedule() {
  // Comes before the wishes are asked, so past records go even if the player wants no
  // notifications.
  RemovePast();
  const SettingsLocal& wishes = *_userData->Settings;
  const NotificaltionLocal& recorded = *_userData->Notification;
  if (!wishes.OptionNotification.Get()) return;
  const auto* chest = recorded.notifications.Find(static_cast<int>(LocalPushType::Chest));
  if (chest && wishes.OptionNotification_Chest.Get()) Send(**chest);
  for (const auto& [id, item] : recorded.itemNotifications) {
    // A category that is not in the list counts as unwanted.
    if (const bool* isWanted = wishes.OptionNotification_SpawnerList.Find(item->category);
        isWanted && *isWanted)
      Send(*item);
  }
  if (wishes.OptionNotification_DailyDeals.Get()) ScheduleDailyDeals();
}

void LocalNotificationController::ScheduleDailyDeals() {
  constexpr int furtherDays = 10;
  DateTime morning = AppUtils::GetFlooredGameTime_Day() + TimeSpan::Hours(8);
  // From eight o'clock on the next morning is the first: at 9:00 it is tomorrow at 8:00.
  if (TimeUtil::Now() >= morning) morning = morning.AddDays(1);
  // While a deal can still be bought the days run from 0 to 10, which makes eleven notifications.
  // Otherwise the first morning is left out and ten remain.
  for (int day = _shopManager->GetPurchasableCount("DailyDeals_0") > 0 ? 0 : 1; day <= furtherDays; ++day)
    Send(*New<NotificationItem>(LocalPushType::DailyDeals, morning.AddDays(day)));
}

void LocalNotificationController::Send(const NotificationItem& item) {
  const DateTime time = item.ShowTime();
  // What is past or less than a second ahead is dropped.
  if (time - TimeUtil::Now() >= TimeSpan::Seconds(1))
    TheService().Send(ownChannel, item.titleText, item.viewText, time);
}

}  // namespace Vestra
