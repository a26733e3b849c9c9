#pragma once

#include "city/net/objects/player_data.h"
#include "platform/stream/stream.h"
#include "telemetry/ads/ad_placement.h"
#include "telemetry/ads/rewarded_ad_stock.h"

namespace Ostrel {

// Shows the city's advertisements. The server grants the awards.
class ShowAdManager final : public platform::Counted {
 public:
  using ShowResult = Vestra::ShowResult;

  ShowAdManager();

  void Init();  // as soon as a session is open
  void Update() { stock_->Update(); }
  void Dispose();
  bool IsReady() const { return stock_->IsReady(); }
  // Everybody hears every result, so the next one begins when the last one has paid.
  bool IsBusy() const { return running_ || isAwardDue_; }

  // Waits a while for one that is ready. The result comes through the events.
  void ShowAd(AdPlacementType placementType);
  // The award without an advertisement.
  void RequestAdAward(AdPlacementType placementType) { RequestAdAward(placementType, NewTransactionId()); }
  void RequestAdAward(AdPlacementType placementType, std::string transactionId);

  // Whoever shows one listens until he hears. Finished comes with the server's answer.
  platform::Event<ShowResult, std::optional<ShowAdResponse>> OnAdResult;
  platform::Event<ShowResult> OnAdFinishedResult;  // right after the advertisement
  platform::SignalStream OnAdResultObservable() { return ValuesOf(anyResult_, *this); }

 private:
  struct Show {
    AdPlacementType placement;
    std::string transactionId;
  };

  platform::Task<> WaitAndShow(Show show);
  void OnEnded(ShowResult result);
  platform::Task<> RequestAdAward(Show show);
  void Tell(ShowResult result, const std::optional<ShowAdResponse>& response = {});
  static std::string NewTransactionId();

  platform::Ptr<Vestra::RewardedAdStock> stock_;
  platform::Event<> anyResult_;
  std::optional<Show> running_;
  bool isAwardDue_ = false;
};

ShowAdManager& TheAds();

}  // namespace Ostrel
