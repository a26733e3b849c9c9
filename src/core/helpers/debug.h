/*
 * Two fronts for the platform's log. Debug formats messages and passes them to one private Write,
 * which compiles to nothing when NDEBUG is set; its error methods go around Write and so work in
 * both kinds of build. DebugConsole puts file and function before the message and depends on the
 * same isDebugBuild switch, its errors included.
 */
#pragma once

#include "platform/object/errors.h"

namespace Vestra {

// The log of the merge game. Errors always reach it; the rest exists only in development builds.
class Debug {
 public:
#ifdef NDEBUG
  static constexpr bool isDebugBuild = false;
#else
  static constexpr bool isDebugBuild = true;
#endif

  static void LogError(std::string_view message) {
    platform::WriteLog(platform::LogKind::Error, std::string(message), platform::CallStack(1));
  }
  // In a catch clause.
  static void LogException() { platform::LogCurrentError(); }
  // The format is filled in here and the finished text goes to LogError, so this too is logged
  // when NDEBUG is set.
  template <class... Arguments>
  static void LogErrorFormat(std::string_view format, const Arguments&... arguments) {
    LogError(platform::Format(format, arguments...));
  }

  // The message goes in as an argument of "{}", so braces inside it are not taken for
  // placeholders.
  static void Log(std::string_view message) { Write(platform::LogKind::Log, "{}", message); }
  static void LogWarning(std::string_view message) { Write(platform::LogKind::Warning, "{}", message); }
  template <class... Arguments>
  static void LogFormat(std::string_view format, const Arguments&... arguments) {
    Write(platform::LogKind::Log, format, arguments...);
  }
  template <class... Arguments>
  static void LogWarningFormat(std::string_view format, const Arguments&... arguments) {
    Write(platform::LogKind::Warning, format, arguments...);
  }

  static void Assert(bool condition) { Assert(condition, "Assertion failed"); }
  // A failed condition is logged and the program goes on, so callers must not rely on it to stop
  // them. The condition and the arguments are evaluated at the call even when nothing is logged.
  template <class... Arguments>
  static void Assert(bool condition, std::string_view format, const Arguments&... arguments) {
    if (!condition) Write(platform::LogKind::Assert, format, arguments...);
  }

 private:
  template <class... Arguments>
  static void Write(platform::LogKind kind, std::string_view format, const Arguments&... arguments) {
    if constexpr (isDebugBuild) platform::WriteLog(kind, platform::Format(format, arguments...));
  }
};

// Log lines that begin with the place in the code, in development builds.
class DebugConsole {
 public:
  // The builtin defaults are evaluated where the call stands, so they name the caller. A wrapper
  // around this method has to hand on its own caller's values, or its own place is logged.
  static void Log(std::string_view message, const char* filePath = __builtin_FILE(),
                  const char* memberName = __builtin_FUNCTION()) {
    Write(platform::LogKind::Log, message, filePath, memberName);
  }
  static void Warn(std::string_view message, const char* filePath = __builtin_FILE(),
                   const char* memberName = __builtin_FUNCTION()) {
    Write(platform::LogKind::Warning, message, filePath, memberName);
  }
  static void Error(std::string_view message, const char* filePath = __builtin_FILE(),
                    const char* memberName = __builtin_FUNCTION()) {
    Write(platform::LogKind::Error, message, filePath, memberName);
  }

  static std::string_view GetFileName(std::string_view filePath);  // without folder and extension

 private:
  static void Write(platform::LogKind kind, std::string_view message, std::string_view filePath,
                    std::string_view memberName) {
    if constexpr (Debug::isDebugBuild) {
      // A call from Start in "src/city/map.cpp" with "ready" gives "map: Start: ready".
      platform::WriteLog(kind, platform::Format("{}: {}: {}", GetFileName(filePath), memberName, message));
    }
  }
};

}  // namespace Vestra
