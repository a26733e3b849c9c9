#include "platform/files/folders.h"

#include <cstdlib>
#include <filesystem>
#include <optional>

#include "platform/files/files.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

struct Home {
  ~Home() {
    if (temporary) Fence([this] { DeleteFolder(folders.home); });
  }
  DeviceFolders folders;
  bool temporary;
};

std::optional<Home> current;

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

}  // namespace

const DeviceFolders& Folders() {
  if (!current) {
    const std::string temporary = std::filesystem::temp_directory_path().string();
    std::string home = temporary + "/town-XXXXXX";
    if (!mkdtemp(home.data())) Raise("cannot create a folder in {}", temporary);
    MoveTo(home, true);
  }
  return current->folders;
}

void KeepFilesIn(const std::string& home) { MoveTo(std::filesystem::absolute(home).string(), false); }

void StartWithEmptyFolders() { current.reset(); }

std::string UsualHome() {
  const std::string data = Setting("XDG_DATA_HOME");
  return (data.empty() ? Setting("HOME") + "/.local/share" : data) + "/town";
}

std::string ShippedFolder() {
  static const std::string folder =
      (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content").string();
  return folder;
}

}  // namespace platform
