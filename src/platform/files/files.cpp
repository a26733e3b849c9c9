/*
 * Reads, writes and lists files and folders. New content goes into a file beside the old one, is
 * synced and then renamed over it, so the path holds either the old content or the whole new one.
 * Failures pass through Fail, which sorts them by StateAfter into plain errors and a Refusal by
 * the disk. The settings in Disk let writes and renames fail, or be watched halfway; all threads
 * share them.
 */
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

#include "platform/files/disk.h"
#include "platform/files/half_written.h"
#include "platform/files/waiting_files.h"

namespace platform {

namespace {

namespace fs = std::filesystem;

// Files are written on several threads.
struct Disk {
  // The most that a single Write may bring, not a sum over files.
  std::atomic<std::size_t> room = SIZE_MAX;
  std::atomic<int> fault = 0, deedsBeforeFault = 0;
  std::atomic<void (*)()> watcher = nullptr;

  // Counts down writes and renames only while a fault is set. With 2 deeds before it, the first
  // two succeed, and the third and those after it fail.
  int Fault() { return fault != 0 && --deedsBeforeFault < 0 ? fault.load() : 0; }
};

Disk& TheDisk() {
  // Never destroyed, so that threads still writing while the program ends find it.
  static auto& disk = *new Disk;
  return disk;
}

// The reason is handed in, as making the text could change errno. Only a full disk is noted in
// disk::state; a locked one is told by the Refusal alone. A Refusal is an Error as well, so
// whoever catches Error gets both.
[[noreturn]] void Fail(std::string_view deed, const std::string& path, int reason) {
  std::string text = Format("cannot {} {}: {}", deed, path, std::strerror(reason));
  const disk::State state = disk::StateAfter(reason);
  if (state == disk::State::Fine) throw Error(std::move(text));
  if (state == disk::State::Full) disk::state = state;
  throw disk::Refusal(std::move(text), state, reason);
}

// Keeps a reference to the path and a view of the deed, so both have to outlive it.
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
    // A folder can be opened for reading, so it has to be refused here.
    if (S_ISDIR(facts.st_mode)) Fail(deed_, path_, EISDIR);
    // One byte more than the size: for a file of 100 bytes the first read brings 100 and the
    // second, into the spare byte, finds the end without growing the string.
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
    // Both checks come before the first byte. Empty content counts as a deed too.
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
    // EINVAL comes from special files that cannot be synced.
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
  // The forms with an error code don't throw; an error ends the loop and is judged after it. A
  // missing folder counts as empty.
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    if (wanted(*entry)) names.push_back(entry->path().filename().string());
  }
  if (error && error != std::errc::no_such_file_or_directory) Fail("list", folder, error.value());
  // The system lists entries in no certain order.
  std::ranges::sort(names);
  return names;
}

}  // namespace

namespace disk {

State StateAfter(int reason) {
  // Reasons that lie with the disk give Full or Locked. Others, such as a missing file, stay Fine,
  // and Fail makes a plain Error of them.
  switch (reason) {
    case ENOSPC:
    case EDQUOT:
      return State::Full;
    case EROFS:  // a disk with errors is often made read-only
    case EIO:
    case EACCES:
    case EPERM:
    case ESTALE:  // and one elsewhere can go away for a while
    case ENOTCONN:
    case ENODEV:
    case ENXIO:
    case ETIMEDOUT:
      return State::Locked;
    default:
      return State::Fine;
  }
}

// In the same folder, since a rename works only within one file system.
std::string Beside(const std::string& path) { return path + ".new"; }

void WriteBeside(const std::string& path, std::string_view content) {
  const std::string folder = fs::path(path).parent_path().string();
  if (!folder.empty()) CreateFolder(folder);
  const std::string beside = Beside(path);
  // access also fails when there is no such file; unlink then changes nothing.
  if (access(beside.c_str(), W_OK) != 0) unlink(beside.c_str());  // of another user, whose program was killed
  try {
    OpenFile file(beside, O_WRONLY | O_CREAT | O_TRUNC, "write");
    if (const auto watcher = TheDisk().watcher.load()) {
      // The watcher is called when half is written: of 9 bytes, 4 come before it and 5 after.
      file.Write(content.substr(0, content.size() / 2));
      watcher();
      content.remove_prefix(content.size() / 2);
    }
    file.Write(content);
    // Before the rename, or a power cut could leave the new name with content that never reached
    // the disk.
    file.Sync();
  } catch (const Error&) {
    unlink(beside.c_str());  // half a file would take the last room from smaller ones
    throw;
  }
}

int Rename(const std::string& path, const std::string& to) {
  if (const int fault = TheDisk().Fault()) return fault;
  return std::rename(path.c_str(), to.c_str()) == 0 ? 0 : errno;
}

}  // namespace disk

