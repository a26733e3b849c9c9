/*
 * Finds the drop zones under a dragged item and, in DropZoneRemove, takes a dropped item off the
 * board. A search gathers zones from the graphics hit at several pixels, then orders them by
 * distance.
 */
#include "merge/board_views/board/drop_zone.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/input/event_system.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DropZone) { BASE(Component); }
DESCRIBE(DropZoneRemove) { BASE(DropZone); }

bool DropZoneRemove::Drop(ItemFacade& dragged) {
  TheBoard().ItemContentManager->Remove(*dragged.Item()->ItemLocal);
  return true;
}

std::vector<Ref<DropZone>> CanvasRaycastTools::Raycast(Vector2 pixel, const SceneObject& exclusion) {
  // Kept between calls, so its storage is reused.
  static std::vector<Graphic*> hits;
  EventSystem::HitAll(pixel, hits);
  std::vector<Ref<DropZone>> zones;
  for (const Graphic* hit : hits) {
    const auto zone = hit->Object().Find<DropZone>();
    // Only the excluded object itself is passed over, not its children.
    if (zone && &hit->Object() != &exclusion) zones.push_back(zone);
  }
  return zones;
}

std::vector<Ref<DropZone>> CanvasRaycastTools::Raycasts(Vector2 pixel, float size,
                                                        const SceneObject& exclusion) {
  std::vector<Ref<DropZone>> zones;
  // Size 80 at (100, 100) probes (60, 60), (60, 140), the centre, (140, 60) and (140, 140).
  for (const Vector2 corner : {Vector2(-1, -1), {-1, 1}, {0, 0}, {1, -1}, {1, 1}})
    AddRangeIfNotContained(zones, Raycast(pixel + corner * (size / 2), exclusion));
  // Stable, so equally distant zones keep the order of the probes.
  std::ranges::stable_sort(
      zones, {}, [&](const auto& zone) { return (zone->Object().Position().XY() - pixel).SquaredLength(); });
  return zones;
}

}  // namespace Vestra
