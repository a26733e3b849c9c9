#pragma once

#include "platform/container/need.h"
#include "scene/helpers/device_facts.h"

namespace Vestra {

class NotificationItem;
class ShopController;
class UserData;

// While the player is away the device tells him of opened chests, full generators and the deals of the day.
class LocalNotificationController final : public platform::Counted {
 public:
  static inline platform::Ref<LocalNotificationController> Instance;
  explicit LocalNotificationController(bool isEnabled = AppUtils::IsLocalNotificationEnabled());

  void RemovePast();

 private:
  void OnPause(bool pause);
  void Schedule();
  void ScheduleDailyDeals();
  static void Send(const NotificationItem& item);

  platform::Need<UserData> _userData;
  platform::NeedLater<ShopController> _shopManager;
};

}  // namespace Vestra
