/*
 * Runs the bundle manager against two test servers: fetching with dependencies, the cache on the
 * device, pictures and templates that replace shipped ones, broken files, parallel work and
 * unusable maps. Each test adds its bundles, calls Start and then steps frames until the preparer
 * has nothing left. Errors are collected rather than shown, and TakeErrors hands them over, so a
 * count after it covers only what came since the last call.
 */
#include "city/config/bundles/bundle_files.h"
#include "city/config/bundles/testing.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/files/files.h"
#include "platform/scenes/template.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(BundleWorld, "a bundle is fetched with what it needs, and its assets can be loaded") {
  Add("Entity/building.asbd", {{"templates/Entity/house.json", "{}"}, {"pictures/Entity/house.txt", ""}},
      {"Common/base.asbd"});
  Add("Common/base.asbd", {{"templates/Common/Roof.json", "{}"}, {"pictures/Entity/tree.txt", ""}});
  Start();
  CHECK(manager.BundlesVersion == 3);
  CHECK(manager.IsAssetExistsName("Entity/house"));
  // The addresses house.json and house.txt both begin with this prefix.
  CHECK(manager.FindAssetItem("Assets/Resources/Entity/house")->RefCount == 2);
  CHECK(manager.FindAssetItem("Common")->AddressName == "Assets/Resources/Common/Roof.json");
  // The prefix Entity leads into two bundles, house into one and tree into the other, so no single
  // bundle can be named.
  CHECK_FALSE(manager.FindAssetItem("Entity")->BundleItem);

  CHECK_FALSE(manager.TryLoadAsset<Template>("Entity/house"));  // too early
  CHECK(TakeErrors().size() == 1);
  const auto request = manager.TryLoadAssetAsync("Entity/house", assetType<Template>);
  // What a bundle needs is ordered as soon as the bundle itself is asked for, before any frame has
  // run.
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
  // Index 1 is Common/base.asbd, the second that was added. The hash beside the cached file is
  // what lets a later preparation use it.
  CHECK(ReadFile(path + ".hash") == map.BundleDescrs[1].Hash);
  manager.NeglectBundle("Common/base.asbd", false);
  const int asked = second->asked;
  int ready = 0;
  manager.PrepareBundle(*manager.FindBundleItem("Common/base.asbd"), {Process(), [&] { ++ready; }});
  Wait();
  CHECK(ready == 1);
  // The bundle was closed but its file stayed, so the server must not be asked again.
  CHECK(second->asked == asked);
  CHECK(TakeErrors().empty());
}

TEST_CASE_FIXTURE(BundleWorld, "the pictures of a bundle are shown once it is there, and go with it") {
  // Squares of 3 and 5 pixels tell the two pictures apart by size alone.
  const auto square = [](int side) { return Bitmap(side, side, {255, 0, 0, 255}).Png(); };
  Add("icons.asbd",
      {{"pictures/Sprite/Icons/zeppelin.png", square(3)}, {"pictures/Sprite/Icons/plank.png", square(5)}});
  Start();
  const Ptr<Sprite> untouched = FindPicture("brick");
  CHECK_FALSE(FindPicture("Sprite/Icons/zeppelin"));
  const Vector2 shipped = FindPicture("Sprite/Icons/plank")->Area().Size();

  manager.PrepareBundle("icons.asbd");
  Wait();
  CHECK(manager.TryLoadAsset<Sprite>("Sprite/Icons/zeppelin")->Area().Size() == Vector2(3, 3));
  CHECK(manager.TryLoadAsset<Sprite>("Sprite/Icons/plank")->Area().Size() == Vector2(5, 5));
  // A picture that no bundle brings has to remain the very same object, not just an equal one.
  CHECK(FindPicture("brick") == untouched);

  manager.NeglectBundle("icons.asbd", true);
  Frame();
  CHECK_FALSE(FindPicture("Sprite/Icons/zeppelin"));
  CHECK(FindPicture("Sprite/Icons/plank")->Area().Size() == shipped);
}

TEST_CASE_FIXTURE(BundleWorld, "a bundle goes before what has shipped, and its assets outlive no restart") {
  // The child named Newer marks the template of the bundle, as the shipped one has no such child.
  const std::string newer = R"({"/Newer": {}})";
  Add("a.asbd", {{"templates/Stock/Ribbon.json", newer}});
  Start();
  ResourcesManager& resources = SceneObject::Make().Add<ResourcesManager>();
  const auto load = [&] {
    manager.PrepareBundle("a.asbd");
    Wait();
    CHECK(resources.LoadAsset<Template>("Stock/Ribbon", true)->Root().FindChild("Newer"));
  };
  for (const bool unloadAll : {false, true}) {
    load();
    manager.NeglectBundle("a.asbd", unloadAll);
    // Without unloadAll the loaded asset stays in the cache of the resources manager after its
    // bundle has gone; with it, the asset goes too.
    CHECK(resources.IsAssetCached("Stock/Ribbon") == !unloadAll);
  }
  load();
  manager.Dispose();
  Frame();
  CHECK_FALSE(resources.LoadAsset<Template>("Stock/Ribbon")->Root().FindChild("Newer"));
}

