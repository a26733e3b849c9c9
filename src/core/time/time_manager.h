#pragma once

#include "platform/loop/time.h"
#include "platform/object/counted.h"

namespace Vestra {

// The server's idea of the present time, made when a session begins. The difference to the device's clock
// stays as it was then.
class TimeManager final : public platform::Counted {
 public:
  // clientTime is the device's local time when the server said serverTimestamp (Unix seconds).
  TimeManager(platform::DateTime clientTime, std::int64_t serverTimestamp, bool report);

  std::int64_t ServerTimestamp;

  platform::TimeSpan ServerDiff() const { return serverDiffTime_; }  // positive when the device is ahead
  platform::DateTime ServerNowUtc() const { return platform::DateTime::UtcNow() - serverDiffTime_; }
  std::int64_t ClientTimeToServerTimestampSec(platform::DateTime clientTime) const;
  platform::DateTime ServerTimestampToClientTime(std::int64_t serverTimestamp) const;

  static platform::DateTime TimestampToDateTime(std::int64_t timeStamp);  // local
  // The time counts as local, whatever its kind. Parts of a second are dropped.
  static std::int64_t DateTimeToTimestamp(platform::DateTime time);

 private:
  void LogOnConstruct(platform::DateTime clientTime, bool report) const;

  platform::TimeSpan serverDiffTime_;
};

TimeManager& TheTime();

}  // namespace Vestra
