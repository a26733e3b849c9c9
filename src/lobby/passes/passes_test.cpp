/*
 * Checks the date and step rules of the passes with fixed dates and small tables. The cases cover
 * the weekly calendar of a periodical event, the way of a season step from stars through unlocking
 * to its gifts, and the states of the flower week. The season case changes one save from top to
 * bottom, so its checks depend on their order.
 */
#include <doctest/doctest.h>

#include "lobby/passes/flower_garden/order_board.h"
#include "lobby/passes/periodical/pass_calendar.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;

TEST_CASE("a periodical event has a pass for each whole week, and marks those that touch a break") {
  const auto event = New<GDEPeriodicalEventData>();
  event->StartDate = 20270310;  // a Wednesday
  event->EndDate = 20270327;    // within the third pass
  event->PassStartDayOfWeek = 5;
  event->PassEndDayOfWeek = 1;
  // The break is the single day on which the second pass ends, Monday the 22nd, so this tests that
  // touching the edge is enough.
  event->PassSkipStartDate = event->PassSkipEndDate = {20270322};

  const auto passes = GetPassDateList(*event);
  // The third pass would open on Friday the 26th and close on the 29th, after the event, so it is
  // dropped.
  REQUIRE(passes.size() == 2);
  CHECK(passes[0].comingSoon == DateTime(2027, 3, 11));
  CHECK(passes[0].start == DateTime(2027, 3, 12));
  CHECK(passes[0].end == DateTime(2027, 3, 15, 23, 59, 59));
  // Four days of play leave two more to settle, up to the last second before the next pass is
  // announced on the 18th.
  CHECK(passes[0].expire == DateTime(2027, 3, 17, 23, 59, 59));
  CHECK((!passes[0].isSkipped && passes[1].isSkipped));
  CHECK(GetCurrentPassIndex(passes, DateTime(2027, 3, 18)) == 1);
  // The second pass expired with the 24th, so no pass holds this day and the index falls back to
  // 0.
  CHECK(GetCurrentPassIndex(passes, DateTime(2027, 3, 26)) == 0);

  // With the same weekday at both ends, a pass closes a week after it opens, not on its first day.
  event->PassEndDayOfWeek = 5;
  CHECK(GetPassDateList(*event).at(0).end == DateTime(2027, 3, 19, 23, 59, 59));
}

TEST_CASE_FIXTURE(SaveWorld, "the season: stars reach a step, then it is unlocked, and then its gifts wait") {
  const GivenTables tables(R"({"SeasonPassStep": {
    "0": {"Step": 0, "NeedXP": 0}, "1": {"Step": 1, "NeedXP": 10},
    "2": {"Step": 2, "NeedXP": 20}, "3": {"Step": 3, "NeedXP": 30}}})");
  const auto save = UserProfileSaveController::InitUserData();
  SeasonPassLocal& season = *save->SeasonPass;
  const auto container = New<Container>();
  container->Give(*save);
  container->Bind<SeasonPassStepController>();
  container->Bind<SeasonPassController>();
  auto& steps = container->Resolve<SeasonPassStepController>();
  auto& pass = container->Resolve<SeasonPassController>();

  // NeedXP is a total from the start, not an addition to the step before: 29 stars give step 2,
  // since step 3 needs 30.
  for (const auto& [stars, step] : {std::pair(9, 0), {10, 1}, {29, 2}, {999, 3}}) {
    season.Exp.Set(stars);
    CHECK(steps.RewardStep() == step);
  }
  season.Exp.Set(25);
  // 25 stars are enough for step 2, but step 1 has to be unlocked first. Step 3 then fails for
  // want of stars.
  CHECK_FALSE(steps.TryUnlockStep(2));
  CHECK((steps.TryUnlockStep(1) && steps.TryUnlockStep(2)));
  CHECK_FALSE(steps.TryUnlockStep(3));

  for (const int step : {0, 1}) season.GetRewardStep.Add(step);
  CHECK((steps.RewardAvailable() && !pass.IsShowLobbyIcon()));  // the icon doesn't count step 0
  season.GetRewardStep.Add(2);
  CHECK_FALSE(steps.HaveUnreceivedRewardsWithoutVip());
  CHECK(steps.HaveUnreceivedRewards() == 2);  // only the ticket is missing
  CHECK((steps.HaveUnreceivedRewards(1) && !steps.HaveUnreceivedRewards(3)));
  season.IsVip.Set(true);
  // The same call found nothing before the ticket; setting IsVip alone brings up its gifts, with
  // no new star.
  CHECK(steps.HaveUnreceivedRewardsWithoutVip() == 2);
  CHECK(pass.IsShowLobbyIcon());
}

TEST_CASE("the week of the flowers begins on Sunday, and its break ends early for a periodical event") {
  using enum FlowerWeek::FlowerEventType;
  const auto isAt = [](int day, bool hasEvent, FlowerWeek::FlowerEventType state, DateTime end) {
    const FlowerWeek week = FlowerWeek::At(DateTime(2027, 3, day, 12), hasEvent);
    return week.state == state && week.end == end;
  };
  CHECK(isAt(7, true, IsProgress, DateTime(2027, 3, 10, 23, 59, 59)));
  CHECK(isAt(11, true, OnCoolTime, DateTime(2027, 3, 12)));
  // The same Saturday is asked twice: the event changes the state but not the end, the midnight
  // that opens the 15th.
  CHECK(isAt(13, true, IsPeriodical, DateTime(2027, 3, 15)));
  CHECK(isAt(13, false, OnCoolTime, DateTime(2027, 3, 15)));
}

}  // namespace
}  // namespace Vestra
