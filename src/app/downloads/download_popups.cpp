/*
 * Gives the download panel its two forms: a popup in the game, with callbacks and a way back, and
 * a view on the title with neither. Both Download tasks call Fetch, put the offer back and warn if
 * it fails, and otherwise set _isCompleted, which releases WaitForComplete.
 */
#include "app/downloads/download_popups.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DownloadAssetsPopup) {
  BASE(DownloadPanel<BasePopup>);
  FIELDS(_btnBack);
}
DESCRIBE(DownloadAssetsTitlePopup) { BASE(DownloadPanel<Component>); }

namespace {
// Emptied before it is called, so an action runs once at most, and one that is set during the call
// is not wiped out.
void CallOnce(Callback<>& action) { std::exchange(action, {})(); }
}  // namespace

// --- In the game

void DownloadAssetsPopup::Construct() {
  _btnBack->OnClick.Add(this, [this] {
    Hide();
    CallOnce(_onHide);
  });
}

void DownloadAssetsPopup::SetView(Callback<> onComplete, Callback<> onHide, bool force,
                                  std::string targetMapArea, Callback<> onCompleteHide) {
  _onComplete = std::move(onComplete);
  _onHide = std::move(onHide);
  _force = force;
  _targetMapArea = std::move(targetMapArea);
  _onCompleteHide = std::move(onCompleteHide);
  _btnBack->Object().SetActive(!force);
  ShowOffer();
}

Task<> DownloadAssetsPopup::WaitForComplete(Callback<> onComplete, bool force) {
  SetView(std::move(onComplete), {}, force, {}, {});
  co_await WaitUntilCompleted();
}

bool DownloadAssetsPopup::CanHide() { return _panelDownloadProgress->IsSwitchedOn(); }

Task<> DownloadAssetsPopup::Download() {
  if (!co_await Fetch()) {
    // The members are passed as copies, so all callbacks survive for the next try; none has been
    // called yet at this point.
    SetView(_onComplete, _onHide, _force, _targetMapArea, _onCompleteHide);
    WarnOfFailure();
    co_return;
  }
  CallOnce(_onComplete);
  _slider->OnDownloadComplete();
  co_await Seconds(1);
  // Set only after the finished bar has been seen for a second, and before _onCompleteHide runs.
  _isCompleted = true;
  CallOnce(_onCompleteHide);
  if (IsShown()) Hide();  // the back key may have closed it meanwhile
}

// --- On the title

void DownloadAssetsTitlePopup::SetView() {
  ShowOffer();
  Object().Find<UIView>()->Show();
}

Task<> DownloadAssetsTitlePopup::WaitForComplete() {
  SetView();
  co_await WaitUntilCompleted();
}

Task<> DownloadAssetsTitlePopup::Download() {
  if (!co_await Fetch()) {
    SetView();
    WarnOfFailure();
    co_return;
  }
  _slider->OnDownloadComplete();
  co_await NextFrame();
  _isCompleted = true;
  Object().Find<UIView>()->Hide();
}

}  // namespace Vestra
