/*
 * Settles where the program's files live and checks that they can be used. One Home is current at
 * a time: KeepFilesIn names it, or else the first call of Folders makes a temporary one, which is
 * deleted when it is replaced or the program ends. ClaimHome locks the home that is current when
 * it is called, so KeepFilesIn has to come before it.
 */
#include "platform/files/folders.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <optional>

#include "platform/files/files.h"
#include "platform/net/wire/network_thread.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

// Owns its folder on the disk only when it is temporary; a home named by KeepFilesIn is left
// alone.
struct Home {
  ~Home() {
    if (temporary) Fence([this] { DeleteFolder(folders.home); });
  }
  DeviceFolders folders;
  bool temporary;
};

std::optional<Home> current;

// Lets go of the old home first, which deletes it if it was temporary. Only paths are put together
// here; no folder is made.
void MoveTo(const std::string& home, bool temporary) {
  current.reset();
  current.emplace(DeviceFolders{.home = home,
                                .data = home + "/data",
                                .cache = home + "/cache",
                                .ownFiles = home + "/files",
                                .streaming = ShippedFolder() + "/streaming"},
                  temporary);
}

std::string Setting(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// Services and bare shells may not name it.
std::string HomeOfUser() {
  // An empty HOME counts as none. Then the user database is asked, and last the working folder is
  // taken.
  if (std::string home = Setting("HOME"); !home.empty()) return home;
  const passwd* const user = getpwuid(getuid());
  return user ? user->pw_dir : std::filesystem::current_path().string();
}

}  // namespace

// The reference points into the current home, so it must not be kept across KeepFilesIn or
// StartWithEmptyFolders.
const DeviceFolders& Folders() {
  if (!current) {
    std::error_code error;
    const std::string temporary = std::filesystem::temp_directory_path(error).string();
    if (error) Raise("there is no folder for temporary files: {}", error.message());
    std::string home = temporary + "/town-XXXXXX";
    // Writes the name it has chosen over the six X, so home then names the new folder.
    if (!mkdtemp(home.data())) Raise("cannot create a folder in {}", temporary);
    MoveTo(home, true);
  }
  return current->folders;
}

// Made absolute, so that a later change of the working folder doesn't move the files.
void KeepFilesIn(const std::string& home) { MoveTo(std::filesystem::absolute(home).string(), false); }

void StartWithEmptyFolders() {
  if (current) internal::FinishNetworkDeeds();  // files are written there
  current.reset();
}

void CheckWritable(const std::string& folder) {
  if (FileExists(folder)) Raise("{} is a file, not a folder", folder);
  CreateFolder(folder);
  // Making and renaming files takes the right to write and to enter the folder. The files
  // themselves need only be readable, as a new file takes the place of the old one.
  if (access(folder.c_str(), R_OK | W_OK | X_OK) != 0)
    Raise("the game can't be saved, since {} can't be written to", folder);
  for (const std::string& name : FilesIn(folder)) {
    const std::string file = InFolder(folder, name);
    if (access(file.c_str(), R_OK) != 0) Raise("{} can't be read; it may belong to another user", file);
  }
  for (const std::string& name : FoldersIn(folder)) CheckWritable(InFolder(folder, name));
}

void CheckShipped(const std::string& folder) {
  for (const char* name : {"resources.zip", "pictures.zip", "streaming/ConfigCache", "streaming/CityCache"}) {
    const std::string path = InFolder(folder, name);
    if (access(path.c_str(), R_OK) != 0)
      Raise("a part of the game is missing, which should be in {}. Please install or build it again", path);
  }
}

void ClaimHome() {
  // The lock lasts as long as this descriptor is open, and the system drops it when the program
  // ends, even by a crash. O_CLOEXEC keeps it from programs started by this one.
  const int folder = open(Folders().home.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // never closed
  // Only EWOULDBLOCK means that another holds the lock; other failures don't stop the start.
  if (flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
    Raise("the game is running already, with its files in {}", Folders().home);
  }
}

std::string UsualHome() {
  const std::string data = Setting("XDG_DATA_HOME");
  return (data.empty() ? HomeOfUser() + "/.local/share" : data) + "/town";
}

std::string ShippedFolder() {
  // The link leads to the running program, so its content folder is found from whatever folder it
  // was started.
  static const std::string folder =
      (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content").string();
  return folder;
}

}  // namespace platform
