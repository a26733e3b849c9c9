/*
 * Logs messages and errors, and gives a caught exception the call stack it was thrown from. The
 * __cxa_throw defined here stands before the one of the C++ runtime and notes the stack in a small
 * ring of its thread; CurrentErrorStack later finds it by the address of the exception object.
 * WriteLog prints a line at once on the calling thread, keeps the text if it is an error until
 * TakeErrors fetches it, and has listeners called on the main thread.
 */
#include "platform/object/errors.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <utility>

#include "platform/loop/frame.h"
#include "platform/object/main_thread.h"
#include "platform/text/terminal.h"

#if __has_feature(address_sanitizer)
extern "C" void __asan_handle_no_return();
#endif

namespace {

// The stacks of the latest errors of a thread, noted when they are raised: when they are logged, the stack
// has gone.
struct Raised {
  const void* error = nullptr;
  void* frames[40];
  int count = 0;
};
// A ring for each thread, so it needs no lock. The ninth error overwrites the first, whose stack
// is then lost even if it is still being handled.
thread_local Raised latest[8];
thread_local unsigned nextRaised = 0;

}  // namespace

extern "C" __attribute__((noreturn)) void __cxa_throw(void* error, std::type_info* type,
                                                      void (*destroy)(void*)) {
  using Throw = void (*)(void*, std::type_info*, void (*)(void*));
  // RTLD_NEXT finds the definition that this one hides; without handing over to it nothing would
  // be thrown.
  static const auto original = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
  Raised& raised = latest[nextRaised++ % std::size(latest)];
  raised.error = error;
  raised.count = backtrace(raised.frames, std::size(raised.frames));
#if __has_feature(address_sanitizer)
  // The sanitizer does this in its own __cxa_throw, which this one gets ahead of. Without it,
  // stack memory left by unwinding could be reported as misused.
  __asan_handle_no_return();
#endif
  original(error, type, destroy);
  // Never reached, but the call through a pointer isn't known not to return, and this function
  // promises that.
  std::abort();
}

namespace platform {

// A symbol that can't be demangled comes back as it is; text is null then, which free accepts.
std::string ReadableName(const char* symbol) {
  int status = 0;
  char* text = abi::__cxa_demangle(symbol, nullptr, nullptr, &status);
  std::string result = status == 0 ? text : symbol;
  std::free(text);
  return result;
}

namespace {

// Closures and the functions of one file have no name in the running program: addr2line knows their place.
std::string NameOfCall(const char* call, const Dl_info& info) {
  if (info.dli_sname) return ReadableName(info.dli_sname);
  const std::string_view file = info.dli_fname;
  // Counted from where the file is loaded, so it doesn't depend on the address the system chose
  // for this run.
  const auto offset = call - static_cast<const char*>(info.dli_fbase);
  return Format("{}+{:#x}", file.substr(file.rfind('/') + 1), offset);
}

// By default leaves out frame 0, which for a noted error is __cxa_throw itself.
std::string StackText(const Raised& raised, int leaveOut = 1) {
  std::string text;
  for (int i = leaveOut; i < raised.count; ++i) {
    // Where a call returns to may lie behind the end of its function, when it never returns.
    const char* call = static_cast<const char*>(raised.frames[i]) - 1;
    Dl_info info;
    if (dladdr(call, &info)) text += "  at " + NameOfCall(call, info) + "\n";
  }
  return text;
}

}  // namespace

// The added 1 stands for CallStack's own frame, so that 0 starts with its caller.
std::string CallStack(int leaveOut) {
  Raised here;
  here.count = backtrace(here.frames, std::size(here.frames));
  return StackText(here, leaveOut + 1);
}

namespace {

struct Listener {
  LogListener call;
  void* context;
  bool operator==(const Listener&) const = default;
};

struct LogState {
  std::mutex lock;  // of the errors; the rest is the main thread's
  std::vector<std::string> errors;
  std::vector<Listener> listeners;
  bool telling = false;
};

LogState& State() {
  // Never destroyed, so that destructors of static objects can still log while the program ends.
  static auto& state = *new LogState;
  return state;
}

constexpr std::size_t mostErrorsKept = 200;

}  // namespace

static LogShare printed = LogShare::Warnings;
void PrintLog(LogShare share) { printed = share; }

// Warnings, the default, lets through all but plain log lines; Errors holds back warnings too.
static bool IsPrinted(LogKind kind) {
  if (printed == LogShare::None) return false;
  if (kind == LogKind::Log) return printed == LogShare::All;
  return kind != LogKind::Warning || printed != LogShare::Errors;
}

// Much of the log comes from servers and files, and a terminal obeys what control signs tell it. Those from
// 0x80 to 0x9F take two bytes.
std::string ForTerminal(std::string_view text) {
  std::string shown;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const auto sign = static_cast<unsigned char>(text[at]);
    const auto next = at + 1 < text.size() ? static_cast<unsigned char>(text[at + 1]) : 0;
    const bool isLong = sign == 0xC2 && next >= 0x80 && next < 0xA0;
    const bool isControl = (sign < ' ' && sign != '\n' && sign != '\t') || sign == 0x7F || isLong;
    shown += isControl ? '?' : text[at];
    // Steps over the second byte, so that a pair such as 0xC2 0x9B becomes a single question mark.
    at += isLong;
  }
  return shown;
}

