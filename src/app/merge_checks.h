#pragma once

#include "backend/saves/nakama_storage_api.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene.h"
#include "ui/title/save_choice.h"
#include "ui/title/title_popups.h"

// What both ways into the merge game do on their way, each with its own popups.
namespace Vestra::MergeChecks {

// To the analytics.
void ReportLaunch();
void ReportTitleScreen();
void ReportLoaded();

void ApplyStoredLanguage();  // the one that the player has chosen, or the device's

// The one that goes on from the other is the device's from now on. Where both were played apart the player
// decides. None when nobody looks at the cloud's.
platform::Task<platform::Ptr<UserData>> KeepLatest(platform::Ptr<UserData> device,
                                                   platform::Ptr<UserData> cloud,
                                                   platform::Ref<UserProfileSelectPopup> userDataDiff);

// The tables of the version that the server names, or those that are at hand. An update that is offered waits
// for the player; one that must be ends the way here.
platform::Task<> VersionCheckAndTable(platform::Ref<UpdateTitlePopup> update,
                                      platform::Ref<UserProfileSelectPopup> userDataDiff);
// A newer version of the game has written the save: this one would damage it.
platform::Task<> CheckUserSaveVersion(platform::Ref<UpdateTitlePopup> update,
                                      platform::Ref<UserProfileSelectPopup> userDataDiff);
// Where the cloud's save or the device's is of a newer version the way ends here, before either is read: it
// would pass for damaged, or lose what is unknown here.
platform::Task<NakamaStorageApi::Loaded> LoadCloudSave(platform::Ref<UpdateTitlePopup> update,
                                                       platform::Ref<UserProfileSelectPopup> userDataDiff);
platform::Task<> CheckUserIsBanned(platform::Ref<BannedTitlePopup> bannedPopup);

// Takes the scene that is on its way, and loads at the same time what else the game needs. Gives the scene
// when all is there but its activation.
platform::Task<platform::Ptr<platform::SceneOperation>> LoadWithScene(
    platform::Task<platform::Ptr<platform::SceneOperation>> scene);

}  // namespace Vestra::MergeChecks
