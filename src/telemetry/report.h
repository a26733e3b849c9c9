#pragma once

#include <exception>
#include <string_view>

namespace Vestra {

// Tells the developers what went wrong, or what is worth a trace: in the log of the program, to the server of
// the city, and errors also in a crash report.
class Report {
 public:
  static void Error();
  // The trace begins at the caller, or further out when more calls are cut off.
  static void Error(std::string_view reason, int cutStackFramesCount = 1);
  // In a catch clause: Report::Error(std::current_exception()).
  static void Error(const std::exception_ptr& exception, std::string_view message = {});
  static void ErrorIf(bool condition, std::string_view msg);
  static void Warn(std::string_view msg);
  static void Log(std::string_view msg);

  // The strict switch of developers: every error is raised to the caller after it was told.
  static inline bool shouldThrow = false;
};

}  // namespace Vestra
