#pragma once

#include "platform/data/json_object.h"

namespace Vestra {

class LocalCity;

// Snow, letters and the feasts of the town follow the player's own year, as the garden's events do. It begins
// on the day on which he founded his city, in summer.
class PlayerCalendar {
 public:
  explicit PlayerCalendar(const LocalCity& city);

  int Today() const { return today_; }  // 0 is the first day
  int Week() const { return today_ / 7; }
  int WeekOfYear() const { return DayOfYear() / 7; }
  bool IsWithin(const platform::JsonObject& season) const;  // {"from": 28, "until": 60}, days of the year
  bool HasSnow() const;

 private:
  int DayOfYear() const;

  int today_ = 0;
};

}  // namespace Vestra
