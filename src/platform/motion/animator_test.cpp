/*
 * Tests the animator together with the lines it is written in: a small controller is played on an
 * object whose gauge writes a letter into its story for some of the calls. Frames of chosen length
 * then show which state is on, what pose the object has and in what order the calls came. Stage
 * sets this up afresh; cases on a bare World build their own object, and the last ones only read
 * text.
 */
#include "platform/motion/animator.h"

#include <string>

#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"

using namespace platform;

namespace {

class TestGauge final : public Component {
 public:
  static void Describe(Description<TestGauge>);
  void Appeared() { story += "A"; }
  void Middle() { story += "m"; }
  void Gone() { story += "g"; }
  void SwitchOff() { Object().SetActive(false); }

  std::string story;
  // Listed in FIELDS, which lets the move "TestGauge.range 0 > 10" find it.
  float range = 0;
};
DESCRIBE(TestGauge) {
  BASE(Component);
  FIELDS(range);
  OPERATIONS(Appeared, Middle, Gone, SwitchOff);
}

// Open gives no start for its scale, so after Closed it runs from 0.5 to 1. Close switches the
// object off before it asks for Gone, and Blink has nothing but a length and a follower.
constexpr std::string_view kFile = R"({
  "entry": "Closed",
  "states": {
    "Closed": {"moves": ["scale 0.5"]},
    "Open": {"moves": ["scale > 1 in 1 Linear", "TestGauge.range 0 > 10 in 0.5 Linear", "shift 0,40 > 0 in 1 Linear of Head"],
             "calls": ["Appeared", "Middle at 0.5"]},
    "Spin": {"moves": ["angle 0 > 90 in 1 Linear"], "calls": ["Middle at 0.5"], "loop": true},
    "Close": {"moves": ["scale > 0 in 0.5"], "calls": ["SwitchOff", "Gone"]},
    "Blink": {"seconds": 0.2, "then": "Closed"}
  },
  "switches": ["any > Spin when fast and Speed > 2", "Spin > Closed when not fast", "Open > Blink when Tap in 0.3"]
})";

// The order of the members matters: head needs object as its parent. SetController enters Closed
// at once, but its pose shows with the first Frame.
struct Stage : World {
  SceneObject& object = SceneObject::Make("window");
  SceneObject& head = SceneObject::Make("Head", &object);
  TestGauge& panel = object.Add<TestGauge>();
  Animator& animator = object.Add<Animator>();

  Stage() {
    Problems problems;
    animator.SetController(AnimationController::Read(kFile, "window", problems));
    CHECK(problems.empty());
  }
};

}  // namespace

TEST_CASE_FIXTURE(Stage, "a trigger leads to its state, whose calls come once and in order of time") {
  Frame();
  CHECK(object.LocalScale().x == 0.5f);
  animator.SetTrigger("Open");
  // The trigger is only noted so far; the next step takes it.
  CHECK(animator.IsIn("Closed"));
  Frame();
  CHECK(animator.IsIn("Open"));
  CHECK(animator.IsInTransition());
  // The step that enters Open shows it at time 0, with the shift at its start.
  CHECK(head.LocalPosition().y == 40);
  // Half of the second gives a scale of 0.5 + 0.5 * 0.5 = 0.75, and the range has just used up its
  // own half second.
  Frame(0.5f);
  CHECK_FALSE(animator.IsInTransition());
  CHECK(object.LocalScale().x == 0.75f);
  CHECK(panel.range == 10);
  CHECK(panel.story == "m");
  Frame(5);
  CHECK(panel.story == "mA");
  CHECK(head.LocalPosition().y == 0);
  Frame(2);
  // 0.5 + 5 + 2 seconds in a state of one second. The time goes on although the moves are over.
  CHECK(Near(animator.NormalizedTime(), 7.5f));
}

TEST_CASE_FIXTURE(Stage, "flags and numbers lead through switches; a loop calls in every round") {
  animator.SetFlag("fast", true);
  Frame();
  // The flag alone is not enough, as Speed still counts as 0.
  CHECK(animator.IsIn("Closed"));
  animator.SetNumber("Speed", 3);
  Frame();
  CHECK(animator.IsIn("Spin"));
  // Two rounds and a quarter: Middle came at 0.5 and 1.5, and the angle is 0.25 * 90 = 22.5.
  Frame(2.25f);
  CHECK(panel.story == "mm");
  CHECK(Near(object.LocalAngle(), 22.5f));
  animator.SetFlag("fast", false);
  Frame();
  CHECK(animator.IsIn("Closed"));
}

TEST_CASE_FIXTURE(Stage, "a trigger waits for its switch, and a state may lead on") {
  // A switch asks for Tap, so it is kept, though that switch leads from Open and not from Closed.
  animator.SetTrigger("Tap");
  Frame();
  CHECK(animator.IsIn("Closed"));
  animator.Play("Open");
  Frame(0.1f);
  CHECK(animator.IsIn("Blink"));
  // Leaves 0.3 - 0.1 = 0.2 seconds of the switch.
  Frame(0.1f);
  CHECK(animator.IsInTransition());
  // Uses up the switch and takes Blink to 0.35, past its length of 0.2; Closed follows only in the
  // next step.
  Frame(0.25f);
  CHECK_FALSE(animator.IsInTransition());
  Frame();
  CHECK(animator.IsIn("Closed"));
}

