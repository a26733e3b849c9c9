/*
 * Checks the words and clocks of TimeFormatter against whole expected texts, in English and in
 * Arabic. Texts that the dictionary lacks are added for one test and taken out at its end.
 */
#include "core/time/time_formatter.h"

#include "city/config/languages/localization.h"
#include "platform/draw/text/arabic.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "times of the city are told as words or as a clock") {
  struct Case {
    int days, hours, minutes, seconds;
    const char* expected;
  };
  const auto span = [](int days, int hours, int minutes, int seconds) {
    return TimeSpan::Days(days) + TimeSpan::Hours(hours) + TimeSpan::Minutes(minutes) +
           TimeSpan::Seconds(seconds);
  };
  // The rows aim at the rounding: one second over 2:59 fills the third hour, and half a minute
  // before midnight fills the day, while below an hour the seconds stay.
  for (const auto& [days, hours, minutes, seconds, expected] :
       std::vector<Case>{{0, 0, 45, 10, "45 minutes 10 seconds"},
                         {0, 2, 0, 1, "2 hours 1 minute"},
                         {0, 2, 59, 1, "3 hours"},
                         {1, 3, 20, 0, "1 day 4 hours"},
                         {0, 23, 59, 30, "1 day"},
                         {0, 0, 0, 0, "0 seconds"}}) {
    CHECK(TimeFormatter::StaticTimeToString(span(days, hours, minutes, seconds)) == expected);
  }
  CHECK(TimeFormatter::StaticTimeToString(span(0, 1, 5, 0), StaticTimeFormat::MIN) == "1h 5m");
  // The key's own text names the place "time", into which the finished words go.
  Localization::UpdateDictionaryExt({{"English", JsonObject{{"#LEFT", "[time] left"}}}});
  // Takes the added texts out again when the test is left, so that they do not reach the next one.
  const Finally back([] { Localization::UpdateDictionaryExt({}); });
  CHECK(TimeFormatter::StaticTimeToString(span(0, 0, 1, 0), "#LEFT", StaticTimeFormat::NORMAL) ==
        "1 minute left");

  const auto running = [](TimeSpan time, RunningTimeFormat format) {
    return TimeFormatter::RunningTimeToString(time, format, StaticTimeFormat::MINEST);
  };
  CHECK(running(span(0, 0, 5, 7), RunningTimeFormat::MMSS) == "05:07");
  CHECK(running(span(0, 0, 5, 7), RunningTimeFormat::HHMMSS) == "00:05:07");
  // The hour appears though only minutes and seconds were asked for.
  CHECK(running(span(0, 1, 5, 7), RunningTimeFormat::MMSS) == "01:05:07");
  // Two days are too long for the clock, so the format for words, MINEST, decides.
  CHECK(running(span(2, 0, 0, 0), RunningTimeFormat::MMSS) == "2d");
  CHECK(TimeFormatter::RunningTime2String(span(2, 5, 0, 0), " ") == "02D 05H");
  // With hours there are no seconds, and the separator is not used.
  CHECK(TimeFormatter::RunningTime2String(span(0, 5, 20, 0), " ") == "05:20");
}

TEST_CASE_FIXTURE(World, "an Arabic time begins at the right, with its largest unit") {
  const JsonObject texts{{"#DAYS", "[n] أيام"}, {"#HOURS", "[n] ساعات"}, {"#LEFT", "بعد [time] فقط"}};
  // The Arabic texts are put under "English", so the test need not change the language.
  Localization::UpdateDictionaryExt({{"English", texts}});
  const Finally back([] { Localization::UpdateDictionaryExt({}); });
  const TimeSpan time = TimeSpan::Days(3) + TimeSpan::Hours(10);
  // The expected text is shaped as one piece. Units shaped one by one and then joined would stand
  // in the wrong order.
  CHECK(TimeFormatter::StaticTimeToString(time) == ShapeArabic("3 أيام 10 ساعات"));
  // The same must hold when the time is set into a longer sentence: the whole must look as if it
  // had been shaped once.
  CHECK(TimeFormatter::StaticTimeToString(time, "#LEFT", StaticTimeFormat::NORMAL) ==
        ShapeArabic("بعد 3 أيام 10 ساعات فقط"));
}
