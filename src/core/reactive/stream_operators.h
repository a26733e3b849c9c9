#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/triggers.h"
#include "platform/stream/timing.h"

// Most of what both games do with streams is in platform/stream. Here are the ends that depend on others.
namespace Vestra {

namespace ObservableExt {

// Ends, with completion, when `until` speaks or ends.
template <class T, class U, class F, class Completed = std::nullptr_t, class Failed = std::nullptr_t>
platform::Ptr<platform::Tie> SubscribeUntil(const platform::Stream<T>& source,
                                            const platform::Stream<U>& until, F next,
                                            Completed completed = {}, Failed failed = {}) {
  return source.Until(until).Subscribe(platform::Process(), std::move(next), std::move(completed),
                                       std::move(failed));
}

// The program has come back to the player.
platform::SignalStream OnResumeAsObservable(platform::Component& component);

}  // namespace ObservableExt

// Unlike a subscription that just belongs to the component, these tell the completion when it goes.
namespace ObservableUnityExt {
// Of a component or a scene object.
template <class T, class Target, class F, class Completed = std::nullptr_t, class Failed = std::nullptr_t>
platform::Ptr<platform::Tie> SubscribeUntilDestroy(const platform::Stream<T>& source, Target&& component,
                                                   F next, Completed completed = {}, Failed failed = {}) {
  return ObservableExt::SubscribeUntil(source, platform::WhenDestroyed(component), std::move(next),
                                       std::move(completed), std::move(failed));
}
template <class T, class F, class Completed = std::nullptr_t, class Failed = std::nullptr_t>
platform::Ptr<platform::Tie> SubscribeUntilDisable(const platform::Stream<T>& source,
                                                   platform::Ref<platform::Component> component, F next,
                                                   Completed completed = {}, Failed failed = {}) {
  return ObservableExt::SubscribeUntil(source, platform::WhenDisabled(std::move(component)), std::move(next),
                                       std::move(completed), std::move(failed));
}
}  // namespace ObservableUnityExt

namespace MonoBehaviourExt {
template <class T, class F, class Failed = std::nullptr_t>
void Bind(platform::Component& behaviour, const platform::Stream<T>& source, F next, Failed failed = {}) {
  source.Subscribe(behaviour, std::move(next), nullptr, std::move(failed));
}
}  // namespace MonoBehaviourExt

namespace ISubjectExt {
inline void OnNextUnit(platform::Subject<platform::Nothing>& subject) { subject.Send({}); }
}  // namespace ISubjectExt

namespace ObservableHelper {

platform::SignalStream EveryClick();  // each frame in which the pointer went up

template <class T>
platform::Stream<T> From(std::vector<T> array) {
  return platform::Constant(std::move(array));
}

// Starts an operation for every subscriber, and gives it when it says IsDone().
template <class Start>
auto FromAsyncOperation(Start starter) {
  using Operation = std::invoke_result_t<Start&>;
  return platform::Stream<Operation>::Make([starter](platform::Receiver<Operation>& to) mutable {
    const Operation operation = starter();
    const auto tell = [&to, operation] {
      if (!operation->IsDone()) return;
      to.Next(operation);
      to.Complete();
    };
    tell();
    if (!to.IsCut()) platform::During(platform::Phase::Update).Add(to, tell);
  });
}

platform::Task<> TellWhenDone(platform::Task<> task, platform::Ref<platform::Receiver<platform::Nothing>> to);
// Starts a task for every subscriber, and speaks when it has returned.
template <class Start>
platform::SignalStream FromYieldInstruction(Start starter) {
  return platform::SignalStream::Make([starter](platform::Receiver<platform::Nothing>& to) mutable {
    TellWhenDone(starter(), to).OwnedBy(to);
  });
}

}  // namespace ObservableHelper

// Knows when the program comes back from the background or from under another window: once, however the
// device tells it.
class ObservableResumeTrigger final : public platform::Component {
 public:
  static void Describe(platform::Description<ObservableResumeTrigger>);
  platform::SignalStream OnResumeAsObservable() const { return onResume_; }

 private:
  void OnFocus(bool hasFocus) override { Follow(!hasFocus); }
  void OnPause(bool paused) override { Follow(paused); }
  void Follow(bool isAway);

  bool wasPaused_ = false;
  platform::Subject<platform::Nothing> onResume_;
};

}  // namespace Vestra
