/*
 * Translates between the device's local time and the server's Unix seconds, with one difference
 * taken at construction. Each conversion adds or subtracts that difference; the constructor then
 * runs its own values there and back and reports when they do not return.
 */
#include "core/time/time_manager.h"

#include "core/behaviours/game_load.h"
#include "platform/object/errors.h"
#include "telemetry/report.h"

namespace Vestra {

using namespace platform;

// The timestamp is made local first, so that two local times are subtracted.
TimeManager::TimeManager(DateTime clientTime, std::int64_t serverTimestamp, bool report)
    : ServerTimestamp(serverTimestamp), serverDiffTime_(clientTime - TimestampToDateTime(serverTimestamp)) {
  LogOnConstruct(clientTime, report);
}

std::int64_t TimeManager::ClientTimeToServerTimestampSec(DateTime clientTime) const {
  return DateTimeToTimestamp(clientTime - serverDiffTime_);
}

DateTime TimeManager::ServerTimestampToClientTime(std::int64_t serverTimestamp) const {
  return TimestampToDateTime(serverTimestamp) + serverDiffTime_;
}

DateTime TimeManager::TimestampToDateTime(std::int64_t timeStamp) {
  return DateTime::FromUnixSeconds(static_cast<double>(timeStamp)).ToLocal();
}

std::int64_t TimeManager::DateTimeToTimestamp(DateTime time) {
  // Whole division drops the fraction: 10.7 seconds count as 10.
  return (time.OfKind(DateKind::Local) - DateTime::FromUnixSeconds(0)).Ticks() / TimeSpan::ticksPerSecond;
}

void TimeManager::LogOnConstruct(DateTime clientTime, bool report) const {
  std::string text =
      Format("TimeManager: ctor: \nServerTimestamp = {}\nNow = {}\nServerDiff = {}\nServerNowUtc = {}",
             ServerTimestamp, ToText(clientTime), ToText(serverDiffTime_),
             ToText(clientTime.ToUtc() - serverDiffTime_));
  bool failed = false;
  const auto check = [&](std::string_view name, DateTime result) {
    if (result == clientTime) return;
    failed = true;
    text += Format("\nError: {} = {}", name, ToText(result));
  };
  check("CheckDoubleConvertReturnNow", ServerTimestampToClientTime(ServerTimestamp));
  // No fraction is lost here: clientTime less the difference is the server's own whole second, so
  // the way back must give clientTime exactly.
  check("CheckSaveLoadReturnNow", ServerTimestampToClientTime(ClientTimeToServerTimestampSec(clientTime)));
  // A failed check is reported even when the caller wanted no report.
  if (failed) {
    Report::Error(text, 1);
  } else if (report) {
    Report::Log(text);
  }
}

// Needs a GameLoad::Instance that already holds its TimeManager.
TimeManager& TheTime() { return *GameLoad::Instance->TimeManager; }

}  // namespace Vestra
