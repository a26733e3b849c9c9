#pragma once

#include <string_view>

#include "platform/object/counted.h"

namespace Ostrel {

class Entity;
class UnitBehaviourBase;

namespace UnitFactory {

// From a template below Prefabs/Map/Characters. It finds its place in its first frame; an initial one is
// there at once, the others fade in.
platform::Ref<UnitBehaviourBase> CreateUnit(std::string_view name, bool initial);

// The monster comes out of this building. None when no pavement lies before its door.
platform::Ref<UnitBehaviourBase> TrySpawnGodizlla(Entity& entity);

}  // namespace UnitFactory
}  // namespace Ostrel
