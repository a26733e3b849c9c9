#include "lobby/map/camera/pan_and_zoom_extension.h"

#include "merge/presses.h"
#include "platform/draw/world/camera.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PanAndZoomExtension) {
  BASE(PanAndZoom);
  FIELDS(AllowInteria, InteriaDuration);
}

static bool IsZoomStep(float amount) { return std::abs(amount) >= 0.001f; }

// Else each visit would measure the limits of the zoom from where the last one ended.
void PanAndZoomExtension::TakeStartSize() {
  if (startSize == 0) PanAndZoom::TakeStartSize();
}

void PanAndZoomExtension::OnPanStart() {
  StopGlide();
  OnTouched();
}

void PanAndZoomExtension::OnPanEnd() {
  if (!AllowInteria) return StopGlide();
  interiaTweener.Kill();
  interiaTweener =
      Animate(this, panDelta, Vector2(), InteriaDuration, [this](Vector2 step) { panDelta = step; });
}

void PanAndZoomExtension::StopGlide() {
  interiaTweener.Kill();
  panDelta = {};
}

void PanAndZoomExtension::OnZoomStep(float amount) {
  OnTouched();
  OnUpdateZoom(Follower().GetCamera().Size());
  if (IsZoomStep(amount)) lastZoom_ = amount;
}

void PanAndZoomExtension::OnLateUpdate() {
  if (!IsZoomStep(zoomAmount)) CountZoom();
}

void PanAndZoomExtension::CountZoom() {
  const float amount = std::exchange(lastZoom_, 0);
  if (IsZoomStep(amount)) CountPress(amount > 0 ? LobbyPress::Zoom_Out : LobbyPress::Zoom_In);
}

}  // namespace Vestra
