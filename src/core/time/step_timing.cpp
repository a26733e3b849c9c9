/*
 * Writes the time that steps and deeds take to the log, by the device's clock. DeltaTimeLogger
 * measures from the last Check and from its making; SimpleLogProfiler pairs a Start with an End,
 * which the destructor supplies if none came.
 */
#include "core/time/step_timing.h"

#include "platform/object/errors.h"

namespace Vestra {

using namespace platform;

DeltaTimeLogger::DeltaTimeLogger(std::string title)
    : title_(std::move(title)), start_(DateTime::Now()), check_(start_) {}

void DeltaTimeLogger::Check(std::string_view log) {
  const DateTime now = DateTime::Now();
  Log("#DeltaTimeLogger# {}Step {}: {:.0f}ms, total: {:.0f}ms / {}", title_.empty() ? "" : title_ + " / ",
      checkCount_, (now - check_).TotalMilliseconds(), (now - start_).TotalMilliseconds(), log);
  // The same moment ends this step and begins the next, so the steps add up to the total.
  check_ = now;
  ++checkCount_;
}

SimpleLogProfiler::~SimpleLogProfiler() {
  // After an End by hand the destructor stays silent.
  if (!ended_) End(message_);
}

void SimpleLogProfiler::Start(std::string message) {
  message_ = std::move(message);
  startTime_ = DateTime::Now();
  ended_ = false;
  Log(">>>> {}", message_);
}

void SimpleLogProfiler::End(std::string_view message) {
  ended_ = true;
  Log("<<<< {}: {} sec", message, (DateTime::Now() - startTime_).TotalSeconds());
}

void SimpleLogProfiler::RestartLine(const char* file, int line) {
  // The line reached names both the end of the old deed and the start of the new one.
  std::string message = LineMessage(file, line);
  End(message);
  Start(std::move(message));
}

std::string SimpleLogProfiler::LineMessage(std::string_view file, int line) {
  // Without a folder find_last_of gives npos, and npos + 1 is 0, so the whole name stays.
  return Format("{}: {}", file.substr(file.find_last_of("/\\") + 1), line);
}

DateTime SimpleLogProfiler::Begin(std::string_view message) {
  Log(">> {} ...", message);
  return DateTime::Now();
}

void SimpleLogProfiler::Finish(std::string_view message, DateTime start, bool interrupted) {
  const double seconds = (DateTime::Now() - start).TotalSeconds();
  // Only a deed broken off by an exception is logged as an error.
  if (interrupted) {
    LogError("<< {}: {} //interrupted", message, seconds);
  } else {
    Log("<< {}: {}", message, seconds);
  }
}

}  // namespace Vestra
