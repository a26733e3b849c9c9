#pragma once

#include "app/downloads/loading_progress_slider_view.h"
#include "platform/loop/task.h"

namespace Vestra {

// The offer to fetch what is missing, and in its place what is seen while that comes. Base: what kind of view
// it is.
template <class Base>
class DownloadPanel : public Base {
 public:
  static void Describe(platform::Description<DownloadPanel>);

 protected:
  void ShowOffer();
  platform::Task<bool> Fetch();
  virtual platform::Task<> Download() = 0;  // after a click on the button
  platform::Task<> WaitUntilCompleted();
  void WarnOfNetwork();
  void WarnOfFailure();

  platform::Ref<LoadingProgressSliderView> _slider;
  platform::Ref<platform::Text> _textLoading;
  platform::Ref<platform::SceneObject> _panelDefault, _panelDownloadProgress, _goNeedInternetConnect;
  platform::Ref<platform::Button> _btnDownload;
  bool _isCompleted = false;

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnClickDownload();
  platform::Ptr<platform::Tie> AddDots();
};

}  // namespace Vestra
