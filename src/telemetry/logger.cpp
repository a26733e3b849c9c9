/*
 * Writes log lines and, as a component, collects what the platform's log reports for the
 * developers' console. The static calls go through Write to WriteLog; the listener added in OnWake
 * receives lines in ConsoleMessageReceived, which keeps them in _msgs. Two texts are made from
 * there: the filtered one, extended line by line while it exists and rebuilt by
 * GetFilteredMessages after an invalidation, and the full one for the file and the upload. Reports
 * also go to KibanaLogger when ReportingEnabled is set.
 */
#include "telemetry/logger.h"

#include <csignal>

#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/net/http_request.h"
#include "platform/object/described.h"
#include "platform/object/places.h"
#include "platform/text/texts.h"
#include "telemetry/kibana_logger.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(Logger) {
  BASE(Component);
  FIELDS(DisableCommonLogs, DisableWarningLogs);
}

namespace {

void SendIfEnabled(std::string_view title, std::string_view message, LogLevel level) {
  if (Logger::ReportingEnabled && KibanaLogger::Instance) {
    KibanaLogger::Instance->Log(std::string(title).append(message), level);
  }
}

int Milliseconds(DateTime time) { return time.TimeOfDay().MillisecondsPart(); }

std::string LogFileName(DateTime now) {
  return Fill("log__{0:D4}_{1:D2}_{2:D2}__{3:D2}_{4:D2}_{5:D2}__{6:D3}.log", now.Year(), now.Month(),
              now.Day(), now.Hour(), now.Minute(), now.Second(), Milliseconds(now));
}

// "[Map] gone" speaks in the channel Map.
std::string ChannelOf(std::string_view text) {
  // In "[Map] gone" the bracket closes at 4, so the three letters from 1 on are taken. A bare
  // "[Map]" has nothing after the bracket and gives no channel; nor does a text without "]",
  // because npos fails the comparison below.
  const std::size_t end = text.starts_with('[') ? text.find(']') : std::string_view::npos;
  return text.size() > 4 && end < text.size() - 1 ? std::string(text.substr(1, end - 1)) : std::string();
}

std::optional<LogType> ReadChannel(std::string_view name) {
  if (LogType type{}; FromName(name, type)) return type;
  // Digits are read as the number of a channel. At most eight of them pass, so the value fits an
  // int and stoi can't go out of range.
  const bool isNumber = !name.empty() && name.size() < 9 && name.find_first_not_of("0123456789") == name.npos;
  return isNumber ? std::optional(static_cast<LogType>(std::stoi(std::string(name)))) : std::nullopt;
}

}  // namespace

void Logger::Write(LogKind kind, std::string_view message, std::optional<LogType> type) {
  std::string text = type ? "[" + ToText(*type) + "] " : std::string();
  WriteLog(kind, std::move(text.append(message)), kind == LogKind::Error ? CallStack(1) : std::string());
}

void Logger::Report(std::string_view message) {
  Write(LogKind::Log, message);
  SendIfEnabled("Logger: Report: ", message, LogLevel::info);
}
void Logger::ReportError(std::string_view message) {
  Write(LogKind::Error, message);
  SendIfEnabled("Logger: ReportError: ", message, LogLevel::error);
}

void Logger::OnWake() {
  SingletonBehaviour::OnWake();
  // The listener is given a bare pointer to this object, so OnDestroy must remove the same pair,
  // or lines would reach an object that is gone.
  AddLogListener(&ConsoleMessageReceived, this);
  if (const Ref<Services> services = Services::Instance()) {
    DebugConsole& console = *services->console;
    console.Add(this, "b", "Break if debugger attached", [] {
      BreakDebugger();
      return std::string();
    });
    console.Add(this, "fl", "Save current log as file in cache", [this] { return LogToFile(); });
    console.Add(this, "sl", "Send current log as file to slack channel", [this] {
      LogToSlack().OwnedBy(this);
      return std::string("sending");
    });
    Write(LogKind::Log, Format("Logger: {}, development build: {}", services->device->platformName,
                               Vestra::Debug::isDebugBuild));
  }
}

void Logger::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  RemoveLogListener(&ConsoleMessageReceived, this);
}

void Logger::ConsoleMessageReceived(void* self, const LogLine& line) {
  Logger& logger = *static_cast<Logger*>(self);
  const bool hasStack = line.kind != LogKind::Log;
  logger._msgs.push_back({DateTime::Now(), line.kind, ChannelOf(line.text), line.text,
                          hasStack ? std::string(Trimmed(line.stack)) : std::string()});
  if (logger._msgs.size() > mostKept) logger._msgs.pop_front();
  // None means that the text is stale or was not asked for yet. Nothing is appended and no event
  // raised then; GetFilteredMessages picks this line up from _msgs.
  if (!logger._filteredMessages) return;
  if (logger.AddToFilteredMessages(logger._msgs.back())) logger.OnFilteredMessage.RaiseFenced();
}

