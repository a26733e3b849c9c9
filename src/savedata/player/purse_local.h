#pragma once

#include <string>

#include "city/config/configs_lib/enums.h"
#include "savedata/record.h"

namespace Vestra {

// A change of the city's purse of which its server has not said yet that it is booked.
class PurseChangeLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PurseChangeLocal>);

  std::string Run;  // of the game, in which it was made
  int Number = 0;   // within that run, from 1 on
  Ostrel::AwardType Type = Ostrel::AwardType::money;
  int Count = 0;
};

// What the merge game earns and spends of the city's purse. The save keeps each change, together with what it
// was earned or paid for, until the city's server has booked it. So whenever the program is stopped, the next
// run can send it again, and the server passes over what it knows.
class PurseLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PurseLocal>);

  // The last number of each run that has gone to the server, as it says itself when it opens a session. None:
  // it doesn't look at the numbers.
  static inline std::optional<platform::JsonObject> Known;

  platform::ReactiveList<platform::Ptr<PurseChangeLocal>> Unbooked;

  void Change(Ostrel::AwardType type, int count);  // nobody checks the balance here
  void Resume();                                   // with what earlier runs have left

 private:
  void Send(const PurseChangeLocal& change);
  void OnBooked(const PurseChangeLocal& change);

  std::string run_;
  int lastNumber_ = 0;
};

}  // namespace Vestra
