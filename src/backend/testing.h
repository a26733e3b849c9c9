/*
 * Gives tests a whole backend in the same process: LocalBackend answers for the production host,
 * and the session, storage, friend and guild APIs talk to it. Tests switch players with PlayOn and
 * turn each asynchronous call into a plain value with Await, which runs the frames that the call
 * needs. Accounts and guilds live in one file, which Begin and the destructor save.
 */
#pragma once

#include "backend/saves/nakama_storage_api.h"
#include "backend/social/nakama_friend_api.h"
#include "backend/social/nakama_guild_api.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "local/backend/backend.h"
#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"

namespace Vestra {

// A device and the merge game's backend, for tests.
struct BackendWorld : platform::World {
  BackendWorld() {
    // The host is served before any of the APIs is added.
    Begin();
    object.Add<Ostrel::ProfileController>().MergeUdid = "device-1";
    object.Add<NakamaSessionApi>();
    object.Add<NakamaStorageApi>();
    object.Add<NakamaFriendApi>();
    object.Add<NakamaGuildApi>();
  }

  ~BackendWorld() { backend->Save(); }

  // The backend starts anew; no session outlasts that.
  void Begin() {
    // The old backend is saved first, because the new one is made from the same file.
    if (backend) backend->Save();
    const EnvironmentData& server = EnvironmentData::ProductionEnv();
    backend = platform::New<LocalBackend>(file, server.ServerKey);
    platform::ServeHost(server.ServerHost, *backend);
  }

  // The game is started on another device of the same household.
  void PlayOn(std::string device) {
    platform::Preferences().Clear();
    platform::SaveFile(Defines::OBSCURED_SAVE_FILE).Clear();
    // The old session and the local data go before the new device id is set, so that Authenticate
    // signs in as the other device.
    Session().Invalidate();
    Ostrel::TheProfile().MergeUdid = std::move(device);
    Await(Session().Authenticate());
  }

  static NakamaSessionApi& Session() { return *NakamaSessionApi::Instance; }

  // Runs frames until the task is done.
  template <class T>
  T Await(platform::Task<T> task) {
    // A task that is not done after 600 frames fails the test instead of hanging it.
    for (int i = 0; i < 600 && !task.IsDone(); ++i) Frame();
    REQUIRE(task.IsDone());
    // Takes the result without a coroutine, which is right only because the task is known to be
    // done.
    return task.operator co_await().await_resume();
  }

  const std::string file = platform::InFolder(platform::Folders().home, "backend.json");
  const platform::Ptr<platform::Services> services = platform::New<platform::Services>();
  platform::Ptr<LocalBackend> backend;
  platform::SceneObject& object = platform::SceneObject::Make("Backend");
};

}  // namespace Vestra
