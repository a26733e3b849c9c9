#pragma once

#include "city/config/resource.h"
#include "city/net/requests/network_request.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class DailyRoll;

// The tile of one day: taken, to be taken today, or still to come.
class DailyBonusDayElement : public platform::Component {
 public:
  static void Describe(platform::Description<DailyBonusDayElement>);

  virtual void Init(const DailyRoll& data);
  virtual void Receive();
  void ShowAds();                      // a film that is watched to its end doubles it
  platform::Event<> OnAwardsReceived;  // they are flying

 protected:
  enum class When { Past, Today, Later };
  void SetState(When when);
  NetworkRequest::Answered BeginReceiving();

  bool isShowAd = false;

 private:
  void OnShowAdComplete(bool adCompleted);
  void DisableButtons();

  int Day = 1;
  platform::Ref<platform::Text> DayField, dailyBonusCount;
  platform::Ref<platform::Image> dailyBonusImg;
  platform::Ref<platform::SceneObject> PrevDayBg, TodayBg, NextDayBg, ReceivedMark;
  platform::Ref<platform::SceneObject> ReceiveButtonPanel, ReceiveButtonText, Loader;
  platform::Ref<platform::Button> DoubleButton;
};

// The last day offers a chip instead of its diamonds.
class DailyBonusFifthDayElement final : public DailyBonusDayElement {
 public:
  static void Describe(platform::Description<DailyBonusFifthDayElement>);

  void Init(const DailyRoll& data) override;
  void Receive() override { ReceiveCash(); }
  void ReceiveCash();
  void ReceiveChip();
  platform::Event<> OnChipSelected;

 private:
  platform::Ref<platform::SceneObject> ChipReceiveButton;
};

}  // namespace Ostrel
