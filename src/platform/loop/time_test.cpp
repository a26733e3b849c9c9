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

TEST_CASE_FIXTURE(World, "what lasts is not moved when the clocks are, nor by a journey") {
  const struct {
    const char* zone;
    DateTime night;  // in which the clocks are changed at 1, 2 or 3
    int hoursOfDay;
  } nights[] = {
      {"America/New_York", DateTime(2027, 3, 14), 23}, {"America/New_York", DateTime(2027, 11, 7), 25},
      {"Europe/London", DateTime(2027, 3, 28), 23},    {"Europe/London", DateTime(2027, 10, 31), 25},
      {"Australia/Sydney", DateTime(2027, 4, 4), 25},  {"Australia/Sydney", DateTime(2027, 10, 3), 23},
  };
  const TimeSpan step = TimeSpan::Minutes(30);
  for (const auto& [zone, night, hoursOfDay] : nights) {
    CAPTURE(zone);
    CAPTURE(ToText(night));
    clock.TravelTo(zone);
    clock.Set(night);
    const DateTime midnight = DateTime::Now().Date().AddDays(1);
    CHECK(midnight.Hour() == 0);
    CHECK(midnight - DateTime::Now() == TimeSpan::Hours(hoursOfDay));
    CHECK(midnight.ToUtc() - night.ToUtc() == TimeSpan::Hours(hoursOfDay));

    const DateTime start = DateTime::Now(), end = start + TimeSpan::Hours(5);
    for (TimeSpan passed; passed < TimeSpan::Hours(5); passed += step) {
      const DateTime now = DateTime::Now();
      CHECK(now - start == passed);
      CHECK(end > now);
      CHECK(now.ToUtc().ToLocal() == now);
      DateTime read;
      CHECK(read.Unspell(ToText(now)));
      CHECK(read == now);
      CHECK(DateTime::FromNumber(now.ToNumber()) == now);
      clock.Move(step);
    }
    CHECK(end == DateTime::Now());
  }

  clock.TravelTo("Europe/London");
  clock.Set(DateTime(2027, 1, 10, 12));
  const DateTime now = DateTime::Now(), noon = now.OfKind(DateKind::Unspecified);
  CHECK(noon == now);
  clock.TravelTo("America/New_York");
  CHECK(now == DateTime::Now());
  CHECK(now.Hour() == 7);
  CHECK(noon - now == TimeSpan::Hours(5));  // the calendar travels with him
  CHECK(DateTime::FromNumber(noon.Ticks()) == noon);
}

TEST_CASE_FIXTURE(World, "never is never, wherever he is") {
  for (const char* zone : {"America/New_York", "Australia/Sydney"}) {
    clock.TravelTo(zone);
    for (const DateTime never : {DateTime().ToLocal(), DateTime().ToUtc(), DateTime().OfKind(DateKind::Local),
                                 DateTime::FromNumber(DateTime().ToLocal().ToNumber())}) {
      CHECK(never == DateTime());
      CHECK(never.Ticks() == 0);
      DateTime read = DateTime::Now();
      CHECK(read.Unspell(ToText(never)));
      CHECK(read == DateTime());
    }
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
