/*
 * Finds the program's content by path, in the shipped resources.zip or, once ReadContentFrom has
 * named a folder, among loose files there. Each call looks at looseFiles anew, and an empty name
 * means the pack.
 */
#include "platform/object/content.h"

#include <algorithm>
#include <filesystem>

#include "platform/data/files.h"
#include "platform/data/folders.h"
#include "platform/data/zip.h"

namespace platform {

namespace {

std::string looseFiles;  // the folder, when they are not read from the pack

const ZipArchive& Pack() {
  // Opened at the first use and kept, so a program that reads loose files from the beginning does
  // not need the pack.
  static const ZipArchive pack = ZipArchive::FromFile(ShippedFolder() + "/resources.zip");
  return pack;
}

std::vector<std::string> LooseNames() {
  std::vector<std::string> names;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(looseFiles)) {
    // Relative to the folder, so that ReadContent can take these names as paths.
    if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(looseFiles).string());
  }
  // A directory is listed in no fixed order.
  std::ranges::sort(names);
  return names;
}

}  // namespace

std::optional<std::string> ReadContent(std::string_view path) {
  if (looseFiles.empty()) {
    if (!Pack().Has(path)) return std::nullopt;
    return Pack().Read(path);
  }
  const std::string file = InFolder(looseFiles, path);
  if (!FileExists(file)) return std::nullopt;
  return ReadFile(file);
}

std::vector<std::string> ContentNames(std::string_view start) {
  std::vector<std::string> names = looseFiles.empty() ? Pack().Names() : LooseNames();
  std::erase_if(names, [&](const std::string& name) { return !name.starts_with(start); });
  return names;
}

void ReadContentFrom(std::string folder) { looseFiles = std::move(folder); }

}  // namespace platform
