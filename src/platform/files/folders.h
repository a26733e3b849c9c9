#pragma once

#include <string>

namespace platform {

// Where the program keeps its files on this device, and where it finds those that ship with it.
struct DeviceFolders {
  std::string home;       // all that is kept, the next three too
  std::string data;       // what must last
  std::string cache;      // what can be fetched or made again
  std::string ownFiles;   // pictures that only this program sees
  std::string streaming;  // files that ship with the program as they are; never written to
};

// Until KeepFilesIn is called the home is an empty folder that ends with the program: tests leave nothing.
const DeviceFolders& Folders();
void KeepFilesIn(const std::string& home);
void StartWithEmptyFolders();

// Raises, in words for the player, unless files can be written, and those that are there read, in it and in
// every folder below.
void CheckWritable(const std::string& folder);
// Raises, in words for the player, when the program was copied without files that ship with it.
void CheckShipped(const std::string& folder);
// Keeps other programs from the home until this one ends. Raises when another has it.
void ClaimHome();

// The home of the player's files when nobody names another.
std::string UsualHome();

// The folder of what the build made of content/.
std::string ShippedFolder();

}  // namespace platform
