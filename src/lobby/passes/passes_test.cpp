#include <doctest/doctest.h>

#include "lobby/passes/flower_garden/order_board.h"
#include "lobby/passes/periodical/pass_calendar.h"
#include "savedata/tables/rows/events.h"

namespace Vestra {
namespace {

using namespace platform;

TEST_CASE("a periodical event has a pass for each whole week, and marks those that touch a break") {
  const auto event = New<GDEPeriodicalEventData>();
  event->StartDate = 20270310;  // a Wednesday
  event->EndDate = 20270327;    // within the third pass
  event->PassStartDayOfWeek = 5;
  event->PassEndDayOfWeek = 1;
  event->PassSkipStartDate = event->PassSkipEndDate = {20270322};

  const auto passes = GetPassDateList(*event);
  REQUIRE(passes.size() == 2);
  CHECK(passes[0].comingSoon == DateTime(2027, 3, 11));
  CHECK(passes[0].start == DateTime(2027, 3, 12));
  CHECK(passes[0].end == DateTime(2027, 3, 15, 23, 59, 59));
  CHECK(passes[0].expire == DateTime(2027, 3, 17, 23, 59, 59));
  CHECK((!passes[0].isSkipped && passes[1].isSkipped));
  CHECK(GetCurrentPassIndex(passes, DateTime(2027, 3, 18)) == 1);
  CHECK(GetCurrentPassIndex(passes, DateTime(2027, 3, 26)) == 0);

  event->PassEndDayOfWeek = 5;
  CHECK(GetPassDateList(*event).at(0).end == DateTime(2027, 3, 19, 23, 59, 59));
}

TEST_CASE("the week of the flowers begins on Sunday, and its break ends early for a periodical event") {
  using enum FlowerWeek::FlowerEventType;
  const auto isAt = [](int day, bool hasEvent, FlowerWeek::FlowerEventType state, DateTime end) {
    const FlowerWeek week = FlowerWeek::At(DateTime(2027, 3, day, 12), hasEvent);
    return week.state == state && week.end == end;
  };
  CHECK(isAt(7, true, IsProgress, DateTime(2027, 3, 10, 23, 59, 59)));
  CHECK(isAt(11, true, OnCoolTime, DateTime(2027, 3, 12)));
  CHECK(isAt(13, true, IsPeriodical, DateTime(2027, 3, 15)));
  CHECK(isAt(13, false, OnCoolTime, DateTime(2027, 3, 15)));
}

}  // namespace
}  // namespace Vestra
