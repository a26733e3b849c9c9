#pragma once

#include <deque>
#include <optional>
#include <set>
#include <string>

#include "core/helpers/debug.h"
#include "core/results/singletons.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"

namespace Ostrel {

ENUM(LogType, Assets, Building, Common, EntityView, Events, Localization, Map, Network, Notifications,
     Profile, Purchases, Quest, Social, Timers, Tutorial, UI, TimerLog, Requests, Analytics, Loading, Promo,
     Tooltip);

// The log of the city, with a channel for each area. As a component it keeps what the log says, for the
// developers' console.
class Logger final : public Vestra::SingletonBehaviour<Logger> {
 public:
  static void Describe(platform::Description<Logger>);

  static inline bool IsVerbose = false;
  static inline bool ReportingEnabled = false;  // reports go to the server too

  // In development builds only.
  static void Verbose(std::string_view message) {
    if (IsVerbose) Log(message);
  }
  static void Log(std::string_view message) { WriteInDevelopment(platform::LogKind::Log, message); }
  static void Log(LogType type, std::string_view message) {
    WriteInDevelopment(platform::LogKind::Log, message, type);
  }
  static void LogWarning(std::string_view message) {
    WriteInDevelopment(platform::LogKind::Warning, message);
  }
  static void LogWarning(LogType type, std::string_view message) {
    WriteInDevelopment(platform::LogKind::Warning, message, type);
  }
  static void Assert(bool condition, std::string_view msg) {
    if (!condition) WriteInDevelopment(platform::LogKind::Error, std::string("Logger: Assert: ").append(msg));
  }

  static void LogError(std::string_view message) { Write(platform::LogKind::Error, message); }
  static void LogError(LogType type, std::string_view message) {
    Write(platform::LogKind::Error, message, type);
  }
  static void ErrorIf(bool condition, std::string_view message) {
    if (condition) LogError(message);
  }
  static void Report(std::string_view message);
  static void ReportError(std::string_view message);

  // --- What the developers' console shows

  bool DisableCommonLogs = false;
  bool DisableWarningLogs = false;
  platform::Event<> OnFilteredMessage;  // what is shown has changed

  bool IsLogEnabled(LogType type) const { return enabledTypes_.contains(type); }
  void EnableLog(LogType type, bool enable);
  void InvalidateFilteredMessages();
  const std::string& GetFilteredMessages();

  std::string LogToFile();                   // in the cache folder; its path
  platform::Task<std::string> LogToSlack();  // the answer of the team's chat
  static void BreakDebugger();

 private:
  static constexpr std::size_t MaxConsoleMessageLen = 1024;
  static constexpr std::size_t MaxFilteredMessagesLen = 8192;
  static constexpr std::size_t mostKept = 5000;  // an error in every frame would fill the memory

  struct Msg {
    platform::DateTime Time;
    platform::LogKind Kind;
    std::string LogLib;  // the channel that the text begins with
    std::string Message;
    std::string Stacktrace;
    std::string BeautifulString(bool clamp) const;
  };

  static void Write(platform::LogKind kind, std::string_view message, std::optional<LogType> type = {});
  static void WriteInDevelopment(platform::LogKind kind, std::string_view message,
                                 std::optional<LogType> type = {}) {
    if constexpr (Vestra::Debug::isDebugBuild) Write(kind, message, type);
  }

  void OnWake() override;
  void OnDestroy() override;
  static void ConsoleMessageReceived(void* self, const platform::LogLine& line);
  bool AddToFilteredMessages(const Msg& message);
  bool IsShown(const Msg& message) const;
  std::string LogFileText(platform::DateTime now) const;

  std::set<LogType> enabledTypes_;
  std::deque<Msg> _msgs;                         // the oldest one first
  std::optional<std::string> _filteredMessages;  // none: to be put together anew
};

}  // namespace Ostrel
