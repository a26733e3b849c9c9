#pragma once

#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/event_system.h"

namespace Journeys {

// Where a button can be touched at once. None when all that it may mean is hidden or covered.
inline std::optional<platform::Vector2> PlaceWithinReach(const Target& target) {
  for (const auto& object : target.Candidates()) {
    if (!object->FindAbove<platform::Button>()) continue;
    const std::optional<platform::Rect> area = VisibleAreaOf(*object);
    if (area && !platform::EventSystem::InTheWayOf(*object, area->Center())) return area->Center();
  }
  return {};
}
inline bool IsWithinReach(const Target& target) { return PlaceWithinReach(target).has_value(); }

}  // namespace Journeys
