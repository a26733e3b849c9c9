/*
 * Finds assets in archives of the streaming folder and keeps what it opened and loaded. Load
 * lowers the bundle name, gets the archive from the one shared OpenBundles, and runs the type's
 * loader only when the archive lists the asset. The header's templates then cast the result to the
 * type asked for.
 */
#include "core/resources/asset_bundle_manager.h"

#include <algorithm>
#include <map>

#include "core/text/letters.h"
#include "platform/content/content_pack.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"

namespace Ostrel {

using namespace platform;

namespace {

struct OpenBundle {
  Ptr<ContentPack> files;
  std::map<std::string, Ptr<Counted>, std::less<>> assets;

  // "templates/Effects/Rain.json" is asked for as "Effects/Rain".
  bool Has(std::string_view asset) const {
    return std::ranges::any_of(files->Archive().Names(), [asset](std::string_view file) {
      // The first folder goes, then the name may match with or without its extension:
      // "templates/Effects/Rain.json" answers to "Effects/Rain.json" and "Effects/Rain". A name
      // without a slash stays whole, since npos + 1 is 0.
      file.remove_prefix(std::min(file.find('/') + 1, file.size()));
      return file == asset || file.substr(0, file.rfind('.')) == asset;
    });
  }
};

// Until the games end.
class OpenBundles final : public Tie {
 public:
  static OpenBundles& Get() {
    static Ref<OpenBundles> current;
    // A set that was cut has dropped its archives, so the next caller gets a new one.
    if (!current || current->IsCut()) {
      const Ptr<OpenBundles> made = New<OpenBundles>();
      made->TieTo(Program());
      current = made;
    }
    return *current;
  }

  // None when there is no such file.
  OpenBundle* Find(const std::string& name) {
    if (const auto known = bundles_.find(name); known != bundles_.end()) return &known->second;
    const std::string path = InFolder(AssetBundleManager::StreamingAssetsDir(), name);
    if (!FileExists(path)) return nullptr;
    return &bundles_.emplace(name, OpenBundle{New<ContentPack>(path), {}}).first->second;
  }

 private:
  void OnCut() override { bundles_.clear(); }
  std::map<std::string, OpenBundle> bundles_;
};

}  // namespace

std::string AssetBundleManager::StreamingAssetsDir() { return Folders().streaming + "/AssetBundles/Custom"; }

Ptr<Counted> AssetBundleManager::Load(std::string_view bundleName, std::string_view assetName,
                                      const AssetType& type) {
  Ptr<Counted> asset;
  Fence([&] {
    OpenBundle* const bundle = OpenBundles::Get().Find(InSmallLetters(bundleName));
    if (!bundle) return;
    // The key is the name alone, whatever the type. An asset that was not found leaves an empty
    // entry, which is tried again at the next call.
    Ptr<Counted>& known = bundle->assets[std::string(assetName)];
    if (!known && bundle->Has(assetName)) known = type.load(assetName);
    asset = known;
  });
  return asset;
}

}  // namespace Ostrel
