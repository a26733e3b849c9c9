#pragma once

#include <map>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "core/helpers/validation.h"
#include "platform/container/container.h"
#include "platform/draw/pictures/pictures.h"

namespace platform {
class Image;
}

namespace Vestra {

struct RewardData;

// The sprites of an atlas that were asked for so far.
class SpriteAtlasLibrary final : public platform::Counted {
 public:
  explicit SpriteAtlasLibrary(platform::Ptr<platform::SpriteAtlas> spriteAtlas)
      : _spriteAtlas(std::move(spriteAtlas)) {}
  platform::Ptr<platform::Sprite> GetSprite(std::string_view name);

 private:
  platform::Ptr<platform::SpriteAtlas> _spriteAtlas;
  std::map<std::string, platform::Ptr<platform::Sprite>, std::less<>> _dictTable;
};

// Which atlas the merge game's pictures come from. An atlas that content does not name is the one called like
// its type.
class AtlasConfig final : public platform::Counted {
 public:
  static void Describe(platform::Description<AtlasConfig>);
  static inline platform::Ref<AtlasConfig> Instance;

  void InstallBindings(platform::Container& container);

  platform::Ptr<SpriteAtlasLibrary> GetAtlas(AtlasType type);  // none while it is being fetched
  platform::Ptr<platform::Sprite> GetSprite(AtlasType typeEnum, std::string_view spriteName);

  platform::Ptr<platform::Sprite> GetItemIcon(ItemType type);
  platform::Ptr<platform::Sprite> GetShopIcon(std::string_view key);
  platform::Ptr<platform::Sprite> GetEventCustomer(std::string_view key);
  platform::Ptr<platform::Sprite> GetSceneGameIcon(std::string_view key);
  platform::Ptr<platform::Sprite> GetQuestIcon(std::string_view areaKey) { return GetSceneGameIcon(areaKey); }
  platform::Ptr<platform::Sprite> GetLobbyObject(std::string_view key);
  platform::Ptr<platform::Sprite> GetLobbyObjectIcon(std::string_view objectKey);  // none for an unknown one
  platform::Ptr<platform::Sprite> GetLobbyItemIcon(std::string_view lobbyItemKey) {
    return GetLobbyObjectIcon(lobbyItemKey);
  }
  platform::Ptr<platform::Sprite> GetProfileIcon(int index);
  platform::Ptr<platform::Sprite> GetIcon(const RewardData& reward);

  // At the end of the frame, as large as fits into what is around the image.
  static void SetItemIcon(ItemType type, platform::Image& image);
  // The same, unless the owner has ended by then.
  static void SetItemIcon(ItemType type, platform::Image& image, platform::Counted& owner);
  // In the size that the image has.
  static void SetItemIcon2(ItemType type, platform::Image& image);

  void Dispose();
  bool Valid() const { return GameValidor::Valid(_atlas); }

 private:
  UnitySerializedDictionary<AtlasType, platform::Ptr<platform::SpriteAtlas>> _atlas;
  std::map<AtlasType, platform::Ptr<SpriteAtlasLibrary>> _dictAtlasSpriteCache;
};

}  // namespace Vestra
