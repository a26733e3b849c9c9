#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/configs_lib/client_config.h"
#include "city/config/configs_lib/enums.h"
#include "platform/loop/time.h"

// A row holds what an element of its file holds. An element that may be missing, or that must not, is
// optional; when its class stands inside that of the row, it has a constructor of its own, which is known
// before the outer class is complete.
namespace ConfigsLib {

// A date of a table, in UTC. Without a zone it is the device's local time. None for an empty text; what is no
// date raises.
std::optional<platform::DateTime> ReadDate(const std::string& text,
                                           std::optional<platform::DateTime>& readBefore);

// An amount in a table: a price, an award, a need or what a production yields.
class DbResource {
 public:
  static void Describe(platform::Description<DbResource>);

  Ostrel::AwardType Type = Ostrel::AwardType::money;
  int Count = 0;
  int MaxPrice = 0;                    // up to which a growing price grows
  int Growth_rate = 0;                 // of a price, each time it is paid
  int Probability = -1;                // of a drop, in per cent; -1: always
  std::optional<int> ProbabilityNeed;  // in per cent, that a need is asked
  std::string DateStartString, DateFinishString;
  int ItemId = -1;
  int Id = -1;  // of a skin, a chest or a craft

  std::optional<platform::DateTime> DateStart() const { return ReadDate(DateStartString, dateStart); }
  std::optional<platform::DateTime> DateFinish() const { return ReadDate(DateFinishString, dateFinish); }

 private:
  mutable std::optional<platform::DateTime> dateStart, dateFinish;
};

}  // namespace ConfigsLib
