/*
 * Gives entities their common answers to taps, long presses and drags, with variants for
 * decorations, obstacles and a friend's city. What a gesture does hangs on the Action of the
 * isometric data: at rest a tap interacts and a long press lifts, while in other actions a drag
 * moves the entity or goes to continuous placing or selecting. OnDragBegin notes whether a
 * selection drag has begun, and OnDrag and Up follow that note. Obstacles add selection, which
 * they share with a director taken from the map.
 */
#include "city/map/input/handlers/entity_input_handler.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/decor_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/surroundings.h"
#include "city/feature_windows/action_tooltips/tooltip_targets.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/hud/messages/messages.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/handlers/building_input_handlers.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/select_directors.h"
#include "city/map/placing/continuous_placing.h"
#include "city/map/placing/continuous_selecting.h"
#include "city/profile/friend_profile_controller.h"
#include "city/social/friend.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

// The key of the text that says so; empty when nothing stands in the way.
std::string_view WhyNoHelpFor(const BuildingEntity& building, const FriendProfileController& visit) {
  // The first hindrance found is the one told, from the friend as a whole down to this building.
  // An unfinished building of somebody who is not a friend gives the text about friends.
  if (visit.Friend->Status() != FriendStatus::Friend) return "#MOBILE_HELP_ONLY_FOR_FRIENDS";
  if (!visit.Friend->CanBeHelped()) return "#FRIEND_BUILDING_HELP_LIMIT";
  if (!building.IsBuildingFinished()) return "#FRIEND_BUILDING_INCOMPLETE";
  if (visit.HelpedBuilding(building.SceneId)) return "#FRIEND_BUILDING_HELP_ALREADY";
  return visit.CanHelpFriendBuilding(building) ? "" : "#FRIEND_BUILDING_INACTIVE";
}

}  // namespace

// --- Any entity

EntityInputHandler::EntityInputHandler(Entity& entity) : entity(entity) {}

bool EntityInputHandler::IsAtRest() const { return entity->IsometricData->Action == MoveEntityAction::None; }
bool EntityInputHandler::CanMove() const { return entity->IsMovable() && IsAtRest(); }
bool EntityInputHandler::IsUfo() const { return entity->Id() == UFOInputHandle::kEntityId; }

void EntityInputHandler::Say(std::string_view key) const {
  SimpleMessage::Create(entity->EntityBehaviour->Object(), Localization::Loc(key), Color::White);
}

void EntityInputHandler::OpenTooltip(ActionTooltipType type) const {
  TheActionTooltips().CreateTooltip(type, *entity->EntityBehaviour->TooltipHelper);
}

void EntityInputHandler::OnClick() {
  if (IsAtRest()) Interact();
}

bool EntityInputHandler::Interact() {
  constexpr int kCityInfoBoard = 1042;
  if (entity->Id() == kCityInfoBoard) {
    // The window needs the default HUD; under another one the tap does nothing, yet still counts
    // as used.
    if (UIController::Instance->Hud()->Object().Find<DefHud>())
      StickerbookWindow::Open(StickerbookPageType::CityInfo);
    return true;
  }
  if (entity->Id() != MapController::HOME_ENTITY_ID) return false;
  OpenTooltip(ActionTooltipType::BeaconTooltip);
  return true;
}

void EntityInputHandler::OnBuildingModeClick() {
  if (!IsAtRest()) return;
  // The saucer passes even when it is not movable, and gets no message.
  if (!entity->IsMovable() && !IsUfo()) return Say("#CANT_MOVE");
  entity->IsometricData->StartMoving();
}

// Something that cannot be moved raises no progress events, and complains only once the press is
// complete.
void EntityInputHandler::OnLongClick(float progress) {
  if (!CanMove()) {
    if (progress >= 1 && !IsUfo() && !TheMap().IsExpedition()) Say("#CANT_MOVE");
    return;
  }
  // Lifted before the base class raises its events, so those who listen for success find the move
  // already begun.
  if (progress >= 1) entity->IsometricData->StartMoving();
  BaseInputHandler::OnLongClick(progress);
}

bool EntityInputHandler::OnDragBegin() {
  const MoveEntityAction action = entity->IsometricData->Action;
  // The answer is kept as well as returned, because OnDrag and Up must know later who owns this
  // drag.
  if (action == MoveEntityAction::ContinuousSelecting)
    return isSelectionDrag = TheContinuousSelecting().TryBeginDrag(*entity);
  if (action == MoveEntityAction::ContinuousPlacingCore) TheContinuousPlacing().BeginDrag();
  // At rest this is false, which leaves the drag to the camera.
  return !IsAtRest();
}

