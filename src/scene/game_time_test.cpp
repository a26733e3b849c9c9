/*
 * Checks the game time functions against exact results. The first two cases set the fixture's
 * clock before they ask anything, because results such as differences and periods depend on now.
 * The countdown case lets time pass with Run and gathers what it hears in one string, emptied
 * before each new countdown. The last case needs no world and only compares texts.
 */
#include "scene/game_time.h"

#include "platform/content/terms.h"
#include "platform/loop/world.h"
#include "platform/stream/timing.h"
#include "scene/duration_texts.h"
#include "scene/scene_game.h"

using namespace platform;
using namespace Vestra;
using namespace Vestra::AppUtils;

TEST_CASE_FIXTURE(World, "days, weeks and months of the game time begin where saves expect it") {
  clock.Set(DateTime(2024, 3, 6, 15));  // a Wednesday
  SceneObject& root = SceneObject::Make("SceneGame");
  root.Add<SceneGame>();
  REQUIRE(SceneGame::Instance());
  SceneGame::Instance()->test_dateTime_enabled = true;
  SceneGame::Instance()->test_deltaTimeHour = 36;
  // 36 hours after Wednesday 15:00 is Friday 03:00. The difference in days below uses this shifted
  // time: from the 5th to the 8th, the three hours dropped.
  CHECK(GetGameTime() == DateTime(2024, 3, 8, 3));
  CHECK(GetFlooredDiffDays(DateTime(2024, 3, 5)) == 3);
  root.DestroyNow();
  // With the scene object gone, the shift no longer applies and the plain clock counts again.
  CHECK(GetGameTime() == DateTime(2024, 3, 6, 15));

  CHECK(GetFlooredTime_Week(DateTime(2024, 3, 9, 23)) == DateTime(2024, 3, 4));   // Saturday
  // A Sunday belongs to the Monday after it, while Saturday still goes back to the 4th.
  CHECK(GetFlooredTime_Week(DateTime(2024, 3, 10, 1)) == DateTime(2024, 3, 11));  // Sunday
  CHECK(GetFlooredTime_Week(DateTime(2024, 3, 11)) == DateTime(2024, 3, 11));
  CHECK(GetFlooredTime_Week(DateTime()) == DateTime());
  clock.Set(DateTime(2024, 3, 10, 12));
  // The result is in days: now, Sunday the 10th, counts to the week of the 11th, and both the 9th
  // and the 4th to the week of the 4th, so 7 remain.
  CHECK(GetFlooredDiffWeeks(DateTime(2024, 3, 9)) == 7);
  CHECK(GetFlooredDiffWeeks(DateTime(2024, 3, 4)) == 7);
  CHECK(GetFlooredTime_Month(DateTime(2024, 2, 29, 5)) == DateTime(2024, 2, 1));
  CHECK(GetGameTimeOfWeek() == 11);
}

TEST_CASE_FIXTURE(World, "times are compared with now, and dates are read from numbers") {
  clock.Set(DateTime(2024, 3, 10, 12));
  // Here the sign is that of the time minus now, so two hours ago gives -2; the total seconds
  // further down are now minus the time.
  CHECK(GetCompareTimeMinutes(DateTime(2024, 3, 10, 10)) == std::pair(-2, 0));
  CHECK(GetCompareTimeTuple(DateTime(2024, 3, 12, 13, 5).Ticks()) == DaysHoursMinutes{2, 1, 5});
  // Zero ticks mean no time at all and give zeros, not the distance to the earliest date.
  CHECK(GetCompareTimeTuple(0) == DaysHoursMinutes{});
  CHECK(GetCompareBeforeTime(DateTime(2024, 3, 9, 9)) == std::pair(1, 3));
  CHECK(GetCompareBeforeTimeTotalSeconds(DateTime(2024, 3, 10, 12, 1)) == -60);

  CHECK(GetDateParse(20240229) == DateTime(2024, 2, 29));
  // A day that does not exist, a digit too few, a space among the digits, and nothing.
  for (const char* wrong : {"20230229", "2024022", "2024 229", ""})
    CHECK_THROWS_AS(GetDateParse(wrong), Error);
  CHECK(CheckIsOnPeriod(DateTime(2024, 3, 9), 240301, 240309));
  // The period ends at midnight when its last day begins, so one second into the 9th is already
  // outside.
  CHECK_FALSE(CheckIsOnPeriod(DateTime(2024, 3, 9, 0, 0, 1), 240301, 240309));
  // 99 has to be read as a year before 2024, or this period would not have begun.
  CHECK(CheckIsOnPeriod({990101, 240401}));
  CHECK_FALSE(CheckIsOnPeriod({240301}));
  CHECK_THROWS_AS(CheckIsOnPeriod(90101, 240401), Error);
}

