/*
 * Collects notes for a tag while its timer runs, and sends them to the city's server as one log
 * when the timer fires.
 */
#include "devtools/debug_timer_logger.h"

#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

DebugTimerLogger& DebugTimerLogger::Instance() {
  static Ref<DebugTimerLogger> instance;
  if (!instance) {
    const auto made = New<DebugTimerLogger>();
    // The profile keeps the logger; once the static Ref is empty, the next call makes a new one.
    KeepWith(TheProfile(), made);
    instance = made;
  }
  return *instance;
}

void DebugTimerLogger::StartTimer(Tags tag, DateTime endTime) {
  AbortTimer(tag, false);
  // Makes the entry without which AddLog drops its text.
  dict[tag].clear();
  const auto timer = timersDict[tag] = TheProfile().TimerManager->MakeTimer(endTime);
  timer->OnTimer.Add(this, [this, tag] { OnTimer(tag); });
}

void DebugTimerLogger::AddLog(Tags tag, std::string_view text) {
  if (const auto notes = dict.find(tag); notes != dict.end()) notes->second += text;
}

void DebugTimerLogger::AbortTimer(Tags tag, bool shallFire) {
  const auto timer = timersDict.extract(tag);
  if (timer.empty()) return;
  // Must come before the erase, which would throw away the notes that OnTimer sends.
  if (shallFire) OnTimer(tag);
  dict.erase(tag);
  timer.mapped()->Cancel();
}

void DebugTimerLogger::OnTimer(Tags tag) {
  timersDict.erase(tag);
  if (const auto notes = dict.extract(tag))
    CityServer().SendLog(Format("{} {}", NameOf(tag), notes.mapped()));
}

}  // namespace Ostrel
