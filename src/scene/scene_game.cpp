/*
 * Makes, finds and ends the root object of the lobby, and tells others about its state through
 * published messages. A template is loaded ahead or on demand, a root is instantiated from it
 * under a fixed name, and the first lookup by that name stores it in _instance and announces it.
 * Quest work is tracked by two flags, each with a message for its end; waiting tasks check the
 * flag first and then wait for the message. Tasks that outlive the root, such as the return to the
 * title, have to be owned by the process.
 */
#include "scene/scene_game.h"

#include "core/constants/merge_game.h"
#include "core/resources/scene_load.h"
#include "core/time/step_timing.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/map/marks/quest_arrow_controller.h"
#include "platform/content/content_load.h"
#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/template.h"
#include "platform/stream/broker.h"
#include "platform/ui/canvas.h"
#include "savedata/tables/rows/quests.h"
#include "scene/game_log.h"
#include "telemetry/report.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SceneGame) {
  BASE(Component);
  FIELDS(dialogueManager, questMarkManager, gamePools, SceneGameCanvas, Test_CameraOff, Test_DialogueOff);
}

namespace {

// Loaded ahead of time; it outlasts the roots that are made from it.
Ptr<Template>& Prefab() {
  // Allocated once and never deleted, so no destructor touches the template while the process
  // exits.
  static auto& prefab = *new Ptr<Template>;
  return prefab;
}

Ptr<Template> Found(Ptr<Template> prefab) {
  if (!prefab) Raise("there is no template {}", SceneGame::PathPrefab);
  return prefab;
}

}  // namespace

// --- Its coming and going

Ref<SceneGame> SceneGame::Instance() {
  SetInstance();
  return _instance;
}

void SceneGame::SetInstance() {
  // The reference turns empty once its root is destroyed, so the next call searches again and
  // announces the new root. It is set before publishing, so a listener that calls Instance()
  // returns here and does not announce it twice.
  if (_instance) return;
  const Ref<SceneObject> object = Scenes::FindObject("SceneGame");
  if (!object) return;
  _instance = object->Find<SceneGame>();
  if (!_instance) return AppUtils::Error("SceneGame Instance Null");
  Publish(SceneGameInitialized());
}

// Does not search for the root: until Instance() has found it, the process is returned even if a
// root already stands.
Counted& SceneGame::CancellationToken() { return _instance ? *_instance : Process(); }

Task<> SceneGame::AsyncLoadSceneGame() {
  DeltaTimeLogger timing("SceneGameLoad");
  co_await NextFrame();
  timing.Check("next frame");
  if (Prefab()) co_return;

  // The loader returns a Template as a plain Counted, which is what makes the static_cast below
  // valid. A null result stays null through the cast and makes Found raise.
  const Ptr<ContentLoad> load = ContentLoad::Begin(
      PathPrefab, [](std::string_view path) -> Ptr<Counted> { return Template::Load(path); });
  load->SetPriority(-1);
  co_await Until([load] { return load->IsDone(); });
  timing.Check("template");
  Prefab() = Found(static_cast<Template*>(load->Content().Get()));
}

void SceneGame::InstantiateSceneGame() {
  // Without a preloaded template it is loaded here on the spot and not kept for the next root.
  const Ptr<Template> prefab = Prefab() ? Prefab() : Found(Template::Load(PathPrefab));
  Instantiate(*prefab).SetName("SceneGame");
}

Task<> SceneGame::DestroySelf() {
  const Ref<SceneGame> root = Instance();
  if (!root) co_return;
  root->Object().Destroy();
  // Destroy takes effect only as the frame goes on, so callers resume when the root is really
  // gone.
  co_await NextFrame();
}

Task<> SceneGame::LoadTitleScene() {
  co_await DestroySelf();
  SceneLoad::LoadScene(SceneName::StartScene);
}

void SceneGame::Cleanup() {
  // Uses _instance directly, since Instance() could find and announce a root just to destroy it.
  // Clearing it makes Exist() false at once, without waiting a frame.
  if (_instance) _instance->Object().Destroy();
  _instance = nullptr;
}

void SceneGame::ReloadDomain() { Prefab() = nullptr; }

