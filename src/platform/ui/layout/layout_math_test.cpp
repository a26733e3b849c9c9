#include "platform/ui/layout/layout_math.h"

#include <doctest/doctest.h>

using namespace platform;

TEST_CASE("room is shared by minimum, preferred and flexible lengths") {
  const SizeWish wishes[] = {{10, 50, 0}, {20, 40, 1}, {0, 0, 3}};
  struct {
    float room;
    std::vector<float> lengths;
  } cases[] = {
      {5, {10, 20, 0}},     // nobody gets less than the minimum
      {60, {30, 30, 0}},    // half of the way to the preferred length
      {90, {50, 40, 0}},    // exactly what they prefer
      {130, {50, 50, 30}},  // the rest by shares
  };
  for (const auto& c : cases) CHECK(ShareRoom(wishes, c.room) == c.lengths);
  CHECK(ShareRoom({}, 100).empty());
}

TEST_CASE("cells that fit") {
  CHECK(CellsThatFit(320, 100, 10) == 3);
  CHECK(CellsThatFit(319, 100, 10) == 2);
  CHECK(CellsThatFit(10, 100, 10) == 1);
  CHECK(CellsThatFit(10, 0, 0) == 1);
}

TEST_CASE("only the rows in view are asked for") {
  RowStack rows;
  rows.Set({100, 50, 100}, 10, 20, 30);  // 20..120, 130..180, 190..290
  CHECK(rows.Length() == 320);
  CHECK(rows.Between(0, 20) == std::pair(0, 0));
  CHECK(rows.Between(0, 130) == std::pair(0, 1));
  CHECK(rows.Between(119, 131) == std::pair(0, 2));
  CHECK(rows.Between(120, 191) == std::pair(1, 3));
  CHECK(rows.Between(290, 400) == std::pair(3, 3));
  rows.Set({}, 10, 20, 30);
  CHECK(rows.Length() == 50);
  CHECK(rows.Between(0, 100) == std::pair(0, 0));
}

TEST_CASE("content finds its way back into the view") {
  CHECK(WayBackIntoView(-100, 300, 0, 200, true) == 0);   // covers it
  CHECK(WayBackIntoView(20, 420, 0, 200, true) == -20);   // pulled beyond its lower end
  CHECK(WayBackIntoView(-300, 150, 0, 200, true) == 50);  // and beyond its upper one
  CHECK(WayBackIntoView(0, 100, 0, 200, true) == 100);    // short lists hang at the top
  CHECK(WayBackIntoView(50, 150, 0, 200, false) == -50);  // and begin at the left
  CHECK(PullBeyondEnd(-100000, 200) > -200);
  CHECK(PullBeyondEnd(20, 200) < 20);
}
