/*
 * Checks how ResourcesManager finds, loads, caches and copies assets, over a small asset map that
 * names one template. The City fixture puts that content in place, makes a manager on a scene
 * object and keeps a log, told, of what the callbacks heard. The cases ask for assets, let frames
 * pass with Frame() or Run() where a load needs them, and compare the log and the reported errors
 * with exact lists. Taking either list empties it, so a check sees what came since the last one.
 */
#include "core/resources/resources_manager_ext.h"

#include "city/config/resources_hash.h"
#include "platform/content/content.h"
#include "platform/draw/sprite.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

namespace {

// Members are built in the order in which they stand: both contents exist before rm is made, and
// Init() runs after them in the constructor body.
struct City : World {
  const GivenContent assetsMap{"resources/ResourcesAssetsMap.json", R"({"Names": ["Prefabs/House.json"]})"};
  const GivenContent house{"templates/Prefabs/House.json", R"({"/Roof": {}})"};
  ResourcesManager& rm = SceneObject::Make().Add<ResourcesManager>();
  std::vector<std::string> told;

  City() { rm.Init(); }

  // Logs "who:name" for an asset and "who: none" for an empty answer, so one list shows both the
  // outcome and the order of the calls.
  AssetAction<Template> Tell(std::string who) {
    return {rm, [this, who](const Ptr<Template>& asset) {
              told.push_back(who + (asset ? ":" + asset->Name() : ": none"));
            }};
  }
  std::vector<std::string> TakeTold() { return std::exchange(told, {}); }
};

using Lines = std::vector<std::string>;

}  // namespace

TEST_CASE_FIXTURE(City, "assets are known by the names that were packed, and by their pictures") {
  CHECK(rm.IsAssetExist("Prefabs/House.json"));
  CHECK(rm.IsAssetExist("Prefabs/House"));
  // The ending may be left out, as the line above shows, but the folder may not.
  CHECK_FALSE(rm.IsAssetExist("House"));
  CHECK_FALSE(rm.IsAssetExist("no_such_thing"));
  // Addresses are compared: the texture is the very picture that the sprite of that name holds,
  // not a second copy.
  CHECK(rm.TryLoadAsset<Texture>("zuv_icon_coin_2") ==
        &rm.TryLoadAsset<Sprite>("zuv_icon_coin_2")->Picture());
  CHECK_FALSE(rm.TryLoadAsset<Texture>("no_such_thing"));
}

TEST_CASE_FIXTURE(City, "a cached asset stays the same until the registry is emptied") {
  const Ptr<Template> first = rm.TryLoadAsset<Template>("Prefabs/House", true);
  REQUIRE(first);
  CHECK(rm.GetAssetCached("Prefabs/House") == first);
  CHECK(rm.LoadAsset<Template>("Prefabs/House") == first);
  // No frame passes before the check, so a cached asset is told within the call itself.
  rm.LoadAssetAsync<Template>("Prefabs/House", Tell("a"));
  CHECK(TakeTold() == Lines{"a:Prefabs/House"});
  ResourcesHash::Instance->Cleanup();
  CHECK_FALSE(rm.IsAssetCached("Prefabs/House"));

  // An entry of another type is passed over and replaced.
  rm.MakeAssetCached("Prefabs/House", New<Material>());
  // The wrong type costs one reported error, yet the load succeeds. The new entry equals first,
  // which has been held here all along.
  CHECK(rm.TryLoadAsset<Template>("Prefabs/House", true));
  CHECK(TakeErrors().size() == 1);
  CHECK(rm.GetAssetCached("Prefabs/House") == first);
}

TEST_CASE_FIXTURE(City, "what is missing gives none or an error, as one asks for it") {
  CHECK_FALSE(rm.TryLoadPrefab("Prefabs/Tent"));
  CHECK(TakeErrors().empty());
  // An empty name is reported even by the Try form, while a name that is merely absent stays
  // silent.
  CHECK_FALSE(rm.TryLoadPrefab(""));
  CHECK(TakeErrors() == Lines{"Report.Error: ResourcesManager: TryLoadAsset: assetName == null"});
  CHECK_THROWS_WITH(rm.LoadAsset<Template>("Prefabs/Tent"),
                    "ResourcesManager: LoadAsset: failed for Prefabs/Tent");
  CHECK_THROWS_WITH(rm.LoadPrefabGetComponent<ResourcesManager>("Prefabs/House"),
                    "prefab Prefabs/House does not have requested component Ostrel::ResourcesManager");
  CHECK_THROWS_WITH(ResourcesManagerExt::InstantiatePrefab(rm, "Prefabs/Tent"),
                    "failed instantiating Prefabs/Tent");
  // The empty name is answered at once, without a frame; the absent one below is given a frame
  // before its answer is checked.
  rm.LoadAssetAsync<Template>("", Tell("empty"));
  CHECK(TakeTold() == Lines{"empty: none"});
  rm.LoadAssetAsync<Template>("Prefabs/Tent", Tell("tent"));
  Frame();
  CHECK(TakeTold() == Lines{"tent: none"});
}

