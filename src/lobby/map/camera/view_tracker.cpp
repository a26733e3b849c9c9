#include "lobby/map/camera/view_tracker.h"

#include "lobby/map/camera/camera_controller.h"
#include "platform/scenes/scene_object.h"
#include "scene/helpers/visibility.h"

namespace Vestra {

using namespace platform;

bool ViewTracker::IsSeen(const Component& owner) {
  const Ref<Camera> camera = CameraController::Main();
  if (!camera) return false;
  const Ref<Collider> collider = owner.Object().Find<Collider>();
  return collider && AppCommonUtils::CheckVisible(*camera, *collider);
}

bool ViewTracker::Set(bool isSeen) {
  if (IsView.Get() == isSeen) return false;
  IsView.Set(isSeen);
  return true;
}

}  // namespace Vestra
