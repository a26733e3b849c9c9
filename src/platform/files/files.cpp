#include "platform/files/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <map>
#include <mutex>
#include <ranges>

#include "platform/files/folders.h"
#include "platform/files/half_written.h"
#include "platform/files/waiting_files.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

namespace fs = std::filesystem;

enum class DiskState { Fine, Full, Locked };

// The disk takes nothing now, and may do so later.
struct Refusal : Error {
  Refusal(std::string text, DiskState state, int reason)
      : Error(std::move(text)), state(state), reason(reason) {}
  DiskState state;
  int reason;
};

// Files are written on several threads.
struct Disk {
  std::atomic<DiskState> state = DiskState::Fine;
  std::atomic<std::size_t> room = SIZE_MAX;
  std::atomic<int> fault = 0, deedsBeforeFault = 0;
  std::atomic<void (*)()> watcher = nullptr;
  std::mutex lock;
  std::map<std::string, std::string> waiting;  // contents by their paths
  std::vector<std::string> listed;             // that lie ready, in a list on the disk as well

  int Fault() { return fault != 0 && --deedsBeforeFault < 0 ? fault.load() : 0; }
};

Disk& TheDisk() {
  static auto& disk = *new Disk;
  return disk;
}

// What waits for this file, or for any in this folder.
void StopWaiting(const std::string& path) {
  const std::lock_guard guard(TheDisk().lock);
  std::erase_if(TheDisk().waiting,
                [&](const auto& file) { return file.first == path || file.first.starts_with(path + '/'); });
}

DiskState StateAfter(int reason) {
  switch (reason) {
    case ENOSPC:
    case EDQUOT:
      return DiskState::Full;
    case EROFS:  // a disk with errors is often made read-only
    case EIO:
    case EACCES:
    case EPERM:
    case ESTALE:  // and one elsewhere can go away for a while
    case ENOTCONN:
    case ENODEV:
    case ENXIO:
    case ETIMEDOUT:
      return DiskState::Locked;
    default:
      return DiskState::Fine;
  }
}

[[noreturn]] void Fail(std::string_view deed, const std::string& path, int reason) {
  std::string text = Format("cannot {} {}: {}", deed, path, std::strerror(reason));
  const DiskState state = StateAfter(reason);
  if (state == DiskState::Fine) throw Error(std::move(text));
  if (state == DiskState::Full) TheDisk().state = state;
  throw Refusal(std::move(text), state, reason);
}

class OpenFile {
 public:
  OpenFile(const std::string& path, int flags, std::string_view deed) : path_(path), deed_(deed) {
    handle_ = open(path.c_str(), flags | O_CLOEXEC, 0644);
    if (handle_ < 0) Fail(deed, path, errno);
  }
  ~OpenFile() {
    if (handle_ >= 0) close(handle_);
  }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  std::string Read() {
    struct stat facts;
    if (fstat(handle_, &facts) < 0) Fail(deed_, path_, errno);
    if (S_ISDIR(facts.st_mode)) Fail(deed_, path_, EISDIR);
    std::string content(static_cast<std::size_t>(facts.st_size) + 1, '\0');
    std::size_t length = 0;
    while (true) {
      // It may have grown since.
      if (length == content.size()) content.resize(std::max<std::size_t>(length + length / 2, 4096));
      const ssize_t count = read(handle_, content.data() + length, content.size() - length);
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) Fail(deed_, path_, errno);
      if (count == 0) break;
      length += static_cast<std::size_t>(count);
    }
    content.resize(length);
    return content;
  }

  void Write(std::string_view content) {
    if (content.size() > TheDisk().room) Fail(deed_, path_, ENOSPC);
    if (const int fault = TheDisk().Fault()) Fail(deed_, path_, fault);
    while (!content.empty()) {
      const ssize_t count = write(handle_, content.data(), content.size());
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) Fail(deed_, path_, errno);
      content.remove_prefix(static_cast<std::size_t>(count));
    }
  }

  void Sync() {
    if (fsync(handle_) < 0 && errno != EINVAL) Fail(deed_, path_, errno);
  }

 private:
  const std::string& path_;
  std::string_view deed_;
  int handle_;
};

// Folders and links to them are followed; other kinds of entries are neither files nor folders.
std::vector<std::string> EntriesOf(const std::string& folder, bool (*wanted)(const fs::directory_entry&)) {
  std::vector<std::string> names;
  std::error_code error;
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    if (wanted(*entry)) names.push_back(entry->path().filename().string());
  }
  if (error && error != std::errc::no_such_file_or_directory) Fail("list", folder, error.value());
  std::ranges::sort(names);
  return names;
}

