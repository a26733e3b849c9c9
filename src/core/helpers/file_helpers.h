#pragma once

#include <cstdint>
#include <string>

namespace Vestra {

class FileSizeHelper {
 public:
  static std::string HumanReadableSize(std::int64_t size);  // "512 b", "1.50 Kb", "20.00 Mb"
  static std::string GetMegabytes(std::uint64_t size);      // "20.00"
};

class FileSystemHelper {
 public:
  static void ClearDirectory(const std::string& dir);        // the directory itself stays; errors raise
  static void SafeDeleteDirectory(const std::string& path);  // errors are logged
};

}  // namespace Vestra
