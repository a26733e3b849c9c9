#pragma once

#include "platform/files/files.h"

namespace platform {

// The path itself, or with the first number that no file has.
inline std::string FreeFileName(const std::string& path) {
  std::string name = path;
  for (int number = 2; FileExists(name); ++number) name = path + std::to_string(number);
  return name;
}

}  // namespace platform
