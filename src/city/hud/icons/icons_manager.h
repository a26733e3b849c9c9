#pragma once

#include <optional>
#include <string>

#include "core/results/singletons.h"

namespace Ostrel {

class BundleSet;

// Knows which picture stands for a thing of the city.
class IconsManager final : public Vestra::Singleton<IconsManager> {
 public:
  static constexpr std::string_view SPRITE_ICONS = "Sprite/Icons/";
  static constexpr std::string_view UNKNOWN_AWARD_ICON_NAME = "award_unknown_icon";

  // An item that places an entity looks like that entity. With `unknownEnabled`, one for which the player
  // would get something else is a question mark. None when it has no picture.
  std::optional<std::string> GetItemIconPath(int itemId, bool unknownEnabled) const;
  static std::string GetItemIconPathFromName(std::string_view name);

  void FillBundles(BundleSet& bundleSet) const;  // what any icon may need
};

}  // namespace Ostrel
