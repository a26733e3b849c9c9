#pragma once

#include "app/downloads/download_popups.h"
#include "platform/scenes/scene.h"
#include "ui/title/save_choice.h"
#include "ui/title/title_popups.h"

namespace Vestra {

// The title of the merge game: begins it anew after the player has left it, with another account or after a
// long time.
class StartScene final : public platform::Component {
 public:
  static void Describe(platform::Description<StartScene>);

  platform::Task<> Process();
  static void QuitGame();

 private:
  void OnStart() override;
  platform::Task<> ProcessOrTell();
  platform::Task<> ShowStep(float progress);  // in a frame of its own

  platform::Task<> Login();
  platform::Task<> UserDataDiff(platform::Ptr<UserData> localData, platform::Ptr<UserData> serverData,
                                bool initData);
  platform::Task<platform::Ptr<platform::SceneOperation>> LoadGameScene();
  platform::Task<bool> DownloadAssets();

  platform::Ref<UpdateTitlePopup> _update;
  platform::Ref<UserProfileSelectPopup> _userDataDiff;
  platform::Ref<ApplePermissionPopup> _applePermission;
  platform::Ref<DownloadAssetsTitlePopup> _downloadAssets;
  platform::Ref<LoadingProgressSliderView> _loading;
  platform::Ref<BannedTitlePopup> _bannedPopup;
  platform::Ptr<UserData> _userData;  // the one that was chosen; empty: the device's stays as it is
};

}  // namespace Vestra
