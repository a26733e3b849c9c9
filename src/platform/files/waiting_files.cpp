#include "platform/files/waiting_files.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <map>
#include <mutex>
#include <ranges>

#include "platform/files/disk.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"

namespace platform {

namespace {

// Files are written on several threads.
struct Queue {
  std::mutex lock;
  std::map<std::string, std::string> waiting;  // contents by their paths
  std::vector<std::string> listed;             // that lie ready, in a list on the disk as well
};

Queue& TheQueue() {
  static auto& queue = *new Queue;
  return queue;
}

// The files that lie ready beside the old ones, a path a line. Those of the home are named from there: it may
// be moved before the next start.
std::string ListOfReadyFiles() { return Folders().home + "/ready_files.txt"; }

std::string ListFiles(const std::vector<std::string>& paths) {
  const std::string home = Folders().home + '/';
  std::string list;
  for (const std::string& path : paths)
    list += (path.starts_with(home) ? path.substr(home.size()) : path) + '\n';
  return list;
}

// Those that are refused for reasons of their own are left out. Without room for all there is none for any.
std::vector<std::string> WriteAllBeside(const std::map<std::string, std::string>& files, disk::State& state) {
  std::vector<std::string> ready;
  const auto isReady = [&](const std::string& path) { return std::ranges::find(ready, path) != ready.end(); };
  std::size_t before = 0;
  do {
    before = ready.size();
    state = disk::State::Fine;
    for (const auto& [path, content] : files) {
      if (isReady(path)) continue;
      try {
        disk::WriteBeside(path, content);
        ready.push_back(path);
      } catch (const disk::Refusal& refusal) {
        state = refusal.state;
      } catch (const Error&) {
        state = disk::State::Locked;
      }
      if (state == disk::State::Full) return ready;
    }
    // A disk that has come back in the meantime takes the first ones too.
  } while (ready.size() > before && ready.size() < files.size());
  return ready;
}

// The whole disk, and not only a file that nothing may replace.
bool HasDiskGone(int reason) {
  return reason != EACCES && reason != EPERM && disk::StateAfter(reason) != disk::State::Fine;
}

// The files that lie ready take their places. Gives back those that could not, and why. When the disk has
// gone in the midst of it, the list stays, for the next try or the next start.
std::map<std::string, int> TakePlaces(Queue& queue, const std::vector<std::string>& ready) {
  std::map<std::string, int> refused;
  for (const std::string& path : ready) {
    if (const int reason = disk::Rename(disk::Beside(path), path)) refused[path] = reason;
  }
  const bool hasDiskGone = std::ranges::any_of(refused | std::views::values, HasDiskGone);
  if (!hasDiskGone && (unlink(ListOfReadyFiles().c_str()) == 0 || errno == ENOENT)) queue.listed.clear();
  return refused;
}

// What belongs together lies in several files, and in any order of writing a kill would leave some without
// the others. So all are written beside the old ones first. With the list of them they count: what is left is
// renaming, which needs no room, and which the next start can finish. Until it is finished, nothing else may
// be written beside them.
void WriteTogether(Queue& queue) {
  if (!queue.listed.empty()) TakePlaces(queue, queue.listed);
  if (!queue.listed.empty()) return void(disk::state = disk::State::Locked);
  disk::State state = disk::State::Fine;
  const std::vector<std::string> ready = WriteAllBeside(queue.waiting, state);
  bool isTooSoon = state == disk::State::Full;
  try {
    if (!isTooSoon && ready.size() > 1) {
      WriteFile(ListOfReadyFiles(), ListFiles(ready));
      queue.listed = ready;
    }
  } catch (const disk::Refusal& refusal) {
    state = refusal.state;
    isTooSoon = HasDiskGone(refusal.reason);  // without a list, if only its folder is locked
  }
  if (isTooSoon) {
    for (const std::string& path : ready) unlink(disk::Beside(path).c_str());
  } else {
    const auto refused = TakePlaces(queue, ready);
    for (const std::string& path : ready) {
      if (!refused.contains(path)) queue.waiting.erase(path);
    }
    if (!refused.empty()) state = disk::State::Locked;
  }
  disk::state = queue.waiting.empty() ? disk::State::Fine : state;
}

}  // namespace

void StopWaiting(const std::string& path) {
  const std::lock_guard guard(TheQueue().lock);
  std::erase_if(TheQueue().waiting,
                [&](const auto& file) { return file.first == path || file.first.starts_with(path + '/'); });
}

bool KeepFile(const std::string& path, std::string_view content) {
  Queue& queue = TheQueue();
  const std::lock_guard guard(queue.lock);
  if (queue.waiting.empty() && queue.listed.empty()) {
    try {
      WriteFile(path, content);
      return true;
    } catch (const disk::Refusal& refusal) {
      queue.waiting[path] = content;
      disk::state = refusal.state;
      return false;
    }
  }
  queue.waiting[path] = content;  // a small one that finds room must not run ahead
  WriteTogether(queue);
  return !queue.waiting.contains(path);
}

bool WriteWaitingFiles() {
  Queue& queue = TheQueue();
  const std::lock_guard guard(queue.lock);
  disk::state = disk::State::Fine;
  if (!queue.waiting.empty()) WriteTogether(queue);
  return queue.waiting.empty();
}

void FinishWaitingFiles() {
  const std::string list = ListOfReadyFiles();
  if (!FileExists(list)) return;
  Queue& queue = TheQueue();
  const std::lock_guard guard(queue.lock);
  // Whatever can't be finished must not keep the game from starting, now and each time.
  queue.listed.clear();
  const bool isRead = Fence([&] {
    for (const auto line : std::views::split(ReadFile(list), '\n')) {
      if (!line.empty())
        queue.listed.push_back(std::filesystem::path(Folders().home) / std::string_view(line));
    }
  });
  if (!isRead) return void(unlink(list.c_str()));
  for (const auto& [path, reason] : TakePlaces(queue, queue.listed)) {
    if (reason != ENOENT)  // else it has had its place before
      LogError("{} can't take its place: {}", disk::Beside(path), std::strerror(reason));
  }
}

bool IsDiskFull() { return disk::state == disk::State::Full; }
bool IsDiskLocked() { return disk::state == disk::State::Locked; }

}  // namespace platform
