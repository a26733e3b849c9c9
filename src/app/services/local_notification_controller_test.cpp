/*
 * Sends the started game into a pause and reads from the device's service what the controller has
 * left there. The player leaves twice with the same records, once with notifications allowed and
 * once without.
 */
#include "app/services/local_notification_controller.h"

#include <algorithm>

#include "app/testing.h"
#include "merge/shop/shop_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/player/notification_local.h"
#include "savedata/player/settings_local.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(StartedGame, "notifications: the merge game leaves word for later, as the player wishes") {
  Start();
  REQUIRE(Arrives());
  // The controller takes the save and the shop from this container. The true below switches it on
  // whatever the default would say.
  const auto container = New<Container>();
  container->Give(TheSave());
  container->Give(*ShopController::Instance);
  const auto controller = container->Make<LocalNotificationController>(true);

  const DateTime now = DateTime::Now();
  NotificaltionLocal& recorded = *TheSave().Notification;
  recorded.AddNotification(LocalPushType::Chest, now + TimeSpan::Hours(1));
  recorded.AddNotification(ItemCategory::huapen, 1, now + TimeSpan::Hours(2));
  // This one is already past, so it must be neither sent nor kept.
  recorded.AddNotification(ItemCategory::huapen, 2, now - TimeSpan::Hours(1));
  // No wish is set for this category, so it is not sent. It still stays recorded, which is why two
  // items are left at the end.
  recorded.AddNotification(ItemCategory::gongju_hezi, 3, now + TimeSpan::Hours(2));

  SettingsLocal& wishes = *TheSave().Settings;
  wishes.OptionNotification_Chest.Set(true);
  wishes.OptionNotification_DailyDeals.Set(true);
  wishes.OptionNotification_SpawnerList.Set(ItemCategory::huapen, true);
  const auto sentWhenLeaving = [&](bool isAllowed) {
    wishes.OptionNotification.Set(isAllowed);
    // Stands for the city's own word on another channel, which the clearing at the pause must not
    // touch.
    services->notifications->Send("city", "", "The bakery is ready", now + TimeSpan::Hours(3));
    Application::Pause(true);
    CHECK(std::ranges::count(services->notifications->All(), "city", &Notifications::Pending::channel) == 1);
    std::vector<DateTime> times;
    for (const auto& pending : services->notifications->All()) {
      if (pending.channel == "Custom Data") times.push_back(pending.time);
    }
    Application::Pause(false);
    CHECK(services->notifications->All().empty());
    return times;
  };
  const std::vector<DateTime> sent = sentWhenLeaving(true);
  // The two are the chest and the first huapen. The eleven are the deals of days 0 to 10, so the
  // shop must still have a deal to sell.
  REQUIRE(sent.size() == 2 + 11);
  // The order follows Schedule: first the chest, then the items, then the deals.
  CHECK(sent[0] == now + TimeSpan::Hours(1));
  CHECK(sent[1] == now + TimeSpan::Hours(2));
  CHECK(std::ranges::all_of(sent.begin() + 2, sent.end(), [](DateTime deals) { return deals.Hour() == 8; }));
  CHECK(recorded.itemNotifications.Size() == 2);  // the past one is forgotten
  // The main switch silences everything, though the single wishes are still on.
  CHECK(sentWhenLeaving(false).empty());
}
