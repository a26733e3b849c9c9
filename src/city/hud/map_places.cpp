/*
 * Turns points of the map into places on the canvas and sets objects there, either with the pivot
 * on the point, raised above it, or held inside the screen. The camera supplies the zoom and the
 * visible area. Callers repeat the placing when the view moves, as nothing here remembers an
 * object.
 */
#include "city/hud/map_places.h"

#include <algorithm>

#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

Camera& MapCamera() { return TheCamera().Camera(); }

float MapZoom() { return TheCamera().GetCurrentZoom(); }

Event<float>& MapZoomChanges() { return TheCamera().OnZoomChanged; }

void StandOverMapPoint(SceneObject& onCanvas, const Vector3& world) {
  const Vector3 place = MapUtils::MakeCanvasFromWorld(world).XY();
  if (!Near(place, onCanvas.Position())) onCanvas.SetPosition(place);  // a still screen is not drawn anew
}

static Vector3 PlaceAbove(SceneObject& onCanvas, const Vector3& world) {
  const RectTransform& rect = RectTransform::Of(onCanvas);
  // At height 100, pivot 0.5 and a parent scale of 2 the lift is 100.
  const float lift = rect.Height() * (1 - rect.Pivot().y) * onCanvas.Parent()->Scale().y;
  return MapUtils::MakeCanvasFromWorld(world).XY() + Vector2::Up * lift;
}

void HoverOverMapPoint(SceneObject& onCanvas, const Vector3& world) {
  const Vector3 place = PlaceAbove(onCanvas, world);
  if (!Near(place, onCanvas.Position())) onCanvas.SetPosition(place);
}

bool HoverOnScreen(SceneObject& onCanvas, const Vector3& world) {
  const Ref<Canvas> canvas = Canvas::Around(onCanvas);
  const RectTransform& rect = RectTransform::Of(onCanvas);
  const Vector2 size = rect.Size() * onCanvas.Parent()->Scale().x;
  // These bound the pivot, not the edges: at width 200 and pivot 0.25 it keeps 50 from the left
  // and 150 from the right.
  const Vector2 least = canvas->FromScreen({}).XY() + size * rect.Pivot();
  const Vector2 most = canvas->FromScreen(Canvas::Screen()).XY() - size * (Vector2(1, 1) - rect.Pivot());
  const Vector3 wished = PlaceAbove(onCanvas, world);
  // When it is larger than the screen, least wins over most.
  const Vector3 place =
      Vector2(std::max(std::min(wished.x, most.x), least.x), std::max(std::min(wished.y, most.y), least.y));
  if (!Near(place, onCanvas.Position())) onCanvas.SetPosition(place);
  return Near(place, wished);
}

Vector3 UpperHalfOf(const Entity& shown) {
  const Vector3 ground = shown.EntityBehaviour->Object().Position();
  // A ground at 10 and a top at 50 give 30.
  return {ground.x, (ground.y + shown.EntityBehaviour->EntityView->CullingBounds().max.y) / 2};
}

bool IsNearTheView(const Vector3& world) {
  // In units of the map, so what is just outside the view counts too.
  constexpr float margin = 300;
  return MapCamera().VisibleWorld().Grown(margin).Contains(world.XY());
}

}  // namespace Ostrel
