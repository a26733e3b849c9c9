/*
 * Ties an entity to its object on the map. Initialize builds the tooltip parts and the input
 * handler, links the entity back to this behaviour, places it, and at last makes the view that
 * ViewOf picks from the entity's id, class and data. The sorting layer and order are then asked of
 * that view, so they can be read only after Initialize. Destroy takes the view and the object
 * away, while OnDestroy unties the view and the handler however the object came to its end.
 */
#include "city/entities/entity_behaviour.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/decor_entity.h"
#include "city/entities/monster/godzilla_view.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/surroundings.h"
#include "city/entities/ufo/ufo_view.h"
#include "city/entities/views/border_views.h"
#include "city/entities/views/city_sign.h"
#include "city/entities/views/view_kinds.h"
#include "city/feature_windows/action_tooltips/tooltip_targets.h"
#include "city/hud/tooltips/states/entity_tooltip_controllers.h"
#include "city/map/input/handlers/entity_input_handler.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

DESCRIBE(EntityBehaviour) { BASE(Component); }

namespace {

using MakeView = Ptr<EntityView> (*)(EntityBehaviour&, MoveEntityAction, bool visible, bool subLocation);

// Gives the view constructors one signature, so that they fit in one table. UfoView alone is
// handed subLocation; for the others it is dropped here. The branch must be constexpr, or each
// view would need a constructor with four arguments.
template <class View>
Ptr<EntityView> NewView(EntityBehaviour& behaviour, MoveEntityAction action, bool visible, bool subLocation) {
  if constexpr (std::is_same_v<View, UfoView>) {
    return New<View>(behaviour, action, visible, subLocation);
  } else {
    return New<View>(behaviour, action, visible);
  }
}

// The first match wins, so the order of the checks is part of the rule: a special case has to
// stand before the more general one that would also take it.
MakeView ViewOf(const Entity& entity) {
  using namespace EntityID;
  static constexpr std::pair<int, MakeView> ownViews[] = {{FARM_ID, NewView<FarmView>},
                                                          {FRUIT_FARM_ID, NewView<FarmView>},
                                                          {CITY_NAME_BOARD, NewView<CitySignView>},
                                                          {STATION_ID, NewView<CitySignView>},
                                                          {CAR_DEF, NewView<RoadStationEntityView>},
                                                          {CAR_VALLEY, NewView<RoadStationEntityView>},
                                                          {UFO_ID, NewView<UfoView>},
                                                          {DUZID_ID, NewView<GodzillaView>},
                                                          {SHIP_ID, NewView<LinerView>}};
  const EntityData& data = *entity.Data;
  // Stands before the table, so a decoration with a SmartConnectionId gets the connected view even
  // if its id is listed there.
  if (data.DecorData && data.MapData.SmartConnectionId) return NewView<ConnectedDecorEntityView>;
  for (const auto& [id, make] : ownViews) {
    if (id == data.Id) return make;
  }
  // After the table, so that a listed id keeps its own view even when the entity is a DecorEntity.
  // The checks below are reached only by entities of other classes.
  if (entity.As<DecorEntity>()) return NewView<DecorEntityView>;
  if (data.BuildingData && data.BuildingData->Type == BuildingType::NewResidence)
    return NewView<MayorHouseView>;
  if (data.MapData.ForbiddenZoneRadius > 0) return NewView<EntityWithBorder>;
  if (data.Id == BRIDGE) return NewView<BrigeEntityView>;
  if (data.Id == GATE_1 || data.Id == GATE_2) return NewView<GateEntityView>;
  return NewView<EntityView>;
}

}  // namespace

void EntityBehaviour::Initialize(Ostrel::Entity& entity, MoveEntityAction entityAction, bool visible,
                                 bool subLocation) {
  Entity = entity;
  TooltipHelper = New<EntityTooltipTarget>(*this);
  TooltipController = entity.CreateTooltipController();
  inputHandler_ = TheMap().IsFriend ? Ptr<BaseInputHandler>(New<FriendInputHandler>(entity))
                                    : entity.CreateInputHandler();
  // Set before the view is made, so that the view's constructor can already reach the behaviour
  // through the entity.
  entity.EntityBehaviour = *this;
  entity.IsometricData->SetPixelsPosition();
  entity.IsometricData->Enable();
  // The action starts from the position set above, and before the view, which is told of the same
  // action.
  if (entityAction != MoveEntityAction::None) entity.IsometricData->StartAction(entityAction);
  EntityView = ViewOf(entity)(*this, entityAction, visible, subLocation);
  CityAudioController::Instance->SetupAmbient(entity);
}

SortingLayers EntityBehaviour::SortingLayerName() const { return EntityView->SortingLayerName(); }
int EntityBehaviour::SortingOrder() const { return EntityView->SortingOrder(); }

void EntityBehaviour::Destroy() {
  // The view may be empty here, when Initialize has not run.
  if (EntityView) EntityView->DestroyAnim(true);
  Object().Destroy();
}

// Also when the whole scene goes, and nobody tells the entity.
void EntityBehaviour::OnDestroy() {
  if (EntityView) EntityView->Untie();
  if (inputHandler_) inputHandler_->Untie();
}

}  // namespace Ostrel
