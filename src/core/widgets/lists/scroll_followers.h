#pragma once

#include "platform/loop/task.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Image;
class Slider;
}  // namespace platform

namespace Vestra {

// Shows its object from some part of a list's way on, or before it.
class EnhancedScrollActiveObject final : public platform::Component {
 public:
  static void Describe(platform::Description<EnhancedScrollActiveObject>);

 private:
  void OnWake() override;
  void Follow();

  platform::Ref<platform::RecyclingList> scroller;
  float changeValue = 0;  // 0 to 1
  bool isActive = false;  // from there on
};

// A bar that follows a list, and fades while that stands still.
class EnhancedScrollbar final : public platform::Component {
 public:
  static void Describe(platform::Description<EnhancedScrollbar>);

  void Init(platform::RecyclingList& scroller);
  void TryHide();  // shows it for another second
  void Fade(bool onOff);

 private:
  void OnDisable() override;
  void Follow();

  std::vector<platform::Ref<platform::Image>> _images;
  bool _autoHide = false;
  platform::Ref<platform::Slider> _slider;
  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ptr<platform::Tie> timer;
  std::vector<float> _imageMaxAlphas;
};

}  // namespace Vestra