TEST_CASE_FIXTURE(BundleWorld, "no wrong file stays in the cache") {
  Add("a.asbd", {{"templates/A.json", "{}"}});
  Start();
  const std::string name = Published("a.asbd");
  // The true file moves to the first server and the second gets a wrong one. It is masked like any
  // bundle, so it is its content that does not match the hash.
  first->files[name] = std::exchange(second->files[name], MyBundleStream::EncryptBundle("lies"));
  OuterSite::Instance().BundlesData.RetryCount = 1;
  int failed = 0, ready = 0;
  manager.OnFailDownloadBundle.Add(Process(), [&] { ++failed; });
  manager.PrepareBundle("a.asbd");
  Wait();
  // The wrong file was refused and the bundle still came, from the other server; the one error
  // below names the server that lied.
  CHECK(manager.FindBundleItem("a.asbd")->Bundle);
  const std::string path = BundleFiles::GetBundlesCachePath(name);
  const std::string lie =
      Format("[PrepareBundleInternal][GetCachedBundle] get {}Android/release/{}, {}, {} null.",
             second->address, name, path, map.BundleDescrs[0].Hash);
  CHECK(TakeErrors() == std::vector{lie});

  manager.NeglectBundle("a.asbd", false);
  // With another hash beside it the cached file no longer counts, and with the true file erased
  // only the wrong one can be fetched.
  WriteFile(path + ".hash", "of an older version");
  first->files.erase(name);
  manager.PrepareBundle(*manager.FindBundleItem("a.asbd"), {Process(), [&] { ++ready; }});
  while (manager.BundlePreparer->KeepWaiting()) Frame(0.01f);
  CHECK(failed == 1);
  // Those who wait are called even when the bundle could not be had, so that nobody waits forever.
  CHECK(ready == 1);
  CHECK_FALSE(FileExists(path));
  CHECK_FALSE(FileExists(path + ".hash"));
  CHECK(TakeErrors().size() == 3);  // the lie, the download, the bundle
  // The request itself is given, as the map knows the asset, but it ends without one.
  CHECK_FALSE(manager.TryLoadAssetAsync("A", assetType<Template>)->Asset());  // it could not be had
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(BundleWorld, "some bundles are prepared side by side, and the rest is counted") {
  for (int i = 0; i < 10; ++i) Add(Format("{}.asbd", i), {{"templates/T.json", "{}"}});
  Start();
  std::vector<Ptr<BundleItem>> items;
  for (int i = 0; i < 10; ++i) items.push_back(manager.FindBundleItem(Format("{}.asbd", i)));
  // Servers that do not answer keep each handler at its first bundle, so the number of requests is
  // the number of handlers.
  second->isSilent = true;
  second->asked = 0;
  std::uint64_t downloaded = 0;
  progressor.StateObservable().Subscribe(Process(), [&](const std::optional<HaulProgressor::State>& state) {
    if (state) downloaded = state->TotalDownloadedBytes;
  });
  manager.PrepareBundles(items);
  manager.PrepareBundle(*items[0], {Process(), [] { FAIL_CHECK("its preparation was cancelled"); }});
  std::vector<int> counts;
  manager.BundlePreparer->WaitWithProgress({Process(), [&](int count) { counts.push_back(count); }});
  FramesUntil(*this, [&] { return second->asked >= 4; });
  // One more frame gives a fifth request the chance to show itself. The limit is the default,
  // since Start sets none.
  Frame(0);
  CHECK(second->asked == 4);
  second->isSilent = false;
  manager.CancelPreparations();
  CHECK_FALSE(manager.BundlePreparer->KeepWaiting());
  CHECK(downloaded == 0);  // what was stopped is not done
  // The 10 came at once when the handler was set; cancelling drops the handler without a last
  // call.
  CHECK(counts == std::vector{10});

  manager.PrepareBundles(items);
  counts.clear();
  manager.BundlePreparer->WaitWithProgress({Process(), [&](int count) { counts.push_back(count); }});
  Wait();
  // Eleven values for ten bundles: one at the start and one after each.
  CHECK(counts == std::vector{10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0});
}

TEST_CASE_FIXTURE(BundleWorld, "a map that cannot be used ends the start with a reason") {
  // The text is packed and hashed properly, so only its reading can fail, and the file must not
  // stay in the cache.
  CHECK(Start("{") == "wrong bundles");
  CHECK_FALSE(FileExists(BundleFiles::GetBundlesCachePath(Published(map.AssetsMapBundleName))));
  manager.Dispose();
  Add("a.asbd", {}, {"missing.asbd"});
  CHECK(Start(ToJson(map)) == "wrong bundles");
  CHECK(TakeErrors().back() ==
        "BundleManager: InitResources: a bundle needs missing.asbd, which does not exist");
}
