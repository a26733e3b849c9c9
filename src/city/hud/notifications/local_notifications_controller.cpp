/*
 * Fills the device's queue of local notifications when the program pauses and empties it when the
 * program resumes. Some messages go out after fixed numbers of days, the others come from
 * NotificationTimetable and share a short list of delivery times. Each time is counted from now
 * and moved out of the night before use.
 */
#include "city/hud/notifications/local_notifications_controller.h"

#include "city/config/languages/localization.h"
#include "city/hud/notifications/notification_kinds.h"
#include "core/behaviours/game_load.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "platform/scenes/scene.h"
#include "savedata/document/user_data.h"
#include "savedata/player/settings_local.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view notificationChannel = "channel_id";
constexpr TimeSpan nightStart = TimeSpan::Hours(2), nightEnd = TimeSpan::Hours(6) + TimeSpan::Minutes(15);
// The order must stay ascending, because the search below takes the first window that fits.
constexpr double windowHours[] = {0.5, 2, 4, 8, 16, 24, 48};  // each carries one notification at most
// Each number is also part of a text key: 7 needs a text under #MOBILE_NOTIF_BACK_7.
constexpr int comeBackDays[] = {7, 14, 21, 30};

// What goes wrong loses only this one attempt.
NotificationText TextAt(const NotificationKind& kind, const WantedItems& wanted, TimeSpan delay) {
  try {
    return kind.textAt(wanted, delay);
  } catch (...) {
    // A failure counts as having no text, so the window stays free and the same kind is still
    // asked about the next one.
    Vestra::Report::Error(std::current_exception());
    return {};
  }
}

}  // namespace

void LocalNotificationScheduler::ScheduleNotification(std::string_view text, DateTime dateTime) {
  Notifications& device = *Services::Instance()->notifications;
  // Only the first notification adds the channel, and it must do so before sending to it.
  if (!std::exchange(initialized, true))
    device.AddChannel(notificationChannel, "Default Channel", "Generic notifications");
  device.Send(notificationChannel, "", text, dateTime);
}

void LocalNotificationScheduler::CancelAllLocalNotifications() {
  Services::Instance()->notifications->CancelAll();
}

DESCRIBE(LocalNotificationsController) { BASE(Component); }

void LocalNotificationsController::OnPause(bool paused) {
  if (!paused) return scheduler.CancelAllLocalNotifications();
  // The kinds read the city, the quests and the profile, so nothing is planned before the game is
  // loaded.
  if (!Vestra::GameLoad::Instance->IsGameLoaded) return;
  if (Vestra::TheSave().Settings->OptionNotification.Get()) ScheduleLocalNotifications();
}

DateTime LocalNotificationsController::GetDateTimePostponingIfAtNight(TimeSpan delay) {
  const DateTime time = DateTime::Now() + delay;
  // The night includes 02:00 but not 06:15. Both bounds lie after midnight, so the end falls on
  // the same date; a start before midnight would need the next day.
  return time.TimeOfDay() >= nightStart && time.TimeOfDay() < nightEnd ? time.Date() + nightEnd : time;
}

void LocalNotificationsController::ScheduleNotificationPostponeIfAtNight(std::string_view messageKey,
                                                                         TimeSpan delay) {
  scheduler.ScheduleNotification(Localization::Loc(messageKey), GetDateTimePostponingIfAtNight(delay));
}

// Each kind takes the earliest free window at whose end it has something to tell.
void LocalNotificationsController::ScheduleLocalNotifications() {
  for (const int days : comeBackDays)
    ScheduleNotificationPostponeIfAtNight(Format("#MOBILE_NOTIF_BACK_{}", days), TimeSpan::Days(days));

  const WantedItems wanted = ItemsWantedByQuests();
  std::vector<DateTime> windows;
  // Windows may coincide: after a pause at 00:30, those of 2 and 4 hours both move to 06:15, and
  // each can still carry a notification.
  for (const double hours : windowHours)
    windows.push_back(GetDateTimePostponingIfAtNight(TimeSpan::Hours(hours)));
  const Vestra::SettingsLocal& settings = *Vestra::TheSave().Settings;
  for (const NotificationKind& kind : NotificationTimetable()) {
    if (!(settings.*kind.isAllowed).Get()) continue;
    for (auto window = windows.begin(); window != windows.end(); ++window) {
      // The delay is measured again from the postponed time, so in that example the kind is asked
      // about 5.75 hours, not 2.
      const NotificationText text = TextAt(kind, wanted, *window - DateTime::Now());
      if (!text) continue;
      scheduler.ScheduleNotification(*text, *window);
      // Erasing invalidates the iterator, so the loop has to end right after it. Once no windows
      // are left, the remaining kinds get nothing.
      windows.erase(window);
      break;
    }
  }
}

void LocalNotificationsController::ForceSchedulePushes() {
  Scenes::Find<LocalNotificationsController>()->ScheduleLocalNotifications();
}

void LocalNotificationsController::ForceScheduleDebugPush() {
  Scenes::Find<LocalNotificationsController>()->ScheduleNotificationPostponeIfAtNight("#MOBILE_NOTIF_BOX",
                                                                                      TimeSpan::Minutes(2));
  Log("ScheduleDebugLocalNotification: Added");
}

}  // namespace Ostrel
