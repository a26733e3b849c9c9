/*
 * Releases unused pictures in two passes, in a routine that a static flag keeps to one run at a
 * time. UnloadUnusedAssets starts it as a task owned by the main scene's GameLoad.
 */
#include "core/resources/asset_destroyer.h"

#include "core/behaviours/game_load.h"
#include "core/time/step_timing.h"
#include "platform/draw/pictures/pictures.h"

namespace Ostrel {

using namespace platform;

void AssetDestroyer::UnloadUnusedAssets() {
  Log("AssetDestroyer: UnloadUnusedAssets: requested");
  const Ref<Vestra::GameLoad> load = Vestra::GameLoad::Instance;
  if (!unloading && load) UnloadUnusedAssetsRoutine().OwnedBy(load);
}

Task<> AssetDestroyer::UnloadUnusedAssetsRoutine() {
  Log("AssetDestroyer: UnloadUnusedAssets: routine started");
  if (unloading) co_return;
  unloading = true;
  // Clears the flag even when the owner goes in the middle of a wait; otherwise no later run could
  // start.
  const Finally done([] { unloading = false; });
  co_await EndOfFrame();
  co_await EndOfFrame();
  const Vestra::SimpleLogProfiler profiler("AssetDestroyer: UnloadUnusedAssets: process");
  ReleaseUnusedPictures();
  // What was just closed may hold some for another moment.
  co_await Seconds(1);
  ReleaseUnusedPictures();
}

}  // namespace Ostrel
