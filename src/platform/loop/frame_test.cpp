/*
 * Runs whole frames and compares what was noted or logged on the way with the expected order.
 * Teller writes its callbacks into the shared story, Clumsy raises in its own, and the tests read
 * the story and the logged errors after Frame returns. Together they pin the order of phases and
 * the rule that an error stays with the callback that raised it.
 */
#include "platform/loop/frame.h"

#include <string>
#include <thread>

#include "platform/loop/task.h"
#include "platform/loop/world.h"
#include "platform/stream/timing.h"

using namespace platform;

namespace {

std::string story;

class Teller final : public Component {
  void OnStart() override { story += "start "; }
  void OnFixedStep() override { story += "fixed "; }
  void OnUpdate() override { story += "update "; }
  void OnLateUpdate() override { story += "late "; }
  void OnDisable() override { story += "disable "; }
};

// Raises in every callback.
class Clumsy final : public Component {
 public:
  // Raises only after a wait, so the error comes up in a step resumed by the frame, not in the
  // call.
  Task<> Walk() {
    co_await NextFrame();
    Raise("task");
  }

 private:
  void OnInjected() override { Raise("injected"); }
  void OnWake() override { Raise("wake"); }
  void OnEnable() override { Raise("enable"); }
  void OnStart() override { Raise("start"); }
  void OnFixedStep() override { Raise("fixed"); }
  void OnUpdate() override { Raise("update"); }
  void OnLateUpdate() override { Raise("late"); }
  void OnDisable() override { Raise("disable"); }
  void OnDestroy() override { Raise("destroy"); }
  void OnParentChange(Keep) override { Raise("parent"); }
  void OnChildrenChange() override { Raise("children"); }
};

}  // namespace

TEST_CASE_FIXTURE(World, "components take part in the frame, and go at its end") {
  story.clear();
  auto& object = SceneObject::Make();
  auto& teller = object.Add<Teller>();
  Frame(fixedStep);
  CHECK(story == "start fixed update late ");
  story.clear();
  // Destroy only marks the object here: its components still get the whole frame, and OnDisable
  // comes after the waits for the end of the frame.
  object.Destroy();
  AtEndOfFrame(teller, [] { story += "end "; });
  Frame(fixedStep);
  CHECK(story == "fixed update late end disable ");
}

TEST_CASE_FIXTURE(World, "who listens to the log hears of other threads on the main one") {
  struct Heard final : Counted {
    explicit Heard(std::string text) : text(std::move(text)) {}
    const std::string text;
  };
  // Static, because the listener captures nothing and must still reach it.
  static std::vector<Ptr<Heard>> heard;
  const LogListener listener = [](void*, const LogLine& line) { heard.push_back(New<Heard>(line.text)); };
  AddLogListener(listener, nullptr);
  std::thread([] { Log("from afar"); }).join();
  CHECK(heard.empty());
  Frame();
  RemoveLogListener(listener, nullptr);
  REQUIRE(heard.size() == 1);
  CHECK(heard[0]->text == "from afar");
  heard.clear();
}

TEST_CASE_FIXTURE(World, "an error anywhere in a frame is logged with its stack and stops nothing else") {
  story.clear();
  const LogListener listener = [](void*, const LogLine& line) {
    CHECK_MESSAGE(line.stack.contains("platform::Raise"), line.text, " has the stack ", line.stack);
  };
  AddLogListener(listener, nullptr);
  auto& object = SceneObject::Make();
  auto& clumsy = object.Add<Clumsy>();
  // Added after Clumsy to the same object, so its story shows whether an error keeps the next
  // component from its turn.
  object.Add<Teller>();
  SceneObject::Make("child", &object);
  object.SetParent(&SceneObject::Make(), Keep::Local);
  PostToMainThread([] { Raise("posted"); });
  During(Phase::Input).Add(clumsy, [] { Raise("handler"); });
  clumsy.Walk().OwnedBy(&clumsy);
  InNextFrame(clumsy, [] { Raise("next frame"); });
  After(0.01f).Subscribe(clumsy, [] { Raise("timer"); });
  EveryFrame(Phase::Draw).Filter([](Nothing) -> bool { Raise("stream"); }).Subscribe(clumsy, [] {});
  AtEndOfFrame(clumsy, [] { Raise("end"); });
  object.Destroy();
  Frame(fixedStep);
  RemoveLogListener(listener, nullptr);

  CHECK(story == "start fixed update late disable ");
  // The first five are raised while the object is built and moved, before the frame. The timer of
  // 0.01 s is due within the single step of 0.02 s.
  CHECK(TakeErrors() == std::vector<std::string>{"injected", "wake", "enable", "children", "parent", "posted",
                                                 "handler", "start", "fixed", "update", "task", "next frame",
                                                 "timer", "late", "stream", "end", "disable", "destroy"});
}
