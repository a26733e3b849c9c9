/*
 * Drives moving objects frame by frame and checks their place, their direction and the single
 * OnDestroy at the end. Track holds the object and counts those events; Sends must come before
 * Passes, which advances the clock and updates the object in steps of 0.1 s.
 */
#include "city/map/moving_objects/moving_object.h"

#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

namespace {

struct Track : World {
  void Sends(VectorType type, Route way) {
    object = MovingObject::Create(type, std::move(way));
    object->OnDestroy.Add(object, [&count = ends] { ++count; });
  }
  void Passes(float seconds) {
    // Adding .5 rounds to the nearest number of frames, where a plain cut could lose one.
    for (int i = 0; i < int(seconds * 10 + .5f); ++i) {
      Frame(.1f);
      object->Update();
    }
  }

  int ends = 0;
  Ptr<MovingObject> object;
};

}  // namespace

TEST_CASE_FIXTURE(Track, "moving objects: a car takes 20 s for every segment, and leaves once") {
  Sends(VectorType::defCar, {{0, 0}, {10, 0}, {10, 1000}});
  Passes(10);
  CHECK(object->curPos().x == doctest::Approx(5).epsilon(.01));
  Passes(20);
  CHECK(object->curPos().y == doctest::Approx(500).epsilon(.01));
  // Still that of the first segment, level and towards +x, although the car is now on its way up.
  CHECK(object->CurDirection() == DirectionsFull::sw);
  Passes(15);
  CHECK(ends == 1);
}

TEST_CASE_FIXTURE(Track, "moving objects: a skier skips a tiny segment, keeps his pace and looks ahead") {
  Sends(VectorType::defSki, {{0, 0}, {0, .05f}, {240, 0}, {240, 600}});
  Passes(1);
  CHECK(Distance(object->curPos(), Vector2(120, 0)) < 1);
  CHECK(object->CurDirection() == DirectionsFull::w);
  // The 240 units take 2 s at 120 a second, so after 3 s he is on the last segment.
  Passes(2);
  CHECK(object->CurDirection() == DirectionsFull::n);
}

TEST_CASE_FIXTURE(Track, "moving objects: a train crawls through its station and comes back") {
  // Reads the same from both ends, so the random choice of an end does not change the result.
  Sends(VectorType::defTrain, {{0, 0}, {1000, 0}, {0, 0}});
  Passes(7);
  CHECK(object->curPos().x == doctest::Approx(700).epsilon(.01));
  Passes(13);
  // The last 300 units before the station take about 13 s instead of 3.
  CHECK(object->curPos().x > 980);
  Passes(20);
  CHECK(ends == 1);
}

TEST_CASE("moving objects: directions") {
  using enum DirectionsFull;
  // {1, -.1f} lies about 6 degrees below level, still within the sector of w. Without any movement
  // the angle is 0, hence w, and neither coordinate grows, hence se.
  const struct {
    Vector2 to;
    DirectionsFull full, diagonal;
  } cases[] = {{{1, 0}, w, sw},  {{1, 1}, nw, nw},   {{0, 1}, n, ne},   {{-1, 1}, ne, ne}, {{-1, 0}, e, se},
               {{0, -1}, s, se}, {{1, -.1f}, w, sw}, {{1, -1}, sw, sw}, {{0, 0}, w, se}};
  for (const auto& [to, full, diagonal] : cases) {
    CHECK(MovingObject::ParseFullDirection({}, to) == full);
    CHECK(MovingObject::ParseDirection({}, to) == diagonal);
  }
  CHECK_THROWS_WITH(MovingObject::Create(VectorType::empty, {{0, 0}, {1, 1}}), "bar bad type empty");
}
