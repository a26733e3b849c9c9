#include "app/main_controller.h"
#include "city/config/bundles/bundle_files.h"
#include "city/config/bundles/bundle_set.h"
#include "city/config/download/testing.h"
#include "core/resources/resources_manager.h"
#include "platform/data/json.h"
#include "platform/files/files.h"
#include "platform/scenes/template.h"

using namespace platform;
using namespace Ostrel;

namespace {

std::string Served(std::string plain) {
  return Masked(std::move(plain), static_cast<unsigned char>(Vestra::Settings::Get().bundleMask));
}

// Two servers with some bundles and their map.
struct BundleWorld : ContentWorld {
  BundleManager& manager = *BundleManager::Instance;
  BundlesAssetsMap map;

  ~BundleWorld() { manager.Dispose(); }

  void Add(const std::string& name, const std::vector<ZipEntry>& entries,
           std::vector<std::string> needs = {}) {
    const std::string plain = Zip(entries);
    BundleDescr& descr = map.BundleDescrs.emplace_back();
    descr.Name = name;
    descr.Hash = ContentHash(plain);
    descr.Size = static_cast<std::uint32_t>(plain.size());
    descr.DirectDeps = descr.AllDeps = std::move(needs);
    for (const ZipEntry& entry : entries) {
      descr.AddressNames.push_back("Assets/Resources/" + entry.name.substr(entry.name.find('/') + 1));
    }
    second->files[Published(name)] = Served(plain);
  }
  std::optional<std::string> Start(std::string mapText) {
    const std::string plain = Zip({{std::string(map.FileName), std::move(mapText)}});
    const std::string name = Published(map.AssetsMapBundleName);
    BundlesData& data = OuterSite::Instance().BundlesData;
    data = {.BundlesVersion = 3, .RootUrls = {first->address, second->address}};
    data.Items = {{"Android", name, ContentHash(plain)}};
    second->files[name] = Served(plain);
    return ResultOf(manager.InitResources());
  }
  void Wait() {
    FramesUntil(*this, [&] { return !manager.BundlePreparer->KeepWaiting(); });
  }
};

}  // namespace

TEST_CASE_FIXTURE(BundleWorld, "a bundle is fetched with what it needs, and its assets can be loaded") {
  Add("Entity/building.asbd", {{"templates/Entity/house.json", "{}"}, {"pictures/Entity/house.txt", ""}},
      {"Common/base.asbd"});
  Add("Common/base.asbd", {{"templates/Common/Roof.json", "{}"}, {"pictures/Entity/tree.txt", ""}});
  REQUIRE(Start(ToJson(map)) == std::nullopt);
  CHECK(manager.BundlesVersion == 3);
  CHECK(manager.IsAssetExistsName("Entity/house"));
  CHECK(manager.FindAssetItem("Assets/Resources/Entity/house")->RefCount == 2);
  CHECK(manager.FindAssetItem("Common")->AddressName == "Assets/Resources/Common/Roof.json");
  CHECK_FALSE(manager.FindAssetItem("Entity")->BundleItem);

  CHECK_FALSE(manager.TryLoadAsset<Template>("Entity/house"));  // too early
  CHECK(TakeErrors().size() == 1);
  const auto request = manager.TryLoadAssetAsync("Entity/house", assetType<Template>);
  CHECK(progressor.IsPreordered(Published("Common/base.asbd")));
  FramesUntil(*this, [&] { return request->IsCompleted(); });
  CHECK(AssetAs<Template>(request->Asset()));
  CHECK(manager.TryLoadAsset<Template>("Common/Roof"));
  CHECK_FALSE(manager.TryLoadAssetAsync("Entity/tower", assetType<Template>));

  ResourcesManager& resources = SceneObject::Make().Add<ResourcesManager>();
  CHECK(resources.IsAssetExist("Common/Roof"));
  CHECK_FALSE(resources.IsAssetExist("Common/Tower"));
  CHECK(resources.LoadAsset<Template>("Common/Roof"));

  // From now on it lies on the device, and is not hashed again.
  const std::string path = BundleFiles::GetBundlesCachePath(Published("Common/base.asbd"));
  CHECK(ReadFile(path + ".hash") == map.BundleDescrs[1].Hash);
  manager.NeglectBundle("Common/base.asbd");
  const int asked = second->asked;
  int ready = 0;
  manager.PrepareBundle(*manager.FindBundleItem("Common/base.asbd"), {Process(), [&] { ++ready; }});
  Wait();
  CHECK(ready == 1);
  CHECK(second->asked == asked);
  CHECK(TakeErrors().empty());
}

