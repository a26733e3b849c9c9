#include "telemetry/ads/show_ad_manager.h"

#include "app/main_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "core/constants/settings.h"
#include "core/time/time_manager.h"
#include "telemetry/analytics/events/ad_events.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
namespace Merge = Vestra::AnalyticsController;

namespace {

constexpr int adsKept = 3;
constexpr float WAIT_TIMEOUT = 0.5f, MAX_WAIT_TIMEOUT = 10;
constexpr float secondsBeforeAward = 0.5f;

}  // namespace

ShowAdManager::ShowAdManager()
    : stock_(New<Vestra::RewardedAdStock>(Vestra::Settings::Get().rewardedAdUnit, adsKept)) {
  stock_->FailedToLoad.Add(this, [](const std::string& network) {
    Analytics::Instance->TrackLoadAdFailed(network, "Failed to load");
  });
  stock_->Ended.Add(this, &ShowAdManager::OnEnded);
}

void ShowAdManager::Init() {
  if (stock_->IsOpen()) return;
  Log("[GoogleAdMob] : Set GDPRConsent False");
  stock_->Open().OwnedBy(this);
}

// Who waits for an advertisement goes with the game.
void ShowAdManager::Dispose() {
  Untie();
  running_.reset();
  stock_->Clear();
}

void ShowAdManager::ShowAd(AdPlacementType placementType) {
  Show show{placementType, NewTransactionId()};
  Merge::LogEvent_Ad_asked(ToText(placementType));
  WaitAndShow(std::move(show)).OwnedBy(this);
}

Task<> ShowAdManager::WaitAndShow(Show show) {
  for (float waited = 0; running_ || !stock_->IsReady(); co_await Seconds(WAIT_TIMEOUT)) {
    if (running_) continue;
    if (waited > MAX_WAIT_TIMEOUT) {
      Tell(show.placement, ShowResult::Failed);
      co_return;
    }
    waited += WAIT_TIMEOUT;
  }
  running_ = std::move(show);
  stock_->Show();
}

void ShowAdManager::OnEnded(ShowResult result) {
  if (!running_) return;
  const Show show = *std::exchange(running_, std::nullopt);
  if (result != ShowResult::Finished) return Tell(show.placement, result);
  RequestAdAward(show).OwnedBy(this);
  OnAdFinishedResult.RaiseFenced(result, show.placement);
  ends_.Send({show.placement, result});
  Merge::LogEvent_Ad_completed(ToText(show.placement));
}

void ShowAdManager::RequestAdAward(AdPlacementType placementType, std::string transactionId) {
  RequestAdAward(Show{placementType, std::move(transactionId)}).OwnedBy(this);
}

Task<> ShowAdManager::RequestAdAward(Show show) {
  co_await Seconds(secondsBeforeAward);
  const auto& network = NetworkController::Instance;
  if (!network) co_return;
  network->SendRequest(NetworkRequests::ShowAdRequest(
      {this, [this, placement = show.placement](
                 const ShowAdResponse& response) { Tell(placement, ShowResult::Finished, response); }},
      show.placement, show.transactionId));
}

void ShowAdManager::Tell(AdPlacementType placement, ShowResult result,
                         const std::optional<ShowAdResponse>& response) {
  OnAdResult.RaiseFenced(result, response, placement);
  anyResult_.RaiseFenced();
  if (result != ShowResult::Finished) ends_.Send({placement, result});
}

Stream<Vestra::ShowResult> ShowAdManager::EndsOf(AdPlacementType placement) const {
  return ends_.Values()
      .Filter([placement](const auto& end) { return end.first == placement; })
      .Map([](const auto& end) { return end.second; });
}

// The server's time of the wish, not that of the end.
std::string ShowAdManager::NewTransactionId() {
  const auto& main = Vestra::MainController::Instance;
  if (!main || !main->TimeManager)
    return std::to_string(Vestra::TimeManager::DateTimeToTimestamp(DateTime::Now()));
  return std::to_string(main->TimeManager->ClientTimeToServerTimestampSec(DateTime::Now()));
}

ShowAdManager& TheAds() { return *Vestra::MainController::Instance->ShowAdManager; }

}  // namespace Ostrel
