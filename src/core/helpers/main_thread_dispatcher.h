#pragma once

#include "platform/loop/frame.h"
#include "platform/loop/waits.h"

namespace Vestra {

// Brings work of other threads to the main thread, in the order in which it was dispatched. What an action
// dispatches itself runs in the frame after. An error ends only its action.
class MainThreadDispatcher {
 public:
  template <class F>
  static void Dispatch(F action) {
    platform::PostToMainThread([action = std::move(action)]() mutable { InvokeAction(action); });
  }

  // In game time, from the frame on that takes the action over.
  template <class F>
  static void DispatchAfter(float seconds, F action) {
    platform::PostToMainThread([seconds, action = std::move(action)]() mutable {
      platform::InSeconds(seconds, platform::Platform(),
                          [action = std::move(action)]() mutable { InvokeAction(action); });
    });
  }

 private:
  template <class F>
  static void InvokeAction(F& action) {
    try {
      action();
    } catch (...) {
      LogFailure();
    }
  }
  static void LogFailure();
};

}  // namespace Vestra
