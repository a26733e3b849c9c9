/*
 * Narrows what is on the screen to buttons that a finger could press now, and finds the one at
 * which the guide's hand points.
 */
#include "journeys/kit/reach.h"

#include "journeys/kit/screen.h"
#include "merge/guide/guide_hand.h"
#include "platform/scenes/scene.h"
#include "platform/ui/input/button.h"

namespace Journeys {

using namespace platform;

std::optional<Vector2> PlaceWithinReach(const Target& target) {
  for (const auto& object : target.Candidates()) {
    // A label inside a button will do, but words that belong to no button are passed over.
    if (!object->FindAbove<Button>()) continue;
    if (const auto place = PlaceToTouch(*object)) return place;
  }
  return {};
}

bool IsWithinReach(const Target& target) { return PlaceWithinReach(target).has_value(); }

Ref<SceneObject> ButtonPointedAt() {
  for (const auto& button : Scenes::FindAll<Button>()) {
    if (Vestra::GuideHandClick::IsEquals(button->Object()) && IsWithinReach(button->Object()))
      return button->Object();
  }
  return {};
}

}  // namespace Journeys
