#pragma once

#include "core/geometry/vector2i.h"
#include "platform/object/counted.h"

namespace Ostrel {
class Entity;
class EntityData;
}  // namespace Ostrel
namespace platform {
class JsonObject;
}

// Aiming at the city's map.
namespace Journeys {

class Player;

platform::Vector2 Cell(Vestra::Vector2i cell);  // the pixel of its middle, as the camera stands now
platform::Vector2 Footprint(const Ostrel::Entity& entity);
platform::Vector2 MiddleOfHole();    // which a tutorial leaves in its mask
void LookAt(Vestra::Vector2i cell);  // the camera jumps there

platform::Ref<Ostrel::Entity> StandingOn(Vestra::Vector2i cell);  // may be empty
Ostrel::Entity& InHand();                                         // raises when nothing is being moved
void TakesFromShop(Player& player, const Ostrel::EntityData& wanted);

// For Beginning::city. A building is a site until it is listed as ready, too.
void PutEntity(const platform::JsonObject& city, int entityId, int sceneId, Vestra::Vector2i cell,
               bool isStored = false);

}  // namespace Journeys
