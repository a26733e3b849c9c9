/*
 * Loads the main scene at the start and carries out the full restart. A restart saves, unloads the
 * scenes, waits until they are gone, invalidates the session and loads the main scene anew. The
 * object outlives the scenes, so it can hold their operations and the waiting coroutine in the
 * meantime. The first Unload sets isUnloading_, and LoadNewMainScene clears it.
 */
#include "app/start_controller.h"

#include "app/main_controller.h"
#include "app/messages.h"
#include "backend/session/nakama_session_api.h"
#include "city/hud/icons/icons_manager.h"
#include "core/constants/merge_game.h"
#include "platform/content/content.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_profile_save_controller.h"
#include "ui/title/title_views.h"

namespace Vestra {

using namespace platform;

DESCRIBE(StartController) { BASE(Component); }

void StartController::OnWake() {
  Report::shouldThrow = false;
  SingletonBehaviour::OnWake();
  Object().SurviveLoads();
  ReadBuildHashes();
  Ostrel::IconsManager::MakeReady();
  LoadNewMainScene();
  Receive<ReloadMain>().Subscribe(this, [this] { LoadMainScene(); });
}

// "client/server"
void StartController::ReadBuildHashes() {
  const std::string hashes = ReadContent("appBuildHash").value_or("/");
  // "abc/def" gives abc for the client and def for the server. Without a slash the whole text is
  // the client's, and without the content both stay empty.
  const std::size_t border = hashes.find('/');
  BuildClientHash = hashes.substr(0, border);
  BuildServerHash = border == hashes.npos ? "" : hashes.substr(border + 1);
}

void StartController::OnPause(bool paused) {
  if (paused) ReleaseUnusedPictures();
}

// --- Up

void StartController::LoadNewMainScene() {
  isUnloading_ = false;
  load_ = Scenes::Load(MAIN_SCENE, LoadMode::Additive);
  ActivateWhenLoaded().OwnedBy(this);
}

Task<> StartController::ActivateWhenLoaded() {
  co_await Until([] { return Scenes::IsLoaded(MAIN_SCENE); });
  Scenes::SetActive(*Scenes::Find(MAIN_SCENE));
}

// --- Down

void StartController::Unload(std::string_view name, Ptr<SceneOperation>& operation) {
  isUnloading_ = true;
  const Ref<Scene> scene = Scenes::Find(name);
  // A scene that is absent or already on its way out is left alone, so a repeated call does not
  // take it down twice.
  if (!scene || (operation && !operation->IsDone())) return;
  try {
    // The controller is disposed of while the objects of its scene still exist.
    if (name == MAIN_SCENE && MainController::Instance) MainController::Instance->Dispose();
    scene->DestroyRoots();
  } catch (...) {
    // An error while taking down is only reported, so that the scene is unloaded all the same.
    Report::Error(std::current_exception());
  }
  operation = Scenes::Unload(name);
}

void StartController::UnloadMainScene() {
  // Saves only if no unloading has begun, since after that parts of the game may already be gone.
  if (!isUnloading_) UserProfileSaveController::SaveBeforeLeaving();
  Unload(MAIN_SCENE, unloadAsyncOperation);
}

void StartController::UnloadGameScene() {
  Unload(SceneName::GameScene, unloadGameAsyncOperation);
  Unload(SceneName::StartScene, unloadTitleAsyncOperation);
  if (StartGameCanvas::Instance) StartGameCanvas::Instance->TryDestroy();
}

// Another wish for a restart joins the one that is going on.
void StartController::LoadMainScene() {
  // A wish that comes while the main scene is still loading is dropped.
  if (load_ && !load_->IsDone()) return;
  // Has to come before UnloadGameScene, which also sets isUnloading_ and would make the save be
  // skipped.
  UnloadMainScene();
  UnloadGameScene();
  if (!restart_ || !restart_->Running()) restart_ = WaitUnloadAndLoadMainScene().OwnedBy(this);
}

Task<> StartController::WaitUnloadAndLoadMainScene() {
  for (Ptr<SceneOperation>* unload :
       {&unloadAsyncOperation, &unloadGameAsyncOperation, &unloadTitleAsyncOperation}) {
    // An empty operation counts as done, because its scene was not there. Each is emptied
    // afterwards, so the next restart begins without old ones.
    co_await Until([unload] { return !*unload || (*unload)->IsDone(); });
    *unload = nullptr;
  }
  Process().Untie();
  // The session goes only after the old scenes and before the new one, so neither game meets it in
  // the wrong state.
  if (NakamaSessionApi::Instance) NakamaSessionApi::Instance->Invalidate();
  LoadNewMainScene();
}

}  // namespace Vestra
