/*
 * Plays the part of an advertising network. Load and Show each start a task owned by the ad, which
 * waits for the script's answer and then reports through events. The order is Load, then Show once
 * it is loaded; another film needs a new ad.
 */
#include "platform/device/rewarded_ads.h"

#include "platform/device/ad_paid.h"
#include "platform/stream/broker.h"

namespace platform {

namespace {

// Play compares the outcome's reason with this text, so a plan must spell it the same way to
// withhold the reward.
const std::string closedEarly = "ClosedEarly";
const std::string network = "LocalAds";
// 4000 millionths are 0.004 dollars.
constexpr AdValue valueOfFilm{.micros = 4000, .precision = AdPrecision::Estimated};

Ptr<ServiceQuestion> AskToWatch() {
  const auto question = New<ServiceQuestion>();
  question->title = "Advertisement";
  question->text = "A short film would run here.";
  question->secondsToWait = 3;
  question->choices = {{"Take the reward", {}},
                       {"Close early", {ServiceAnswer::Ok, closedEarly}},
                       {"Fail", {ServiceAnswer::Fail, "The film cannot be shown"}}};
  return question;
}

}  // namespace

RewardedAd::RewardedAd(Ptr<ServiceScript> script, std::string unit)
    : script_(std::move(script)), unit_(std::move(unit)) {}

void RewardedAd::Load() { LoadSoon().OwnedBy(this); }

Task<> RewardedAd::LoadSoon() {
  const Outcome outcome = co_await script_->Answer("ads.load");
  isLoaded_ = outcome.IsOk();
  if (isLoaded_) {
    Loaded();
  } else {
    FailedToLoad(network, outcome.reason);
  }
}

void RewardedAd::Show() {
  script_->Note("ads.show", {{"unit", unit_}});
  Play().OwnedBy(this);
}

Task<> RewardedAd::Play() {
  // The order of the tests matters: a Show that comes too early stops at the first one and leaves
  // isShown_ false, so the ad can still be shown after loading. A second Show finds isShown_ true
  // and fails.
  if (!isLoaded_ || std::exchange(isShown_, true)) {
    co_await NextFrame();
    FailedToShow("The film is not ready");
    co_return;
  }
  const Outcome outcome = co_await script_->AnswerOrAsk("ads.show", AskToWatch());
  // The film is used up even when showing it failed.
  isLoaded_ = false;
  if (!outcome.IsOk()) {
    FailedToShow(outcome.reason);
    co_return;
  }
  Opening();
  // Payment depends on the film having opened, so it is published for one that is closed early
  // too.
  Publish(AdPaid{valueOfFilm, network});
  if (outcome.reason != closedEarly) Earned();
  Closed();
}

Task<std::vector<RewardedAds::Adapter>> RewardedAds::Start() {
  const Outcome outcome = co_await script_->Answer("ads.start");
  co_return {{network, outcome.IsOk()}};
}

}  // namespace platform
