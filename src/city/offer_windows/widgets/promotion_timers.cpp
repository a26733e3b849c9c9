/*
 * Turns the time left into text for windows and tiles, and hands a window's promotion timer to the
 * component that displays it. The two formatters differ in how much they keep: one shows a running
 * clock, the other two units.
 */
#include "city/offer_windows/widgets/promotion_timers.h"

#include "city/promotions/promotion.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PromotionWindowTimer) {
  BASE(BaseTimer);
  FIELDS(shortDaysAndHours);
}

std::string PromotionWindowTimer::FormatString(TimeSpan timeLeft) const {
  return TimeFormatter::RunningTimeToString(
      timeLeft, RunningTimeFormat::HHMMSS,
      shortDaysAndHours ? StaticTimeFormat::SHORT : StaticTimeFormat::NORMAL);
}

DESCRIBE(PromotionElementTimer) {
  BASE(BaseTimer);
  FIELDS(seperator);
}

std::string PromotionElementTimer::FormatString(TimeSpan timeLeft) const {
  if (timeLeft.DaysPart() > 0)
    return Format("{:02}D{}{:02}H", timeLeft.DaysPart(), seperator, timeLeft.HoursPart());
  // The clock forms look alike: 05:32 is hours and minutes here, but minutes and seconds once less
  // than an hour is left.
  if (timeLeft.HoursPart() > 0) return Format("{:02}:{:02}", timeLeft.HoursPart(), timeLeft.MinutesPart());
  return Format("{:02}:{:02}", timeLeft.MinutesPart(), timeLeft.SecondsPart());
}

DESCRIBE(PromoWindowTimerSetup) { BASE(Component); }

void PromoWindowTimerSetup::Init(IOwner& owner) {
  const auto time = owner.GetModel<Promotion>().Timer();
  if (!time) Raise("{}: hiding timer when no timer in promo - not implemented", Object().PathText());
  Object().Find<PromotionWindowTimer>()->SetTimer(*time);
}

}  // namespace Ostrel
