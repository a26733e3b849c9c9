#pragma once

#include <string>

#include "platform/motion/tweens/tween.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Vestra {

// A bar that moves towards the share that was last told, in percent and in bytes. What the template leaves
// out is not shown.
class LoadingProgressSliderView final : public platform::Component {
 public:
  static void Describe(platform::Description<LoadingProgressSliderView>);

  void OnDownloadStart(std::int64_t size);
  void OnDownloadProgress(float progress);
  void OnDownloadComplete();

 private:
  void OnDisable() override { _tweener.Kill(); }
  void SetProgress(float progress);

  platform::Ref<platform::Image> _gauge;
  platform::Ref<platform::Slider> _slider;
  platform::Ref<platform::Text> _txt_progress, _txt_size;
  int progressFormat = 1;  // decimals of the percent
  std::int64_t downloadSize = 0;
  std::string downloadSizeStr = "0 bytes";
  float _prevProgress = 0;
  platform::Tween _tweener;
};

}  // namespace Vestra
