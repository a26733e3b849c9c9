/*
 * Lets frames pass and compares where the movements have brought a scene object. Each case works
 * on the object of its own Stage, as the fixture is built anew for it.
 */
#include "platform/motion/tweens/object_tweens.h"

#include "platform/loop/world.h"

using namespace platform;

namespace {

struct Stage : World {
  SceneObject& object = SceneObject::Make();
};

}  // namespace

TEST_CASE_FIXTURE(Stage, "added moves act together, moves of one axis leave the others alone") {
  object.SetLocalPosition({1, 1, 5});
  MoveBy(object, {10, 0}, 1).Eased(Ease::Linear);
  // Half a second is one whole way, so after the first frame y has gained all of its 4 while x has
  // half of its 10: (1 + 5, 1 + 4, 5).
  MoveBy(object, {0, 4}, 0.5f).Eased(Ease::Linear).Repeated(2, Loop::ThereAndBack);
  Frame(0.5f);
  CHECK(object.Position() == Vector3(6, 5, 5));
  Frame(0.5f);
  CHECK(Near(object.Position(), {11, 1, 5}));

  MoveXTo(object, 0, 1).Eased(Ease::Linear);
  Frame(0.5f);
  // Moved aside in mid-flight: x is written again by the next step, y and z keep their 9.
  object.SetLocalPosition({9, 9, 9});
  Frame(0.5f);
  CHECK(object.Position() == Vector3(0, 9, 9));
}

TEST_CASE_FIXTURE(Stage, "a shake and a punch swing and end exactly where they began") {
  const Vector3 place{0.1f, 0.7f, 0.3f}, scale{0.9f, 1.1f, 1};
  object.SetLocalPosition(place);
  object.SetLocalScale(scale);
  Shake(object, {20, 0, 0}, 1, {20, 90});
  PunchScale(object, {0.2f, 0.2f, 0.2f}, 1);
  float left = 0, right = 0, smallest = 1;
  for (int i = 0; i < 70; ++i) {
    Frame();
    left = std::min(left, object.LocalPosition().x - place.x);
    right = std::max(right, object.LocalPosition().x - place.x);
    smallest = std::min(smallest, object.LocalScale().x);
    REQUIRE(object.LocalPosition().y == place.y);
  }
  CHECK(left < -3);
  CHECK(right > 3);
  CHECK(std::max(-left, right) <= 20);
  CHECK(smallest < 0.8f);
  CHECK(object.LocalPosition() == place);
  CHECK(object.LocalScale() == scale);
}

TEST_CASE_FIXTURE(Stage, "a curve leads through its places") {
  const Tween flight = MoveThrough(object, {{10, 0}, {10, 10}, {0, 10}}, 3).Eased(Ease::Linear);
  Frame(1);
  CHECK(Near(object.Position(), {10, 0}));
  Frame(0.5f);
  // Between two places of equal x a straight line would stay at 10; the curve swings out beyond
  // it.
  CHECK(object.Position().x > 10.5f);
  Frame(0.5f);
  CHECK(Near(object.Position(), {10, 10}));
  StopTweens(object);
  CHECK_FALSE(flight.IsActive());
}