void SceneGame::RemoveAllDatas() {
  // A failure ends the wipe at that step; it is logged and reported, and the caller goes on.
  try {
    DeleteFolder(Folders().data);
    Preferences().Clear();
    Preferences().Flush();
  } catch (...) {
    AppUtils::Error(std::current_exception());
    Report::Error(std::current_exception());
  }
}

void SceneGame::OnStart() {
  const Ref<Services> services = Services::Instance();
  if (!services) return;
  services->console->Add(this, "回到标题场景", "Back to the title", [] {
    // Owned by the process because the task destroys this root halfway; owned by the root, it
    // would end before the title scene is loaded.
    LoadTitleScene().OwnedBy(Process());
    return std::string();
  });
}

// A callback that fails keeps neither the others nor the lobby from coming back.
void SceneGame::Reset() {
  // Runs over a copy because an action may call AddResetEvent, which could move the vector's
  // storage during the loop. What is added that way is cleared below without being called.
  for (const Callback<>& action : std::vector(resetEvent)) Fence([&] { action(); });
  resetEvent.clear();
}

// --- Quests on the map

Task<> SceneGame::DoQuestEventAsync(std::string AreaKey, int questIndex) {
  DoingQuest = true;
  // Runs on every way out of the task, also when a listener of the quest message raises. The flag
  // falls before the message, so listeners already see the quest as over.
  const Finally finished([this] {
    DoingQuest = false;
    Publish(SceneGameQuestFinished());
  });
  if (questIndex >= 1) Publish(QuestEffectComplete{std::move(AreaKey), questIndex});
  co_return;
}

void SceneGame::SetShowingQuest(bool onOff) {
  // Only a change counts: setting false twice publishes a single end.
  if (ShowingQuest == onOff) return;
  ShowingQuest = onOff;
  if (!onOff) Publish(SceneGameShowingQuestFinished());
}

Task<> SceneGame::WaitDoingQuestFinishedAsync() {
  if (!DoingQuest) co_return;
  // The check above is needed because the message comes only when a quest ends; without it a
  // caller could wait for a quest that never starts. The tie to this root must live until the wait
  // is over, hence the named variable.
  const auto tied = co_await EndWith(this);
  co_await NextOf(Receive<SceneGameQuestFinished>());
}

Task<> SceneGame::WaitShowingQuestFinishedAsync() {
  if (!ShowingQuest) co_return;
  const auto tied = co_await EndWith(this);
  co_await NextOf(Receive<SceneGameShowingQuestFinished>());
}

bool SceneGame::IsVisibleMapObject(std::string_view, int) const { return true; }
void SceneGame::CheckAndLoadSceneGame(std::string_view, int) {}
void SceneGame::CheckAndLoadChangebleSceneGame(std::string_view, int) {}

void SceneGame::CheckAndLoadSceneGameWithCallback(std::string_view, int, float delay, Callback<> onComplete) {
  // The delay belongs to this object, and the key and index play no part. The callback is copied
  // into the lambda because it is called after this method has returned.
  InSeconds(delay, this, [onComplete] { onComplete(); });
}
void SceneGame::CheckAndLoadChangebleSceneGameWithCallback(std::string_view key, int index, float delay,
                                                           Callback<> onComplete) {
  CheckAndLoadSceneGameWithCallback(key, index, delay, std::move(onComplete));
}

Task<> SceneGame::SetPlaceableObj(std::string, std::vector<int>, bool) { co_return; }
Task<> SceneGame::SetPlaceableRollback(std::string, std::vector<int>, bool) { co_return; }
Task<bool> SceneGame::TryQuestEventAsync(std::string, int, bool) { co_return false; }

void SceneGame::SetNewMap() {
  if (!newMap.empty()) return;
  // The last row with an area wins: keys "A", "" and "B" give "B". Once filled, the value is kept
  // for the whole process; if no row has an area, the next call looks again.
  for (const GDEQuestData& row : GDEDataManager::GetAllItems<GDEQuestData>())
    if (!row.CompleteAreaKey.empty()) newMap = row.CompleteAreaKey;
}

}  // namespace Vestra
