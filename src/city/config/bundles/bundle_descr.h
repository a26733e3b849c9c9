#pragma once

#include <string>
#include <vector>

#include "platform/object/enum.h"

namespace Ostrel {

// What the map of bundles says about one of them.
struct BundleDescr {
  static void Describe(platform::Description<BundleDescr>);

  std::string Name;                              // "Entity/building.asbd"
  std::string Hash;                              // of its plain content; empty accepts any
  std::uint32_t Size = 0;                        // bytes
  std::vector<std::string> DirectDeps, AllDeps;  // names of the bundles that it needs
  std::vector<std::string> AddressNames;         // its assets: "Assets/Resources/Entity/house.json"
};

// The map, a bundle of its own. The build writes it.
struct BundlesAssetsMap {
  static constexpr std::string_view AssetsMapBundleName = "boot/assetsmap.asbd";
  static constexpr std::string_view FileName = "BundlesAssetsMap.json";

  static void Describe(platform::Description<BundlesAssetsMap>);
  std::vector<BundleDescr> BundleDescrs;
};

}  // namespace Ostrel
