/*
 * Feeds InputQueue, directly or by a script, and checks what Input tells frame by frame. What is
 * queued is told from the next frame on, and is spread over several frames where a press and a
 * release would meet. The number of frames between two checks is therefore part of what is tested.
 */
#include "platform/input/input.h"

#include <optional>
#include <string>

#include "platform/input/input_script.h"
#include "platform/loop/world.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/input/event_system.h"

using namespace platform;

namespace {

// Whatever a test leaves pressed is cancelled at its end, and the frames that follow let this be
// told while the World still exists.
struct Player : World {
  Player() { Input::IsPointerHeld(); }
  ~Player() {
    InputQueue::CancelTouches();
    Run(0.1f);
  }

  // One frame; then every finger with the first letter of its phase.
  std::string Fingers() {
    // The frame comes first, so that reports queued just before the call are already in the story:
    // a finger that has landed gives "0B ".
    Frame();
    std::string story;
    for (const Touch& touch : Input::Touches()) {
      story += std::to_string(touch.finger) + std::string(NameOf(touch.phase).substr(0, 1)) + " ";
    }
    return story;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Player, "a press and a release between two frames are told one after the other") {
  InputQueue::PressMouse({5, 6});
  InputQueue::ReleaseMouse({7, 8});
  // Has to wait for the third frame, since the second one tells the release.
  InputQueue::PressMouse({1, 1});
  Frame();
  CHECK(Input::PointerWentDown());
  CHECK(Input::PointerPosition() == Vector2(5, 6));
  Frame();
  CHECK(Input::PointerWentUp());
  CHECK_FALSE(Input::IsPointerHeld());
  CHECK(Input::PointerPosition() == Vector2(7, 8));
  Frame();
  CHECK(Input::PointerWentDown());
  InputQueue::ReleaseMouse({1, 1});
  Frame();
  // The first of these two frames tells the release; by the second it is over.
  Frame();
  CHECK_FALSE(Input::PointerWentUp());
}

TEST_CASE_FIXTURE(Player, "a hand that still moves while it lets go has let go, and can go on at once") {
  InputQueue::PressMouse({5, 5});
  Frame();
  for (const float x : {20, 60}) InputQueue::MoveMouse({x, 5});
  // Both moves and the release fit into one frame, and the pointer ends at 80, where the button
  // was let go. The move to 90 and the back key come after the release and wait for the next
  // frame.
  InputQueue::ReleaseMouse({80, 5});
  InputQueue::MoveMouse({90, 5});
  InputQueue::PressBack();
  Frame();
  CHECK(Input::PointerWentUp());
  CHECK(Input::PointerPosition() == Vector2(80, 5));
  Frame();
  CHECK(Input::BackWentDown());
  InputQueue::PressMouse({95, 5});
  Frame();
  CHECK(Input::PointerWentDown());
}

TEST_CASE_FIXTURE(Player, "a release that no device has reported keeps nobody from going on") {
  InputQueue::PressMouse({5, 5});
  Frame();
  // The button is already down, so this is no new press. The release and the wheel can then be
  // told together in the next frame.
  InputQueue::PressMouse({9, 9});
  InputQueue::ReleaseMouse({9, 9});
  InputQueue::TurnWheel({0, 1});
  Frame();
  CHECK(Input::PointerWentUp());
  CHECK(Input::Wheel() == Vector2(0, 1));
}

TEST_CASE_FIXTURE(Player, "what is held back comes later, and only once") {
  std::optional<InputHold> hold;
  // The first news sets up the hold, so a whole second passes without a press being told.
  const auto tie = Input::OnNews().Add(Process(), [&hold] { hold.emplace(); });
  for (int tap = 0; tap < 3; ++tap) {
    InputQueue::PressMouse({5, 5});
    InputQueue::ReleaseMouse({5, 5});
  }
  Run(1);
  CHECK_FALSE(Input::IsPointerHeld());
  // The listener goes before the hold does; otherwise news of the waiting taps could set up
  // another one.
  tie->Cut();
  hold.reset();
  Frame();
  CHECK(Input::PointerWentDown());
  Frame();
  CHECK(Input::PointerWentUp());
  Frame();
  // The other two taps are dropped: no second press follows the first release.
  Frame();
  CHECK_FALSE(Input::PointerWentDown());
}

TEST_CASE_FIXTURE(Player, "fingers") {
  InputQueue::Land(700, {10, 10});
  InputQueue::Land(800, {20, 20});
  CHECK(Fingers() == "0B 1B ");
  InputQueue::Slide(800, {25, 20});
  CHECK(Fingers() == "0S 1M ");

  // doctest runs the test from its start for each subcase, so each finds finger 0 at (10, 10) and
  // finger 1 at (25, 20).
  SUBCASE("the pointer passes on to the one that stays") {
    CHECK(Input::PointerPosition() == Vector2(10, 10));
    InputQueue::Lift(700, {11, 10});
    CHECK(Fingers() == "0E 1S ");
    CHECK(Input::IsPointerHeld());
    CHECK_FALSE(Input::PointerWentUp());
    CHECK(Input::PointerPosition() == Vector2(25, 20));
    CHECK(Fingers() == "1S ");
  }
  SUBCASE("a number is free again when its finger has been told to be gone") {
    InputQueue::Lift(700, {11, 10});
    InputQueue::Land(900, {1, 1});
    // The new finger waits one frame, because number 0 still belongs to the one that is ending.
    CHECK(Fingers() == "0E 1S ");
    CHECK(Fingers() == "1S 0B ");
  }
  SUBCASE("are all cancelled when the player is lost") {
    InputQueue::CancelTouches();
    // A device may still report the lift of a cancelled finger. It must not turn the "C" into an
    // "E" or end the finger twice.
    InputQueue::Lift(700, {11, 10});
    CHECK(Fingers() == "0C 1C ");
    CHECK(Input::PointerWentUp());
    CHECK(Fingers().empty());
  }
}

TEST_CASE_FIXTURE(Player, "without multi-touch only the first finger counts") {
  Input::SetMultiTouch(false);
  InputQueue::Land(1, {});
  InputQueue::Land(2, {});
  InputQueue::Slide(2, {5, 5});
  CHECK(Fingers() == "0B ");
  InputQueue::Lift(1, {});
  CHECK(Fingers() == "0E ");
  // The setting is static and does not end with the test, so it is put back.
  Input::SetMultiTouch(true);
}

TEST_CASE_FIXTURE(Player, "the back key is told before the updates, for one frame") {
  bool told = false;
  const auto tie = Input::OnBack().Add(Process(), [&told] { told = true; });
  InputQueue::PressBack();
  Frame();
  CHECK(told);
  CHECK(Input::BackWentDown());
  Frame();
  CHECK_FALSE(Input::BackWentDown());
}

TEST_CASE_FIXTURE(Player, "a script plays the player") {
  std::string story;
  Input::OnPointer().Add(Process(), [&story](const Touch& touch) {
    story += Format("{}{}:{},{} ", touch.finger, NameOf(touch.phase).substr(0, 1), touch.position.x,
                    touch.position.y);
  });
  PlayInput("# first\ntap 10 20\n\ndrag 0 100 10 100 0.2\npinch 50 50 20 40 0.1\ntype a b\n", 100)
      .OwnedBy(Process());
  for (int i = 0; i < 12; ++i) Frame(0.1f);
  // The tap at 20 from the top is at 80 from the bottom. The drag lasts two frames of 0.1: it
  // moves to 5, and the slide to 10 goes unnoticed beside the lift at the same place. The pinch
  // lasts one frame and so shows no move. Typing does not reach OnPointer.
  CHECK(story ==
        "0B:10,80 0E:10,80 0B:0,0 0M:5,0 0E:10,0 "
        "0B:40,50 1B:60,50 0E:30,50 1E:70,50 ");
  // In turn: an unknown verb, too few numbers, too many, a word in place of a number, and a number
  // where none belongs.
  for (const char* line : {"jump", "tap 1", "tap 1 2 3", "drag here", "back 1"}) {
    CAPTURE(line);
    const Ptr<Job> job = PlayInput(line, 100).OwnedBy(Process());
    CHECK(TakeErrors().size() == 1);
  }
}

TEST_CASE_FIXTURE(Player, "a script taps objects by their path, as soon as they are there") {
  struct Target final : Component, IPointerClick {
    int clicks = 0;
    void OnPointerClick(const PointerEvent&) override { ++clicks; }
  };
  // Nothing of that name exists yet, so the tap has to wait. The height can be 0, since a path
  // needs none.
  PlayInput("tap Shop/Buy", 0).OwnedBy(Process());
  Run(0.5f);
  auto& shop = SceneObject::Make("Shop");
  shop.Add<Canvas>();
  auto& buy = SceneObject::Make("Buy", &shop);
  buy.Add<TouchBlock>();
  RectTransform::Of(buy).SetAnchoredPosition({100, 200});
  auto& target = buy.Add<Target>();
  Run(0.5f);
  CHECK(target.clicks == 1);

  SceneObject& veil = SceneObject::Make("Veil", &shop);
  RectTransform::Of(veil).FillParent();
  veil.Add<TouchBlock>();
  // The veil now covers the button, so this tap waits until the veil is destroyed. The line end of
  // Windows must not become part of the path.
  PlayInput("tap Shop/Buy\r\n", 0).OwnedBy(Process());
  Run(0.5f);
  CHECK(target.clicks == 1);
  veil.Destroy();
  Run(0.5f);
  CHECK(target.clicks == 2);
}
