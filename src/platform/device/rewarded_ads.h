#pragma once

#include <string>
#include <vector>

#include "platform/device/service_script.h"

namespace platform {

// One video that pays the player for watching it. It is shown once.
class RewardedAd final : public Counted {
 public:
  RewardedAd(Ptr<ServiceScript> script, std::string unit);

  void Load();
  bool IsLoaded() const { return isLoaded_; }
  void Show();

  Event<> Loaded;
  Event<std::string, std::string> FailedToLoad;  // the network's class, the reason
  // One show: Opening, Earned when it was watched to its end, Closed. Or FailedToShow alone.
  Event<> Opening;
  Event<> Earned;
  Event<> Closed;
  Event<std::string> FailedToShow;

 private:
  Task<> LoadSoon();
  Task<> Play();

  Ptr<ServiceScript> script_;
  std::string unit_;
  bool isLoaded_ = false;
  bool isShown_ = false;
};

class RewardedAds final : public Counted {
 public:
  struct Adapter {
    std::string name;
    bool isReady;
  };

  explicit RewardedAds(Ptr<ServiceScript> script) : script_(std::move(script)) {}

  Task<std::vector<Adapter>> Start();  // each start is answered
  Ptr<RewardedAd> Create(std::string unit) { return New<RewardedAd>(script_, std::move(unit)); }

 private:
  Ptr<ServiceScript> script_;
};

}  // namespace platform
