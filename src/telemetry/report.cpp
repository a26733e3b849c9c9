#include "telemetry/report.h"

#include "platform/object/errors.h"

namespace Vestra {

using namespace platform;

void Report::Error(std::string_view reason, int cutStackFramesCount) {
  WriteLog(LogKind::Error, Format("Report.Error: {}", reason), CallStack(cutStackFramesCount));
  if (shouldThrow) throw platform::Error(std::string(reason));
}

void Report::Error(const std::exception_ptr& exception, std::string_view message) {
  try {
    std::rethrow_exception(exception);
  } catch (...) {
    const std::string text = CurrentErrorText();
    WriteLog(LogKind::Error, Format("Report.Error: {}: exception: {}", message, text), CurrentErrorStack());
    if (shouldThrow) Raise("{}: {}", message, text);
  }
}

void Report::Log(std::string_view msg) { platform::Log("Report.Log: {}", msg); }

}  // namespace Vestra
