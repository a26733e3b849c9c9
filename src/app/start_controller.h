#pragma once

#include <string>

#include "core/results/singletons.h"
#include "platform/loop/task.h"

namespace Vestra {

// The first object of the program, and the only one that a full restart leaves: it takes both games down and
// begins anew.
class StartController final : public SingletonBehaviour<StartController> {
 public:
  static void Describe(platform::Description<StartController>);
  static constexpr std::string_view MAIN_SCENE = "MainScene";

  void LoadMainScene();  // the full restart
  void UnloadMainScene();
  void UnloadGameScene();

  bool IsLoaded = false;       // the game has once come to its end of loading
  std::string LastPlatformId;  // who played before the restart
  std::string BuildClientHash, BuildServerHash;
  bool IsUnloading() const { return isUnloading_; }  // until the main scene is there again

 private:
  void OnWake() override;
  void OnPause(bool paused) override;
  void LoadNewMainScene();
  platform::Task<> ActivateWhenLoaded();
  platform::Task<> WaitUnloadAndLoadMainScene();
  void Unload(std::string_view name, platform::Ptr<platform::SceneOperation>& operation);
  void ReadBuildHashes();

  bool isUnloading_ = false;
  platform::Ptr<platform::SceneOperation> unloadAsyncOperation, unloadGameAsyncOperation,
      unloadTitleAsyncOperation;
  platform::Ptr<platform::SceneOperation> load_;
  platform::Ptr<platform::Job> restart_;
};

}  // namespace Vestra
