#pragma once

#include "journeys/player.h"

// What a finger could touch at once.
namespace Journeys {

// Of a button. None when all that the target may mean is hidden or covered.
std::optional<platform::Vector2> PlaceWithinReach(const Target& target);
bool IsWithinReach(const Target& target);

platform::Ref<platform::SceneObject> ButtonPointedAt();  // by the guide's hand; may be empty

}  // namespace Journeys
