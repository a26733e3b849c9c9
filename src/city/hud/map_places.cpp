#include "city/hud/map_places.h"

#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/camera.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

Camera& MapCamera() { return MapController::Instance->CameraBehaviour->Camera(); }

float MapZoom() { return MapController::Instance->CameraBehaviour->GetCurrentZoom(); }

Event<float>& MapZoomChanges() { return MapController::Instance->CameraBehaviour->OnZoomChanged; }

void StandOverMapPoint(SceneObject& onCanvas, const Vector3& world) {
  const Vector3 place = MapUtils::MakeCanvasFromWorld(world).XY();
  if (!Near(place, onCanvas.Position())) onCanvas.SetPosition(place);  // a still screen is not drawn anew
}

void HoverOverMapPoint(SceneObject& onCanvas, const Vector3& world) {
  const RectTransform& rect = RectTransform::Of(onCanvas);
  const float lift = rect.Height() * (1 - rect.Pivot().y) * onCanvas.Parent()->Scale().y;
  const Vector3 place = MapUtils::MakeCanvasFromWorld(world).XY() + Vector2::Up * lift;
  if (!Near(place, onCanvas.Position())) onCanvas.SetPosition(place);
}

Vector3 UpperHalfOf(const Entity& shown) {
  const Vector3 ground = shown.EntityBehaviour->Object().Position();
  return {ground.x, (ground.y + shown.EntityBehaviour->EntityView->CullingBounds().max.y) / 2};
}

bool IsNearTheView(const Vector3& world) {
  constexpr float margin = 300;
  return MapCamera().VisibleWorld().Grown(margin).Contains(world.XY());
}

}  // namespace Ostrel
