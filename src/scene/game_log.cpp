/*
 * Passes messages to the platform's log and turns caught exceptions into readable entries. Both
 * functions that take an exception go through Handling, which throws it again, because the helpers
 * for type, text and stack read the exception being handled at that moment instead of taking one.
 */
#include "scene/game_log.h"

#include <cxxabi.h>

#include "platform/object/errors.h"

namespace Vestra::AppUtils {

using namespace platform;

namespace {

// Runs the deed as if it stood in the catch clause of this exception.
template <class Deed>
void Handling(const std::exception_ptr& exception, Deed deed) {
  // std::rethrow_exception must not be given a null pointer; without an exception nothing is
  // written.
  if (!exception) return;
  try {
    std::rethrow_exception(exception);
  } catch (...) {
    deed();
  }
}

}  // namespace

void Log(std::string_view text) {
  if (IsLog) WriteLog(LogKind::Log, std::string(text));
}

void Error(std::string_view text) {
  if (IsLog) WriteLog(LogKind::Error, std::string(text), CallStack(1));
}

void Error(const std::exception_ptr& exception) {
  if (!IsLog) return;
  Handling(exception, [] {
    const std::string type = ReadableName(abi::__cxa_current_exception_type()->name());
    const std::string stack = CurrentErrorStack();
    // The first line of the stack stands alone above the full one. Without a line break find gives
    // npos, and substr takes the whole text.
    const std::string source = stack.substr(0, stack.find('\n'));
    WriteLog(LogKind::Error, type + "\n" + CurrentErrorText() + "\n" + source + "\n" + stack);
  });
}

void LogException(const std::exception_ptr& exception) {
  Handling(exception, [] { LogCurrentError(); });
}

void WriteWarning(std::string text) {
  if (IsLog) WriteLog(LogKind::Warning, std::move(text));
}

}  // namespace Vestra::AppUtils
