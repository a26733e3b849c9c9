#include "telemetry/ads/ads_controller.h"

#include "core/constants/settings.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/device/ad_paid.h"
#include "platform/net/reachability.h"
#include "platform/stream/broker.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/analytics_controller.h"

namespace Vestra {

using namespace platform;
using namespace AnalyticsController;

namespace {

constexpr int REWARDAD_COUNT = 3;
constexpr std::string_view adStartedToken = "m7kcyp";

void HandlePaidEvent(const AdPaid& paid) {
  LogEvent_AdValue(paid.value, paid.network);
  LogEvent_tROAS(paid.value);
}

}  // namespace

Ref<AdsController> AdsController::Instance() {
  static Ref<AdsController> instance;
  if (!instance) {
    const auto made = New<AdsController>();
    KeepWith(Program(), made);
    instance = made;
  }
  return instance;
}

void AdsController::Init() {
  if (stock_) return;
  stock_ = New<RewardedAdStock>(Settings::Get().rewardedAdUnit, REWARDAD_COUNT);
  stock_->Changed.Add(this, [this] { IsLoadedReward.Set(stock_->IsReady()); });
  stock_->FailedToLoad.Add(this, &LogEvent_Load_ad_failed);
  stock_->FailedToShow.Add(this, &LogEvent_Show_ad_failed);
  stock_->Ended.Add(this, &AdsController::OnEnded);
  // The city's films tell this too.
  Receive<AdPaid>()
      .Filter([this](const AdPaid&) { return running_.has_value(); })
      .Subscribe(this, &HandlePaidEvent);
  Run().OwnedBy(this);
}

Task<> AdsController::Run() {
  co_await Seconds(0.25f);
  while (!IsNetworkReachable()) co_await Seconds(1);
  co_await stock_->Open();
  while (true) {
    co_await NextFrame();
    stock_->Update();
  }
}

bool AdsController::ShowRewardAd(Callback<bool> rewardCallBack, RewardAdsType type) {
  LogEvent_Ad_asked(ToText(type));
  if (!stock_) return false;
  if (!stock_->Show()) {
    ShowNotReadyReward();
    LogEvent_REWARD_AD_WATCHING_STARTED(AdsStepType::AD_Not_Ready, type);
    return false;
  }
  if (running_) Finish(*running_, false);  // nobody waits for ever
  running_ = {std::move(rewardCallBack), type};
  LogAdjustEvent(adStartedToken);
  return true;
}

Task<bool> AdsController::AsyncShowRewardAd(RewardAdsType rewardAdsType) {
  Completion<bool> result;
  const bool begins = ShowRewardAd(
      Callback<bool>(this, [result](bool success) mutable { result.Set(success); }), rewardAdsType);
  if (!begins) co_return false;
  co_return co_await result;
}

void AdsController::OnEnded(ShowResult, bool isEarned) {
  if (!running_) return;
  InNextFrame(this, [show = *std::exchange(running_, std::nullopt), isEarned] { Finish(show, isEarned); });
}

void AdsController::Finish(const Show& show, bool success) {
  Fence([&] { show.rewardCallBack(success); });
  LogEvent_REWARD_AD_WATCHING_STARTED(AdsStepType::AD_Start, show.type);
  if (success) LogEvent_Ad_completed(ToText(show.type));
}

void AdsController::ShowNotReadyReward() { ToastUtils::Show(AppUtils::I2Format("Toast_text_adnotready")); }

}  // namespace Vestra
