/*
 * Watches in every frame whether the disk is full or locked, and tells the player. During loading
 * it puts up an error screen and unloads the game; in a loaded game it opens a dialog. From there
 * the player can try to save again, or put it off, which leaves further attempts to a task in the
 * background.
 */
#include "city/hud/status/full_disk_notice.h"

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/feature_windows/system/system_screens.h"
#include "city/hud/status/ping_canvas.h"
#include "city/hud/ui_controller.h"
#include "core/behaviours/game_load.h"
#include "platform/files/files.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::GameLoad;

namespace {

struct Words {
  const char *title, *onLoading, *onSaving, *still;
};
constexpr Words full{"#FULL_DISK_HEADER", "#FULL_DISK_ON_LOADING", "#FULL_DISK_ON_SAVING",
                     "#FULL_DISK_STILL"};
constexpr Words locked{"#LOCKED_DISK_HEADER", "#LOCKED_DISK_ON_LOADING", "#LOCKED_DISK_ON_SAVING",
                       "#LOCKED_DISK_STILL"};

// Asked anew at each use, as the state may change; a lock goes before a full disk.
const Words& PresentWords() { return IsDiskLocked() ? locked : full; }

}  // namespace

DESCRIBE(FullDiskNotice) {
  BASE(Component);
  FIELDS(dialog, stillFull, title, text, stillText);
  OPERATIONS(TryAgain, PutOff);
}

// Each load of the game is a new attempt.
void FullDiskNotice::OnWake() { WriteWaitingFiles(); }

void FullDiskNotice::OnUpdate() {
  if (isPutOff_ || !(IsDiskFull() || IsDiskLocked()) || !GameLoad::Instance) return;
  if (GameLoad::Instance->IsLoading) return EndLoading();
  // The check of the dialog keeps Show from running again in every frame while it is open.
  if (GameLoad::Instance->IsGameLoaded && !dialog->IsActive()) Show();
}

void FullDiskNotice::Show() {
  dialog->SetActive(true);
  const Words& words = PresentWords();
  title->SetAsLangKey(words.title);
  text->SetAsLangKey(words.onSaving);
  stillText->SetAsLangKey(words.still);
}

void FullDiskNotice::EndLoading() {
  LogError("The game cannot be loaded: the disk is {}", IsDiskLocked() ? "locked" : "full");
  ErrorScreen::Builder()
      .FullDiskImage()
      .Title(Localization::Loc(PresentWords().title))
      .Description(Localization::Loc(PresentWords().onLoading))
      .ReloadButton(Localization::Loc("#IMESSAGE_ALERT_RETRY_BUTTON"))
      .Build();
  UIController::Instance->PingCanvas->UnloadGame();
}

// The dialog closes only when the write succeeds; otherwise it stays, with the additional notice.
void FullDiskNotice::TryAgain() {
  const bool isSaved = WriteWaitingFiles();
  stillFull->SetActive(!isSaved);
  dialog->SetActive(!isSaved);
}

void FullDiskNotice::PutOff() {
  // Without this mark the next OnUpdate would open the dialog again.
  isPutOff_ = true;
  dialog->SetActive(false);
  SaveOnceThereIsRoom().OwnedBy(this);
}

Task<> FullDiskNotice::SaveOnceThereIsRoom() {
  constexpr float secondsBetweenAttempts = 30;
  // Waits before it tries: the attempts come about 30, 60 and 90 seconds after PutOff, until one
  // succeeds. Only then may OnUpdate speak up again.
  do {
    co_await Seconds(secondsBetweenAttempts);
  } while (!WriteWaitingFiles());
  isPutOff_ = false;
}

}  // namespace Ostrel
