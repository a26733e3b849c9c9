/*
 * Decides when the live save goes to the cloud. Changes of the save, requests and failed uploads
 * run together into one stream that ends in SendToServer, which writes the device's copy and then
 * starts Upload as a job. Whether there is news is told by the time of the last deed: a successful
 * upload remembers the one it carried in sent_, and HasNews compares that with the present one.
 * Leaving the game takes its own way through SendNews.
 */
#include "savedata/document/user_profile_save_server_controller.h"

#include "backend/saves/cloud_save.h"
#include "merge/board/board_messages.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/players_deeds.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/visits_local.h"

namespace Vestra {

using namespace platform;

UserProfileSaveServerController::UserProfileSaveServerController() { Instance = *this; }

void UserProfileSaveServerController::Initialize() {
  constexpr float secondsAfterRequest = 2, secondsAfterFailure = 20;
  hasPlayer_ = !UidController::Instance->EmptyId();
  if (!hasPlayer_) return;
  const auto hasNews = [this](Nothing) { return HasNews(); };
  const auto changes = ObservableUserDataChanged(*userData_).GatherPerFrame().Filter(hasNews).Shared();
  // The test for news is repeated after the quiet time, because the upload for the first change
  // may have carried everything by then. Requests pass without that test.
  Merge(changes.OncePer(Interval), changes.AfterQuiet(Interval).Filter(hasNews),
        Stream<Nothing>(requests_).AfterQuiet(secondsAfterRequest),
        Stream<Nothing>(failures_).AfterQuiet(secondsAfterFailure).Filter(hasNews))
      .GatherPerFrame()
      .Subscribe(this, [this] {
        if (IsSending()) SendToServer();
      });
  Application::OnQuit().Add(this, &UserProfileSaveServerController::SendNews);
  Application::OnPause().Add(this, [this](bool paused) {
    if (paused) SendNews();
  });
}

bool UserProfileSaveServerController::HasNews() const {
  return hasPlayer_ && sent_ != userData_->Visits->LastDeed();
}

void UserProfileSaveServerController::SendNews() {
  // This stands before the test below, which goes by the time of the last deed.
  if (const auto device = UserProfileSaveController::Instance) device->Deeds().Note();
  if (IsSending() && HasNews()) SendToServer();
}

// The device's copy comes first: a kill must not leave it behind the cloud's.
void UserProfileSaveServerController::SendToServer() {
  if (!ICloudSave::Instance) return;
  if (const auto device = UserProfileSaveController::Instance) device->Save(true);
  uploading_ = Upload().OwnedBy(Program());
}

Task<> UserProfileSaveServerController::Upload() {
  // Taken before the wait, as the player may go on during the upload. If the save of 12:00 is
  // under way and he does something at 12:01, sent_ becomes 12:00 and HasNews still holds.
  const DateTime lastDeed = userData_->Visits->LastDeed();
  if (co_await ICloudSave::Instance->SaveUserData(userData_)) {
    sent_ = lastDeed;
  } else {
    // Starts the wait of 20 seconds in Initialize, after which it is tried again if there is still
    // news.
    failures_.Send({});
  }
}

Stream<Nothing> UserProfileSaveServerController::ObservableUserDataChanged(const UserData& save) {
  return Merge(std::vector<Stream<Nothing>>{save.Exp.Values().Signal(), save.Level.Values().Signal(),
                                            save.InventoryAmount.Values().Signal(),
                                            ObservableBoardsChanged(save)});
}

Stream<Nothing> UserProfileSaveServerController::ObservableBoardsChanged(const UserData& save) {
  // Restoring a board at the start changes nothing.
  const auto isNew = [](const ItemSpawn& spawn) {
    return spawn.spawnedFrom != ItemSpawn::SpawnedFrom::Exist;
  };
  return Merge(std::vector<Stream<Nothing>>{
      save.Inventory.SizeChanges().Signal(), Receive<ItemMove>().Signal(), Receive<ItemMerge>().Signal(),
      Receive<ItemRemove>().Signal(), Receive<ItemStackPush>().Signal(), Receive<ItemStackPop>().Signal(),
      Receive<ItemSpawn>().Filter(isNew).Signal()});
}

}  // namespace Vestra
