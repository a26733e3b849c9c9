/*
 * Resumes the innermost coroutine of a stack until one yields an empty process: a yielded one goes
 * on top, a finished one is popped.
 */
#include "city/map/units/ai/unit_process.h"

namespace Ostrel {

void ProcessStack::Advance() {
  while (!processes_.empty()) {
    const UnitProcess::Handle current = processes_.back().handle_;
    isRunning_ = true;
    current.resume();
    isRunning_ = false;

    // Copied first, since Clear destroys the frame that holds it.
    const std::exception_ptr error = current.promise().error;
    if (error || isCleared_) {
      Clear();
      if (error) std::rethrow_exception(error);
    } else if (current.done()) {
      processes_.pop_back();
    } else if (UnitProcess& yielded = current.promise().yielded) {
      Push(std::move(yielded));
    } else {
      return;
    }
  }
}

void ProcessStack::Break() {
  while (processes_.size() > 2) processes_.erase(processes_.end() - 2);
}

void ProcessStack::Clear() {
  // While one runs, this just sets the flag, and Advance drops them after resume returns.
  isCleared_ = isRunning_;
  while (!isRunning_ && !processes_.empty()) processes_.pop_back();
}

}  // namespace Ostrel
