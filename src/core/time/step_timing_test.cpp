/*
 * Collects what the timers log while the test moves the clock by hand, then compares the lines.
 * Both classes are covered, also with a deed that throws.
 */
#include "core/time/step_timing.h"

#include <algorithm>

#include "core/helpers/debug.h"
#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

namespace {

// The listener gets this object as a bare pointer, so it must be removed before the object is
// gone.
struct Logging : World {
  Logging() { AddLogListener(&Note, this); }
  ~Logging() { RemoveLogListener(&Note, this); }
  static void Note(void* self, const LogLine& line) {
    static_cast<Logging*>(self)->lines += line.text + "\n";
  }
  // Empties the collection, so that each check sees only the lines since the last one.
  std::string TakeLines() { return std::exchange(lines, ""); }
  std::string lines;
};

}  // namespace

TEST_CASE_FIXTURE(Logging, "the steps of a sequence are timed one by one") {
  DeltaTimeLogger login("Login"), other;
  clock.Move(TimeSpan::Milliseconds(120.4));
  login.Check("asked");
  clock.Move(TimeSpan::Milliseconds(30));
  login.Check("answered");
  // This logger was made together with the first but is asked only now, so its step 0 spans the
  // whole 150 ms.
  other.Check("");
  CHECK(TakeLines() ==
        "#DeltaTimeLogger# Login / Step 0: 120ms, total: 120ms / asked\n"
        "#DeltaTimeLogger# Login / Step 1: 30ms, total: 150ms / answered\n"
        "#DeltaTimeLogger# Step 0: 150ms, total: 150ms / \n");
}

TEST_CASE_FIXTURE(Logging, "a deed is logged with its beginning and its end, also when it fails") {
  {
    // The profiler cannot be copied; it is built right in this variable, and its destructor runs
    // once, at the end of the block.
    auto profiler = SimpleLogProfiler::Use("bundles");
    clock.Move(TimeSpan::Seconds(1.5));
  }
  CHECK(TakeLines() == ">>>> bundles\n<<<< bundles: 1.5 sec\n");
  {
    auto profiler = SimpleLogProfiler::StartLine();
    profiler.Dispose();
    profiler.Dispose();
  }
  const std::string lines = TakeLines();
  CHECK(lines.starts_with(">>>> step_timing_test.cpp: "));
  // One beginning and two ends: each Dispose logs, and the destructor adds nothing after them.
  CHECK(std::ranges::count(lines, '\n') == 3);

  CHECK_THROWS(SimpleLogProfiler::Action("profile", [] { Raise("none"); }));
  // The clock was not moved during the action, hence 0 seconds.
  CHECK(TakeLines() == ">> profile ...\n<< profile: 0 //interrupted\n");
  CHECK(TakeErrors().size() == 1);
  DebugConsole::Log("here");
  // The line is expected only in a debug build.
  CHECK(TakeLines().starts_with("step_timing_test: ") == Debug::isDebugBuild);
}
