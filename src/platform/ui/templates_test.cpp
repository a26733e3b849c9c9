/*
 * Opens templates and plain screens in a running World and checks that they read without problems,
 * that their buttons find their operations, that buttons in rows are not squeezed, and that
 * animations end and find somebody to call. OpenAndClose holds the checks that two sweeping tests
 * share, one over the files on disk and one over the described classes. The classes declared here
 * are subjects for plain screens. The remaining tests cover words made from names, two unwanted
 * glyphs, and typing into a form.
 */
#include <algorithm>
#include <filesystem>

#include "platform/files/files.h"
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"
#include "platform/ui/layout/recycling_list.h"
#include "platform/ui/screens/plain_screen.h"
#include "platform/ui/screens/preview.h"

using namespace platform;

namespace {

// A button whose operation nobody has is dead.
void CheckCalls(const SceneObject& root) {
  // Hidden buttons count too, since they may be shown later.
  for (const Ref<Button>& button : root.FindAllBelow<Button>(Inactive::Include)) {
    for (const TemplateCall& call : button->Calls()) {
      std::string text;
      call.Spell(text);
      CHECK_MESSAGE(call.IsKnownFrom(button->Object()), button->Object().PathText(), " calls ", text);
    }
  }
}

// A row makes a button as wide as its words, however short they are, unless it asks for more.
void CheckWidths(const SceneObject& shown) {
  for (const Ref<Button>& button : shown.FindAllBelow<Button>()) {
    const SceneObject& object = button->Object();
    const auto words = object.Find<Text>();
    // Judges only a button that carries its words itself and stands directly in a LineGroup.
    if (!words || !object.Parent() || !object.Parent()->Find<LineGroup>()) continue;
    const float width = RectTransform::In(object)->Width();
    // Being narrow is not enough: at 150 wide with words that wish for 110 a button passes, at 110
    // it fails.
    const bool isSqueezed = width < 200 && width == words->Wish(Axis::Horizontal).preferred;
    CHECK_MESSAGE(!isSqueezed, object.PathText(), " is squeezed to \"", words->GetText(), "\"");
  }
}

// The test looks at these fields through the cell of the popup, so a plain screen has to write the
// inside of a cell as well.
class GuestCell : public ListCell {
 public:
  static void Describe(Description<GuestCell>);
  Ref<Image> Img_Photo;
  Ref<Text> Text_Name, Text_Help, Text_More;
  Ref<Button> Btn_Thank;
};
DESCRIBE(GuestCell) {
  BASE(ListCell);
  FIELDS(Img_Photo, Text_Name, Text_Help, Text_More, Btn_Thank);
}

// The path "UI/View/View - FlowerOrder" leads here by the name of the class, so renaming it breaks
// that test. It mixes single widgets, a list with its cell, a vector and two operations.
class FlowerOrderPopup : public Component {
 public:
  static void Describe(Description<FlowerOrderPopup>);
  void Share() { ++shared; }
  void OnClose() { ++closed; }
  int shared = 0, closed = 0;
  Ref<Text> Text_Title, Text_Description, Text_Reward;
  Ref<Image> Img_Plant;
  Ref<Slider> _progress;
  Ref<Toggle> _remindMe;
  Ref<InputField> note;
  Ref<RecyclingList> Helpers;
  Ref<GuestCell> cell;
  Ref<Button> Btn_Skip, Btn_Deliver;
  std::vector<Ref<Text>> names;
};
DESCRIBE(FlowerOrderPopup) {
  BASE(Component);
  FIELDS(Text_Title, Text_Description, Text_Reward, Img_Plant, _progress, _remindMe, note, Helpers, cell,
         Btn_Skip, Btn_Deliver, names);
  OPERATIONS(Share, OnClose);
}

// As the windows of the city are: animations call them when they are done.
class HookWindow : public Component {
 public:
  static void Describe(Description<HookWindow>);
  void OnAppeared() { told += "appeared "; }
  void OnCloseAnimationEvent() { told += "gone"; }
  // Collects the calls in order; the space after "appeared" belongs to the text that the test
  // expects.
  std::string told;
};
DESCRIBE(HookWindow) {
  BASE(Component);
  OPERATIONS(OnAppeared, OnCloseAnimationEvent);
}

}  // namespace

