/*
 * Logs the error being handled, so LogFailure must be called inside a catch clause.
 */
#include "core/helpers/main_thread_dispatcher.h"

#include "core/helpers/debug.h"

namespace Vestra {

void MainThreadDispatcher::LogFailure() {
  Debug::LogError("Exception occurred on InvokeAction: " + platform::CurrentErrorText());
}

}  // namespace Vestra
