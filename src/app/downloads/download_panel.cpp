/*
 * Runs the course shared by the download views: an offer with a button, then a progress bar in its
 * place. A click leads to the derived Download, which is expected to call Fetch, and on failure to
 * return to the offer and warn. WaitUntilCompleted watches _isCompleted, which ShowOffer clears
 * and the derived class sets once it has finished.
 */
#include "app/downloads/download_panel.h"

#include "app/downloads/addressable_controller.h"
#include "core/helpers/scene_objects.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "scene/localized_text.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

using namespace platform;

template <class Base>
DESCRIBE(DownloadPanel<Base>) {
  BASE(Base);
  FIELDS(_slider, _textLoading, _panelDefault, _panelDownloadProgress, _goNeedInternetConnect, _btnDownload);
}

template <class Base>
void DownloadPanel<Base>::OnWake() {
  _btnDownload->OnClick.Add(this, [this] { OnClickDownload(); });
}

// While it is open, the player sees at any time whether there is a network.
template <class Base>
void DownloadPanel<Base>::OnEnable() {
  _goNeedInternetConnect->SetActive(false);
  // The first look comes after a second, hence the notice is hidden by hand before. The
  // subscription ends when the panel is switched off and is made anew here when it is switched on.
  Every(1, 1).Subscribe(this->TiesWhileActive(), [this] {
    GameObjectExt::TrySetActive(*_goNeedInternetConnect, AddressableController::IsInternetNotReachable());
  });
}

template <class Base>
void DownloadPanel<Base>::WarnOfNetwork() {
  constexpr float seconds = 0.25f;
  _goNeedInternetConnect->SetActive(true);
  ScaleTo(*_goNeedInternetConnect, 1.2f, seconds).OwnedBy(this);
  // Starts when the growing ends: up to 1.2 in the first quarter of a second, back to 1 by the
  // half.
  ScaleTo(*_goNeedInternetConnect, 1, seconds).Delayed(seconds).OwnedBy(this);
}

// With a network it has another reason: a full device, as a rule.
template <class Base>
void DownloadPanel<Base>::WarnOfFailure() {
  WarnOfNetwork();
  if (!AddressableController::IsInternetNotReachable()) {
    ToastUtils::Show(AppUtils::I2Format("UIDownloadAsset_Stopped"));
  }
}

template <class Base>
void DownloadPanel<Base>::ShowOffer() {
  // A panel shown a second time would otherwise count as completed at once.
  _isCompleted = false;
  _panelDefault->SetActive(true);
  _panelDownloadProgress->SetActive(false);
}

template <class Base>
void DownloadPanel<Base>::OnClickDownload() {
  if (AddressableController::IsInternetNotReachable()) return WarnOfNetwork();
  Download().OwnedBy(this);
}

// "Loading..", "Loading...", "Loading."
template <class Base>
Ptr<Tie> DownloadPanel<Base>::AddDots() {
  if (!_textLoading) return {};
  return Every(1, 1).Subscribe(this->TiesWhileActive(), [this, text = _textLoading->GetText()](int second) {
    // Second 0 gives (0 + 1) % 3 + 1 = 2 dots, second 1 gives 3 and second 2 gives 1, so there is
    // never a moment without any.
    _textLoading->SetText(InReadingOrder(
        {text, std::string_view("...").substr(0, static_cast<std::size_t>((second + 1) % 3 + 1))}));
  });
}

template <class Base>
Task<bool> DownloadPanel<Base>::Fetch() {
  _panelDefault->SetActive(false);
  _panelDownloadProgress->SetActive(true);
  const Ptr<Tie> dots = AddDots();
  // Stops the dots on every way out of this coroutine, also when the download throws.
  const Finally noMoreDots([dots] {
    if (dots) dots->Cut();
  });
  // After a failed try the bar still stands at 1, since progress ends there in any case.
  _slider->OnDownloadProgress(0);
  co_return co_await AddressableController::Instance->DownloadResourcesAll(
      {_slider, &LoadingProgressSliderView::OnDownloadStart},
      {_slider, &LoadingProgressSliderView::OnDownloadProgress});
}

template <class Base>
Task<> DownloadPanel<Base>::WaitUntilCompleted() {
  const auto tied = co_await EndWith(Ptr<Counted>(*this));
  // A failed try leaves the flag false, so whoever waits here goes on waiting through the next
  // tries.
  co_await Until([this] { return _isCompleted; });
}

// The bodies of the template are in this file, so a panel on another Base needs its own line here
// to link.
template class DownloadPanel<Component>;
template class DownloadPanel<BasePopup>;

}  // namespace Vestra
