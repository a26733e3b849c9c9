#include "city/quests/exercises/switch_zoom.h"

#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"

namespace Ostrel {

void SwitchZoom::StartTracking() {
  Listen(MapInput().OnZoomStart, [this] { OnGestureStart(); });
}

void SwitchZoom::StopTracking() {
  Exercise::StopTracking();
  startZoom.reset();
}

void SwitchZoom::OnGestureStart() {
  if (startZoom) return;
  startZoom = TheCamera().GetCurrentZoom();
  Listen(MapInput().OnZoomFinish, [this] { CheckCompletion(); });
  Listen(TheCamera().OnZoomChanged, [this](float zoom) { OnZoomChanged(zoom); });
}

void SwitchZoom::OnZoomChanged(float zoom) {
  const float towardsGoal = zoomIn ? *startZoom - zoom : zoom - *startZoom;
  if (towardsGoal < 0) startZoom = zoom;
  if (!zoomOut && towardsGoal >= ZOOM_COEF) {
    (zoomIn ? zoomOut : zoomIn) = true;
    startZoom = zoom;
    OnZoomDone();
  }
  CheckCompletion();
}

}  // namespace Ostrel
