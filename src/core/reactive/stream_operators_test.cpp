/*
 * Follows streams to their end: by another stream, by a component being disabled or destroyed, by
 * an operation or a task finishing. Handlers append words to a string, so the checks cover order
 * as well as content. The last cases cover the program's return and changes of a collection,
 * gathered by frame.
 */
#include "core/reactive/stream_operators.h"

#include "core/reactive/uni_rx_assistant.h"
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/scenes/application.h"

using namespace platform;
using namespace Vestra;

namespace {
struct View final : Component {};
}  // namespace

TEST_CASE_FIXTURE(World, "a subscription ends, with completion, when another stream or a component does") {
  Subject<int> source, until;
  std::string told;
  const auto next = [&](int value) { told += std::to_string(value); };
  const auto end = [&] { told += "end "; };

  ObservableExt::SubscribeUntil(source.Values(), until.Values(), next, end);
  source.Send(1);
  until.Complete();
  source.Send(2);
  CHECK(std::exchange(told, {}) == "1end ");

  SceneObject& object = SceneObject::Make();
  const Ref<View> view = object.Add<View>();
  ObservableUnityExt::SubscribeUntilDisable(source.Values(), view, next, end);
  const Ptr<Tie> left = ObservableUnityExt::SubscribeUntilDestroy(source.Values(), view, next, end);
  ObservableUnityExt::SubscribeUntilDestroy(source.Values(), view, next, end);
  source.Send(1);
  left->Cut();
  object.SetActive(false);
  // Three subscriptions hear the 1. The one that was cut says nothing more, and disabling the
  // object completes only the first.
  CHECK(std::exchange(told, {}) == "111end ");
  object.SetActive(true);
  source.Send(2);
  object.DestroyNow();
  source.Send(3);
  // Only the subscription that waits for destruction is left: it hears 2, completes with the
  // object, and misses 3.
  CHECK(std::exchange(told, {}) == "2end ");
  ObservableUnityExt::SubscribeUntilDestroy(source.Values(), view, next, end);
  ObservableUnityExt::SubscribeUntilDisable(source.Values(), view, next, end);
  // The view is already gone, so both complete at once without a value.
  CHECK(std::exchange(told, {}) == "end end ");

  // One that is prepared before it is shown listens until it is hidden again.
  SceneObject& hidden = SceneObject::Make();
  hidden.SetActive(false);
  ObservableUnityExt::SubscribeUntilDisable(source.Values(), hidden.Add<View>(), next, end);
  ObservableUnityExt::SubscribeUntilDestroy(source.Values(), hidden, next, end);
  source.Send(4);
  hidden.SetActive(true);
  hidden.SetActive(false);
  source.Send(5);
  hidden.DestroyNow();
  // Both hear 4, as being hidden from the start doesn't end the first one. Hiding the object after
  // it was shown does; the second goes on to hear 5 and completes when the object is destroyed.
  CHECK(told == "44end 5end ");
}

TEST_CASE_FIXTURE(World, "clicks, operations and tasks as streams") {
  int clicks = 0;
  ObservableHelper::EveryClick().Subscribe(Process(), [&] { ++clicks; });
  InputQueue::PressMouse({1, 1});
  InputQueue::ReleaseMouse({1, 1});
  // Clicks are looked for once a frame, so frames have to pass before the release is seen.
  Run(0.1f);
  CHECK(clicks == 1);

  struct Operation final : Counted {
    bool IsDone() const { return done; }
    bool done = false;
  };
  Ptr<Operation> started;
  std::string told;
  const auto end = [&] { told += "end "; };
  const auto loads = ObservableHelper::FromAsyncOperation([&] { return started = New<Operation>(); });
  loads.Subscribe(Process(), [&](const Ptr<Operation>&) { told += "loaded "; }, end);
  // The starter runs again for the next subscriber and overwrites `started`, so the first
  // operation is kept here.
  const Ptr<Operation> first = started;
  loads.Subscribe(Process(), [&] { told += "never "; })->Cut();
  Frame();
  CHECK(told == "");
  // The second operation finishes too, but its subscription was cut, so "never" must not appear.
  first->done = started->done = true;
  Frame();
  CHECK(std::exchange(told, {}) == "loaded end ");

  struct Wait {
    static Task<> Long() { co_await Seconds(0.1f); }
    static Task<> Wrong() {
      co_await NextFrame();
      Raise("wrong");
    }
  };
  ObservableHelper::FromYieldInstruction(&Wait::Long).Subscribe(Process(), [&] { told += "done "; }, end);
  ObservableHelper::FromYieldInstruction(&Wait::Wrong)
      .Subscribe(Process(), [] {}, nullptr, [&] { told += "failed "; });
  CHECK(told == "");
  Run(0.2f);
  // The failing task was started second but raises after one frame, while the other waits 0.1
  // seconds, so "failed" comes first. Its own "done" is told before the completion.
  CHECK(told == "failed done end ");
}

TEST_CASE_FIXTURE(World, "the program comes back once, however the device tells it") {
  const Ref<View> view = SceneObject::Make().Add<View>();
  int resumes = 0;
  ObservableExt::OnResumeAsObservable(*view).Subscribe(view, [&] { ++resumes; });
  Application::Pause(true);
  Application::Focus(false);
  Application::Focus(true);
  Application::Pause(false);
  // Focus(true) already counted as the return, so Pause(false) adds nothing.
  CHECK(resumes == 1);
  Application::Focus(false);
  Application::Focus(true);
  CHECK(resumes == 2);
}

TEST_CASE_FIXTURE(World, "a collection that changes speaks once a frame") {
  ReactiveList<int> list;
  int changes = 0, withPresent = 0;
  UniRxAssistant::ObserveChange(list).Subscribe(Process(), [&] { ++changes; });
  UniRxAssistant::ObserveChange(list, true).Subscribe(Process(), [&] { ++withPresent; });
  Frame();
  CHECK(changes == 0);
  // The flag asks for one call about the present state; without it the first frame passes in
  // silence.
  CHECK(withPresent == 1);
  for (int i = 0; i < 3; ++i) list.Add(i);
  CHECK(changes == 0);
  Frame();
  Frame();
  // Three additions within one frame make one call, and the second frame, without a change, adds
  // none.
  CHECK(changes == 1);
  list.RemoveAt(0);
  Frame();
  CHECK(changes == 2);
}
