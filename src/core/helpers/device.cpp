/*
 * Connects the games to the device through the platform's Services. Package name and notifications
 * go through the Services instance and cope with its absence, while a volume arrives as text and
 * leaves as an event carrying a float.
 */
#include "core/helpers/device.h"

#include <charconv>

#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SystemSoundController) { BASE(Component); }

const std::string& DeviceUtils::UDID() { return Defines::GetUniqueIdentifier(); }

std::string AndroidHelper::GetPackageName() {
  const Ref<Services> services = Services::Instance();
  const std::string name = services ? services->device->packageId : std::string();
  // Missing services and an empty package id end alike: an error is reported and the empty name is
  // still returned.
  if (name.empty()) Report::Error("error getting android package, for example analytics may not work", 1);
  return name;
}

void AndroidNotificationServices::ScheduleLocalNotification(const AndroidLocalNotification& notification) {
  if (const Ref<Services> services = Services::Instance()) {
    // The notification holds its time in UTC, and it is turned back into local time for sending.
    services->notifications->Send({}, {}, notification.Text, notification.UtcTime.ToLocal());
  }
}

void AndroidNotificationServices::CancelAllLocalNotifications() {
  if (const Ref<Services> services = Services::Instance()) services->notifications->CancelAll();
}

void SystemSoundController::VolumeChanged(std::string_view newVolumeValueString) {
  float volume = 0;
  const char* const end = newVolumeValueString.data() + newVolumeValueString.size();
  const auto [stop, fault] = std::from_chars(newVolumeValueString.data(), end, volume);
  // The whole text must be a number: "0.5" passes, while "", "loud" and "0.5x" raise before
  // listeners are told.
  if (fault != std::errc() || stop != end) Raise("\"{}\" is no volume", newVolumeValueString);
  OnSystemVolumeChanged.Raise(volume);
}

}  // namespace Vestra
