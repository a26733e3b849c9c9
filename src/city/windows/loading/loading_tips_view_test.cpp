/*
 * Runs the tips view in a test world, built from a small template, and reads its line after time
 * has passed or a download text was sent. The cases cover tips that follow each other, keys that
 * must have a text, and the order a new player sees.
 */
#include "city/windows/loading/loading_tips_view.h"

#include <set>

#include "city/profile/profile_controller.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"

using namespace platform;
using namespace Ostrel;

namespace {

struct Screen : World {
  Subject<std::string> downloadText;
  Ref<Text> line;

  void Show(LoaderType type) {
    Problems problems;
    const auto view = Template::Read(
        R"({"RectTransform": {}, "Text": {}, "LocalizationComponent": {}, "LoadingTipsView": {"tipTextFiled": ""}})",
        "Tips", problems);
    REQUIRE(problems.empty());
    SceneObject& object = Instantiate(*view);
    line = object.Find<Text>();
    object.Find<LoadingTipsView>()->Init(type, downloadText);
  }
  std::string Next() {
    // Slightly longer than the 4 seconds a tip stays, so that the next one is up.
    Run(4.1f);
    return line->GetText();
  }
};

}  // namespace

TEST_CASE_FIXTURE(Screen, "tips follow each other and never repeat at once") {
  Show(LoaderType::ToFriend);
  std::string last;
  for (int i = 0; i < 30; ++i) {
    const std::string tip = Next();
    CHECK(tip != last);
    last = tip;
  }
  Run(0.5f);
  const std::string before = line->GetText();
  downloadText.Send("half of it");
  Frame();
  // Only a frame lies between the two readings, so the message brings the new tip, not the time.
  CHECK(line->GetText() != before);
}

TEST_CASE_FIXTURE(Screen, "every tip has its text") {
  SUBCASE("on the way to a friend") { Show(LoaderType::ToFriend); }
  SUBCASE("on the way home") { Show(LoaderType::Home); }
  // Tips are drawn at random; 500 draws make it all but certain that each one comes up.
  for (int i = 0; i < 500; ++i) {
    REQUIRE_MESSAGE(!line->GetText().starts_with('#'), line->GetText());
    downloadText.Send("more");
    Frame();
  }
}

TEST_CASE_FIXTURE(Screen, "a new player is told what comes first") {
  // The profile has to be there before the first tip ends, when the view asks for it.
  SceneObject::Make("Profile").Add<ProfileController>().IsNewPlayer = true;
  Show(LoaderType::LoadGame);
  const std::string first = Next();
  CHECK(first == Localization::Loc("#MOBILE_LOADING_SCREEN_FIRST_LAUNCH_1"));
  // The three tips take 15 seconds together; the last one then stays, as the task has ended.
  Run(20);
  CHECK(line->GetText() == Localization::Loc("#MOBILE_LOADING_SCREEN_FIRST_LAUNCH_3"));
}
