#include "platform/shapes/collider.h"

#include <doctest/doctest.h>

#include <array>

#include "platform/object/scene_object.h"

using namespace platform;

TEST_CASE("colliders are asked where they are now") {
  auto& object = SceneObject::Make("building");
  auto& box = object.Add<BoxCollider>();
  box.SetSize({4, 2});
  CHECK(box.Bounds() == Rect{-2, -1, 4, 2});

  object.SetLocalPosition({10, 0, 5});
  object.SetLocalScale({-2, 1, 1});
  CHECK(box.Bounds() == Rect{6, -1, 8, 2});
  CHECK(CollidersAt({7, 0, -1}).size() == 1);
  CHECK(CollidersAt({0, 0, -1}).empty());

  auto& other = SceneObject::Make("neighbour");
  auto& round = other.Add<CapsuleCollider>();
  other.SetLocalPosition({14.4f, 1.4f});
  std::array<Ref<Collider>, 1> found;
  CHECK(CollidersTouching(box, found) == 0);
  other.SetLocalPosition({14.2f, 1.2f});
  REQUIRE(CollidersTouching(box, found) == 1);
  CHECK(found[0] == &round);

  SUBCASE("what is switched off is never hit, and keeps its bounds") {
    object.SetActive(false);
    round.SetEnabled(false);
    CHECK(CollidersAt({7, 0, -1}).empty());
    CHECK(CollidersAt({14.2f, 1.2f, -1}).empty());
    CHECK(box.Bounds() == Rect{6, -1, 8, 2});
  }
  object.DestroyNow();
  other.DestroyNow();
  CHECK(CollidersAt({7, 0, -1}).empty());
  Sweep();
}
