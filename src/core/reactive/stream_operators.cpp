/*
 * Makes streams from the program's return, from clicks and from finished tasks.
 */
#include "core/reactive/stream_operators.h"

#include "platform/input/input.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ObservableResumeTrigger) { BASE(Component); }

SignalStream ObservableExt::OnResumeAsObservable(Component& component) {
  return component.Object().FindOrAdd<ObservableResumeTrigger>().OnResumeAsObservable();
}

void ObservableResumeTrigger::Follow(bool isAway) {
  // Only the step from away to present counts. When focus and pause both report a return, the
  // second finds wasPaused_ already false.
  const bool isBack = wasPaused_ && !isAway;
  wasPaused_ = isAway;
  if (isBack) onResume_.Send({});
}

SignalStream ObservableHelper::EveryClick() {
  return EveryFrame().Filter([](Nothing) { return Input::PointerWentUp(); });
}

Task<> ObservableHelper::TellWhenDone(Task<> task, Ref<Receiver<Nothing>> to) {
  std::exception_ptr error;
  try {
    co_await task;
  } catch (...) {
    error = std::current_exception();
  }
  // The receiver may have gone while the task ran, so it is checked after the wait, before an
  // error or a result is told.
  if (!to) co_return;
  if (error) {
    to->Fail(error);
    co_return;
  }
  to->Next({});
  to->Complete();
}

}  // namespace Vestra
