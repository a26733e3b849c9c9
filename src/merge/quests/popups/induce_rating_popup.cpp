#include "merge/quests/popups/induce_rating_popup.h"

#include "core/constants/environment.h"
#include "core/reactive/click_streams.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/economy/rewards_info_data.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/effects.h"
#include "savedata/document/user_data.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/events/lobby_events.h"
#include "ui/behaviours/service_buttons.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(InduceRatingPopup) {
  BASE(BasePopup);
  FIELDS(Btn_RateGood, Btn_RateBad, buttonStars);
  OPERATIONS(OnRateGoodButtonClicked, OnRateBadButtonClicked);
}
DESCRIBE(InduceReviewPopup) {
  BASE(BasePopup);
  FIELDS(Btn_Review, Text_Description);
}

void InduceReviewPopup::Construct() {
  Btn_Review->OnClick.Add(this, &InduceReviewPopup::OnReviewButtonClicked);
}

void InduceReviewPopup::SetView(ReviewType reviewType) {
  _reviewType = reviewType;
  if (reviewType != ReviewType::None) {
    Text_Description->SetText(AppUtils::I2Format(
        reviewType == ReviewType::CSMail ? "Popup_desc_InduceContact" : "Popup_desc_InduceReview"));
  }
  Show();
}

void InduceReviewPopup::OnReviewButtonClicked() {
  if (_reviewType == ReviewType::None) return;
  _reviewType == ReviewType::ToStore ? GameStoreUtils::MoveToStore() : HelpMail::SendMail();
  Hide();
}

void InduceRatingPopup::Construct() {
  OnClickSoundAsObservable(*Btn_RateGood).Subscribe(this, &InduceRatingPopup::OnYesButtonClicked);
  OnClickSoundAsObservable(*Btn_RateBad).Subscribe(this, &InduceRatingPopup::OnLaterButtonClicked);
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
  SendAppEvent(ReviewType::None);
  userData_->InduceRating.Set(rating);
  GameStoreUtils::MoveToStore();
  Hide(true);
  FundController::Instance->AddJewel(thanks, FundController::JewelEarnedBy::ETC);
  if (const auto popup = UIViewController::GetView<GetRewardPopup>("GetReward"))
    popup->SetView(New<RewardsInfoData>(ItemType::Jewel_03, thanks));
}

void InduceRatingPopup::OnStartHide() {
  BasePopup::OnStartHide();
  SendAppEvent(ReviewType::None);
}

void InduceRatingPopup::OnLaterButtonClicked() {
  SendAppEvent(ReviewType::ToStore);
  Hide(true);
}

void InduceRatingPopup::AskFurther(ReviewType reviewType) {
  SendAppEvent(reviewType);
  PlayClick();
  userData_->InduceRating.Set(rating);
  Hide(true);
  if (const auto popup = UIViewController::GetView<InduceReviewPopup>("InduceReview"))
    popup->SetView(reviewType);
}

void InduceRatingPopup::SendAppEvent(ReviewType reviewType) {
  static constexpr std::string_view categories[] = {"Exit", "5 Star", "1-4 Start"};
  if (!std::exchange(sendAppEvent, true))
    AnalyticsController::LogEvent_Lobby_REVIEW_POPUP(categories[static_cast<int>(reviewType)], rating);
}

}  // namespace Vestra
