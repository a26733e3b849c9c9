/*
 * Plays presses of a given length on the hold buttons, and clicks on a button with states, then
 * compares what the listeners recorded. Held makes an object with one button of type T, and its
 * cases collect the events as characters in told.
 */
#include "core/widgets/hold_buttons.h"
#include "core/widgets/button_common.h"
#include "platform/content/content.h"
#include "platform/loop/frame.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

using namespace platform;
using namespace Vestra;

namespace {

// A finger on the object.
template <class T>
struct Held : World {
  SceneObject& object = SceneObject::Make();
  T& button = object.Add<T>();
  std::string told;

  // The handlers are not public in the button classes, so the call goes through the interface.
  void Press() { static_cast<IPointerDown&>(static_cast<HoldButton&>(button)).OnPointerDown({}); }
  void Release() { static_cast<IPointerUp&>(static_cast<HoldButton&>(button)).OnPointerUp({}); }
  void Hold(float seconds) {
    Press();
    Run(seconds);
    Release();
  }
};

}  // namespace

TEST_CASE_FIXTURE(Held<ButtonDelayedButton>, "a delayed button acts once after a moment") {
  button.DoWhenPressed.Add(button, [this] { told += "x"; });
  // Time stands still for the game, yet the hold must go on, as it waits by unscaled time. The
  // first press of 0.17 s stays below the delay of 0.2 s.
  SetTimeScale(0);
  Hold(0.17f);
  CHECK(told.empty());
  Hold(1);
  SetTimeScale(1);
  CHECK(told == "x");
  Press();
  // Disabling ends the hold before its delay is over, so no second x comes.
  object.SetActive(false);
  Run(1);
  CHECK(told == "x");
}

TEST_CASE_FIXTURE(Held<PressedButton>, "a pressed button acts at once and again") {
  button.DoWhilePressed.Add(button, [this] { told += "x"; });
  Hold(0.05f);
  Run(0.1f);
  // The first repeat is due at 0.5 s, so this press acts only once, like the short one before it.
  Hold(0.45f);
  CHECK(told == "xx");
  // Acts at the press, at 0.5 s and at 0.8 s, which adds three.
  Hold(0.85f);
  CHECK(told == "xxxxx");
  Run(1);
  CHECK(told.size() == 5);

  // What it does may switch it off.
  button.DoWhilePressed.Add(button, [this] { object.SetActive(false); });
  // The first listener adds the sixth x, then the second switches the object off during the press
  // itself. No repeat may be left running.
  Press();
  Run(1);
  CHECK(told.size() == 6);
}

TEST_CASE_FIXTURE(Held<PressingButton>, "a pressing button tells the beginning and the end") {
  button.DoWhenPressed.Add(button, [this](bool pressed) { told += pressed ? "+" : "-"; });
  // Too short for a plus, but the release is told all the same.
  Hold(0.1f);
  CHECK(told == "-");
  Hold(0.5f);
  CHECK(told == "-+-");
  Press();
  Run(0.5f);
  // Disabling releases the button without a pointer up, so no minus follows.
  object.SetActive(false);
  CHECK(told == "-+-+");
}

TEST_CASE_FIXTURE(World, "a grey button ignores clicks") {
  Problems problems;
  const Ptr<Template> file = Template::Read(R"({
    "Button": {}, "Image": {"look": "cream"},
    "ButtonCommon": {"buttonImage": "", "buttonText": "Label",
                     "buttonStateOptions": [{"state": "Green", "key": "Text_OK"}, {"state": "Gray"}]},
    "/Label": {"Text": {}}
  })",
                                            "button", problems);
  CHECK(problems.empty());
  SceneObject& object = Instantiate(*file);
  ButtonCommon& common = *object.Find<ButtonCommon>();
  int clicks = 0;
  common.AddListener(common, [&] { ++clicks; });
  const auto clicksIn = [&](ButtonCommon::State state) {
    common.SetState(state);
    object.Find<Button>()->Click();
    return clicks;
  };
  CHECK(clicksIn(ButtonCommon::State::Gray) == 0);
  CHECK(object.Find<Image>()->GetLook() == "mist");
  CHECK(clicksIn(ButtonCommon::State::Green) == 1);
  CHECK(object.FindBelow<Text>()->GetText() == "OK");
  // Red has no option here, yet its clicks count.
  CHECK(clicksIn(ButtonCommon::State::Red) == 2);
  CHECK(object.Find<Image>()->GetLook() == "leaf");  // it has no look for red
}
