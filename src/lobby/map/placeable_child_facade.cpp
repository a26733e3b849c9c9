#include "lobby/map/placeable_child_facade.h"

#include "lobby/map/map_controller.h"
#include "platform/object/described.h"
#include "scene/placeables/placeable_obj_facade.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PlaceableChildFacade) {
  BASE(AppearingObject);
  FIELDS(placeableObjFacade);
}

void PlaceableChildFacade::OnWake() {
  AppearingObject::OnWake();
  if (!placeableObjFacade) placeableObjFacade = Object().FindAbove<PlaceableObjFacade>(Inactive::Include);
  const Ref<SpriteRenderer> main = GetSpriteRenderer();
  SetOnOff(IsWholeObject() ? main && main->IsEnabled() : Object().IsSwitchedOn());
}

bool PlaceableChildFacade::IsWholeObject() const {
  return placeableObjFacade && &placeableObjFacade->Object() == &Object();
}

void PlaceableChildFacade::SetAppear(bool onOff) {
  if (!IsWholeObject()) return AppearingObject::SetAppear(onOff);
  SetOnOff(onOff);
  for (const Ref<SpriteRenderer>& sprite : Object().FindAllBelow<SpriteRenderer>()) sprite->SetEnabled(onOff);
}

const AppearSettings& PlaceableChildFacade::Settings() const {
  static const AppearSettings usual;
  return MapController::Instance ? MapController::Instance->Settings() : usual;
}

Vector3 PlaceableChildFacade::EffectAnchor() const {
  return IsWholeObject() ? Vector3() : AppearingObject::EffectAnchor();
}
SceneObject* PlaceableChildFacade::EffectParent() const {
  return placeableObjFacade ? &placeableObjFacade->Object() : AppearingObject::EffectParent();
}

}  // namespace Vestra