std::string Beside(const std::string& path) { return path + ".new"; }

void WriteBeside(const std::string& path, std::string_view content) {
  const std::string folder = fs::path(path).parent_path().string();
  if (!folder.empty()) CreateFolder(folder);
  const std::string beside = Beside(path);
  if (access(beside.c_str(), W_OK) != 0) unlink(beside.c_str());  // of another user, whose program was killed
  try {
    OpenFile file(beside, O_WRONLY | O_CREAT | O_TRUNC, "write");
    if (const auto watcher = TheDisk().watcher.load()) {
      file.Write(content.substr(0, content.size() / 2));
      watcher();
      content.remove_prefix(content.size() / 2);
    }
    file.Write(content);
    file.Sync();
  } catch (const Error&) {
    unlink(beside.c_str());  // half a file would take the last room from smaller ones
    throw;
  }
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
std::vector<std::string> WriteAllBeside(const std::map<std::string, std::string>& files, DiskState& state) {
  std::vector<std::string> ready;
  const auto isReady = [&](const std::string& path) { return std::ranges::find(ready, path) != ready.end(); };
  std::size_t before = 0;
  do {
    before = ready.size();
    state = DiskState::Fine;
    for (const auto& [path, content] : files) {
      if (isReady(path)) continue;
      try {
        WriteBeside(path, content);
        ready.push_back(path);
      } catch (const Refusal& refusal) {
        state = refusal.state;
      } catch (const Error&) {
        state = DiskState::Locked;
      }
      if (state == DiskState::Full) return ready;
    }
    // A disk that has come back in the meantime takes the first ones too.
  } while (ready.size() > before && ready.size() < files.size());
  return ready;
}

int Rename(const std::string& path, const std::string& to) {  // 0, or why it failed
  if (const int fault = TheDisk().Fault()) return fault;
  return std::rename(path.c_str(), to.c_str()) == 0 ? 0 : errno;
}

// The whole disk, and not only a file that nothing may replace.
bool HasDiskGone(int reason) {
  return reason != EACCES && reason != EPERM && StateAfter(reason) != DiskState::Fine;
}

// The files that lie ready take their places. Gives back those that could not, and why. When the disk has
// gone in the midst of it, the list stays, for the next try or the next start.
std::map<std::string, int> TakePlaces(Disk& disk, const std::vector<std::string>& ready) {
  std::map<std::string, int> refused;
  for (const std::string& path : ready) {
    if (const int reason = Rename(Beside(path), path)) refused[path] = reason;
  }
  const bool hasDiskGone = std::ranges::any_of(refused | std::views::values, HasDiskGone);
  if (!hasDiskGone && (unlink(ListOfReadyFiles().c_str()) == 0 || errno == ENOENT)) disk.listed.clear();
  return refused;
}

// What belongs together lies in several files, and in any order of writing a kill would leave some without
// the others. So all are written beside the old ones first. With the list of them they count: what is left is
// renaming, which needs no room, and which the next start can finish. Until it is finished, nothing else may
// be written beside them.
void WriteTogether(Disk& disk) {
  if (!disk.listed.empty()) TakePlaces(disk, disk.listed);
  if (!disk.listed.empty()) return void(disk.state = DiskState::Locked);
  DiskState state = DiskState::Fine;
  const std::vector<std::string> ready = WriteAllBeside(disk.waiting, state);
  bool isTooSoon = state == DiskState::Full;
  try {
    if (!isTooSoon && ready.size() > 1) {
      WriteFile(ListOfReadyFiles(), ListFiles(ready));
      disk.listed = ready;
    }
  } catch (const Refusal& refusal) {
    state = refusal.state;
    isTooSoon = HasDiskGone(refusal.reason);  // without a list, if only its folder is locked
  }
  if (isTooSoon) {
    for (const std::string& path : ready) unlink(Beside(path).c_str());
  } else {
    const auto refused = TakePlaces(disk, ready);
    for (const std::string& path : ready) {
      if (!refused.contains(path)) disk.waiting.erase(path);
    }
    if (!refused.empty()) state = DiskState::Locked;
  }
  disk.state = disk.waiting.empty() ? DiskState::Fine : state;
}

}  // namespace

bool FileExists(const std::string& path) {
  std::error_code error;
  return fs::is_regular_file(path, error);
}

std::string ReadFile(const std::string& path) { return OpenFile(path, O_RDONLY, "read").Read(); }

