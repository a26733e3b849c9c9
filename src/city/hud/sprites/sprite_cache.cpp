/*
 * Makes and names the folder for a kind of picture, and judges a file's age by its last writing,
 * so a rewritten picture starts afresh.
 */
#include "city/hud/sprites/sprite_cache.h"

#include "platform/files/folders.h"

namespace Ostrel {

using namespace platform;

std::string SpriteCache::GetDirPath(SpriteCacheType type) {
  const std::string folder =
      InFolder(Folders().ownFiles, type == SpriteCacheType::Avatars ? AVATARS_DIR_NAME : NEWS_DIR_NAME);
  CreateFolder(folder);
  return folder;
}

bool SpriteCache::IsExpiredByTime(const std::string& path) {
  return DateTime::UtcNow() - LastWriteTime(path) > expirationTime;
}

}  // namespace Ostrel
