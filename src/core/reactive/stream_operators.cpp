#include "core/reactive/stream_operators.h"

#include "platform/input/input.h"
#include "platform/object/described.h"
#include "platform/object/scene_object.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ObservableResumeTrigger) { BASE(Component); }

namespace {

// Is cut with the object whose end it tells.
struct Farewell final : Tie {
  Farewell(Counted& object, Receiver<Nothing>& to) : to(to) { TieTo(object); }
  void OnCut() override {
    const Ref<Receiver<Nothing>> last = std::exchange(to, nullptr);
    if (!last) return;
    last->Next({});
    last->Complete();
  }
  Ref<Receiver<Nothing>> to;
};

// Lets nobody wait for a farewell that nobody hears.
struct Leaving final : Tie {
  Leaving(Receiver<Nothing>& to, Ref<Farewell> farewell) : farewell(std::move(farewell)) { TieTo(to); }
  void OnCut() override {
    if (!farewell) return;
    farewell->to = nullptr;
    farewell->Cut();
  }
  Ref<Farewell> farewell;
};

void TellEnd(Counted& object, Receiver<Nothing>& to) {
  const Ptr<Farewell> farewell = New<Farewell>(object, to);
  if (!to.IsCut()) New<Leaving>(to, farewell);
}

}  // namespace

SignalStream EndOf(Ref<Counted> object) {
  return SignalStream::Make([object](Receiver<Nothing>& to) {
    if (object) return TellEnd(*object, to);
    to.Next({});
    to.Complete();
  });
}

SignalStream SwitchingOffOf(Ref<Component> component) {
  return SignalStream::Make([component](Receiver<Nothing>& to) {
    if (!component) return to.Complete();
    TellEnd(component->TiesWhileActive(), to);
  });
}

SignalStream ObservableExt::OnResumeAsObservable(Component& component) {
  return component.Object().FindOrAdd<ObservableResumeTrigger>().OnResumeAsObservable();
}

void ObservableResumeTrigger::Follow(bool isAway) {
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
  if (!to) co_return;
  if (error) {
    to->Fail(error);
    co_return;
  }
  to->Next({});
  to->Complete();
}

}  // namespace Vestra
