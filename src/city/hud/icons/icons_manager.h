#pragma once

#include <optional>
#include <string>

#include "city/config/stickers/stickerbook_data.h"
#include "core/results/callback.h"
#include "core/results/singletons.h"

namespace platform {
class Image;
class Sprite;
}  // namespace platform

namespace Ostrel {

class BundleSet;
class ExerciseDescription;
class Resource;
class ResourceType;
class SkinData;

// Knows which picture stands for a thing of the city, and loads it into an image. A spinner turns there
// meanwhile, and stays where a picture is missing. Of several requests for one image the last one wins.
class IconsManager final : public Vestra::Singleton<IconsManager> {
 public:
  using Done = Vestra::Callback<>;
  using Path = std::optional<std::string>;  // none: it has no picture

  static constexpr std::string_view SPRITE_AWARDS_SIMPLE_PATH = "Sprite/Awards/Simple/";
  static constexpr std::string_view SPRITE_AWARDS_BIG_PATH = "Sprite/Awards/Big/";
  static constexpr std::string_view SPRITE_BINGO_LETTER_PATH = "Sprite/Windows/Bingo/";
  static constexpr std::string_view SPRITE_ICONS = "Sprite/Icons/";
  static constexpr std::string_view CHARACTERS_ICONS = "Sprite/Icons/Characters/";
  static constexpr std::string_view CHARACTERS_BIG_ICONS = "Sprite/Icons/Characters/Big/";
  static constexpr std::string_view CHEST_ICONS = "Sprite/Icons/Chests/";
  static constexpr std::string_view STICKERBOOK_CATEGORIES_PATH = "Sprite/Icons/Stickerbook/Categories/";
  static constexpr std::string_view STICKERBOOK_COLLECTIONS_PATH = "Sprite/Icons/Stickerbook/Collections/";
  static constexpr std::string_view STICKERBOOK_STICKERS_PATH = "Sprite/Icons/Stickerbook/Stickers/";
  static constexpr std::string_view UNKNOWN_AWARD_ICON_NAME = "award_unknown_icon";
  static constexpr std::string_view WAIT_SPINNER_ANIMATOR_CONTROLLER_PATH =
      "Sprite/Windows/Common/hypno_anim/zuv_hud_hypno_frame14";

  static void MakeReady();
  void FillBundles(BundleSet& bundleSet) const;  // what any icon may need

  // --- Paths
  static Path GetIconPath(AwardType type, int count);  // more coins make a higher pile
  static Path GetIconPathBig(AwardType type);
  static std::string GetIconPath(char bingoLetter);
  static std::string GetItemIconName(int itemId);  // empty for an unknown item
  // An item that places an entity looks like that entity. With `unknownEnabled`, one for which the player
  // would get something else is a question mark.
  Path GetItemIconPath(int itemId, bool unknownEnabled) const;
  static std::string GetItemIconPathFromName(std::string_view name);
  static std::string GetChestIconImagePath(std::string_view iconName);

  // --- Images
  void SetIconToImage(platform::Image& image, AwardType type, int count = 1, Done action = {}) const;
  void SetIconToImage(platform::Image& image, char bingoLetter) const;
  void SetIconToImage(platform::Image& image, std::string_view path, bool setNativeSize = false) const;
  void SetIconToImageBig(platform::Image& image, AwardType type) const;
  void SetItemIconToImage(platform::Image& image, int itemId, Done action = {},
                          bool unknownEnabled = true) const;
  // From another set of pictures, where that has it.
  void SetItemIconToImage(platform::Image& image, int itemId, std::string_view alterPath,
                          std::string_view alterSuffix) const;
  void SetItemIconToImage(platform::Image& image, std::string_view name) const;
  bool SetEntityThumbToImage(platform::Image& image, int id, Done action = {}) const;
  void SetEntitySkinToImage(platform::Image& image, const SkinData& data, Done action = {}) const;
  void SetChestIconToImage(platform::Image& image, std::string_view iconName) const;
  void SetPersonageIconToImage(platform::Image& image, std::string_view personage, bool failIcon = false,
                               bool big = false) const;
  void SetStickerbookCategoryIconToImage(platform::Image& image,
                                         Stickerbook::StickerbookCategoryType categoryType) const;
  void SetStickerbookCollectionIconToImage(platform::Image& image, int collectionId) const;
  void SetStickerIconToImage(platform::Image& image, int stickerId, bool setNativeSize = false) const;
  void SetResourceToIcon(platform::Image& img, const Resource& res, Done action = {}) const;
  void SetResourceToIcon(platform::Image& img, const ResourceType& res, Done action = {},
                         bool unknownEnabled = true) const;
  void SetIconByExerciseDescription(platform::Image& icon,
                                    const ExerciseDescription& exerciseDescription) const;

  // False, with the image as it was, when there is no such picture.
  static bool SetWaitAssetToImage(platform::Image& image, const Path& path, Done action = {},
                                  bool cache = false);
  static void CheckForMissingIcon(platform::Image& image);
  // For a copy of something whose icon had not come yet.
  static void FindSpinnerAndSetIcon(platform::SceneObject& root, platform::Ptr<platform::Sprite> icon);
};

}  // namespace Ostrel
