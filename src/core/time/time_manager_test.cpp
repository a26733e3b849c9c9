/*
 * Sets the device's clock 90 seconds ahead of the server and checks the conversions both ways,
 * before and after time has passed.
 */
#include "core/time/time_manager.h"

#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

TEST_CASE_FIXTURE(World, "server time is the device's time less the difference at the start of the session") {
  const std::int64_t server = 1'700'000'000;
  clock.Set(TimeManager::TimestampToDateTime(server + 90));
  const auto time = New<TimeManager>(DateTime::Now(), server, false);
  CHECK(time->ServerDiff() == TimeSpan::Seconds(90));
  CHECK(time->ServerNowUtc() == DateTime::UtcNow() - TimeSpan::Seconds(90));

  clock.Move(TimeSpan::Seconds(10.7));
  // 10.7 seconds have passed, and the fraction is dropped; so the way back below lands 0.7 seconds
  // early.
  CHECK(time->ClientTimeToServerTimestampSec(DateTime::Now()) == server + 10);
  CHECK(time->ServerTimestampToClientTime(server + 10) == DateTime::Now() - TimeSpan::Seconds(0.7));
  // The static form knows no difference, hence 90 + 10.
  CHECK(TimeManager::DateTimeToTimestamp(DateTime::Now().OfKind(DateKind::Utc)) == server + 100);
}
