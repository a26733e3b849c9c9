#pragma once

#include <string>

#include "platform/content/content_pack.h"

namespace Ostrel {

// The files of the bundles on this device. They are kept as they were served, masked; beside each stands the
// hash of its plain content. Nothing here raises: what goes wrong is logged, and counts as not there.
class BundleFiles {
 public:
  static constexpr std::string_view ExtraCacheDirName = ".extra";

  // The cache with the files of the configuration in its extra folder.
  static std::string BundlesCache();
  static std::string ExtraCacheDirPath();

  // Of a bundle, by its published name: where it is kept, and where the copy lies that ships with the
  // program.
  static std::string GetBundlesCachePath(std::string_view fileName);
  static std::string GetBundlesStreamingPath(std::string_view fileName);

  // None unless the file is a bundle of that hash; an empty hash accepts any. A wrong file is deleted.
  static platform::Ptr<platform::ContentPack> GetCachedBundle(const std::string& cachedPath,
                                                              std::string_view hash);
  static bool UpdateHashFile(const std::string& filePath);  // writes the hash of a bundle down
  static void DeleteBundle(const std::string& path);        // with its hash

  static bool SafeCheckPathExists(const std::string& path);
  static bool SafeDeleteFile(const std::string& filename);
  static std::string SafeReadFile(const std::string& filePath);  // empty when it cannot be read
  static bool SafeWriteFile(const std::string& filePath, std::string_view data);
};

}  // namespace Ostrel
