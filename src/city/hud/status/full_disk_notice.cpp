#include "city/hud/status/full_disk_notice.h"

#include "app/main_controller.h"
#include "city/config/languages/localization.h"
#include "city/feature_windows/system/system_screens.h"
#include "city/hud/status/ping_canvas.h"
#include "city/hud/ui_controller.h"
#include "platform/files/files.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"

namespace Ostrel {

using namespace platform;
using Vestra::MainController;

DESCRIBE(FullDiskNotice) {
  BASE(Component);
  FIELDS(dialog, stillFull);
  OPERATIONS(TryAgain, PutOff);
}

// Each load of the game is a new attempt.
void FullDiskNotice::OnWake() { WriteWaitingFiles(); }

void FullDiskNotice::OnUpdate() {
  if (isPutOff_ || !IsDiskFull() || !MainController::Instance) return;
  if (MainController::Instance->IsLoading) return EndLoading();
  if (MainController::Instance->IsGameLoaded) dialog->SetActive(true);
}

void FullDiskNotice::EndLoading() {
  LogError("The game cannot be loaded: the disk is full");
  ErrorScreen::Builder()
      .FullDiskImage()
      .Title(Localization::Loc("#FULL_DISK_HEADER"))
      .Description(Localization::Loc("#FULL_DISK_ON_LOADING"))
      .ReloadButton(Localization::Loc("#IMESSAGE_ALERT_RETRY_BUTTON"))
      .Build();
  UIController::Instance->PingCanvas->UnloadGame();
}

void FullDiskNotice::TryAgain() {
  const bool isSaved = WriteWaitingFiles();
  stillFull->SetActive(!isSaved);
  dialog->SetActive(!isSaved);
}

void FullDiskNotice::PutOff() {
  constexpr float secondsBetweenAttempts = 30;
  isPutOff_ = true;
  dialog->SetActive(false);
  Every(secondsBetweenAttempts, secondsBetweenAttempts).Subscribe(this, [] { WriteWaitingFiles(); });
}

}  // namespace Ostrel
