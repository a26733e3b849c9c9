/*
 * Drives the counters with a clock that the test sets, and checks that a period is renewed inside
 * the call that reads or adds, not by the clock's moving on.
 */
#include "savedata/counters/activity_data.h"

#include "merge/shop/spent_data_local.h"
#include "platform/loop/world.h"

namespace Vestra {
namespace {

using namespace platform;

TEST_CASE_FIXTURE(World, "counters begin anew with the day and the week") {
  clock.Set(DateTime(2024, 3, 2, 23, 59, 0));  // a Saturday
  DailyDataLocal day;
  WeeklyDataLocal week;
  JewelSpentDataLocal spent;
  CHECK(day.GetDailyCount() == 0);
  CHECK(day.AddDailyCount() == 1);
  CHECK(week.AddWeeklyCount() == 1);
  spent.AddSpentJewel(10);

  clock.Set(DateTime(2024, 3, 3, 0, 1, 0));
  CHECK(day.IsNeedToChange());
  CHECK(day.AddDailyCount() == 1);
  CHECK(week.GetWeeklyCount() == 0);  // Sunday belongs to the week that follows
  CHECK(week.AddWeeklyCount() == 1);
  spent.AddSpentJewel(5);

  // Saturday the 9th still belongs to the week begun on Sunday the 3rd, so the count goes from 1
  // to 2. The 10 jewels of the former week are gone, the 5 remain.
  clock.Set(DateTime(2024, 3, 9, 12, 0, 0));
  CHECK(week.AddWeeklyCount() == 2);
  CHECK(spent.GetSpentWeeklyJewel() == 5);
  CHECK(spent.GetSpentDailyJewel() == 0);

  clock.Set(DateTime(2024, 3, 1, 12, 0, 0));  // a clock that is set back begins nothing new
  CHECK(week.GetWeeklyCount() == 2);
}

TEST_CASE_FIXTURE(World, "what the player does is gathered by item and board") {
  MissionGameDailyDataLocal data;
  data.AddMergedData("Gold_01", "Main");
  data.AddMergedData("Gold_01", "Main");
  data.AddMovedData("Main", true);
  CHECK(data.MergedDatas["Gold_01_Main"].Count == 2);
  CHECK(data.MovedDatas.contains("Main_Empty"));

  CHECK(data.TryChangeMin(2) == DateTime());
  // The call above has stamped the period. 119 seconds are short of two minutes, and the refused
  // call must not stamp anew, or 120 would fail too.
  clock.Move(TimeSpan::Seconds(119));
  CHECK_FALSE(data.TryChangeMin(2));
  clock.Move(TimeSpan::Seconds(1));
  CHECK(data.TryChangeMin(2));
}

}  // namespace
}  // namespace Vestra
