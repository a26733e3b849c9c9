#pragma once

#include "city/hud/widgets/component_window.h"
#include "city/windows/widgets/timer_behaviour.h"

namespace Ostrel {

// 05:32:10, and words from a day on.
class PromotionWindowTimer final : public BaseTimer {
 public:
  static void Describe(platform::Description<PromotionWindowTimer>);
  std::string FormatString(platform::TimeSpan timeLeft) const override;

 private:
  bool shortDaysAndHours = false;
};

// The two largest units, for a tile: 01D 05H, 05:32, 32:10.
class PromotionElementTimer final : public BaseTimer {
 public:
  static void Describe(platform::Description<PromotionElementTimer>);
  std::string FormatString(platform::TimeSpan timeLeft) const override;

  std::string seperator;  // between days and hours
};

// Gives the timer beside it the time of its window's promotion.
class PromoWindowTimerSetup final : public platform::Component, public IOwnedWidget {
 public:
  static void Describe(platform::Description<PromoWindowTimerSetup>);
  void Init(IOwner& owner) override;
};

}  // namespace Ostrel
