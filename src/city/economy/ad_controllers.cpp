/*
 * Shows a film for one placement and reports the outcome to whoever listens. ShowAd subscribes to
 * the shared ads service, which reports for all placements, so each handler first compares the
 * type. OnAdFinished only passes on that the film was watched; OnAdResult ends the showing, and
 * until then IsAdsAvailable stays false.
 */
#include "city/economy/ad_controllers.h"

#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::ShowResult;

namespace {

constexpr TimeSpan statusPeriod = TimeSpan::Seconds(30);

}  // namespace

AdPlacementController::AdPlacementController(AdPlacementType type, ShowAdData::Placement placement,
                                             int fromLevel)
    : ads_(New<AdCounter>(std::move(placement))), type_(type), fromLevel_(fromLevel) {}

bool AdPlacementController::IsAdsAvailable() const {
  return !isShowing_ && TheProfile().Level->Value.Get() >= fromLevel_ && ads_->IsAdsAvailable();
}

void AdPlacementController::ShowAd() {
  // The flag and both handlers are set before the film starts, so that even an immediate result
  // finds them in place.
  isShowing_ = true;
  TheAds().OnAdFinishedResult.Add(this, &AdPlacementController::OnAdFinished);
  TheAds().OnAdResult.Add(this, &AdPlacementController::OnAdResult);
  TheAds().ShowAd(type_);
}

void AdPlacementController::OnAdFinished(ShowResult result, AdPlacementType placement) {
  if (placement == type_ && result == ShowResult::Finished) OnShowAdFinishedComplete(true, "");
}

void AdPlacementController::OnAdResult(ShowResult result, const std::optional<ShowAdResponse>& response,
                                       AdPlacementType placement) {
  if (placement != type_) return;
  // The flag and the handlers are cleared before anybody is told, so a listener may call ShowAd
  // again at once without losing its new subscriptions.
  isShowing_ = false;
  TheAds().OnAdFinishedResult.Remove(this, &AdPlacementController::OnAdFinished);
  TheAds().OnAdResult.Remove(this, &AdPlacementController::OnAdResult);
  // A film watched to its end still does not count when the response is missing.
  if (result != ShowResult::Finished || !response) return OnShowAdComplete(false, "");
  // Comes before the event, so that listeners already see the new counts.
  OnWatched(*response);
  OnShowAdComplete(true, response->TransactionId);
}

// The count stays at 1, because the controller's OnWatched ignores what the server sends.
ShowAdData::CurrentAds DailyBonusController::Always() {
  ShowAdData::CurrentAds one;
  one.Count = 1;
  return one;
}

AdAwardController::AdAwardController(const ShowAdData::Placement& placement)
    : AdPlacementController(AdPlacementType::AD_Award, placement, levelOfFirstAds),
      loopTimer(TheProfile().TimerManager->MakeTimer(statusPeriod)) {
  loopTimer->OnTimer.Add(this, &AdAwardController::RefreshStatus);
  ads_->nextAdTimer->OnTimer.Add(this, &AdAwardController::RefreshStatus);
}

void AdAwardController::RefreshStatus() {
  // Either timer leads here, and both start the 30 seconds afresh: if the ad timer fires at 20,
  // the next look comes at 50 and not at 30.
  loopTimer->Restart(statusPeriod);
  OnRefeashAdStatus();
}

}  // namespace Ostrel
