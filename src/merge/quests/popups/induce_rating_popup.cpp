#include "merge/quests/popups/induce_rating_popup.h"

#include "core/constants/environment.h"
#include "core/reactive/click_streams.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/economy/rewards_info_data.h"
#include "platform/object/described.h"
#include "platform/ui/effects.h"
#include "savedata/document/user_data.h"
#include "telemetry/analytics/lobby_events.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(InduceRatingPopup) {
  BASE(BasePopup);
  FIELDS(Btn_RateGood, Btn_RateBad, buttonStars);
}

void InduceRatingPopup::Construct() {
  OnClickSoundAsObservable(*Btn_RateGood).Subscribe(this, &InduceRatingPopup::OnYesButtonClicked);
  OnClickSoundAsObservable(*Btn_RateBad).Subscribe(this, [this] {
    SendAppEvent("5 Star");
    Hide(true);
  });
  for (int i = 0; i < std::ssize(buttonStars); ++i)
    OnClickSoundAsObservable(*buttonStars[i]).Subscribe(this, [this, i] { OnStarButtonClicked(i); });
}

void InduceRatingPopup::OnStarButtonClicked(int index) {
  rating = index + 1;
  for (int i = 0; i < std::ssize(buttonStars); ++i)
    buttonStars[i]->Object().Find<GreyEffect>()->SetEnabled(i > index);
}

void InduceRatingPopup::OnYesButtonClicked() {
  constexpr int thanks = 50;
  SendAppEvent("Exit");
  userData_->InduceRating.Set(rating);
  GameStoreUtils::MoveToStore();
  Hide(true);
  FundController::Instance->AddJewel(thanks, FundController::JewelEarnedBy::ETC);
  if (const auto popup = UIViewController::GetView<GetRewardPopup>("GetReward"))
    popup->SetView(New<RewardsInfoData>(ItemType::Jewel_03, thanks));
}

void InduceRatingPopup::OnStartHide() {
  BasePopup::OnStartHide();
  SendAppEvent("Exit");
}

void InduceRatingPopup::SendAppEvent(std::string_view category) {
  if (!std::exchange(sendAppEvent, true)) AnalyticsController::LogEvent_Lobby_REVIEW_POPUP(category, rating);
}

}  // namespace Vestra
