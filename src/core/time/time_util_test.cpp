#include "core/time/time_util.h"

#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "new days and hours are told once to all who listen") {
  clock.Set(DateTime(2024, 3, 6, 23, 59, 58));
  int days = 0, hours = 0, ticks = 0;
  TimeUtil::IntervalDay().Subscribe(Process(), [&] { ++days; });
  TimeUtil::IntervalHour().Subscribe(Process(), [&] { ++hours; });
  Run(1.1f);
  days = hours = 0;  // the streams may have been made by others, at another time
  Run(5);
  CHECK(days == 1);
  CHECK(hours == 1);
  clock.Move(TimeSpan::Days(7));
  Run(1.1f);
  CHECK((days == 2 && hours == 2));

  TimeUtil::IntervalRemainTime().Subscribe(Process(), [] {});
  Run(0.5f);
  TimeUtil::IntervalRemainTime().Subscribe(Process(), [&] { ++ticks; });
  CHECK(ticks == 1);
  Run(2);
  CHECK(ticks == 3);

  std::string told;
  TimeUtil::CountDown(3).Subscribe(
      Process(), [&](int left) { told += std::to_string(left); }, [&] { told += "end"; });
  Run(2.5f);
  CHECK(told == "321");
  Run(0.6f);
  CHECK(told == "321end");
}

TEST_CASE("what is left of a time is never nothing") {
  const auto text = [](double seconds) { return TimeUtil::ToDayTimeString(TimeSpan::Seconds(seconds)); };
  CHECK(text(0) == "1s");
  CHECK(text(30.5) == "31s");
  CHECK(text(58.9) == "59s");
  CHECK(text(59.5) == "1m");
  CHECK(text(90) == "1m");
  CHECK(text(93784) == "1d 2h");
}

TEST_CASE("durations, spans and dates of the merge game") {
  const auto text = [](double seconds) { return TimeUtil::ToTimeString(TimeSpan::Seconds(seconds)); };
  CHECK(text(93784) == "26h 03m 04s");
  CHECK(text(86400) == "24h 00m 00s");
  CHECK(text(3605) == "01h 00m 05s");
  CHECK(text(7500) == "02h 05m");
  CHECK(text(7200) == "02h");
  CHECK(text(185) == "03m 05s");
  CHECK(text(180) == "03m");
  CHECK(text(59) == "59s");
  CHECK(text(-5) == "00s");

  const auto overlap = [](int a, int b, int c, int d) {
    return TimeUtil::IsCollapsed(DateTime(a), DateTime(b), DateTime(c), DateTime(d));
  };
  CHECK(overlap(1, 5, 5, 9));
  CHECK_FALSE(overlap(1, 4, 5, 9));
  CHECK(overlap(1, 9, 3, 4));
  CHECK_FALSE(TimeUtil::IsCollapsedAny(DateTime(1), DateTime(3), {DateTime(5), DateTime(2)}, {DateTime(6)}));

  CHECK(TimeUtil::ParseIntToDateTime(20240229) == DateTime(2024, 2, 29));
  for (const int wrong : {20240230, 0, -20240101, 240101})
    CHECK(TimeUtil::ParseIntToDateTime(wrong) == DateTime());
  CHECK(TimeUtil::ToEpochSeconds(DateTime(1970, 1, 1) - TimeSpan(1)) == -1);
  CHECK(TimeUtil::FromEpochSeconds(86400) == DateTime(1970, 1, 2));
  CHECK(TimeUtil::Midnight(DateTime(2024, 2, 28, 13), 2) == DateTime(2024, 3, 1));

  const DateTime time(2024, 3, 6, 23, 59, 30);
  CHECK(DateTimeAssistant::GetNextWholeHour(time) == DateTime(2024, 3, 7));
  CHECK(DateTimeAssistant::GetNextWholeMinute(time) == DateTime(2024, 3, 7));
  const std::int64_t unix = DateTimeAssistant::ToUnixTime(time);
  CHECK(DateTimeAssistant::UnixTimeToDateTime(unix * 1000) == time);
  CHECK(DateTimeAssistant::ToUnixTimeMilliseconds(time + TimeSpan(5'000)) == unix * 1000);
  CHECK(Ostrel::DateTimeExt::DateTimeFromMilliseconds(Ostrel::DateTimeExt::MillisecondsFromEpoch(time),
                                                      DateKind::Local) == time);
}
