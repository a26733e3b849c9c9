#pragma once

#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class UserData;

// Asks a content player for a review, and another for a word to the support.
class InduceReviewPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<InduceReviewPopup>);
  INNER_ENUM(ReviewType, None, ToStore, CSMail);

  void SetView(ReviewType reviewType);

 private:
  void Construct() override;
  void OnReviewButtonClicked();

  platform::Ref<platform::Button> Btn_Review;
  platform::Ref<platform::Text> Text_Description;
  ReviewType _reviewType{};
};

// Asks for stars after some orders, until the player has given them.
class InduceRatingPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<InduceRatingPopup>);

  // For a template that asks further, in place of sending everybody to the store.
  void OnRateGoodButtonClicked() { AskFurther(ReviewType::ToStore); }
  void OnRateBadButtonClicked() { AskFurther(ReviewType::CSMail); }

 private:
  using ReviewType = InduceReviewPopup::ReviewType;

  void Construct() override;
  void OnStartHide() override;
  void OnStarButtonClicked(int index);
  void OnYesButtonClicked();
  void OnLaterButtonClicked();
  void AskFurther(ReviewType reviewType);
  void SendAppEvent(ReviewType reviewType);

  platform::Ref<platform::Button> Btn_RateGood, Btn_RateBad;
  std::vector<platform::Ref<platform::Button>> buttonStars;

  platform::Need<UserData> userData_;
  int rating = 0;
  bool sendAppEvent = false;
};

}  // namespace Vestra
