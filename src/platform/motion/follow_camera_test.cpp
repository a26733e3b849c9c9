/*
 * Checks the following camera and the gestures that move it on one small scene. Lobby puts camera
 * and follower on one object with one target at the origin. The smoothness is 0 unless a test sets
 * it, so a single frame brings the camera to its aim. The camera size of 7 acts as half of the
 * visible height, which the expected numbers rest on.
 */
#include "platform/draw/window.h"
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/motion/pan_and_zoom.h"

using namespace platform;

namespace {

struct Lobby : World {
  SceneObject& eye = SceneObject::Make("eye");
  SceneObject& target = SceneObject::Make("target");
  Camera& camera = eye.Add<Camera>();
  FollowCamera& follower = eye.Add<FollowCamera>();
  Vector2 middle = Window::Size() / 2;

  Lobby() {
    eye.SetLocalPosition({0, 0, -10});
    follower.Targets().push_back(target);
    camera.SetSize(7);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Lobby, "the camera follows the middle of its targets, within its bounds") {
  auto& other = SceneObject::Make();
  follower.Targets().push_back(other);
  target.SetLocalPosition({4, 8});
  Frame();
  // The middle of (4, 8) and (0, 0); the camera keeps its own z.
  CHECK(Near(eye.Position(), {2, 4, -10}));

  follower.SetHorizontalSmoothness(1);
  target.SetLocalPosition({14, 8});
  // The aim is now x = 7, and from 2 a second leaves 5 * 0.37 of the gap, which gives about 5.2.
  Run(1);
  CHECK(eye.Position().x > 4.5f);
  CHECK(eye.Position().x < 6);

  auto& bounds = eye.Add<CameraBounds>();
  // The area reaches from y = -10 to 8, so with 7 visible to each side the camera may go no higher
  // than 1.
  bounds.SetArea({-100, -10, 200, 18});
  Frame();
  CHECK(eye.Position().y == doctest::Approx(1));
  // An area 2 high is less than the 14 in view, so its middle counts.
  bounds.SetArea({-100, -1, 200, 2});
  Frame();
  CHECK(eye.Position().y == doctest::Approx(0));
  bounds.SetEnabled(false);
  Frame();
  CHECK(eye.Position().y == doctest::Approx(4));
}

TEST_CASE_FIXTURE(Lobby, "the world stays under the finger, and zoom has its limits") {
  auto& pan = eye.Add<PanAndZoom>();
  follower.SetHorizontalSmoothness(2);
  follower.SetVerticalSmoothness(2);
  InputQueue::PressMouse(middle);
  Frame();
  CHECK(pan.IsPanning());
  const Vector3 held = camera.ScreenToWorld(middle);
  InputQueue::MoveMouse(middle + Vector2(60, -30));
  Frame();
  CHECK(Near(camera.ScreenToWorld(middle + Vector2(60, -30)), held));
  InputQueue::ReleaseMouse(middle + Vector2(60, -30));
  Frame();
  CHECK_FALSE(pan.IsPanning());
  const Vector3 left = eye.Position();
  Frame();
  CHECK(Near(eye.Position(), left));

  const auto pinch = [&](float spread) {
    InputQueue::Slide(1, middle - Vector2(spread, 0));
    InputQueue::Slide(2, middle + Vector2(spread, 0));
    Frame();
  };
  InputQueue::Land(1, middle - Vector2(50, 0));
  InputQueue::Land(2, middle + Vector2(50, 0));
  // The first frame of a pinch only records the spread of 100 pixels.
  Frame();
  CHECK(pan.IsZooming());
  // The fingers go from 100 to 140 pixels apart: 7 * 100 / 140 = 5.
  pinch(70);
  CHECK(camera.Size() == doctest::Approx(5));
  // Unlimited, this would give 5 * 140 / 1000 = 0.7; the limit is half of the starting 7, and the
  // one outwards is one and a half times it.
  pinch(500);
  CHECK(camera.Size() == doctest::Approx(3.5f));
  pinch(5);
  CHECK(camera.Size() == doctest::Approx(10.5f));
  InputQueue::CancelTouches();
  Frame();
  CHECK_FALSE(pan.IsZooming());
}
