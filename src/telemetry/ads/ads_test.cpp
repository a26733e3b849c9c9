#include "city/net/testing.h"
#include "platform/files/key_value_file.h"
#include "telemetry/ads/ads_controller.h"
#include "telemetry/ads/show_ad_manager.h"

using namespace platform;
using namespace Vestra;
using AnalyticsController::RewardAdsType;

namespace {

struct Listener final : Counted {};

struct Ads : World {
  // Calls to the services whose names begin like this.
  int Count(std::string_view call) const {
    int count = 0;
    for (const auto& entry : services->script->Journal()) count += entry.call.starts_with(call);
    return count;
  }
  void Plan(std::string_view call, ServiceAnswer answer, std::string reason = {}) {
    services->script->Plan(call, {answer, std::move(reason)});
  }
  Ptr<Services> services = New<Services>();
};

struct MergeAds : Ads {
  // Whether the reward was earned; nothing while the film runs.
  std::string Watch() {
    std::string result;
    const auto listener = New<Listener>();
    const bool begins = ads->ShowRewardAd(
        Callback<bool>(listener, [&result](bool earned) { result = earned ? "yes" : "no"; }),
        RewardAdsType::Lobby_Ads);
    Run(0.1f);
    return begins ? result : "none";
  }
  Ref<AdsController> ads = AdsController::Instance();
};

}  // namespace

TEST_CASE_FIXTURE(MergeAds, "the merge game shows one advertisement after the other") {
  ads->Init();
  CHECK(Watch() == "none");
  CHECK(Count("device.toast") == 1);
  Run(0.5f);
  REQUIRE(ads->IsLoadedReward.Get());
  for (int i = 0; i < 10; ++i) CHECK(Watch() == "yes");
  CHECK(Count("analytics.track complete_ad") == 10);
  CHECK(Preferences().GetFloat("AdCashEarnings") > 0);

  Plan("ads.show", ServiceAnswer::Ok, "ClosedEarly");
  CHECK(Watch() == "no");
  Plan("ads.show", ServiceAnswer::Fail, "no film");
  CHECK(Watch() == "no");
  CHECK(Count("analytics.track ad_failed_to_show") == 1);
  CHECK(Watch() == "yes");
}

TEST_CASE_FIXTURE(MergeAds, "what cannot be loaded is tried again later, and old films are replaced") {
  for (int i = 0; i < 3; ++i) Plan("ads.load", ServiceAnswer::Fail, "no network");
  ads->Init();
  Run(30);
  CHECK_FALSE(ads->IsLoadedReward.Get());
  CHECK(Count("analytics.track ad_failed_to_load") == 3);
  clock.Move(TimeSpan::Minutes(5));
  Run(0.1f);
  CHECK(ads->IsLoadedReward.Get());
  clock.Move(TimeSpan::Minutes(51));
  for (int i = 0; i < 3; ++i) Plan("ads.load", ServiceAnswer::Fail, "no network");
  Run(0.1f);
  CHECK_FALSE(ads->IsLoadedReward.Get());
}

TEST_CASE_FIXTURE(Ostrel::PlayedCity, "the server of the city grants what an advertisement brings") {
  using Ostrel::AdPlacementType;
  Begin();
  const auto ads = New<Ostrel::ShowAdManager>();
  std::string heard;
  ads->OnAdFinishedResult.Add(ads, [&] { heard += "watched;"; });
  ads->OnAdResult.Add(ads, [&](ShowResult result, const std::optional<Ostrel::ShowAdResponse>& answer) {
    heard += ToText(result) + (answer ? " " + answer->TransactionId.substr(0, 1) : "") + ";";
  });

  ads->ShowAd(AdPlacementType::Energy);
  Run(10);
  CHECK(heard.empty());
  Run(1);
  CHECK(std::exchange(heard, {}) == "Failed;");

  ads->Init();
  Run(0.2f);
  ads->ShowAd(AdPlacementType::Energy);
  Run(0.2f);
  CHECK(heard == "watched;");
  Run(10);
  CHECK(std::exchange(heard, {}) == "watched;Finished 1;");

  // Two in one breath: the second film waits for the end of the first, and each place hears of its own.
  std::string places;
  ads->OnAdResult.Add(ads, [&](ShowResult, const auto&, AdPlacementType place) {
    places += Ostrel::AdUtils::GetPlacementId(place);
  });
  ads->ShowAd(AdPlacementType::AD_Award);
  ads->ShowAd(AdPlacementType::AD_Accelerate);
  Run(10);
  CHECK(std::exchange(heard, {}) == "watched;watched;Finished 1;Finished 1;");
  CHECK(places == "ad_awardad_accelerate");

  services->script->Plan("ads.show", {ServiceAnswer::Ok, "ClosedEarly"});
  services->script->Plan("ads.show", {ServiceAnswer::Fail, "no film"});
  for (int i = 0; i < 2; ++i) {
    ads->ShowAd(AdPlacementType::Energy);
    Run(5);
  }
  CHECK(std::exchange(heard, {}) == "Closed;Failed;");
  ads->ShowAd(AdPlacementType::Energy);
  ads->Dispose();  // the game is loaded anew meanwhile
  Run(15);
  CHECK(heard.empty());
  CHECK(told.empty());

  CHECK(Ostrel::AdUtils::GetPlacementId(AdPlacementType::Expedition_Energy) == "expeditionenergy");
  CHECK(Ostrel::AdUtils::GetPlacementId(AdPlacementType(10)).empty());
  CHECK(TakeErrors().size() == 1);
}
