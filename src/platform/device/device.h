#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/device/service_script.h"
#include "platform/input/haptics.h"
#include "platform/object/math.h"

namespace platform {

class ServiceMemory;

// What this device is and what it can be asked to do. The question whether there is a network stands in
// platform/net/reachability.h.
class Device final : public Counted {
 public:
  Device(Ptr<ServiceScript> script, const ServiceMemory& memory);

  // Facts: fixed for a run, except for tests.
  std::string uniqueId;
  std::string platformName = "Android";  // what is built; services ask for it
  std::string appVersion = "2.15.3";
  std::string packageId = "town.city";
  std::string language = "English";
  std::string region = "US";  // two capitals
  int memoryMegabytes = 0;
  bool hasAstcTextures = false;
  Rect safeArea{0, 0, 1, 1};  // the part of the screen that nothing of the device covers
  std::string model = "Desktop";
  std::string name = "Desktop";
  std::string productName = "Town";
  std::string system = "Android OS 13 / API-33";

  struct NetworkInterface {
    std::string name = "eth0";
    std::string description = "eth0";
    std::string address = "02:00:00:00:00:01";
    std::int64_t speed = 1'000'000'000;  // bits a second
    bool isUp = true;
    bool isLoopback = false;
    bool isTunnel = false;
  };
  std::vector<NetworkInterface> NetworkInterfaces() const;  // none without a network
  bool HasScreenKeyboard() const;  // which covers the foot of the screen while he writes

  // Actions: they return at once, without a result.
  void OpenAddress(std::string_view address);
  void SetClipboard(std::string_view text);
  void ShowToast(std::string_view text);
  void Vibrate(Haptic kind);
  void Share(std::string_view text, std::string_view mimeType, std::string_view title);

  Event<std::string> ToastShown;  // for the layer that draws it above everything
  bool opensAddresses = false;    // in the browser too, and not only in the journal

  // Links that open the program: the one it was started with, and those that follow.
  std::string launchLink;
  Event<std::string> LinkOpened;

 private:
  Ptr<ServiceScript> script_;
};

}  // namespace platform
