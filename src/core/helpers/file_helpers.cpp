/*
 * Turns byte counts into short texts and empties or removes folders. ClearDirectory lets errors
 * through to its caller, while SafeDeleteDirectory catches them and logs them.
 */
#include "core/helpers/file_helpers.h"

#include "platform/files/files.h"
#include "platform/object/errors.h"

namespace Vestra {

using namespace platform;

std::string FileSizeHelper::HumanReadableSize(std::int64_t size) {
  if (size < 1024) return Format("{} b", size);
  // Units step at 1024: 1023 gives "1023 b", 1024 gives "1.00 Kb".
  if (size < 1024 * 1024) return Format("{:.2f} Kb", size / 1024.0f);
  return Format("{:.2f} Mb", size / (1024.0f * 1024.0f));
}

std::string FileSizeHelper::GetMegabytes(std::uint64_t size) {
  return Format("{:.2f}", size / 1024.0f / 1024.0f);
}

void FileSystemHelper::ClearDirectory(const std::string& dir) {
  if (!FolderExists(dir)) Raise("there is no directory {}", dir);
  // An error here leaves the rest of the folder as it is, with the entries before it already gone.
  for (const std::string& name : FilesIn(dir)) DeleteFile(InFolder(dir, name));
  for (const std::string& name : FoldersIn(dir)) DeleteFolder(InFolder(dir, name));
}

void FileSystemHelper::SafeDeleteDirectory(const std::string& path) {
  Log("FileSystemHelper> SafeDeleteDirectory: {}", path);
  try {
    // A missing folder is raised as an error so that the catch below logs it like the others.
    if (!DeleteFolder(path)) Raise("there is no directory {}", path);
  } catch (...) {
    LogError("{}", CurrentErrorText());
  }
}

}  // namespace Vestra
