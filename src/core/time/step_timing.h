#pragma once

#include <string>
#include <string_view>

#include "platform/loop/time.h"

namespace Vestra {

// Logs how long each step of a long sequence took.
class DeltaTimeLogger {
 public:
  explicit DeltaTimeLogger(std::string title = {});
  void Check(std::string_view log);

 private:
  std::string title_;
  platform::DateTime start_, check_;
  int checkCount_ = 0;
};

// Logs the beginning and the end of one deed; used in a scope, the end by itself.
class SimpleLogProfiler {
 public:
  explicit SimpleLogProfiler(std::string message) { Start(std::move(message)); }
  SimpleLogProfiler(const SimpleLogProfiler&) = delete;
  SimpleLogProfiler& operator=(const SimpleLogProfiler&) = delete;
  ~SimpleLogProfiler();

  static SimpleLogProfiler Use(std::string message) { return SimpleLogProfiler(std::move(message)); }
  // Named after the line that calls it.
  static SimpleLogProfiler StartLine(const char* file = __builtin_FILE(), int line = __builtin_LINE()) {
    return SimpleLogProfiler(LineMessage(file, line));
  }

  void Start(std::string message);
  void End(std::string_view message);
  void Dispose() { End(message_); }
  void RestartLine(const char* file = __builtin_FILE(), int line = __builtin_LINE());

  static std::string LineMessage(std::string_view file = __builtin_FILE(), int line = __builtin_LINE());

  // An error of the action passes on to the caller.
  template <class F>
  static void Action(std::string_view message, F action) {
    const platform::DateTime start = Begin(message);
    try {
      action();
    } catch (...) {
      Finish(message, start, true);
      throw;
    }
    Finish(message, start, false);
  }

 private:
  static platform::DateTime Begin(std::string_view message);
  static void Finish(std::string_view message, platform::DateTime start, bool interrupted);

  std::string message_;
  platform::DateTime startTime_;
  bool ended_ = false;
};

}  // namespace Vestra
