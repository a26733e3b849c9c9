/*
 * Checks three kinds of loading in a simulated World: scenes that wait to be activated, the
 * release of unused pictures, and assets from shipped archives. Time passes only through Run and
 * Frame, so the checks between them see the steps in the middle of a routine.
 */
#include "core/behaviours/game_load.h"
#include "core/resources/asset_bundle_manager.h"
#include "core/resources/asset_destroyer.h"
#include "core/resources/scene_load.h"
#include "platform/content/content.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/files/files.h"
#include "platform/files/zip.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "a scene is loaded and waits for its permission") {
  const GivenContent city("scenes/City.json", R"({"/Street": {}})");
  const Completion<Ptr<SceneOperation>> ready;
  const auto load = [](Completion<Ptr<SceneOperation>> ready) -> Task<> {
    ready.Set(co_await Vestra::SceneLoad::LoadSceneAdditiveAsync("City"));
  };
  load(ready).OwnedBy(Process());
  Run(0.1f);
  REQUIRE(ready.IsSet());
  // The operation is already handed over, but the scene does not count as loaded until
  // AllowActivation and one more frame.
  CHECK_FALSE(Scenes::IsLoaded("City"));
  const auto allow = [](Completion<Ptr<SceneOperation>> ready) -> Task<> {
    (co_await ready)->AllowActivation();
  };
  allow(ready).OwnedBy(Process());
  Frame();
  CHECK(Scenes::IsLoaded("City"));
}

TEST_CASE_FIXTURE(World, "pictures that nobody shows are let go, one release at a time") {
  const Ptr<Sprite> shown = Sprite::Load("coin");
  const Ref<Sprite> unused = Sprite::Load("gift");
  SceneObject& main = SceneObject::Make();
  main.Add<Vestra::GameLoad>();
  Ostrel::AssetDestroyer::UnloadUnusedAssets();
  const Task<> second = Ostrel::AssetDestroyer::UnloadUnusedAssetsRoutine();
  // The first routine has set its flag, so the second returns at once, before any wait.
  CHECK(second.IsDone());
  // Still there, because the first release comes only after two frame ends.
  CHECK(unused);
  Run(0.1f);
  // A Ref does not keep its sprite, so the release took it; the Ptr in shown saved the other.
  CHECK_FALSE(unused);
  CHECK(Sprite::Load("coin") == shown);
  // After 0.1 of its 1 second of waiting, the first routine ends with its owner and clears the
  // flag, so the next one gets as far as its own wait.
  main.DestroyNow();  // the game starts anew in the middle of it
  CHECK_FALSE(Ostrel::AssetDestroyer::UnloadUnusedAssetsRoutine().IsDone());
}

TEST_CASE_FIXTURE(World, "assets come out of archives that ship beside the program") {
  using Ostrel::AssetBundleManager;
  // The file name is in small letters because Load lowers the bundle name, so "Effects" and
  // "effects" below reach the same archive.
  WriteFile(AssetBundleManager::StreamingAssetsDir() + "/effects",
            Zip({{"templates/Effects/Rain.json", R"({"/Drop": {}})"}}));
  const Ptr<Template> rain = AssetBundleManager::Load<Template>("Effects", "Effects/Rain");
  REQUIRE(rain);
  CHECK(AssetBundleManager::Load<Template>("effects", "Effects/Rain") == rain);
  // The template is already kept under this name, and the cast to Sprite gives none.
  CHECK_FALSE(AssetBundleManager::Load<Sprite>("effects", "Effects/Rain"));
  CHECK_FALSE(AssetBundleManager::Load<Template>("effects", "Effects/Snow"));
  CHECK_FALSE(AssetBundleManager::Load<Template>("clouds", "Effects/Rain"));
  const auto later = AssetBundleManager::LoadAsync<Template>("effects", "Effects/Rain");
  Run(0.1f);
  CHECK(later.IsDone());
}