TEST_CASE_FIXTURE(BundleWorld, "no wrong file stays in the cache") {
  Add("a.asbd", {{"templates/A.json", "{}"}});
  REQUIRE(Start(ToJson(map)) == std::nullopt);
  const std::string name = Published("a.asbd");
  first->files[name] = Served("lies");
  OuterSite::Instance().BundlesData.RetryCount = 1;
  int failed = 0, ready = 0;
  manager.OnFailDownloadBundle.Add(Process(), [&] { ++failed; });
  manager.PrepareBundle("a.asbd");
  Wait();
  CHECK(manager.FindBundleItem("a.asbd")->Bundle);

  manager.NeglectBundle("a.asbd");
  const std::string path = BundleFiles::GetBundlesCachePath(name);
  WriteFile(path + ".hash", "of an older version");
  second->files.erase(name);
  manager.PrepareBundle(*manager.FindBundleItem("a.asbd"), {Process(), [&] { ++ready; }});
  while (manager.BundlePreparer->KeepWaiting()) Frame(0.01f);
  CHECK(failed == 1);
  CHECK(ready == 1);
  CHECK_FALSE(FileExists(path));
  CHECK_FALSE(FileExists(path + ".hash"));
  CHECK(TakeErrors().size() == 2);
  CHECK_FALSE(manager.TryLoadAssetAsync("A", assetType<Template>)->Asset());  // it could not be had
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(BundleWorld, "some bundles are prepared side by side, and the rest is counted") {
  for (int i = 0; i < 10; ++i) Add(Format("{}.asbd", i), {{"templates/T.json", "{}"}});
  REQUIRE(Start(ToJson(map)) == std::nullopt);
  std::vector<Ptr<BundleItem>> items;
  for (int i = 0; i < 10; ++i) items.push_back(manager.FindBundleItem(Format("{}.asbd", i)));
  second->isSilent = true;
  second->asked = 0;
  std::uint64_t downloaded = 0;
  progressor.StateObservable().Subscribe(Process(), [&](const std::optional<HaulProgressor::State>& state) {
    if (state) downloaded = state->TotalDownloadedBytes;
  });
  manager.PrepareBundles(items);
  std::vector<int> counts;
  manager.BundlePreparer->WaitWithProgress({Process(), [&](int count) { counts.push_back(count); }});
  FramesUntil(*this, [&] { return second->asked >= 4; });
  Frame(0);
  CHECK(second->asked == 4);
  second->isSilent = false;
  manager.CancelPreparations();
  CHECK_FALSE(manager.BundlePreparer->KeepWaiting());
  CHECK(downloaded == 0);  // what was stopped is not done
  CHECK(counts == std::vector{10});

  manager.PrepareBundles(items);
  counts.clear();
  manager.BundlePreparer->WaitWithProgress({Process(), [&](int count) { counts.push_back(count); }});
  Wait();
  CHECK(counts == std::vector{10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0});
}

TEST_CASE_FIXTURE(BundleWorld, "the bundles that the server names are there before the city is shown") {
  Add("special.asbd", {{"templates/S.json", "{}"}});
  Add("other.asbd", {{"templates/O.json", "{}"}});
  REQUIRE(Start(ToJson(map)) == std::nullopt);
  SceneObject::Make("Main").Add<Vestra::MainController>();
  const auto wait = BundleSet::PrepareBundlesForProfile(
      {{"forceBundleNames", JsonArray::Of("special.asbd", "unknown.asbd")}});
  FramesUntil(*this, [&] { return wait.IsDone(); });
  CHECK(manager.FindBundleItem("special.asbd")->Bundle);
  CHECK_FALSE(manager.FindBundleItem("other.asbd")->Bundle);
}

TEST_CASE_FIXTURE(BundleWorld, "a map that cannot be used ends the start with a reason") {
  CHECK(Start("{") == "wrong bundles");
  manager.Dispose();
  Add("a.asbd", {}, {"missing.asbd"});
  CHECK(Start(ToJson(map)) == "wrong bundles");
  CHECK(TakeErrors().size() == 2);
}