static void Tell(const LogLine& line) {
  LogState& state = State();
  // A listener that logs gets here again. Its line is printed and kept as usual but not told, or
  // the two would call each other without end.
  if (std::exchange(state.telling, true)) return;
  // Goes through a copy, since a listener may add or remove listeners. One removed meanwhile is
  // still called for this line.
  for (const Listener& listener : std::vector(state.listeners)) {
    try {
      listener.call(listener.context, line);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "[exception] in a listener of the log: %s\n", error.what());
    }
  }
  state.telling = false;
}

void WriteLog(LogKind kind, std::string text, std::string stack) {
  // Indexed by the number of the kind, so the order must be that of LogKind.
  static constexpr const char* names[] = {"error", "assert", "warning", "log", "exception"};
  if (IsPrinted(kind)) {
    std::fprintf(stderr, "[%s] %s\n%s", names[static_cast<int>(kind)], ForTerminal(text).c_str(),
                 stack.c_str());
  }

  if (kind != LogKind::Log && kind != LogKind::Warning) {
    LogState& state = State();
    const std::lock_guard guard(state.lock);
    // Once 200 are kept, later ones are dropped until TakeErrors empties the list. The text is
    // copied because the line below still needs it.
    if (state.errors.size() < mostErrorsKept) state.errors.push_back(text);
  }
  LogLine line{kind, std::move(text), std::move(stack)};
  if (IsMainThread()) return Tell(line);
  PostToMainThread([line = std::move(line)] { Tell(line); });  // listeners touch what is counted
}

void AddLogListener(LogListener listener, void* context) { State().listeners.push_back({listener, context}); }

void RemoveLogListener(LogListener listener, void* context) {
  // Function and context must both match; a pair added twice is removed altogether.
  std::erase(State().listeners, Listener{listener, context});
}

// Call it only while an exception is being handled: a bare throw with none ends the program.
// Throwing again is what lets the catch clauses sort out the type.
std::string CurrentErrorText() {
  try {
    throw;
  } catch (const std::exception& error) {
    return error.what();
  } catch (const char* text) {
    return text;
  } catch (...) {
    return "an error without text, of type " + ReadableName(abi::__cxa_current_exception_type()->name());
  }
}

std::string CurrentErrorStack() {
  const std::exception_ptr current = std::current_exception();
  const void* error = nullptr;
  static_assert(sizeof(current) == sizeof(error));
  // The exception_ptr holds just the address of the thrown object, the same that __cxa_throw
  // noted.
  std::memcpy(&error, &current, sizeof(error));
  // The newest first: an older error may have stood at the same address.
  for (unsigned age = 1; age <= std::size(latest); ++age) {
    // Unsigned numbers wrap, so this holds at the start too: 0 - 1 is 4294967295, and modulo 8
    // that is slot 7.
    const Raised& raised = latest[(nextRaised - age) % std::size(latest)];
    // Unused slots hold null, so without the second test they would match when there is no current
    // exception.
    if (raised.error == error && error) return StackText(raised);
  }
  return {};
}

void LogCurrentError(LogKind kind) {
  std::string stack = CurrentErrorStack();
  WriteLog(kind, CurrentErrorText(), std::move(stack));
}

void LogLostError(const std::exception_ptr& error) {
  try {
    // Makes the error the current one, which LogCurrentError needs. This doesn't pass through
    // __cxa_throw, so the stack noted at first stays, but only the thread that threw can find it.
    std::rethrow_exception(error);
  } catch (...) {
    LogCurrentError(LogKind::Error);
  }
}

std::vector<std::string> TakeErrors() {
  const std::lock_guard guard(State().lock);
  // Hands the errors over and leaves an empty list, so each is given out once.
  return std::exchange(State().errors, {});
}

}  // namespace platform
