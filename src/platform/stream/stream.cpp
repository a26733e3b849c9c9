/*
 * Rethrows a stored error so that LogCurrentError finds it as the current exception.
 */
#include "platform/stream/stream.h"

namespace platform::internal {

void LogStreamError(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (...) {
    LogCurrentError(LogKind::Error);
  }
}

}  // namespace platform::internal
