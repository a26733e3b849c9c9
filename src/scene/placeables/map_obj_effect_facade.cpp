/*
 * Describes the settings to the platform along with the base's own fields.
 */
#include "scene/placeables/map_obj_effect_facade.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(MapObjEffectFacade) {
  BASE(AppearingObject);
  FIELDS(settings);
}

}  // namespace Vestra
