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

  // Waits a while for one that is ready, and for the end of another. The result comes through the events.
  void ShowAd(AdPlacementType placementType);
  // The award without an advertisement.
  void RequestAdAward(AdPlacementType placementType) { RequestAdAward(placementType, NewTransactionId()); }
  void RequestAdAward(AdPlacementType placementType, std::string transactionId);

  // Whoever shows one listens until he hears of his own placement: another's may still be on its way to be
  // paid. Finished comes with the server's answer.
  platform::Event<ShowResult, std::optional<ShowAdResponse>, AdPlacementType> OnAdResult;
  platform::Event<ShowResult, AdPlacementType> OnAdFinishedResult;  // right after the advertisement
  platform::SignalStream OnAdResultObservable() { return ValuesOf(anyResult_, *this); }
  platform::Stream<ShowResult> EndsOf(AdPlacementType placement) const;  // whatever the server says then

 private:
  struct Show {
    AdPlacementType placement;
    std::string transactionId;
  };

  platform::Task<> WaitAndShow(Show show);
  void OnEnded(ShowResult result);
  platform::Task<> RequestAdAward(Show show);
  void Tell(AdPlacementType placement, ShowResult result, const std::optional<ShowAdResponse>& response = {});
  static std::string NewTransactionId();

  platform::Ptr<Vestra::RewardedAdStock> stock_;
  platform::Event<> anyResult_;
  platform::Subject<std::pair<AdPlacementType, ShowResult>> ends_;
  std::optional<Show> running_;
};

ShowAdManager& TheAds();

}  // namespace Ostrel