namespace {

// Looks at this object alone and, unlike a TemplateCall, does not climb to its parents.
bool HasOperation(const SceneObject& object, std::string_view name) {
  return std::ranges::any_of(object.Components(), [name](const Ptr<Component>& component) {
    return ClassOf(*component)->FindOperation(name) != nullptr;
  });
}

// The game waits for these calls: every state must come to its end, and find somebody to take its call.
void WaitForHooks(World& world, const SceneObject& shown) {
  for (const Ref<Animator>& animator : shown.FindAllBelow<Animator>()) {
    // An animator played earlier in this loop may have destroyed this one.
    if (!animator || !animator->HasObject()) continue;
    // Walks a copy, because playing a state can destroy the animator together with its own map.
    for (const auto& [state, operation] : std::map(animator->Calls())) {
      CAPTURE(state);
      CHECK_MESSAGE(HasOperation(animator->Object(), operation), animator->LogName(), " calls ", operation);
      const float seconds = animator->LengthOf(state);
      CHECK(seconds > 0);
      animator->Play(state);
      // A tenth of a second more than the state lasts, so that its end is passed.
      world.Run(seconds + .1f);
      if (!animator || !animator->HasObject()) break;  // its last state has ended it
    }
  }
}

bool AnyTemplateSays(std::string_view words) {
  // Read once and kept, since the sweep over the classes asks again and again. The search is in
  // the raw text, so quotes and spaces must match as they are written in the files.
  static const std::string all = [] {
    std::string texts;
    for (const std::string& name : ContentNames("templates/")) texts += ReadContent(name).value_or("");
    return texts;
  }();
  return all.contains(words);
}

// Whether another template begins with it. Its buttons may call what only that one has.
bool IsBuiltUpon(std::string_view path) { return AnyTemplateSays(Format(R"("use": "{}")", path)); }

// An Error while making the object only means that the class is left out of the sweep.
bool CanBeMade(const Class& described) try {
  return static_cast<bool>(described.Make());
} catch (const Error&) {
  return false;
}

// Needs a template that was read. The reference is tested again before each check, because a
// screen may destroy itself while the world runs.
void OpenAndClose(World& world, const Template& read) {
  if (!IsBuiltUpon(read.Name())) CheckCalls(read.Root());
  SceneObject& root = SceneObject::Make("Canvas");
  root.Add<RectTransform>();
  root.Add<Canvas>();
  const Ref<SceneObject> shown = Instantiate(read, &root);
  shown->SetActive(true);
  world.Run(.1f);
  if (shown) CheckWidths(*shown);
  if (shown) WaitForHooks(world, *shown);
  // Clears away the canvas with all that is left on it before the next template is opened.
  root.DestroyNow();
  world.TakeErrors();  // many miss the services of a running game, and say so
}

}  // namespace

TEST_CASE_FIXTURE(World, "every template can be read and opened, and its animations tell their end") {
  Canvas::SetScreen({1080, 1920});
  const std::filesystem::path folder = "content/templates";
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".json") continue;
    // "content/templates/UI/Shop.json" becomes "UI/Shop", with forward slashes on every system.
    const std::string path = entry.path().lexically_relative(folder).replace_extension().generic_string();
    CAPTURE(path);
    Problems problems;
    const Ptr<Template> read = Template::Read(ReadFile(entry.path().string()), path, problems);
    CHECK(problems == Problems());
    OpenAndClose(*this, *read);
  }
}

TEST_CASE_FIXTURE(World, "every screen without a template gets a plain one, which opens and closes") {
  Canvas::SetScreen({1080, 1920});
  for (const Class* described : AllClasses()) {
    const std::string name(described->Name());
    const bool isScreen = std::ranges::any_of(std::vector{"Popup", "Window", "View", "Panel", "Cell"},
                                              [&](std::string_view kind) { return name.ends_with(kind); });
    if (!isScreen || !described->Is(Description<Component>::Table())) continue;
    // Leaves out a class that stands as a key in some template, and one that cannot be made here.
    if (AnyTemplateSays(name + "\":") || !CanBeMade(*described)) continue;
    CAPTURE(name);
    Problems problems;
    const Ptr<Template> read = Template::Read(WritePlainScreen(*described, name), name, problems);
    CHECK(problems == Problems());
    OpenAndClose(*this, *read);
  }
}

