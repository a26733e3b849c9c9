#pragma once

#include <exception>
#include <initializer_list>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "platform/text/format.h"

namespace platform {

// What is wrong in the program or its content. What a caller can expect is a result instead.
class Error : public std::exception {
 public:
  explicit Error(std::string text) : text_(std::move(text)) {}
  const char* what() const noexcept override { return text_.c_str(); }

 private:
  std::string text_;
};

template <class... Arguments>
[[noreturn]] void Raise(std::string_view format, const Arguments&... arguments) {
  throw Error(Format(format, arguments...));
}

enum class LogKind { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

struct LogLine {
  LogKind kind;
  std::string text;
  std::string stack;  // of errors; empty otherwise
};

void WriteLog(LogKind kind, std::string text, std::string stack = {});

template <class... Arguments>
void Log(std::string_view format, const Arguments&... arguments) {
  WriteLog(LogKind::Log, Format(format, arguments...));
}
template <class... Arguments>
void LogWarning(std::string_view format, const Arguments&... arguments) {
  WriteLog(LogKind::Warning, Format(format, arguments...));
}
template <class... Arguments>
void LogError(std::string_view format, const Arguments&... arguments) {
  WriteLog(LogKind::Error, Format(format, arguments...));
}

// Called for every line, in order of adding, after it was printed. What a listener logs itself is printed
// only.
using LogListener = void (*)(void* context, const LogLine& line);
void AddLogListener(LogListener listener, void* context);
void RemoveLogListener(LogListener listener, void* context);

// The present one, one call a line, without so many of the innermost.
std::string CallStack(int leaveOut = 0);

// The text of the error being handled, and the stack of the place where it was raised.
std::string CurrentErrorText();
std::string CurrentErrorStack();

// Logs the error being handled.
void LogCurrentError(LogKind kind = LogKind::Exception);
// Logs the error of a task or stream that nobody takes, as a plain one.
void LogLostError(const std::exception_ptr& error);

// The name of a class or function as its source has it, from the one that the compiler gave it.
std::string ReadableName(const char* symbol);

// Runs a deed; an error that nobody caught ends just this deed and is logged. True when it came to its end.
template <class Deed>
bool Fence(Deed&& deed) {
  try {
    deed();
    return true;
  } catch (...) {
    LogCurrentError();
    return false;
  }
}

template <class T>
std::string ClassNameOf(const T& object) {
  return ReadableName(typeid(object).name());
}

// Logged errors and exceptions since the last call, for tests and for runs that must be free of them.
std::vector<std::string> TakeErrors();

}  // namespace platform
