/*
 * Plays small scenes through World and checks what colliders answer and whom they tell. Two cases
 * ask right after a change with no frame between; the other two let time run, since contacts and
 * presses are noticed only then. The expected numbers rest on shapes centred on their object, with
 * a default side of 1.
 */
#include "platform/shapes/collider.h"

#include <array>

#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/shapes/collider_touch.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "colliders are asked where they are now") {
  auto& object = SceneObject::Make("building");
  auto& box = object.Add<BoxCollider>();
  box.SetSize({4, 2});
  CHECK(box.Bounds() == Rect{-2, -1, 4, 2});

  object.SetLocalPosition({10, 0, 5});
  object.SetLocalScale({-2, 1, 1});
  // The scale of -2 mirrors the box and doubles its width of 4, so it spans 6 to 14 around x = 10.
  // The size must stay positive all the same.
  CHECK(box.Bounds() == Rect{6, -1, 8, 2});
  CHECK(CollidersAt({7, 0, -1}).size() == 1);
  CHECK(CollidersAt({0, 0, -1}).empty());

  auto& other = SceneObject::Make("neighbour");
  auto& round = other.Add<CapsuleCollider>();
  // The circle has a radius of 0.5. Its centre is about 0.57 away from the box corner (14, 1)
  // here, and about 0.28 at (14.2, 1.2). The bounds overlap in both places, so comparing bounds
  // alone would fail the first check.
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
}

TEST_CASE_FIXTURE(World, "a trigger is told once who has come to touch it") {
  struct Car final : Component, IContact {
    int crashes = 0;
    void OnContact(Collider&) override { ++crashes; }
  };
  auto& object = SceneObject::Make("car");
  auto& car = object.Add<Car>();
  object.Add<BoxCollider>().SetTrigger(true);
  auto& wall = SceneObject::Make("wall");
  wall.Add<BoxCollider>();
  wall.SetLocalPosition({3, 0});
  Run(0.1f);
  CHECK(car.crashes == 0);
  // The car spans 2 to 3 here and the wall 2.5 to 3.5. Each visit counts once, and going back to 0
  // in between lets the next one count again.
  for (int i = 1; i <= 2; ++i) {
    object.SetLocalPosition({2.5f, 0});
    Run(0.1f);
    CHECK(car.crashes == i);
    object.SetLocalPosition({});
    Run(0.1f);
  }
}

TEST_CASE_FIXTURE(World,
                  "the front collider is told of a press, and of its click when it is released there") {
  struct Chest final : Component, IColliderTouch {
    std::string story;
    void TouchDown() override { story += "d"; }
    void TouchDrag() override { story += "."; }
    void TouchUpAsClick() override { story += "c"; }
  };
  auto& eye = SceneObject::Make("camera");
  eye.SetTag("MainCamera");
  const auto& camera = eye.Add<Camera>();
  const auto makeChest = [](float depth) -> Chest& {
    auto& object = SceneObject::Make("chest");
    object.SetLocalPosition({0, 0, depth});
    object.Add<BoxCollider>();
    return object.Add<Chest>();
  };
  Chest &back = makeChest(5), &front = makeChest(2);
  const Vector2 inside = camera.WorldToScreen({0.4f, 0}).XY(), outside = camera.WorldToScreen({0.6f, 0}).XY();

  InputQueue::PressMouse(inside);
  Frame();
  Frame();
  InputQueue::ReleaseMouse(inside);
  Frame();
  CHECK(front.story == "d.c");

  InputQueue::PressMouse(inside);
  Frame();
  InputQueue::ReleaseMouse(outside);
  Frame();
  Frame();
  // The second press adds "d". Its release at 0.6, beyond the half side of 0.5, adds a dot instead
  // of "c", and the frame after it adds nothing.
  CHECK(front.story == "d.cd.");
  CHECK(back.story.empty());
}

TEST_CASE_FIXTURE(World, "a mesh is hit from in front of it, where it has triangles") {
  const auto mesh = New<Mesh>();
  mesh->vertices = {{0, 0}, {2, 0}, {2, 2}, {0, 0}, {2, 0}, {2, 2}};
  mesh->triangles = {0, 1, 2, 5, 4, 3};  // twice the same one, seen from both sides
  auto& collider = SceneObject::Make().Add<MeshCollider>();
  CHECK(CollidersAt({1.5f, 0.5f, -1}).empty());
  collider.SetMesh(mesh);
  // The triangle covers the half where x is at least y. Two triangles lie at this point, yet their
  // collider is listed once.
  CHECK(CollidersAt({1.5f, 0.5f, -1}).size() == 1);
  CHECK(CollidersAt({0.5f, 1.5f, -1}).empty());
  // This ray starts behind the mesh, which lies at z = 0, and runs on away from it.
  CHECK(CollidersAt({1.5f, 0.5f, 1}).empty());
}
