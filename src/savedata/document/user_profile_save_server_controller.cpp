#include "savedata/document/user_profile_save_server_controller.h"

#include "backend/saves/cloud_save.h"
#include "merge/board/board_messages.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"

namespace Vestra {

using namespace platform;

UserProfileSaveServerController::UserProfileSaveServerController() { Instance = *this; }

void UserProfileSaveServerController::Initialize() {
  constexpr float secondsAfterRequest = 2;
  if (UidController::Instance->EmptyId()) return;
  const auto changes = ObservableUserDataChanged(*userData_).GatherPerFrame().Shared();
  Merge(changes.OncePer(Interval), changes.AfterQuiet(Interval),
        Stream<Nothing>(requests_).AfterQuiet(secondsAfterRequest))
      .GatherPerFrame()
      .Subscribe(this, [this] {
        if (sending_) SendToServer();
      });
  // Another device may go on from here.
  Application::OnQuit().Add(this, [this] {
    if (sending_) SendToServer();
  });
}

void UserProfileSaveServerController::SendToServer() {
  if (const auto cloud = ICloudSave::Instance) cloud->SaveUserData(userData_).OwnedBy(Program());
}

Stream<Nothing> UserProfileSaveServerController::ObservableUserDataChanged(const UserData& save) {
  // Restoring a board at the start changes nothing.
  const auto isNew = [](const ItemSpawn& spawn) {
    return spawn.spawnedFrom != ItemSpawn::SpawnedFrom::Exist;
  };
  return Merge(std::vector<Stream<Nothing>>{
      save.Exp.Values().Signal(), save.Inventory.SizeChanges().Signal(), save.Level.Values().Signal(),
      Receive<ItemMove>().Signal(), Receive<ItemMerge>().Signal(), Receive<ItemRemove>().Signal(),
      Receive<ItemStackPush>().Signal(), Receive<ItemStackPop>().Signal(),
      Receive<ItemSpawn>().Filter(isNew).Signal()});
}

}  // namespace Vestra
