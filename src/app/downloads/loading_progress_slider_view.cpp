#include "app/downloads/loading_progress_slider_view.h"

#include "app/downloads/addressable_controller.h"
#include "platform/object/described.h"
#include "platform/object/places.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LoadingProgressSliderView) {
  BASE(Component);
  FIELDS(_gauge, _slider, _txt_progress, _txt_size, progressFormat);
}

void LoadingProgressSliderView::OnDownloadStart(std::int64_t size) {
  downloadSize = size;
  downloadSizeStr = AddressableController::DownloadSizeToString(size);
  OnDownloadProgress(0);
}

void LoadingProgressSliderView::OnDownloadProgress(float progress) {
  constexpr float secondsForAll = 10;
  _tweener.Kill();
  _tweener = Animate(this, _prevProgress, progress, progress * secondsForAll,
                     [this](float share) { SetProgress(share); });
}

void LoadingProgressSliderView::OnDownloadComplete() {
  _tweener.Kill();
  SetProgress(1);
}

void LoadingProgressSliderView::SetProgress(float progress) {
  _prevProgress = progress;
  if (_gauge) _gauge->SetFillAmount(progress);
  if (_slider) _slider->SetValue(progress);
  if (_txt_progress) _txt_progress->SetText(Fill(Format("{{0:F{}}}%", progressFormat), progress * 100));
  if (_txt_size) {
    const float received = progress * static_cast<float>(downloadSize);
    _txt_size->SetText(AddressableController::DownloadSizeToString(received) + " / " + downloadSizeStr);
  }
}

}  // namespace Vestra