void EntityInputHandler::OnDrag(const Vector3& delta) {
  const MoveEntityAction action = entity->IsometricData->Action;
  // Checked before the action, so a selection drag stays one to its end even if the action changes
  // on the way. Actions not named below ignore the drag.
  if (isSelectionDrag) return TheContinuousSelecting().ProcessDrag(delta);
  if (action == MoveEntityAction::ContinuousPlacingCore) return TheContinuousPlacing().ProcessDrag(delta);
  if (action == MoveEntityAction::Moving || IsArrivingAction(action)) entity->IsometricData->Move(delta);
}

void EntityInputHandler::Up(bool isDragging) {
  // Reads and clears the flag in one step, so the next press does not inherit this drag.
  if (std::exchange(isSelectionDrag, false)) {
    TheContinuousSelecting().EndDrag();
  } else if (entity->IsometricData->Action == MoveEntityAction::ContinuousPlacingCore) {
    TheContinuousPlacing().Up();
  }
  BaseInputHandler::Up(isDragging);
}

// --- Decorations

bool DecorInputHandler::Interact() {
  // Only a decoration with a timer has a time to show; the others get the common handling.
  if (!entity->As<DecorEntity>()->Timer) return EntityInputHandler::Interact();
  OpenTooltip(ActionTooltipType::DecorTime);
  return true;
}

void DecorInputHandler::Up(bool isDragging) {
  EntityInputHandler::Up(isDragging);
  // Shop data may be absent, and then there is no sound.
  const auto& shop = entity->Data->ShopData;
  if (shop && shop->HasTag(DecorTag::flowers)) PlaySound(AudioClipType::TapBush);
}

// --- Obstacles

ObstacleInputHandler::ObstacleInputHandler(ObstacleEntity& entity)
    : EntityInputHandler(entity), director(TheMap().SelectObstacleDirector) {}

// The cast fails for an entity with another handler, and Raise reports it by name rather than
// returning nothing.
Ref<ISelectable> ObstacleInputHandler::Of(const Entity& obstacle) {
  auto* handler = dynamic_cast<ObstacleInputHandler*>(obstacle.EntityBehaviour->InputHandler().Get());
  if (!handler) Raise("{} cannot be selected", obstacle.ToString());
  return *handler;
}

ObstacleEntity& ObstacleInputHandler::Obstacle() const { return *entity->As<ObstacleEntity>(); }
std::string ObstacleInputHandler::ToString() const { return "ObstacleInputHandler:" + entity->ToString(); }

bool ObstacleInputHandler::Select() {
  // An obstacle already being cleared refuses selection, and neither the director nor the
  // listeners hear of it.
  if (entity->StateAs<DemolishingState>()) return false;
  director->OnSelected(*entity);
  OnSelected();
  PlaySound(AudioClipType::ClickTree);
  return true;
}

// Who lacks something is offered it, and the obstacle stays selected meanwhile.
void ObstacleInputHandler::SelectAgain() {
  if (entity->StateAs<DemolishingState>()) return;
  // With enough resources the selection is dropped first, while the obstacle is not yet being
  // demolished.
  if (TheCurrencies().HaveResources(Obstacle().DestroyPrice())) {
    MapInput().UnselectObject(UnselectReason::Destroy);
  }
  Obstacle().Demolish();
}

void ObstacleInputHandler::UnSelect(UnselectReason reason) {
  // The reverse of Select: the listeners hear first and the director last.
  OnUnSelected();
  director->OnUnselected(*entity, reason);
}

void ObstacleInputHandler::OnLongClick(float progress) {
  // The bonus may be missing or empty; both count as hiding nothing.
  const bool hidesSomething = Obstacle().DestroyBonus && !Obstacle().DestroyBonus->empty();
  if (!hidesSomething || !TheMap().IsExpedition()) return EntityInputHandler::OnLongClick(progress);
  // Up to 1 only the progress is passed on. At 1 the tooltip opens, and the press neither lifts
  // the obstacle nor raises OnLongClickSuccess.
  if (progress < 1) return InvokeOnLongClickProgressEvent(progress);
  // Closed first, so that the bonus does not open over a tooltip still shown for this obstacle.
  if (const auto shown = entity->EntityBehaviour->TooltipHelper->ActiveTooltip) shown->Close();
  OpenTooltip(ActionTooltipType::DemolishBonus);
}

// --- At a friend's

bool FriendInputHandler::Interact() {
  // Reported before any check, so taps on things that cannot be helped are heard of too.
  TheEvents().Interact(*entity, false);
  auto* building = entity->As<BuildingEntity>();
  // Decorations, obstacles and special event buildings take no help, and the tap stays unused.
  // Past this point it counts as used, even when a hindrance is all the player gets.
  if (!building || building->Data->BuildingData->Type == BuildingType::SpecialEvent) return false;
  FriendProfileController& visit = *FriendProfileController::Instance;
  if (const std::string_view hindrance = WhyNoHelpFor(*building, visit); !hindrance.empty()) {
    Say(hindrance);
  } else {
    visit.TryToHelp(*building);
  }
  return true;
}

}  // namespace Ostrel
