#pragma once

#include <string>
#include <vector>

#include "platform/device/rewarded_ads.h"
#include "platform/loop/time.h"

namespace Vestra {

ENUM(ShowResult, Failed, Closed, Finished);  // Closed: before its end, so there is no reward

// Videos that stand ready for the next player who wants one. Each is shown once; what was shown, has grown
// old or could not be loaded makes room for another.
class RewardedAdStock final : public platform::Counted {
 public:
  RewardedAdStock(std::string unit, int count) : unit_(std::move(unit)), count_(count) {}

  bool IsOpen() const { return isOpen_; }
  platform::Task<> Open();  // starts the service
  void Update();            // fills up what is missing, every few minutes
  void Clear();

  bool IsReady() const;
  bool Show();  // false when none is ready; else Ended tells the result

  platform::Event<> Changed;                               // there may be one now, or none any more
  platform::Event<std::string, std::string> FailedToLoad;  // the network's class, the reason
  platform::Event<std::string> FailedToShow;               // the reason; Ended follows
  platform::Event<ShowResult, bool> Ended;  // whether the reward was earned, also if the film failed then

 private:
  struct Film {
    platform::Ptr<platform::RewardedAd> ad;
    platform::DateTime timeout;
    bool playing = false, earned = false;

    bool IsReady() const { return ad->IsLoaded() && !playing; }
  };

  void Fill();
  void AddFilm();
  void OnLoaded(const platform::RewardedAd& ad);
  void OnFailedToLoad(const platform::RewardedAd& ad, const std::string& network, const std::string& reason);
  void End(const platform::RewardedAd& ad, ShowResult result);
  Film* Find(const platform::RewardedAd& ad);
  void Remove(const platform::RewardedAd& ad);

  std::string unit_;
  std::size_t count_;
  std::vector<Film> films_;  // the oldest one first
  platform::DateTime nextCheck_;
  bool isOpen_ = false;
};

}  // namespace Vestra
