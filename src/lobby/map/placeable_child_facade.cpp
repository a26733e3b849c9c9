#include "lobby/map/placeable_child_facade.h"

#include "lobby/map/map_controller.h"
#include "platform/object/described.h"
#include "scene/game_log.h"
#include "scene/placeables/placeable_obj_facade.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PlaceableChildFacade) {
  BASE(AppearingObject);
  FIELDS(placeableObjFacade);
  described.AddOperation("Test_SetObjFacade", static_cast<void (PlaceableChildFacade::*)()>(
                                                  &PlaceableChildFacade::Test_SetObjFacade));
}

void PlaceableChildFacade::OnWake() {
  AppearingObject::OnWake();
  if (!placeableObjFacade) placeableObjFacade = Object().FindAbove<PlaceableObjFacade>(Inactive::Include);
  TakeState();
}

void PlaceableChildFacade::TakeState() {
  const Ref<SpriteRenderer> main = GetSpriteRenderer();
  SetOnOff(IsWholeObject() ? main && main->IsEnabled() : Object().IsSwitchedOn());
}

bool PlaceableChildFacade::IsWholeObject() const {
  return placeableObjFacade && &placeableObjFacade->Object() == &Object();
}

void PlaceableChildFacade::SetAppear(bool onOff) {
  if (!IsWholeObject()) return AppearingObject::SetAppear(onOff);
  SetOnOff(onOff);
  // Also while the whole garden is hidden.
  for (const Ref<SpriteRenderer>& sprite : Object().FindAllBelow<SpriteRenderer>(Inactive::Include))
    sprite->SetEnabled(onOff);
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

// --- For those who lay out an area

void PlaceableChildFacade::Init_Template(PlaceableObjFacade& placeable) {
  constexpr int highestOrder = 20;  // above it are the marks
  if (!Object().Find<PlaceableObjFacade>())
    Object().SetName(PlaceableObjFacade::RemoveNameAdditional(Object().Name(), true));
  placeableObjFacade = placeable;
  Init_Position();
  TakeSprites();
  TakeState();
  for (const Ref<SpriteRenderer>& sprite : spriteRenderers) {
    if (sprite->SortingOrder() > highestOrder)
      AppUtils::Error(sprite->Object().Name() + " 层级 > 20 , 请确认是否正确");
  }
}

void PlaceableChildFacade::Test_Gradation(bool isHide, SpriteGradation::GradationType type, float duration) {
  Sweep(!isHide, type, duration).OwnedBy(this);
}

void PlaceableChildFacade::Test_SetObjFacade() { Object().MoveFirst(); }

void PlaceableChildFacade::Test_SetObjFacade(const std::string& name) {
  SceneObject* const parent = Object().Parent();
  const Ref<SceneObject> beside = parent ? parent->FindChild(name) : nullptr;
  if (!beside || !beside->Find<PlaceableObjFacade>()) {
    SceneObject& made = SceneObject::Make(name, parent);
    made.MoveFirst();
    made.Add<PlaceableObjFacade>();
  } else if (beside->IsActive()) {
    beside->MoveFirst();
  } else {
    AppUtils::Error(name + " 已经是了!");
  }
}

}  // namespace Vestra