bool Logger::IsShown(const Msg& message) const {
  if (message.Kind == LogKind::Log && DisableCommonLogs) return false;
  if (message.Kind == LogKind::Warning && DisableWarningLogs) return false;
  // Errors pass the two switches above but not this test: a line of a known channel stays hidden
  // until EnableLog adds the channel, whatever its kind. "[Kibana] >>>" names no LogType, so it is
  // shown.
  const auto channel = ReadChannel(message.LogLib);
  return !channel || IsLogEnabled(*channel);
}

bool Logger::AddToFilteredMessages(const Msg& message) {
  if (!IsShown(message)) return false;
  const std::string line = message.BeautifulString(true) + "\n";
  *_filteredMessages += line;
  // Past the limit the text starts over with the newest line: 8000 bytes and a line of 300 leave
  // just the 300. The stack is not clamped, so that one line may itself be longer than the limit.
  if (_filteredMessages->size() > MaxFilteredMessagesLen) _filteredMessages = line;
  return true;
}

void Logger::EnableLog(LogType type, bool enable) {
  if (enable) {
    enabledTypes_.insert(type);
  } else {
    enabledTypes_.erase(type);
  }
  InvalidateFilteredMessages();
}

void Logger::InvalidateFilteredMessages() {
  // The text holds lines already formatted, so a changed filter needs it rebuilt.
  // DisableCommonLogs and DisableWarningLogs are plain fields: call this after changing them, or
  // the lines added earlier stay as they were.
  _filteredMessages.reset();
  OnFilteredMessage.Raise();
}

const std::string& Logger::GetFilteredMessages() {
  if (!_filteredMessages) {
    // Must hold a text before the loop, since AddToFilteredMessages appends to it without a check.
    _filteredMessages.emplace();
    for (const Msg& message : _msgs) AddToFilteredMessages(message);
  }
  return *_filteredMessages;
}

std::string Logger::Msg::BeautifulString(bool clamp) const {
  // Indexed by the value of Kind, so the order has to follow LogKind: the value 2 gives
  // "****WARNING****: ".
  static constexpr std::string_view kinds[] = {"ERROR", "ASSERT", "WARNING", "", "EXCEPTION"};
  std::string text =
      Fill("[{0:D2}:{1:D2}:{2:D2}.{3:D3}]: ", Time.Hour(), Time.Minute(), Time.Second(), Milliseconds(Time));
  if (Kind != LogKind::Log) text.append("****").append(kinds[static_cast<int>(Kind)]).append("****: ");
  // A line with a channel already begins with its bracket, because ChannelOf copies the name and
  // leaves Message whole.
  if (LogLib.empty()) text += "[|] ";
  const bool isCut = clamp && Message.size() > MaxConsoleMessageLen;
  text += isCut ? Message.substr(0, MaxConsoleMessageLen) + "..." : Message;
  if (!Stacktrace.empty()) text += "\n" + Stacktrace;
  return text;
}

std::string Logger::LogFileText(DateTime now) const {
  const std::string frame =
      Fill("---- {0:D4}-{1:D2}-{2:D2}T{3:D2}:{4:D2}:{5:D2} v{6} ----\n", now.Year(), now.Month(), now.Day(),
           now.Hour(), now.Minute(), now.Second(), Vestra::GlobalVars::Version());
  std::string text = frame;
  for (const Msg& message : _msgs) text += message.BeautifulString(false) + "\n";
  return text + frame;
}

std::string Logger::LogToFile() {
  // Taken once, so that the file's name and the frame around its text tell the same moment.
  const DateTime now = DateTime::Now();
  const std::string path = InFolder(Folders().cache, LogFileName(now));
  WriteFile(path, LogFileText(now));
  return path;
}

Task<std::string> Logger::LogToSlack() {
  const auto& settings = Vestra::Settings::Get();
  if (settings.logUploadUrl.empty()) Raise("no address is set for the log");
  const DateTime now = DateTime::Now();
  // The header names the boundary as it is. In the body "--" goes before it, and the closing one
  // has "--" after it as well; without that a server can't tell where the file ends.
  const std::string boundary = "------------------------" + Format("{:x}", now.Ticks());

  const auto request = New<HttpRequest>(settings.logUploadUrl, HttpMethod::Post);
  request->headers = {{"Content-Type", "multipart/form-data; boundary=" + boundary}};
  request->body = "--" + boundary + "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"" +
                  LogFileName(now) + "\"\r\nContent-Type: multipart/form-data\r\n\r\n" + LogFileText(now) +
                  "\r\n--" + boundary + "--\r\n";
  request->Send();
  co_await request->Sent();
  if (!request->HasSucceeded()) Write(LogKind::Error, "SendLogToSlack: failed response");
  co_return request->Answer().body;
}

void Logger::BreakDebugger() {
  const std::string status = ReadFile("/proc/self/status");
  // On Linux a TracerPid of 0 means that no debugger is attached. SIGTRAP would then end the
  // process by default, so the command fails with a message instead.
  if (status.contains("TracerPid:\t0\n")) Raise("b: fail, debugger not attached");
  std::raise(SIGTRAP);
}

}  // namespace Ostrel