void WriteFile(const std::string& path, std::string_view content) {
  WriteBeside(path, content);
  RenameFile(Beside(path), path);
}

bool DeleteFile(const std::string& path) {
  StopWaiting(path);
  if (unlink(path.c_str()) == 0) return true;
  if (errno == ENOENT || errno == ENOTDIR) return false;
  Fail("delete", path, errno);
}

void RenameFile(const std::string& path, const std::string& to) {
  if (const int reason = Rename(path, to)) Fail("rename to " + to + " the file", path, reason);
}

DateTime LastWriteTime(const std::string& path) {
  struct stat facts;
  if (stat(path.c_str(), &facts) < 0) Fail("look at", path, errno);
  return DateTime::FromUnixSeconds(static_cast<double>(facts.st_mtim.tv_sec)) +
         TimeSpan(facts.st_mtim.tv_nsec / 100);
}

bool FolderExists(const std::string& path) {
  std::error_code error;
  return fs::is_directory(path, error);
}

void CreateFolder(const std::string& path) {
  std::error_code error;
  fs::create_directories(path, error);
  if (error) Fail("create the folder", path, error.value());
}

bool DeleteFolder(const std::string& path) {
  StopWaiting(path);
  std::error_code error;
  const std::uintmax_t count = fs::remove_all(path, error);
  if (error) Fail("delete the folder", path, error.value());
  return count > 0;
}

std::vector<std::string> FilesIn(const std::string& folder) {
  return EntriesOf(folder, [](const fs::directory_entry& entry) { return entry.is_regular_file(); });
}

std::vector<std::string> FoldersIn(const std::string& folder) {
  return EntriesOf(folder, [](const fs::directory_entry& entry) { return entry.is_directory(); });
}

bool KeepFile(const std::string& path, std::string_view content) {
  Disk& disk = TheDisk();
  const std::lock_guard guard(disk.lock);
  if (disk.waiting.empty() && disk.listed.empty()) {
    try {
      WriteFile(path, content);
      return true;
    } catch (const Refusal& refusal) {
      disk.waiting[path] = content;
      disk.state = refusal.state;
      return false;
    }
  }
  disk.waiting[path] = content;  // a small one that finds room must not run ahead
  WriteTogether(disk);
  return !disk.waiting.contains(path);
}

bool WriteWaitingFiles() {
  Disk& disk = TheDisk();
  const std::lock_guard guard(disk.lock);
  disk.state = DiskState::Fine;
  if (!disk.waiting.empty()) WriteTogether(disk);
  return disk.waiting.empty();
}

void FinishWaitingFiles() {
  const std::string list = ListOfReadyFiles();
  if (!FileExists(list)) return;
  Disk& disk = TheDisk();
  const std::lock_guard guard(disk.lock);
  // Whatever can't be finished must not keep the game from starting, now and each time.
  disk.listed.clear();
  const bool isRead = Fence([&] {
    for (const auto line : std::views::split(ReadFile(list), '\n')) {
      if (!line.empty()) disk.listed.push_back(fs::path(Folders().home) / std::string_view(line));
    }
  });
  if (!isRead) return void(unlink(list.c_str()));
  for (const auto& [path, reason] : TakePlaces(disk, disk.listed)) {
    if (reason != ENOENT)  // else it has had its place before
      LogError("{} can't take its place: {}", Beside(path), std::strerror(reason));
  }
}

bool IsDiskFull() { return TheDisk().state == DiskState::Full; }
bool IsDiskLocked() { return TheDisk().state == DiskState::Locked; }
void WatchHalfWrittenFiles(void (*watcher)()) { TheDisk().watcher = watcher; }
void SetRoomForFiles(std::optional<std::size_t> bytes) { TheDisk().room = bytes.value_or(SIZE_MAX); }
void SetFaultOfDisk(int reason, int deedsBefore) {
  TheDisk().deedsBeforeFault = deedsBefore;
  TheDisk().fault = reason;
}

std::string InFolder(std::string_view folder, std::string_view name) {
  const fs::path inner = fs::path(name).lexically_normal();
  if (inner.empty() || inner.is_absolute() || *inner.begin() == ".." || name.contains('\0')) {
    Raise("the name \"{}\" leads out of its folder", name);
  }
  return (fs::path(folder) / inner).string();
}

std::string_view ExtensionOf(std::string_view path) {
  const std::string_view last = path.substr(path.rfind('/') + 1);
  const std::size_t dot = last.rfind('.');
  return dot == std::string_view::npos || dot + 1 == last.size() ? "" : last.substr(dot);
}

}  // namespace platform
