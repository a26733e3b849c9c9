/*
 * Collects log lines in memory from Init on and writes them to one file, named after the current
 * time, when the program quits. The log knows the listener by the pair of Note and the address of
 * logs_, so each removal must name the same pair.
 */
#include "telemetry/save_logs_on_exit.h"

#include "platform/files/files.h"
#include "platform/loop/frame.h"
#include "platform/loop/time.h"
#include "platform/object/described.h"
#include "platform/object/places.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SaveLogsToDirectoryOnExitPlay) { BASE(Component); }

namespace {

void Note(void* lines, const LogLine& line) {
  // Indexed by the value of LogKind, so the order here must match that enum.
  static constexpr char kinds[] = {'*', 'A', 'W', 'L', '*'};
  // 3725 seconds become 01:02:05.
  const int seconds = static_cast<int>(RealTime());
  *static_cast<std::string*>(lines) +=
      Fill("{0:00}:{1:00}:{2:00} {3} {4}\n", seconds / 3600, seconds / 60 % 60, seconds % 60,
           kinds[static_cast<int>(line.kind)], line.text);
}

}  // namespace

void SaveLogsToDirectoryOnExitPlay::Init(std::string saveDirectoryPath) {
  saveDir_ = std::move(saveDirectoryPath);
  logs_.clear();
  // Removing first keeps a second Init from registering the listener twice, which would double
  // each line.
  RemoveLogListener(&Note, &logs_);
  AddLogListener(&Note, &logs_);
}

void SaveLogsToDirectoryOnExitPlay::OnDestroy() { RemoveLogListener(&Note, &logs_); }

void SaveLogsToDirectoryOnExitPlay::OnQuit() {
  // Stops listening first, so that the messages logged below do not end up in the text being
  // saved.
  RemoveLogListener(&Note, &logs_);
  if (!FolderExists(saveDir_)) {
    Log("creating dir: {}", saveDir_);
    CreateFolder(saveDir_);
  }
  const DateTime now = DateTime::Now();
  const std::string path =
      InFolder(saveDir_, Fill("{0:D2}.{1:D2}.{2:D4} {3:D2}.{4:D2} {5:D2}.log", now.Day(), now.Month(),
                              now.Year(), now.Hour(), now.Minute(), now.Second()));
  Log("saving log: {}", path);
  WriteFile(path, logs_);
}

}  // namespace Ostrel
