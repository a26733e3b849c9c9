/*
 * Leads a program through start, pause, focus and end, and compares the order of calls. Callbacks,
 * hooks and handlers append a word each to one string, which is emptied after each check.
 */
#include "platform/scenes/application.h"

#include "platform/content/content.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"
#include "platform/object/errors.h"

using namespace platform;

namespace {

std::string calls;

struct Listening : Component {
  void OnPause(bool paused) override { calls += paused ? "pause " : "resume "; }
  // Raises on purpose: the error must end up in the log and not come out of Focus.
  void OnFocus(bool) override { Raise("deaf"); }
  void OnQuit() override { calls += "quit "; }
  void OnDestroy() override { calls += "destroy "; }
};

}  // namespace

TEST_CASE_FIXTURE(World, "application: the start, the background and the end") {
  calls.clear();
  const GivenContent first("scenes/First.json", R"({"/Root": {}})");
  // The hooks are listed in reverse, so the expected order can only come from their moments.
  Application::Start("First",
                     {{Application::Moment::AfterFirstScene, [] { calls += Scenes::Active().Name() + " "; }},
                      {Application::Moment::BeforeFirstScene, [] { calls += "before "; }},
                      {Application::Moment::Earliest, [] { calls += "earliest "; }}});
  Frame();
  CHECK(std::exchange(calls, {}) == "earliest before First ");

  SceneObject::Make().Add<Listening>();
  // Switched off, so it hears neither pause nor quit, but it did wake and therefore still gets
  // OnDestroy.
  SceneObject::Make().Add<Listening>().SetEnabled(false);
  const Ptr<Counted> listener = New<SceneObject>("");
  Application::OnPause().Add(listener, [](bool paused) {
    calls += paused ? "paused " : "resumed ";
    Preferences().Set("left", 1);
  });
  Application::Pause(true);
  CHECK(Application::IsPaused());
  // Opens the same path anew. The handler set the value during Pause, so it is found only if
  // writing came after the handlers.
  CHECK(KeyValueFile(Preferences().Path()).Has("left"));  // the system may stop the program now
  Application::Pause(false);
  Application::Focus(true);
  CHECK(std::exchange(calls, {}) == "pause paused resume resumed ");
  // One error and not two, as the disabled component is not asked.
  CHECK(TakeErrors() == std::vector<std::string>{"deaf"});

  Application::Quit();
  CHECK(Application::IsQuitting());
  Application::End();
  // One quit from the enabled component, a destroy from both.
  CHECK(calls == "quit destroy destroy ");
}
