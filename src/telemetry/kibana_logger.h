#pragma once

#include <optional>
#include <set>
#include <string>

#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace Ostrel {

ENUM(LogLevel, info, warning, error, critical);

// When a line was written, and who played.
struct LogMeta {
  static LogMeta CreateDefault();

  platform::DateTime Time;  // local
  std::optional<int> PlayerId;
  std::optional<std::string> PlatformId, SessionId;
};

// Sends lines of the log to the server of the city. The main controller has it.
class KibanaLogger final : public platform::Component {
 public:
  static void Describe(platform::Description<KibanaLogger>);
  static inline platform::Ref<KibanaLogger> Instance;  // empty early and late in a run

  // Who plays, as soon as that is known: the profile and the network tell it.
  struct Session {
    std::optional<int> playerId;
    std::optional<std::string> sessionId;
    std::optional<std::string> platformId;  // instead of the device's own name
  };
  static inline Session session;

  void LogOnce(std::string_view message, std::string_view stackTrace,
               LogLevel level);  // the same only once a run
  void Log(std::string message, LogLevel level);
  platform::Task<bool> Send(std::string message, LogLevel level, std::optional<LogMeta> meta = {});

 private:
  // Without a network, or with an error in every frame, lines are left out.
  static constexpr std::size_t mostReported = 10'000;
  static constexpr int mostOnTheirWay = 100;

  void OnWake() override { Instance = *this; }

  std::set<std::size_t> reported_;
  int onTheirWay_ = 0;
  bool failedSending_ = false;  // then it stays silent for the rest of the run
};

}  // namespace Ostrel
