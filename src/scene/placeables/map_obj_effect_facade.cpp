#include "scene/placeables/map_obj_effect_facade.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(MapObjEffectFacade) {
  BASE(AppearingObject);
  FIELDS(settings);
}

MapObjEffectFacade::MapObjEffectFacade() {
  placeableChildContainer.placeableItemType = PlaceableItemType::Grass;
  placeableChildContainer.placeableAppearType = PlaceableSetterType::UpToDown;
  placeableChildContainer.placeableDisappearType = PlaceableSetterType::DownToUp;
}

}  // namespace Vestra
