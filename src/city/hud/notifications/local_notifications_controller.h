#pragma once

#include <string>
#include <vector>

#include "platform/loop/time.h"
#include "platform/scenes/component.h"

namespace Ostrel {

// Hands notifications to the device.
class LocalNotificationScheduler {
 public:
  void ScheduleNotification(std::string_view text, platform::DateTime dateTime);
  void CancelAllLocalNotifications();

 private:
  bool initialized = false;
};

// Calls the player back when he has left: for what will be ready in his city, and after weeks without a
// reason.
class LocalNotificationsController final : public platform::Component {
 public:
  static void Describe(platform::Description<LocalNotificationsController>);

  static platform::DateTime GetDateTimePostponingIfAtNight(platform::TimeSpan delay);  // from now
  // For developers.
  static void ForceSchedulePushes();
  static void ForceScheduleDebugPush();

 private:
  void OnPause(bool paused) override;
  void ScheduleLocalNotifications();
  void ScheduleNotificationPostponeIfAtNight(std::string_view messageKey, platform::TimeSpan delay);

  LocalNotificationScheduler scheduler;
};

}  // namespace Ostrel
