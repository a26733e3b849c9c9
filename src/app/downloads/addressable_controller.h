#pragma once

#include "core/resources/asset_load_request.h"
#include "core/results/callback.h"
#include "core/results/singletons.h"
#include "platform/content/asset_catalogue.h"

namespace Vestra {

class UserData;

// Content of the merge game that is not on every device: how much of it is missing, how it is fetched, and
// how it is loaded by its key. Of several downloads at a time the latest is told of the progress.
class AddressableController final : public Singleton<AddressableController> {
 public:
  using Keys = std::vector<std::string>;  // names or labels of the catalogue
  using StartCallback = Callback<std::int64_t>;
  using ProgressCallback = Callback<float>;
  using Handle = platform::Ptr<platform::AssetDownload>;  // empty when there is nothing to fetch

  static const std::string& Path();
  static constexpr std::string_view BuildType = "release";

  // --- Downloads; true when nothing of what was wanted is missing afterwards

  // What the lobby cannot open without. Without a save it is the one on the device that counts.
  platform::Task<bool> DownloadResourcesOnStartScene(platform::Ptr<UserData> userData,
                                                     StartCallback onDownloadStart,
                                                     ProgressCallback onDownloadProgress);
  platform::Task<bool> DownloadResourcesAll(StartCallback onDownloadStart,
                                            ProgressCallback onDownloadProgress);
  platform::Task<bool> DownloadResources(Keys targets, StartCallback onDownloadStart,
                                         ProgressCallback onDownloadProgress);

  bool IsAssetsDownloadCompleted(const Keys& targets) const;
  bool HasDownloadable() const;
  bool HasLocation(const std::string& key) const { return !catalogue_->Find({key}).empty(); }
  bool NeedResourceDownload(const std::string& key) const;  // also one that no catalogue knows
  std::int64_t GetDownloadSize(const Keys& keys) const;     // bytes

  // What answers any of the keys, or all of them.
  Handle DownloadDependenciesAll(const Keys& keys);
  Handle DownloadDependenciesOverlapped(const Keys& keys);

  // --- Loading, for templates, pictures and atlases. What has not been fetched yet is fetched first, while
  // the game stands still; without a network it comes as none.

  template <class T>
  platform::Ptr<T> LoadAsset(const std::string& key, bool logError = true) {
    return Ostrel::AssetAs<T>(Load(key, Ostrel::assetType<T>, Folder<T>(), logError));
  }
  template <class T>
  std::vector<platform::Ptr<T>> LoadAssetsAll(const Keys& keys) {
    return LoadEach<T>(keys, platform::KeyMatch::Any);
  }
  template <class T>
  std::vector<platform::Ptr<T>> LoadAssetsOverlapped(const Keys& keys) {
    return LoadEach<T>(keys, platform::KeyMatch::All);
  }

  // --- Names and texts

  static std::string_view GetDownloadKey();  // the quality that suits this device
  std::string GetAtlasDownloadKey(std::string_view areaKey) const;
  static std::string DownloadSizeToString(std::int64_t size) {
    return DownloadSizeToString(static_cast<float>(size));
  }
  static std::string DownloadSizeToString(float size);
  static bool IsInternetNotReachable();

 private:
  using Locations = std::vector<platform::AssetLocation>;

  // Where content keeps what is of this type.
  template <class T>
  static constexpr std::string_view Folder() {
    return std::is_same_v<T, platform::Template> ? "templates/" : "pictures/";
  }

  platform::Task<bool> PrepareDownload();
  platform::Task<> UpdateCatalog();
  platform::Task<> DownloadAll();
  platform::Task<> DownloadTargets(Keys targets);
  platform::Task<> Follow(Handle download);
  void SetEssentialAssets(const platform::Ptr<UserData>& userData);

  Handle Download(const Keys& keys, platform::KeyMatch match);
  Locations Find(const Keys& keys, platform::KeyMatch match, std::string_view folder) const;
  bool CanLoad(const Locations& locations, std::string_view wanted);
  platform::Ptr<platform::Counted> Load(const std::string& key, const Ostrel::AssetType& type,
                                        std::string_view folder, bool logError);
  std::vector<platform::Ptr<platform::Counted>> Load(const Keys& keys, platform::KeyMatch match,
                                                     const Ostrel::AssetType& type, std::string_view folder);
  template <class T>
  std::vector<platform::Ptr<T>> LoadEach(const Keys& keys, platform::KeyMatch match) {
    std::vector<platform::Ptr<T>> assets;
    for (const auto& asset : Load(keys, match, Ostrel::assetType<T>, Folder<T>()))
      assets.push_back(Ostrel::AssetAs<T>(asset));
    return assets;
  }

  const platform::Ptr<platform::AssetCatalogue> catalogue_ = platform::New<platform::AssetCatalogue>(Path());
  Keys essentialAssets;
  StartCallback _onDownloadStart;
  ProgressCallback _onDownloadProgress;
};

}  // namespace Vestra
