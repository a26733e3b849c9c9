/*
 * Reads a text into steps and plays them one after the other as coroutines. The whole text is read
 * before the first step runs, so a wrong line raises before anything has been played. Each step
 * then goes one of two ways by its Hand: into InputQueue, or through RealMouse to the window
 * system. Places in the text count from the upper left and are turned over with the screen height;
 * those found from an object's path are used as they come, without the height.
 */
#include "platform/input/input_script.h"

#include <algorithm>
#include <cctype>
#include <optional>
#include <sstream>
#include <vector>

#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/input/real_mouse.h"
#include "platform/loop/frame.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "platform/text/texts.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/event_system.h"

namespace platform {

namespace {

constexpr float kTap = 0.05f, kMove = 0.4f;  // seconds

struct Step {
  std::string verb, text;
  std::vector<float> numbers;

  // The numbers that may be left out come last, so a missing one lies past the end: "hold 5 5" has
  // two, and At(2, kTap) gives 0.05.
  float At(std::size_t i, float otherwise) const { return i < numbers.size() ? numbers[i] : otherwise; }
};

struct Verb {
  std::string_view name;
  std::size_t least, most;  // numbers that follow
};
// "type" is not listed, since ReadStep returns before the lookup for it, as it does for a tap with
// a path.
constexpr Verb kVerbs[] = {{"wait", 1, 1}, {"tap", 2, 2},     {"hold", 2, 3},
                           {"drag", 4, 5}, {"pinch", 4, 5},   {"wheel", 1, 1},
                           {"back", 0, 0}, {"confirm", 0, 0}, {"quit", 0, 0}};

Step ReadStep(const std::string& line, int number) {
  std::istringstream words(line);
  const std::string_view quoted =
      std::string_view(line).substr(0, 80);  // a file of another kind may be one line
  Step step;
  words >> step.verb;
  // A digit decides between a place and a path. A bare "tap" counts as named, too, and then raises
  // for its empty text.
  const bool isNamed = step.verb == "tap" && !std::isdigit((words >> std::ws).peek());
  if (step.verb == "type" || isNamed) {
    std::getline(words >> std::ws, step.text);
    if (step.text.empty()) Raise("line {} of the input script lacks its text: {}", number, quoted);
    return step;
  }
  // Stops at the first word that is no number. In "drag here" that is before the end of the line,
  // which the test of eof below notices.
  for (float value; words >> value;) step.numbers.push_back(value);
  const auto verb = std::ranges::find(kVerbs, step.verb, &Verb::name);
  if (verb == std::end(kVerbs) || !words.eof() || step.numbers.size() < verb->least ||
      step.numbers.size() > verb->most) {
    Raise("line {} of the input script says nothing that a player can do: {}", number, quoted);
  }
  return step;
}

std::vector<Step> ReadSteps(const std::string& script) {
  constexpr int megabyte = 1 << 20;
  if (script.size() > megabyte) Raise("an input script has less than 1 MB");
  std::vector<Step> steps;
  std::istringstream lines(script);
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    // Empty lines and comments count as well, so that an error gives the number that an editor
    // shows.
    ++number;
    const std::string words(Trimmed(line));
    if (!words.empty() && !words.starts_with('#')) steps.push_back(ReadStep(words, number));
  }
  return steps;
}

// One finger for each way, all from their start to their end in the same time.
struct Way {
  Vector2 from, to;
};
// All fingers land together and lift together at their exact ends. The mouse plays only the first
// way, so a caller with more has to refuse it beforehand. The last wait gives the lift a frame to
// be told in before the next step begins.
Task<> MoveFingers(Hand hand, std::vector<Way> ways, float seconds) {
  constexpr long long kFirstFinger = 1000;
  if (hand == Hand::Mouse) co_return co_await RealMouse::Drag(ways[0].from, ways[0].to, seconds);
  for (std::size_t i = 0; i < ways.size(); ++i)
    InputQueue::Land(kFirstFinger + static_cast<long long>(i), ways[i].from);
  for (float passed = 0; passed < seconds;) {
    co_await NextFrame();
    passed += UnscaledFrameStep();
    for (std::size_t i = 0; i < ways.size(); ++i) {
      // A tap or a hold goes nowhere and so reports no movement.
      if (ways[i].from == ways[i].to) continue;
      InputQueue::Slide(kFirstFinger + static_cast<long long>(i),
                        Lerp(ways[i].from, ways[i].to, passed / seconds));
    }
  }
  for (std::size_t i = 0; i < ways.size(); ++i)
    InputQueue::Lift(kFirstFinger + static_cast<long long>(i), ways[i].to);
  co_await NextFrame();
}

// "Shop/Buy" begins with any active object of the first name.
std::vector<Ref<SceneObject>> FindByPath(std::string_view path) {
  const std::size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  std::vector<Ref<SceneObject>> found;
  // Goes on below a match, so that objects of the same name within each other are all found. An
  // inactive object shuts out everything below it.
  const auto search = [&](this const auto& self, SceneObject& object) -> void {
    if (!object.IsActive()) return;
    if (object.Name() == first) {
      // Only the first name is looked for at any depth. The rest goes to FindChild in one piece:
      // "Window/Buy" for "Shop/Window/Buy".
      const Ref<SceneObject> named = slash == path.npos ? object : object.FindChild(path.substr(slash + 1));
      if (named && named->IsActive()) found.push_back(named);
    }
    for (const Ptr<SceneObject>& child : object.Children()) self(*child);
  };
  for (const Ptr<Scene>& scene : Scenes::All()) {
    for (const Ptr<SceneObject>& root : scene->Roots()) search(*root);
  }
  return found;
}

Vector2 PlaceOnScreen(SceneObject& object) {
  if (const auto canvas = Canvas::Around(object)) {
    const auto corners = RectTransform::Of(object).WorldCorners();
    return canvas->ToScreen((corners.bottomLeft + corners.topRight) * 0.5f);
  }
  const auto camera = Camera::Main();
  if (!camera) Raise("{} is neither on a canvas nor in front of a camera", object.PathText());
  return camera->WorldToScreen(object.Position()).XY();
}

// Where a tap on it would arrive, or what keeps one away.
struct Aim {
  std::optional<Vector2> place;
  // Completes the sentence "it ..." in the error of TapObject. It is filled beside a place, too,
  // for an object that can be hit but keeps moving.
  std::string obstacle;
};
Aim AimAt(SceneObject& object) {
  const Vector2 place = PlaceOnScreen(object);
  if (Canvas::Around(object) && !EventSystem::IsOverUi(place)) return {{}, "would hit nothing"};
  if (const auto cover = EventSystem::InTheWayOf(object, place))
    return {{}, Format("would hit {}", cover->PathText())};
  return {place, "never stands still"};
}
// Of several objects with this path the first that can be hit is taken. If none can, the obstacle
// is that of the last one tried.
Aim AimAt(const std::string& path) {
  Aim aim{{}, "is not there"};
  for (const Ref<SceneObject>& object : FindByPath(path)) {
    aim = AimAt(*object);
    if (aim.place) break;
  }
  return aim;
}

// Windows take their time to open, and a server to answer: so it waits by the real clock, however fast the
// frames follow one another.
Task<> TapObject(Hand hand, std::string path) {
  constexpr double kPatience = 30;
  constexpr float kTrembling = 1.5f;  // pixels: buttons breathe
  constexpr int kFramesAtRest = 3;
  Aim aim;
  Vector2 last;
  const double until = RealTime() + kPatience;
  // Needs three frames in a row, each less than 1.5 pixels from the one before. An obstacle or a
  // larger step starts the count anew.
  for (int still = 0; still < kFramesAtRest;) {
    if (RealTime() > until) Raise("the input script's tap on {} failed: it {}", path, aim.obstacle);
    co_await NextFrame();
    aim = AimAt(path);
    still = aim.place && Distance(*aim.place, last) < kTrembling ? still + 1 : 0;
    last = aim.place.value_or(Vector2());
  }
  co_await MoveFingers(hand, {{last, last}}, kTap);
}

void UseKeys(Hand hand, const Step& step) {
  const bool isReal = hand == Hand::Mouse;
  if (step.verb == "wheel")
    isReal ? RealMouse::Turn(step.numbers[0]) : InputQueue::TurnWheel({0, step.numbers[0]});
  if (step.verb == "back") isReal ? RealMouse::PressKey("Escape") : InputQueue::PressBack();
  if (step.verb == "confirm") isReal ? RealMouse::PressKey("Return") : InputQueue::Type({EditKey::Confirm});
  if (step.verb == "type") isReal ? RealMouse::Type(step.text) : InputQueue::Type({EditKey::Text, step.text});
}

Task<> Do(Hand hand, Step step, float height) {
  // With a height of 100, "tap 10 20" arrives at (10, 80).
  const auto place = [&](std::size_t i) { return Vector2(step.numbers[i], height - step.numbers[i + 1]); };
  if (step.verb == "wait") co_await Seconds(step.numbers[0]);
  // Has to leave here: a named tap has no numbers, and place(0) below would read them.
  if (step.verb == "tap" && !step.text.empty()) co_return co_await TapObject(hand, step.text);
  if (step.verb == "tap" || step.verb == "hold")
    co_await MoveFingers(hand, {{place(0), place(0)}}, step.At(2, kTap));
  if (step.verb == "drag") co_await MoveFingers(hand, {{place(0), place(2)}}, step.At(4, kMove));
  if (step.verb == "pinch") {
    if (hand == Hand::Mouse) Raise("a mouse can't pinch: turn its wheel");
    // Each finger is half the distance from the middle: "pinch 50 50 20 40" starts at x 40 and 60
    // and ends at 30 and 70.
    const Vector2 middle = place(0), first{step.numbers[2] / 2, 0}, last{step.numbers[3] / 2, 0};
    co_await MoveFingers(hand, {{middle - first, middle - last}, {middle + first, middle + last}},
                         step.At(4, kMove));
  }
  if (step.verb == "quit") Application::Quit();
  UseKeys(hand, step);
}

}  // namespace

// Whether the objects named by taps exist is not looked at.
void CheckInput(const std::string& script) { ReadSteps(script); }

Task<> PlayInput(std::string script, float screenHeight, Hand hand) {
  for (const Step& step : ReadSteps(script)) co_await Do(hand, step, screenHeight);
}

}  // namespace platform