bool FileExists(const std::string& path) {
  std::error_code error;
  return fs::is_regular_file(path, error);
}

std::string ReadFile(const std::string& path) { return OpenFile(path, O_RDONLY, "read").Read(); }

void WriteFile(const std::string& path, std::string_view content) {
  disk::WriteBeside(path, content);
  RenameFile(disk::Beside(path), path);
}

bool DeleteFile(const std::string& path) {
  StopWaiting(path);
  if (unlink(path.c_str()) == 0) return true;
  // What is not there needs no deleting: false, not an error. ENOTDIR means that a part of the
  // path is no folder.
  if (errno == ENOENT || errno == ENOTDIR) return false;
  Fail("delete", path, errno);
}

void RenameFile(const std::string& path, const std::string& to) {
  if (const int reason = disk::Rename(path, to)) Fail("rename to " + to + " the file", path, reason);
}

DateTime LastWriteTime(const std::string& path) {
  struct stat facts;
  if (stat(path.c_str(), &facts) < 0) Fail("look at", path, errno);
  // TimeSpan counts in steps of 100 nanoseconds: half a second is 500,000,000 / 100 = 5,000,000.
  // Adding them apart keeps them out of the rounding of the double.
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
  // The count is 0 when there was nothing at the path.
  return count > 0;
}

std::vector<std::string> FilesIn(const std::string& folder) {
  return EntriesOf(folder, [](const fs::directory_entry& entry) { return entry.is_regular_file(); });
}

std::vector<std::string> FoldersIn(const std::string& folder) {
  return EntriesOf(folder, [](const fs::directory_entry& entry) { return entry.is_directory(); });
}

void WatchHalfWrittenFiles(void (*watcher)()) { TheDisk().watcher = watcher; }
void SetRoomForFiles(std::optional<std::size_t> bytes) { TheDisk().room = bytes.value_or(SIZE_MAX); }
void SetFaultOfDisk(int reason, int deedsBefore) {
  // The count is set first, because a fault other than 0 switches the counting on.
  TheDisk().deedsBeforeFault = deedsBefore;
  TheDisk().fault = reason;
}

std::string InFolder(std::string_view folder, std::string_view name) {
  // Works on the text alone: "a/../b" becomes "b" and is taken, "a/../../b" becomes "../b" and is
  // refused. A zero byte is refused because system calls would end the path there.
  const fs::path inner = fs::path(name).lexically_normal();
  if (inner.empty() || inner.is_absolute() || *inner.begin() == ".." || name.contains('\0')) {
    Raise("the name \"{}\" leads out of its folder", name);
  }
  return (fs::path(folder) / inner).string();
}

std::string_view ExtensionOf(std::string_view path) {
  // Without a slash, npos + 1 is 0 and the whole path is taken. Dots in folder names don't count:
  // "a.b/c" gives "", "x.tar.gz" gives ".gz", and "name." gives "".
  const std::string_view last = path.substr(path.rfind('/') + 1);
  const std::size_t dot = last.rfind('.');
  return dot == std::string_view::npos || dot + 1 == last.size() ? "" : last.substr(dot);
}

}  // namespace platform
