#include "platform/loop/time.h"

#include <doctest/doctest.h>

#include "platform/loop/world.h"

using namespace platform;

TEST_CASE("dates are spelled with their kind, and read back") {
  std::string text;
  DateTime read;
  for (const char* spelled :
       {"0001-01-01T00:00:00", "2024-02-29T12:34:56.789Z", "1969-12-31T23:59:59.0000001"}) {
    CHECK(read.Unspell(spelled));
    text.clear();
    read.Spell(text);
    CHECK(text == spelled);
  }
  CHECK(read.Unspell("2024-01-01T10:00:00+05:30"));
  CHECK(read.Kind() == DateKind::Local);
  CHECK(read.ToUtc() == DateTime(2024, 1, 1, 4, 30));
  for (const char* wrong :
       {"", "2024", "2023-02-29", "2024-01-01T25:00:00", "2024-01-01T10:00:00+", "2024-01-01x"}) {
    CHECK_FALSE(read.Unspell(wrong));
  }
}

TEST_CASE_FIXTURE(World, "the calendar") {
  const DateTime leap(2024, 1, 31, 23, 59, 59);
  CHECK(leap.AddMonths(1) == DateTime(2024, 2, 29, 23, 59, 59));
  CHECK(leap.AddMonths(-13).Year() == 2022);
  CHECK((leap + TimeSpan::Seconds(1)).Month() == 2);
  CHECK(DateTime(2024, 12, 31).DayOfYear() == 366);
  CHECK(DateTime(2026, 12, 27).DayOfWeek() == 0);
  CHECK(DateTime::FromUnixSeconds(86400).Day() == 2);
  CHECK_THROWS_AS(DateTime(2023, 2, 29), Error);
  clock.Set(DateTime(2024, 1, 1, 0, 0, 0, DateKind::Utc));
  clock.Move(TimeSpan::Hours(36));
  CHECK(DateTime::UtcNow() == DateTime(2024, 1, 2, 12));
}
