#pragma once

#include <map>

#include "core/time/timer_manager.h"
#include "platform/object/enum.h"

namespace Ostrel {

// For what should be over by a certain time: whatever was noted about it goes to the server's log when it is
// not.
class DebugTimerLogger final : public platform::Counted {
 public:
  INNER_ENUM(Tags, billing);
  static DebugTimerLogger& Instance();  // it ends with the profile, whose timers it uses

  void StartTimer(Tags tag, platform::DateTime endTime);  // in place of an earlier one
  void AddLog(Tags tag, std::string_view text);           // does nothing without a timer
  void AbortTimer(Tags tag, bool shallFire);              // it is over; the notes are sent only if they shall

 private:
  void OnTimer(Tags tag);

  std::map<Tags, std::string> dict;
  std::map<Tags, platform::Ptr<Vestra::TimerManager::ITimer>> timersDict;
};

}  // namespace Ostrel
