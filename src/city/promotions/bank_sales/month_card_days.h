#pragma once

#include <algorithm>

#include "platform/loop/time.h"

namespace Ostrel {

// The days of a month card, from 1. They are counted on the player's clock, so that each begins at his
// midnight, also when summer time has ended or he has travelled.
class MonthCardDays {
 public:
  // The card begins with the midnight beside that moment. After a flight it is no longer one on his clock,
  // but noon is still on the same date.
  MonthCardDays(platform::DateTime start, int secondsOfDay)
      : first_((start + platform::TimeSpan::Hours(12)).ToLocal().Date()),
        length_(platform::TimeSpan::Seconds(secondsOfDay)) {}

  std::int64_t Today() const {
    const platform::TimeSpan passed = platform::DateTime::Now().OfKind(first_.Kind()) - first_;
    return std::max<std::int64_t>(1, passed.Ticks() / length_.Ticks() + 1);
  }
  platform::DateTime EndOf(std::int64_t day) const {
    return first_ + platform::TimeSpan(day * length_.Ticks());
  }

 private:
  platform::DateTime first_;  // a midnight of the calendar
  platform::TimeSpan length_;
};

}  // namespace Ostrel
