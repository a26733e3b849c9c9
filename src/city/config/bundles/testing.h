/*
 * Sets up bundles for tests without real servers. Add packs and masks the files of a bundle, puts
 * them on the second server and describes them in the map; Start publishes that map as a bundle
 * too and lets the manager read it. Add everything before Start, since the map is written out
 * there and later bundles would not be in it.
 */
#pragma once

#include "city/config/bundles/bundle_manager.h"
#include "city/config/bundles/my_bundle_stream.h"
#include "city/config/download/testing.h"
#include "platform/data/json.h"

namespace Ostrel {

// Two servers with some bundles and their map.
struct BundleWorld : ContentWorld {
  BundleManager& manager = *BundleManager::Instance;
  BundlesAssetsMap map;

  ~BundleWorld() { manager.Dispose(); }

  void Add(const std::string& name, const std::vector<platform::ZipEntry>& entries,
           std::vector<std::string> needs = {}) {
    const std::string plain = platform::Zip(entries);
    BundleDescr& descr = map.BundleDescrs.emplace_back();
    descr.Name = name;
    // Hash and size are those of the plain archive, not of the masked file.
    descr.Hash = platform::ContentHash(plain);
    descr.Size = static_cast<std::uint32_t>(plain.size());
    // Both lists are the same, so a test has to name indirect needs itself.
    descr.DirectDeps = descr.AllDeps = std::move(needs);
    for (const platform::ZipEntry& entry : entries) {
      // The first folder is replaced: templates/Entity/house.json becomes
      // Assets/Resources/Entity/house.json.
      descr.AddressNames.push_back("Assets/Resources/" + entry.name.substr(entry.name.find('/') + 1));
    }
    second->files[Published(name)] = MyBundleStream::EncryptBundle(plain);
  }
  std::optional<std::string> Start(std::string mapText) {
    const std::string plain = platform::Zip({{std::string(map.FileName), std::move(mapText)}});
    const std::string name = Published(map.AssetsMapBundleName);
    BundlesData& data = OuterSite::Instance().BundlesData;
    data = {.BundlesVersion = 3, .RootUrls = {first->address, second->address}};
    data.Items = {{"Android", name, platform::ContentHash(plain)}};
    second->files[name] = MyBundleStream::EncryptBundle(plain);
    return ResultOf(manager.InitResources());
  }
  void Start() {
    REQUIRE(Start(platform::ToJson(map)) == std::nullopt);
    const std::vector<std::string> errors = platform::TakeErrors();  // the map that has shipped is another
    REQUIRE(errors.size() == 1);
    CHECK(errors[0].starts_with("[InitResources][GetCachedBundle] get "));
  }
  void Wait() {
    platform::FramesUntil(*this, [&] { return !manager.BundlePreparer->KeepWaiting(); });
  }
};

}  // namespace Ostrel
