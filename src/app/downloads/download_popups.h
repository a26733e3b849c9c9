#pragma once

#include "app/downloads/download_panel.h"
#include "core/results/callback.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

// In the game: fetches all content that is still missing. The player leaves the offer only by its own button,
// which a forced one lacks.
class DownloadAssetsPopup final : public DownloadPanel<BasePopup> {
 public:
  static void Describe(platform::Description<DownloadAssetsPopup>);

  // onHide: the player did not want it. onCompleteHide: it closes because all is there.
  void SetView(Callback<> onComplete, Callback<> onHide, bool force, std::string targetMapArea,
               Callback<> onCompleteHide);
  platform::Task<> WaitForComplete(Callback<> onComplete, bool force);
  bool CanHide() override;

 private:
  void Construct() override;
  platform::Task<> Download() override;

  platform::Ref<platform::Button> _btnBack;
  Callback<> _onComplete, _onHide, _onCompleteHide;
  bool _force = false;
  std::string _targetMapArea;
};

// On the title: the game does not go on without it.
class DownloadAssetsTitlePopup final : public DownloadPanel<platform::Component> {
 public:
  static void Describe(platform::Description<DownloadAssetsTitlePopup>);

  void SetView();
  platform::Task<> WaitForComplete();

 private:
  platform::Task<> Download() override;
};

}  // namespace Vestra
