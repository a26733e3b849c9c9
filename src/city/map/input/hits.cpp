/*
 * Finds out what a press at a point of the world falls on. HitTest gathers the map objects above
 * the colliders there, and the first button it meets. What the player holds wins at once; then the
 * objects that the tutorial does not let through are struck out, and Topmost chooses among the
 * rest by height or by footprint. The button is looked for apart from this, so it is returned even
 * where no map object is found.
 */
#include "city/map/input/hits.h"

#include <algorithm>

#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/map/edit_mode/entity_edit_mode_controller.h"
#include "city/map/input/tutorial_gate.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/placing/entity_action_manager.h"
#include "platform/shapes/collider.h"

namespace Ostrel {

using namespace platform;

namespace {

struct MapObjectCollider {
  Ref<IMapObject> MapObject;
  Ref<Collider> collider;

  // Pairs compare the layer first and the order within it second.
  std::pair<SortingLayers, int> Height() const {
    return {MapObject->SortingLayerName(), MapObject->SortingOrder()};
  }
  bool IsFootprint() const {
    const Ref<Entity> entity = EntityOf(MapObject);
    return entity && entity->EntityBehaviour->EntityView->PlacementColliderEquals(*collider);
  }
};

// While the player rearranges his city, what stands on the cell counts before what only hangs over it.
Ref<IMapObject> Topmost(std::vector<MapObjectCollider> hits, bool moving) {
  const auto& editMode = TheMap().EntityEditModeController;
  const bool onlyFootprints = editMode && editMode->IsAlphaModeActivated();
  // Highest first; stable, so objects of equal height keep the order in which their colliders
  // came.
  std::ranges::stable_sort(hits, std::greater(), &MapObjectCollider::Height);
  if (moving || onlyFootprints) {
    const auto standing = std::ranges::find_if(hits, &MapObjectCollider::IsFootprint);
    if (standing != hits.end()) return standing->MapObject;
  }
  // Needs at least one hit, which HitTest makes sure of. In alpha mode hits without any footprint
  // give nothing, while a mere move falls back to the highest.
  return onlyFootprints ? nullptr : hits.front().MapObject;
}

}  // namespace

Ref<Entity> EntityOf(const Ref<IMapObject>& object) {
  const auto* behaviour = dynamic_cast<const EntityBehaviour*>(object.Get());
  return behaviour ? Ref<Entity>(behaviour->Entity) : nullptr;
}

bool IsInHand(const Ref<IMapObject>& object) {
  // Without the first test, no object at all would equal an empty hand.
  return object && object.Get() == TheEntityActions().SelectedEntity().Get();
}

MapHit HitTest(Vector2 point) {
  MapHit hit;
  std::vector<MapObjectCollider> hits;
  for (const Ref<Collider>& collider : CollidersAt({point, -1})) {
    const SceneObject& object = collider->Object();
    if (object.IsDoomed()) continue;
    if (const auto mapObject = object.FindAbove<IMapObject>()) hits.push_back({mapObject, collider});
    if (!hit.clickable) hit.clickable = object.FindAbove<IClickableObject>();
  }
  if (hits.empty()) return hit;
  if (const auto held = std::ranges::find_if(hits, IsInHand, &MapObjectCollider::MapObject);
      held != hits.end()) {
    hit.mapObject = held->MapObject;
    return hit;
  }
  // What a tutorial points at is reached also where other buildings stand before it.
  std::erase_if(hits, [](const auto& one) { return !TutorialGate::LetsPress(one.MapObject); });
  if (hits.empty()) return hit;
  const bool moving = TheEntityActions().EntityAction() != MoveEntityAction::None;
  hit.mapObject = Topmost(std::move(hits), moving);
  return hit;
}

}  // namespace Ostrel
