#pragma once

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class UserData;

// TODO(shop): the popup "InduceReview", which offers the support's mail
// Asks for stars after some orders, until the player has given them.
class InduceRatingPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<InduceRatingPopup>);

 private:
  void Construct() override;
  void OnStartHide() override;
  void OnStarButtonClicked(int index);
  void OnYesButtonClicked();
  void SendAppEvent(std::string_view category);

  platform::Ref<platform::Button> Btn_RateGood, Btn_RateBad;
  std::vector<platform::Ref<platform::Button>> buttonStars;

  platform::Need<UserData> userData_;
  int rating = 0;
  bool sendAppEvent = false;
};

}  // namespace Vestra
