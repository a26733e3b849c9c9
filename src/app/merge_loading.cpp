#include "app/main_controller.h"
#include "core/constants/merge_game.h"
#include "core/time/step_timing.h"
#include "platform/data/key_value_file.h"
#include "platform/data/terms.h"
#include "savedata/tables/data_load.h"
#include "scene/scene_game.h"

// How the merge game is loaded, while the loading screen of the city is shown.
namespace Vestra {

using namespace platform;

namespace {

void ApplyStoredLanguage() {
  const std::string language = Preferences().GetText("Localize");
  if (!language.empty()) Terms::SetLanguage(language);
}

}  // namespace

Task<> MainController::StoryGameLoad() {
  DeltaTimeLogger timing("StartScene");
  co_await NextFrame();
  ApplyStoredLanguage();
  co_await NextFrame();
  timing.Check("Terms::SetLanguage");
  co_await VersionCheckAndTable();
  co_await NextFrame();
  timing.Check("VersionCheckAndTable");

  Task<Ptr<SceneOperation>> scene = LoadGameScene();
  Task<> root = SceneGame::AsyncLoadSceneGame();
  co_await Seconds(MinLoadDuration);
  co_await root;
  const Ptr<SceneOperation> load = co_await scene;
  co_await NextFrame();
  timing.Check("LoadGameScene, WaitLoad, AsyncLoadSceneGame");

  load->AllowActivation();
  co_await Until([&load] { return load->IsDone(); });
  co_await Frames(2);
}

Task<> MainController::VersionCheckAndTable() {
  DeltaTimeLogger timing("VersionCheckAndTable");
  co_await NextFrame();
  co_await DataLoad::InitFromWeb({});
  timing.Check("await InitTable(null)");
}

// All but its activation.
Task<Ptr<SceneOperation>> MainController::LoadGameScene() {
  DeltaTimeLogger timing("LoadGameScene");
  const Ptr<SceneOperation> load = Scenes::Load(SceneName::GameScene, LoadMode::Additive);
  load->HoldActivation();
  constexpr float onlyActivationLeft = 0.9f;
  co_await Until([&load] { return load->Progress() >= onlyActivationLeft; });
  timing.Check("SceneLoad.LoadSceneAdditiveAsync(SceneName.GameScene)");
  co_return load;
}

}  // namespace Vestra
