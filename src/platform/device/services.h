#pragma once

#include <string>

#include "platform/device/accounts.h"
#include "platform/device/debug_console.h"
#include "platform/device/device.h"
#include "platform/device/notifications.h"
#include "platform/device/rewarded_ads.h"
#include "platform/device/service_memory.h"
#include "platform/device/service_script.h"
#include "platform/device/store.h"
#include "platform/device/telemetry.h"

namespace platform {

// All services of the device. They live as long as the program; a restart of the games leaves them running.
class Services final : public Counted {
 public:
  explicit Services(std::string memoryFile = {});  // without a file they forget with the program
  ~Services() override;

  // The ones in use; empty before the program has made them.
  static Ref<Services> Instance();

  const Ptr<ServiceScript> script = New<ServiceScript>();
  const Ptr<ServiceMemory> memory;
  const Ptr<Telemetry> telemetry = New<Telemetry>(script, memory);
  const Ptr<Device> device = New<Device>(script, *memory);
  const Ptr<Store> store = New<Store>(script, memory);
  const Ptr<RewardedAds> ads = New<RewardedAds>(script);
  const Ptr<Facebook> facebook = New<Facebook>(script, memory);
  const Ptr<PlayGames> playGames = New<PlayGames>(script, memory);
  const Ptr<AppleSignIn> apple = New<AppleSignIn>(script);
  const Ptr<Notifications> notifications = New<Notifications>(script);
  const Ptr<DebugConsole> console = New<DebugConsole>();
};

Device& TheDevice();

Store& TheStore();

}  // namespace platform
