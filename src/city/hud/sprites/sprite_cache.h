/*
 * Keeps downloaded pictures in one folder per kind and clears out old ones. DeleteExpired walks a
 * folder and leaves the decision to a rule; DeleteExpiredByTime passes it the rule of age.
 */
#pragma once

#include <string>

#include "platform/files/files.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "telemetry/report.h"

namespace Ostrel {

ENUM(SpriteCacheType, Avatars, News);

// The folders of the device in which downloaded pictures are kept.
class SpriteCache {
 public:
  static constexpr std::string_view AVATARS_DIR_NAME = "Avatars", NEWS_DIR_NAME = "News";
  static constexpr platform::TimeSpan expirationTime = platform::TimeSpan::Days(1);

  static std::string GetDirPath(SpriteCacheType type);  // made when it is missing
  static bool IsExpiredByTime(const std::string& path);
  static void DeleteExpiredByTime(SpriteCacheType cacheType) { DeleteExpired(cacheType, IsExpiredByTime); }

  // The rule gets the full path of a file and returns true if it is to go.
  template <class Rule>
  static void DeleteExpired(SpriteCacheType cacheType, Rule isExpired) {
    // An exception is reported and ends this pass; the files not yet reached stay until the next
    // call.
    try {
      const std::string folder = GetDirPath(cacheType);
      for (const std::string& name : platform::FilesIn(folder)) {
        const std::string path = platform::InFolder(folder, name);
        if (isExpired(path)) platform::DeleteFile(path);
      }
    } catch (...) {
      Vestra::Report::Error(std::current_exception(), "SpriteCache/DeleteExpired");
    }
  }
};

}  // namespace Ostrel