TEST_CASE_FIXTURE(World, "a countdown tells each second down to 0") {
  std::string told;
  const auto tell = [&](double left) { told += Format("{} ", left); };
  const auto end = [&] { told += "end "; };
  createCountDownObservable(3).Subscribe(Process(), tell, end);
  // The first value arrives during Subscribe, before time passes.
  CHECK(told == "3 ");
  Run(3.1f);
  CHECK(told == "3 2 1 0 end ");

  told.clear();
  createCountDownObservable(-5).Subscribe(Process(), tell, end);
  CHECK(told == "0 end ");
  CHECK(TakeErrors() == std::vector<std::string>{"Timer contains less than 0 value!"});

  told.clear();
  // With the time scale at 0 only the unscaled countdown can go on. The scale is set back before
  // the next countdown, which needs it.
  SetTimeScale(0);
  createCountDownObservable_Unscaled(1).Subscribe(Process(), tell, end);
  Run(1.1f);
  SetTimeScale(1);
  CHECK(told == "1 0 end ");

  told.clear();
  // With two numbers the values rise from 0 instead.
  createCountDownObservable(2.0, 6.5).Subscribe(Process(), tell, end);
  Run(8);
  CHECK(told == "0 1 2 end ");

  told.clear();
  // Larger than an int can hold, so the value must stay a double all the way.
  createCountDownObservable(3e9).Subscribe(Process(), tell, end);
  CHECK(told == "3000000000 ");
}

TEST_CASE("durations are told in the units that fit them") {
  struct Case {
    std::string text, expected;
  };
  // Fractions are cut off: 1501.9 minutes are 1501, a day, an hour and a minute. Zero minutes read
  // "0m", but zero seconds in two units give an empty text. Clock texts let hours run past 24, as
  // 90061 seconds show, and GetTimeString takes ticks, ten million to a second.
  for (const auto& [text, expected] : std::vector<Case>{{GetDuration_Min(1500), "1d 1h"},
                                                        {GetDuration_Min(1501.9), "1d 1h 1m"},
                                                        {GetDuration_Min(0), "0m"},
                                                        {GetTwoDuration_Min(1505), "1d 1h"},
                                                        {GetTwoDuration_Min(125), "2h 5m"},
                                                        {GetOneDuration_Min(125), "2h"},
                                                        {GetTwoDuration_Sec(0), ""},
                                                        {GetTwoDuration_Sec(30), "30s"},
                                                        {GetTwoDuration_Sec(90), "1m 30s"},
                                                        {GetTwoDuration_Sec(3660), "1h 1m"},
                                                        {GetDuration_Sec(59.9), "59s"},
                                                        {GetSimpleDuration_Sec(90061), "25:01:01"},
                                                        {GetSimpleDuration_Sec(65), "1:05"},
                                                        {GetSimpleDuration_Sec(59.9), "59"},
                                                        {GetTimeStringFromSecond(65), "01:05"},
                                                        {GetTimeString(36'000'000'000), "01:00:00"}}) {
    CHECK(text == expected);
  }

  Terms::SetLanguage("Arabic");
  const std::string fromTheRight = GetTwoDuration_Min(1745);
  // The language is shared state, so English is back before anything else is told.
  Terms::SetLanguage("English");
  CHECK(fromTheRight.find('5') < fromTheRight.find('1'));  // a day, then five hours
}
