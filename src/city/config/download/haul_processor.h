#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/download/outer_site.h"
#include "platform/loop/task.h"

namespace Ostrel {

// Delivers the files of the configuration: from the cache when it holds the right one, else from the first
// root that has it.
class HaulProcessor {
 public:
  // The file is about to be asked for: it counts as still to come, unless it is on the device.
  static void PreorderPrepareConfig(std::string_view configName);

  // The plain bytes of the file. None when it cannot be had, or when the server does not name it.
  static platform::Task<std::optional<std::string>> Request(std::string name);
  static platform::Task<std::optional<std::string>> Request(std::vector<std::string> rootUrls,
                                                            ConfigItem configItem);
  // The text in a zipped file: "lang_english.json.zip" holds "lang_english.json".
  static platform::Task<std::optional<std::string>> RequestZip(std::string name);

  // Who cannot use a file says so: the next request fetches it anew.
  static void Forget(std::string_view name);

 private:
  // As served. None unless the file has that hash; an empty one accepts any file, and none at all no file.
  static std::optional<std::string> TryReadFromCache(const std::optional<std::string>& hash,
                                                     const std::string& cachedPath);
  static platform::Task<std::optional<std::string>> Download(std::vector<std::string> rootUrls,
                                                             ConfigItem configItem);
  static void WriteToCache(const std::string& cachedPath, std::string_view bytes);

  static inline int currentRootUrlIdx = 0;  // of the root that worked last
};

}  // namespace Ostrel
