/*
 * Tells developers about errors, warnings and plain lines. Errors without an exception meet in
 * TellFault, which writes to the log, then the crash reports, then the Kibana logger, and only
 * then throws if Report::shouldThrow is set. Errors with an exception take the same path in a
 * method of their own, because they carry two stacks. Warnings and plain lines pass through
 * TellLine and never reach the crash reports.
 */
#include "telemetry/report.h"

#include <cxxabi.h>

#include "platform/device/services.h"
#include "telemetry/crashlytics_helper.h"
#include "telemetry/kibana_logger.h"

namespace Vestra {

using namespace platform;
using Ostrel::KibanaLogger;
using Ostrel::LogLevel;

namespace {

constexpr std::string_view DEFAULT_EXCEPTION_NAME = "Exception", DEFAULT_REASON = "", MESSAGE_KEY = "message",
                           LOG_STACK_KEY = "log-stack", REPORT_TOOL_EXCEPTION_KEY = "report-tool-exception";

void ReportToCrashlytics(std::string_view reason, std::string_view stack) {
  const Ref<Telemetry> reports = CrashlyticsHelper::CrashReports();
  if (!reports) return;
  // The key must be set before ReportError to go with this report, and is overwritten afterwards
  // so that later reports do not carry it.
  reports->SetCrashKey(REPORT_TOOL_EXCEPTION_KEY, "true");
  reports->ReportError(Format("name={} reason={} stackTrace={}", DEFAULT_EXCEPTION_NAME, reason, stack),
                       stack);
  reports->SetCrashKey(REPORT_TOOL_EXCEPTION_KEY, "");
}

// The keys tell of this one report only.
void ReportToCrashlytics(std::string_view error, std::string_view ownStack, std::string_view message,
                         std::string_view stack) {
  const Ref<Telemetry> reports = CrashlyticsHelper::CrashReports();
  if (!reports) return;
  if (!message.empty()) reports->SetCrashKey(MESSAGE_KEY, message);
  reports->SetCrashKey(LOG_STACK_KEY, stack);
  reports->ReportError(error, ownStack);
  reports->SetCrashKey(LOG_STACK_KEY, "");
  if (!message.empty()) reports->SetCrashKey(MESSAGE_KEY, "");
}

void TellFault(std::string_view shown, std::string_view reason, int cutFrames) {
  // One frame more is cut for TellFault itself. With cutFrames 1, two go: this function and the
  // Report method that called it.
  const std::string line = Format("Report.Error: {}", shown), stack = CallStack(cutFrames + 1);
  WriteLog(LogKind::Error, line, stack);
  ReportToCrashlytics(reason, stack);
  if (KibanaLogger::Instance) KibanaLogger::Instance->LogOnce(line, stack, LogLevel::error);
  // Throwing comes last, since anything after it would be skipped in strict mode.
  if (Report::shouldThrow) throw platform::Error(std::string(reason));
}

void TellLine(LogKind kind, std::string line, LogLevel level) {
  WriteLog(kind, line);
  if (KibanaLogger::Instance) KibanaLogger::Instance->Log(std::move(line), level);
}

}  // namespace

void Report::Error() { TellFault("<unknown>", DEFAULT_REASON, 1); }
void Report::Error(std::string_view reason, int cutStackFramesCount) {
  TellFault(reason, reason, cutStackFramesCount);
}
void Report::ErrorIf(bool condition, std::string_view msg) {
  if (condition) TellFault(msg, msg, 1);
}

void Report::Error(const std::exception_ptr& exception, std::string_view message) {
  // Taken before the rethrow: this is the stack of whoever reports, while ownStack below belongs
  // to the exception. The exception must not be null, as std::rethrow_exception requires.
  const std::string stack = CallStack(1);
  try {
    std::rethrow_exception(exception);
  } catch (...) {
    const std::string text = CurrentErrorText(), ownStack = CurrentErrorStack();
    std::string type = ReadableName(abi::__cxa_current_exception_type()->name());
    // Drops the namespaces: in "ns::Fault" the last colon is at 3, so 4 letters go and "Fault"
    // stays. Without a colon npos + 1 wraps to 0 and nothing is erased.
    type.erase(0, type.rfind(':') + 1);
    WriteLog(LogKind::Error, Format("Report.Error: {}: exception: {}", message, text), ownStack);
    ReportToCrashlytics(text, ownStack, message, stack);
    if (KibanaLogger::Instance) {
      KibanaLogger::Instance->LogOnce(Format("Report.Error: {}: {}: {}", type, text, message),
                                      ownStack + "\n" + stack, LogLevel::error);
    }
    if (shouldThrow) Raise("{}: {}", message, text);
  }
}

void Report::Warn(std::string_view msg) {
  TellLine(LogKind::Warning, Format("Report.Warn: {}", msg), LogLevel::warning);
}
void Report::Log(std::string_view msg) {
  TellLine(LogKind::Log, Format("Report.Log: {}", msg), LogLevel::info);
}

}  // namespace Vestra
