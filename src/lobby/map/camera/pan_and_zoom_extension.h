#pragma once

#include "platform/motion/pan_and_zoom.h"
#include "platform/motion/tweens/tween.h"
#include "platform/stream/event.h"

namespace Vestra {

// The garden glides on when the finger lets go, and tells of its zoom.
class PanAndZoomExtension final : public platform::PanAndZoom {
 public:
  static void Describe(platform::Description<PanAndZoomExtension>);

  platform::Event<float> OnUpdateZoom;  // the camera's new size
  platform::Event<> OnTouched;          // by a drag, a tap, a pinch or the wheel

 private:
  void OnPanStart() override;
  void OnPanEnd() override;
  void OnZoomStart() override { StopGlide(); }
  void OnZoomEnd() override { CountZoom(); }
  void OnZoomStep(float amount) override;
  void OnLateUpdate() override;
  void TakeStartSize() override;
  void StopGlide();
  void CountZoom();

  bool AllowInteria = true;
  float InteriaDuration = 0.4f;
  platform::Tween interiaTweener;
  float lastZoom_ = 0;  // of the gesture that is not counted yet
};

}  // namespace Vestra
