#pragma once

#include <string>

#include "core/results/singletons.h"
#include "platform/loop/time.h"

// What the games ask of the device they run on.
namespace Vestra {

namespace DeviceUtils {
const std::string& UDID();
inline constexpr bool IsIphoneX = false;  // no layout for a notch
}  // namespace DeviceUtils

namespace AndroidHelper {
std::string GetPackageName();
}

struct AndroidLocalNotification {
  // A time that says neither is local.
  AndroidLocalNotification(platform::DateTime time, std::string text)
      : UtcTime(time.ToUtc()), Text(std::move(text)) {}

  platform::DateTime UtcTime;
  std::string Text;
};

// Messages that the device shows while the program is away.
class AndroidNotificationServices final : public DontDestroyOnLoadSingleton<AndroidNotificationServices> {
 public:
  void ScheduleLocalNotification(const AndroidLocalNotification& notification);
  void CancelAllLocalNotifications();

 private:
  void OnDestroy() override {}  // another may follow
};

// The volume that the player has set for the whole device, as the device tells it.
class SystemSoundController final : public SingletonBehaviour<SystemSoundController> {
 public:
  static void Describe(platform::Description<SystemSoundController>);

  void VolumeChanged(std::string_view newVolumeValueString);  // raises for what is no number
  static constexpr float SystemVolume = 0;                    // unknown on this platform

  platform::Event<float> OnSystemVolumeChanged;
};

}  // namespace Vestra
