#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/loop/time.h"

// Files and folders of the device. What goes wrong raises, with the path and the reason.
namespace platform {

bool FileExists(const std::string& path);
std::string ReadFile(const std::string& path);
// Makes missing folders. The file holds either the old content or the new one, whole, whenever the program or
// the device stops.
void WriteFile(const std::string& path, std::string_view content);
bool DeleteFile(const std::string& path);                         // false when there was none
void RenameFile(const std::string& path, const std::string& to);  // over a file that has that name
DateTime LastWriteTime(const std::string& path);                  // in UTC

bool FolderExists(const std::string& path);
void CreateFolder(const std::string& path);  // with those above it
bool DeleteFolder(const std::string& path);  // with all that is in it; false when there was none
std::vector<std::string> FilesIn(const std::string& folder);  // names, sorted; none in a missing folder
std::vector<std::string> FoldersIn(const std::string& folder);

// --- A disk that takes nothing

// Writes what must not be lost. On a disk that is full or locked the old file stays, and the new content
// waits in memory, until it is written, replaced or deleted: then the answer is false. What else goes wrong
// raises.
bool KeepFile(const std::string& path, std::string_view content);
bool WriteWaitingFiles();  // true when none is left
bool IsDiskFull();         // some file or folder has found no room since WriteWaitingFiles last succeeded
bool IsDiskLocked();  // something waits, though there is room: the disk is read-only, broken or forbidden

// For tests: as if the disk had no room for a file of more bytes.
void SetRoomForFiles(std::optional<std::size_t> bytes);
// For tests: as if each writing and renaming failed for this reason, like EROFS, once so many have succeeded;
// 0 ends it.
void SetFaultOfDisk(int reason, int deedsBefore = 0);

// Folder and name joined. A name from outside that would lead out of the folder raises.
std::string InFolder(std::string_view folder, std::string_view name);

// The last one, with its dot; empty for "name" and "name.".
std::string_view ExtensionOf(std::string_view path);

}  // namespace platform