TEST_CASE_FIXTURE(Stage, "an object that was switched off begins anew, a disabled animator holds its pose") {
  Frame();
  animator.SetTrigger("Open");
  Frame();
  Frame(0.5f);
  animator.SetEnabled(false);
  Frame(1);
  CHECK(object.LocalScale().x == 0.75f);
  animator.SetEnabled(true);
  CHECK(animator.IsIn("Open"));
  // The second spent disabled does not count: from 0.5 on to 0.75 of the state, so 0.5 + 0.5 *
  // 0.75 = 0.875.
  Frame(0.25f);
  CHECK(object.LocalScale().x == 0.875f);

  // The new activation clears waiting triggers, so Close does not begin.
  animator.SetTrigger("Close");
  object.SetActive(false);
  object.SetActive(true);
  CHECK(animator.IsIn("Closed"));
  Frame();
  CHECK(animator.IsIn("Closed"));
  CHECK(panel.story == "m");

  SUBCASE("and nothing is called on an inactive object") {
    animator.SetTrigger("Close");
    Frame();
    Frame(1);
    // SwitchOff and Gone are both due at 0.5; after the first the object is inactive, and no "g"
    // is added.
    CHECK(panel.story == "m");
  }
}

TEST_CASE_FIXTURE(World, "a template that only names its calls has resting states") {
  auto& object = SceneObject::Make();
  auto& panel = object.Add<TestGauge>();
  auto& animator = object.Add<Animator>();
  animator.SetCall("opened", "Appeared");
  animator.SetCall("not opened", "Gone");
  animator.SetFlag("opened", true);
  Frame();
  // Both states are rests of 0.5 seconds: 0.4 is too early for the call, 0.6 is past it.
  Frame(0.4f);
  CHECK(panel.story.empty());
  Frame(0.2f);
  animator.SetFlag("opened", false);
  Frame();
  Frame(0.6f);
  CHECK(panel.story == "Ag");

  animator.SetTrigger("Nowhere");
  Frame();
  CHECK(animator.IsIn("not opened"));
}

TEST_CASE_FIXTURE(Stage, "a figure repeats a movement or shows it once, as it is told") {
  animator.Play("Open", true);
  // Middle falls at 0.5, 1.5 and 2.5, Appeared at 1 and 2.
  Run(2.7f);
  CHECK(panel.story == "mAmAm");
  animator.SetFlag("fast", true);  // else a switch leads away from it
  animator.Play("Spin", false);
  Run(3);
  CHECK(panel.story == "mAmAmm");
}

TEST_CASE_FIXTURE(World, "a template takes a stock animation and names its own triggers and calls") {
  Problems problems;
  const auto stored = Template::Read(R"({
    "RectTransform": {},
    "TestGauge": {},
    "Animator": {"controller": "window", "like": {"StartForOne": "Open"}, "calls": {"StartForOne": "Appeared"}}
  })",
                                     "Window", problems);
  CHECK(problems.empty());
  SceneObject& window = Instantiate(*stored);
  window.Find<Animator>()->SetTrigger("StartForOne");
  Frame();
  Frame(0.06f);
  // The template names no CanvasGroup; fading the alpha adds one.
  const auto group = window.Find<CanvasGroup>();
  REQUIRE(group);
  CHECK(group->Alpha() > 0);
  CHECK(group->Alpha() < 1);
  // 0.26 seconds in all are still short of the end of the state, 0.36 are past it.
  Run(0.2f);
  CHECK(window.Find<TestGauge>()->story.empty());
  Run(0.1f);
  CHECK(window.Find<TestGauge>()->story == "A");
  CHECK(group->Alpha() == 1);
  CHECK(window.LocalScale().x == 1);
}

// In "scale 1 > in 2" the word after ">" is taken as the goal, and "in" is no number. Five numbers
// are one too many, and a switch needs a complete condition.
TEST_CASE("lines that say nothing are refused") {
  ClipMove move;
  for (const char* line :
       {"", "scale", "scale big", "scale 1 in", "scale 1 > in 2", "scale 1 OutBock", "scale 1,2,3,4,5"}) {
    CAPTURE(line);
    CHECK_FALSE(move.Unspell(line));
  }
  ClipCall call;
  CHECK_FALSE(call.Unspell("Open in 3"));
  AnimationSwitch way;
  for (const char* line : {"A > B", "A > B when", "A > B when x >", "A B when x", "A > B when x y"}) {
    CAPTURE(line);
    CHECK_FALSE(way.Unspell(line));
  }
}

// Reads the files just for their problems, so a misspelt line shows here and not first when it is
// played.
TEST_CASE("the stock animations say nothing wrong") {
  for (const std::string& file : ContentNames("animations/")) {
    Problems problems;
    AnimationController::Read(*ReadContent(file), file, problems);
    for (const std::string& problem : problems) FAIL_CHECK(problem);
  }
}
