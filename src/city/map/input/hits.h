#pragma once

#include "city/map/input/map_object.h"
#include "platform/object/math.h"

namespace Ostrel {

class Entity;

struct MapHit {
  platform::Ref<IMapObject> mapObject;
  platform::Ref<IClickableObject> clickable;
};

// What a press on this point of the world means, where several things overlap.
MapHit HitTest(platform::Vector2 point);

platform::Ref<Entity> EntityOf(const platform::Ref<IMapObject>& object);  // none for a unit
bool IsInHand(const platform::Ref<IMapObject>& object);                   // it is being moved or placed

}  // namespace Ostrel