TEST_CASE_FIXTURE(World, "a plain screen gives every field its widget and every operation a button") {
  Canvas::SetScreen({1080, 1920});
  const Ref<SceneObject> shown = ShowTemplate("UI/View/View - FlowerOrder");
  REQUIRE(shown);
  Run(0.5f);
  const Ref<FlowerOrderPopup> order = shown->Find<FlowerOrderPopup>();
  REQUIRE(order);
  // The title comes from the name of the class, without its "Popup".
  CHECK(order->Text_Title->GetText() == "Flower order");
  CHECK((order->Text_Description && order->Text_Reward && order->Img_Plant && order->_progress &&
         order->_remindMe));
  // A vector of texts is given three of them.
  CHECK((order->note && order->Helpers && order->Btn_Skip && order->names.size() == 3));
  CHECK((order->cell->Text_Help && order->cell->Text_More && order->cell->Btn_Thank));
  // The cell is a pattern for rows and must not be seen itself.
  CHECK_FALSE(order->cell->Object().IsActive());

  // Presses at the middle of the rectangle instead of calling Click, so a button that is covered
  // or misplaced fails the test.
  const auto tap = [](SceneObject& object) {
    const auto corners = RectTransform::In(object)->WorldCorners();
    const Vector2 middle = ((corners.bottomLeft + corners.topRight) / 2).XY();
    EventSystem::Press(0, middle);
    EventSystem::Release(0, middle);
  };
  tap(*shown->FindChild("Panel/Content/Buttons/Share"));
  tap(*shown->FindChild("Panel/Close"));
  CHECK(order->shared == 1);
  CHECK(order->closed == 1);
  // The selection is held by the EventSystem and not by the screen, so it is emptied here.
  EventSystem::Select({});
}

TEST_CASE_FIXTURE(World, "plain windows open and close with an animation that tells its end") {
  Canvas::SetScreen({1080, 1920});
  const Ref<SceneObject> shown = ShowTemplate("Prefabs/UI/Windows/Hook");
  REQUIRE(shown);
  for (const char* trigger : {"Open", "Close"}) {
    shown->Find<Animator>()->SetTrigger(trigger);
    // Opening gets its 0.6 seconds before closing is triggered, so the order of the two calls is
    // checked as well.
    Run(0.6f);
  }
  CHECK(shown->Find<HookWindow>()->told == "appeared gone");
}

TEST_CASE("no calendar shows July 17 all the year round, as two of the glyphs do") {
  for (const char* folder : {"templates/", "pictures/"}) {
    for (const std::string& name : ContentNames(folder)) {
      const std::string text = ReadContent(name).value_or("");
      CHECK_MESSAGE(!(text.contains("📅") || text.contains("📆")), name);
    }
  }
}

TEST_CASE("names as words") {
  CHECK(WordsOf("Btn_BuyOffer") == "Buy offer");
  CHECK(WordsOf("_remindMe") == "Remind me");
  CHECK(WordsOf("OnInfoButtonClicked") == "Info");
  CHECK(WordsOf("textTimer2") == "Timer 2");
  // A name that is nothing but the kind of a widget keeps it, or no word would be left.
  CHECK(WordsOf("Button") == "Button");
}

TEST_CASE_FIXTURE(World, "a form is written field by field, and a name grows no longer than it may") {
  // Has to exist before Template::Load asks for "Form". Only the first field limits its letters.
  const GivenContent form("templates/Form.json", R"({
    "RectTransform": {}, "Canvas": {},
    "/Name": {"use": "Stock/Input", "InputField": {"mostLetters": 3}},
    "/City": {"use": "Stock/Input"}
  })");
  SceneObject& shown = Instantiate(*Template::Load("Form"));
  InputField &name = *shown.FindChild("Name")->Find<InputField>(),
             &city = *shown.FindChild("City")->Find<InputField>();
  const auto strikes = [this](Keystroke stroke) {
    InputQueue::Type(std::move(stroke));
    Run(0.1f);
  };
  name.Focus();
  strikes({EditKey::Text, "Änne"});
  // The limit counts letters, not bytes: "Ä" takes two bytes in UTF-8, so three bytes would end at
  // "Än".
  CHECK(name.GetText() == "Änn");
  strikes({EditKey::Next});
  strikes({EditKey::Text, "Oakham"});
  CHECK(city.GetText() == "Oakham");
  // Next on the last field leads round to the first.
  strikes({EditKey::Next});
  strikes({EditKey::Backspace});
  strikes({EditKey::Text, "a"});
  // Backspace leaves "Än" and makes room for one more letter, which shows that typing goes on at
  // the end of the old text.
  CHECK(name.GetText() == "Äna");
}
