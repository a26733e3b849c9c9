#include "telemetry/ads/rewarded_ad_stock.h"

#include <algorithm>

#include "platform/device/services.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr double minutesUntilOld = 50;
constexpr double minutesBetweenChecks = 5;

}  // namespace

Task<> RewardedAdStock::Open() {
  const Ref<Services> services = Services::Instance();
  if (!services) co_return;
  for (const auto& [name, isReady] : co_await services->ads->Start()) {
    Log("[GoogleAdMob] Adapter: {}{}", name, isReady ? " is initialized." : " not ready.");
  }
  isOpen_ = true;
  Fill();
}

void RewardedAdStock::Update() {
  if (isOpen_ && DateTime::UtcNow() >= nextCheck_) Fill();
}

void RewardedAdStock::Fill() {
  const DateTime now = DateTime::UtcNow();
  std::erase_if(films_, [now](const Film& film) { return film.IsReady() && film.timeout <= now; });
  while (films_.size() < count_) AddFilm();
  nextCheck_ = now + TimeSpan::Minutes(minutesBetweenChecks);
  Changed();
}

void RewardedAdStock::AddFilm() {
  const Ptr<RewardedAd> ad = Services::Instance()->ads->Create(unit_);
  films_.push_back({ad, {}});
  const Ref<RewardedAd> one = ad;
  ad->Loaded.Add(this, [this, one] { OnLoaded(*one); });
  ad->FailedToLoad.Add(this, [this, one](const std::string& network, const std::string& reason) {
    OnFailedToLoad(*one, network, reason);
  });
  ad->Earned.Add(this, [this, one] {
    Log("[GoogleAdMob] : Show Ad Finished");
    if (Film* film = Find(*one)) film->earned = true;
  });
  ad->Closed.Add(this, [this, one] {
    Log("[GoogleAdMob] : Show Ad Closed");
    const Film* film = Find(*one);
    End(*one, film && film->earned ? ShowResult::Finished : ShowResult::Closed);
  });
  ad->FailedToShow.Add(this, [this, one](const std::string& reason) {
    Log("[GoogleAdMob] : Show Ad Failed : {}", reason);
    FailedToShow(reason);
    End(*one, ShowResult::Failed);
  });
  ad->Load();
}

void RewardedAdStock::OnLoaded(const RewardedAd& ad) {
  Log("[GoogleAdMob] : Ad Loaded");
  if (Film* film = Find(ad)) film->timeout = DateTime::UtcNow() + TimeSpan::Minutes(minutesUntilOld);
  Changed();
}

// The next one is tried at the next check: without a network the game would ask for ever.
void RewardedAdStock::OnFailedToLoad(const RewardedAd& ad, const std::string& network,
                                     const std::string& reason) {
  Log("[GoogleAdMob] : Load Ad Failed - {} : {}", network, reason);
  Remove(ad);
  FailedToLoad(network, reason);
  Changed();
}

void RewardedAdStock::End(const RewardedAd& ad, ShowResult result) {
  const Film* film = Find(ad);
  const bool isEarned = film && film->earned;
  Remove(ad);
  Log("[GoogleAdMob] : NotifyAdResult {}", NameOf(result));
  Ended(result, isEarned);
  if (isOpen_) Fill();
}

bool RewardedAdStock::IsReady() const { return isOpen_ && std::ranges::any_of(films_, &Film::IsReady); }

bool RewardedAdStock::Show() {
  const auto film = std::ranges::find_if(films_, &Film::IsReady);
  if (!isOpen_ || film == films_.end()) return false;
  film->playing = true;
  film->ad->Show();
  return true;
}

void RewardedAdStock::Clear() {
  isOpen_ = false;
  films_.clear();
}

RewardedAdStock::Film* RewardedAdStock::Find(const RewardedAd& ad) {
  const auto film = std::ranges::find_if(films_, [&](const Film& one) { return &*one.ad == &ad; });
  return film == films_.end() ? nullptr : &*film;
}

void RewardedAdStock::Remove(const RewardedAd& ad) {
  std::erase_if(films_, [&](const Film& film) { return &*film.ad == &ad; });
}

}  // namespace Vestra