TEST_CASE_FIXTURE(City, "all who ask for one path share a load, in the order in which they asked") {
  const auto first = rm.LoadAssetAsync<Template>("Prefabs/House", Tell("first"), true, Priority::High);
  const auto second = rm.Animations->LoadAssetAsync<Template>("Prefabs/House", Tell("second"));
  // Asks for the same path as another type. The shared load succeeds, but a Template is no Sprite,
  // so this caller hears none, in its turn.
  const auto wrong = rm.LoadAssetAsync<Sprite>(
      "Prefabs/House",
      {rm, [this](const Ptr<Sprite>& sprite) { told.push_back(sprite ? "sprite" : "no sprite"); }});
  CHECK_FALSE(first->IsCompleted());
  CHECK(rm.Animations->WaitCompletion()->KeepWaiting());
  // Nothing is cached while the load is under way; the entry is there after the frame that
  // completes it.
  CHECK_FALSE(rm.IsAssetCached("Prefabs/House"));
  Frame();
  CHECK(TakeTold() == Lines{"first:Prefabs/House", "second:Prefabs/House", "no sprite"});
  CHECK(first->Asset() == second->Asset());
  CHECK_FALSE(rm.Animations->KeepWaiting());
  CHECK(rm.IsAssetCached("Prefabs/House"));
}

TEST_CASE_FIXTURE(City, "the most urgent load comes first") {
  // Static, so that the closure below can reach it without a capture. It is cleared because it
  // would outlive a single run of the case.
  static Lines order;
  order.clear();
  const auto read = [](std::string_view path) -> Ptr<Counted> {
    order.emplace_back(path);
    return {};
  };
  const auto slow = ContentLoad::Begin("slow", read), fast = ContentLoad::Begin("fast", read);
  const auto also = ContentLoad::Begin("also", read);
  // Raised after all three have begun, and still in time: fast overtakes slow, while slow and also
  // keep the order in which they began.
  fast->SetPriority(2);
  Run(0.1f);
  CHECK(order == Lines{"fast", "slow", "also"});
}

TEST_CASE_FIXTURE(City, "copies are made for those who are still there") {
  SceneObject& street = SceneObject::Make("Street");
  SceneObject& gone = SceneObject::Make("Gone");
  const auto count = [this](const Ref<SceneObject>& copy) {
    told.push_back(copy ? copy->PathText() : "none");
  };
  using namespace ResourcesManagerExt;
  InstantiatePrefabAsync(rm, "Prefabs/House", street, count);
  InstantiatePrefabAsync(rm, "Prefabs/House", gone, count);
  TryInstantiatePrefabAsync(rm, "Prefabs/Tent", street, count);
  InstantiatePrefabAsync(rm, "Prefabs/Tent", street, count);
  // Destroyed before any frame has run, so the copy meant for it is neither made known nor
  // reported. Four requests thus leave two log lines and one error.
  gone.DestroyNow();
  Run(0.1f);
  CHECK(TakeTold() == Lines{"Street/House(Clone)", "none"});
  CHECK(TakeErrors() == Lines{"ResourcesManagerExt: InstantiatePrefabAsync: no file Prefabs/Tent"});
  // With false the copy is there without a frame: it is the second child of the street, beside the
  // one made above.
  TryInstantiatePrefabA(rm, "Prefabs/House", street, count, false);
  CHECK(street.ChildCount() == 2);
  // The one child counted here is the Roof that the template brings along.
  CHECK(InstantiatePrefab(rm, "Prefabs/House", &street).ChildCount() == 1);
}

TEST_CASE_FIXTURE(City, "a name has one material until the next location") {
  Material& material = rm.MaterialsHash->GetMaterial("house", true);
  CHECK(material.ShaderName() == "Custom/ETC1AlphaShaderMirror");
  // The name alone decides once a material exists: the other flag and the other shader are
  // ignored, and the same object comes back.
  CHECK(&rm.MaterialsHash->GetMaterial("house", false, "Unlit/Sprite3D") == &material);
  // A shader that is named outright wins over the flag that gave "house" its mirror shader; an
  // unknown one, as for "tree", falls back to the default.
  CHECK(rm.MaterialsHash->GetMaterial("sign", true, "Unlit/Sprite3D").ShaderName() == "Unlit/Sprite3D");
  CHECK(rm.MaterialsHash->GetMaterial("tree", false, "Unlit/Unknown").ShaderName() ==
        "Custom/ETC1AlphaShader");
  rm.ClearMaterialsHash();
  // The cleared name is free again, so this time the flag counts and "house" gets the shader
  // without the mirror.
  CHECK(rm.MaterialsHash->GetMaterial("house", false).ShaderName() == "Custom/ETC1AlphaShader");
}
