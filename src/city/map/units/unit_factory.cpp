/*
 * Creates units from named templates, and sends the monster out of a given building by the same
 * route.
 */
#include "city/map/units/unit_factory.h"

#include "city/entities/entity.h"
#include "city/map/map.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/ai/vodiraze_ai.h"
#include "city/map/units/unit_behaviour_base.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;

Ref<UnitBehaviourBase> UnitFactory::CreateUnit(std::string_view name, bool initial) {
  const Ref<UnitBehaviourBase> unit = UnitBehaviourBase::Create(name);
  if (!unit) return {};
  // UnitsManager finds the units of a template by this name.
  unit->Object().SetName(std::string(name));
  unit->AI->initialSpawn = initial;
  return unit;
}

Ref<UnitBehaviourBase> UnitFactory::TrySpawnGodizlla(Entity& entity) {
  if (!TheMap().PathMap->GetEntityDoorPosition(entity)) return {};
  const Ref<UnitBehaviourBase> monster = CreateUnit("vodiraze", false);
  // The cast is to a reference, so a template with another kind of AI throws std::bad_cast here.
  dynamic_cast<PathMapAIVodiraze&>(*monster->AI).PreferredEntity = entity;
  return monster;
}

}  // namespace Ostrel
