/*
 * Runs the buttons that go with an entity while it is moved or placed. MapActionTooltip listens to
 * the entity's position and direction and keeps the OK button, the road sign and the borders of
 * locked land in step with them. MovingTooltip adds storing and a mode for selecting a row, and
 * PlaceTooltip adds placing several in a row. The buttons mostly just apply or cancel the entity's
 * action, and the tooltip closes when the events of the entity or the row say that it has ended.
 */
#include "city/hud/tooltips/actions/move_tooltips.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/prices/disaster_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/entities/views/entity_view.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/map_places.h"
#include "city/hud/widgets/resource_element.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/placing/continuous_placing.h"
#include "city/map/placing/continuous_selecting.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/map/placing/side_helpers.h"
#include "city/profile/profile_controller.h"
#include "core/graphics/color_matrix.h"
#include "core/helpers/scene_objects.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(MobileEditing) { BASE(Component); }

void MobileEditing::Init(EntityBehaviour& mapObject) { pressedMapObject = mapObject; }

void MobileEditing::OnBeginDrag(const PointerEvent& event) {
  if (!pressedMapObject) return;
  // The drag starts from where the finger went down, not from where it was first seen to move.
  TheMap().Object().Find<InputManager>()->DragByHandle(pressedMapObject, event.pressPosition);
}

DESCRIBE(PlaceButton) {
  BASE(Component);
  FIELDS(Place, Apply);
}

void PlaceButton::SetPlace(bool val) {
  // Just one of the two signs is visible at any time.
  Place->SetActive(val);
  Apply->SetActive(!val);
}

// --- What moving and placing share

// It would stand still there, which the player is to know before he pays.
static bool LacksRoad(const Entity& entity) {
  return entity.Data->MapData.NeedRoad && !TheMap().Grid->HaveRoad(entity);
}

DESCRIBE(MapActionTooltip) {
  BASE(ActionTooltip);
  FIELDS(priceElementPrefab, NameField, HeaderText, OkButton, RotateButton, priceLayout, noRoadSign,
         MobileEditing);
  OPERATIONS(OnClickRotate);
}

void MapActionTooltip::Init(Ostrel::Entity& moved) {
  // The base comes first because it sets entity, which CheckOkButton and the handlers below read.
  ActionTooltip::Init(moved);
  sideArrow = SideArrow::Create(moved);
  TheMap().Expansions->ShowGrid(true, moved);

  EntityIsometricData& place = *moved.IsometricData;
  // Kept before the player moves anything, so that GiveUp can bring the camera back here.
  firstPlace_ = place.Position();
  UntilClose(place.OnMoveActionFinish.Add(this, &MapActionTooltip::OnMoveActionFinish));
  UntilClose(TheExpansions().OnExpansionUnlocked.Add(this, &MapActionTooltip::CheckOkButton));
  // These two ties are also kept in fields, because PlaceTooltip cuts them before the tooltip
  // closes.
  UntilClose(positionChanges_ = place.OnPositionChanged.Add(this, &MapActionTooltip::OnPositionChanged));
  UntilClose(directionChanges_ = place.OnDirectionChanged.Add(
                 this, [this](Direction, bool canBePlaced) { SetOkButton(canBePlaced); }));
  if (MobileEditing) MobileEditing->Init(*moved.EntityBehaviour);
  // SetOkButton is virtual, so this first check already runs the version of the derived tooltip.
  CheckOkButton();
}

void MapActionTooltip::OnClose() {
  // An empty set takes down every border that this tooltip has put up.
  ShowBorders({});
  if (sideArrow) sideArrow->Remove();
  ActionTooltip::OnClose();
}

void MapActionTooltip::HideSideArrows() {
  if (sideArrow) sideArrow->Object().SetActive(false);
}

void MapActionTooltip::SetInfo(const std::string& nameInfo) {
  if (NameField) NameField->SetText(nameInfo);
}

void MapActionTooltip::ShowName(std::optional<int> count) {
  SetInfo(InReadingOrder({NameOfKind(entity->Id()), count ? Format(" ({})", *count) : ""}));
}

void MapActionTooltip::SetPrice(const Resources& price) {
  if (!priceLayout) return;
  Utils::DestroyAllChildren(*priceLayout);
  // A price is shown only when it consists of a single resource. With none or several the layout
  // stays empty.
  if (price.size() == 1)
    Instantiate(*priceElementPrefab, &*priceLayout)
        .Find<ResourceElement>()
        ->Init(*price.front(), ResourceElementType::price);
}

void MapActionTooltip::OnClickRotate() {
  if (!Opened()) return;
  entity->IsometricData->SwapDirection();
  entity->EntityBehaviour->EntityView->RemoveFromCulling();
  CityAudioController::Instance->PlaySound(AudioClipType::BuildingRotate);
}

void MapActionTooltip::OnMoveActionFinish(bool, MoveEntityAction) { Close(); }

// The view may have gone far out into the forest with it.
void MapActionTooltip::GiveUp() {
  entity->IsometricData->CancelAction();
  // The camera moves only if the first place is out of view.
  if (!TheCamera().IsVisibleByCam(firstPlace_)) TheCamera().ConstSpeedScrollCameraTo(firstPlace_);
}

void MapActionTooltip::OnPositionChanged(bool canBePlaced) {
  SetOkButton(canBePlaced);
  // Despite the name of the call, the ids it returns are used as the land that is still locked
  // under the entity.
  const std::vector<int> locked = TheMap().Expansions->IsExpansionUnlockedByEntity(*entity);
  ShowBorders({locked.begin(), locked.end()});
}

// Changes only the difference. With borders on 3 and 5, a call with 5 and 8 adds 8, removes 3 and
// leaves 5 as it is.
void MapActionTooltip::ShowBorders(const std::set<int>& lockedExpansions) {
  for (const int id : lockedExpansions) {
    // Only what is entered in the set gets a border, so the loop below never destroys one that was
    // not asked for.
    if (Expansions::IsExpansionEnabled(id) && expansionsBorders.insert(id).second)
      TheMap().Expansions->GetExpansionBorder(id);
  }
  // Loops over a copy, since erasing from the set itself would invalidate the iterator in use.
  for (const int id : std::set(expansionsBorders)) {
    if (lockedExpansions.contains(id)) continue;
    expansionsBorders.erase(id);
    TheMap().Expansions->DestroyExpansionBorder(id);
  }
}

void MapActionTooltip::CheckOkButton() { SetOkButton(entity->IsometricData->CanBePlaced()); }

// Sets canPlace and lockType, which the OK handlers read on a tap. Gray is only a colour here: the
// button still takes the tap, so that ShowLockMessage can tell the reason.
void MapActionTooltip::SetOkButton(bool canBePlaced) {
  canPlace = canBePlaced;
  if (noRoadSign) noRoadSign->SetActive(LacksRoad(*entity));
  lockType = canPlace ? LockType::None : entity->IsometricData->CheckLockType();
  if (canPlace) return ColorMatrixUtils::SetDefColor(OkButton->Object());
  ColorMatrixUtils::SetGray(OkButton->Object());
}

void MapActionTooltip::ShowLockMessage() const {
  // Indexed by the number of the LockType, so the order of these texts has to follow that enum.
  constexpr std::string_view byLockType[] = {"", "#CURRENTLY_NOT_UNLOCKED_2", "#CURRENTLY_NOT_UNLOCKED",
                                             "#CURRENTLY_NOT_UNLOCKED_3"};
  if (lockType != LockType::None)
    Vestra::BubbleupNoticeView::Toast(Localization::Loc(byLockType[std::to_underlying(lockType)]));
}

// --- Moving

DESCRIBE(MovingTooltip) {
  BASE(MapActionTooltip);
  FIELDS(WarehouseButton, WarehouseMultiButton);
  OPERATIONS(OnSet, OnClickCancel, OnClickToWarehouse, OnClickToWarehouseMulti, ShowExpansionButton,
             HideExpansionButton);
}

void MovingTooltip::Init(Ostrel::Entity& moved) {
  MapActionTooltip::Init(moved);
  if (WarehouseButton) WarehouseButton->SetInteractable(moved.CanMoveToWarehouse());
  // Stays active even when gray, so that a tap on a forbidden place reaches OnSet and its message.
  OkButton->SetInteractable(true);
  FollowSelection();
}

void MovingTooltip::FollowSelection() {
  ContinuousSelecting& selecting = TheContinuousSelecting();
  UntilClose(selecting.OnInit.Add(this, [this] { SetMode(Mode::Selecting); }));
  UntilClose(selecting.OnSelectionChange.Add(this, [this](const Ref<Ostrel::Entity>& last, int count) {
    lastSelectedEntity = last;
    // A count of 3 is shown after the name, while a single one shows the name alone.
    ShowName(count > 1 ? std::optional(count) : std::nullopt);
  }));
  UntilClose(selecting.OnSelectionEnd.Add(this, [this](ContinuousSelecting::Result result) {
    if (result == ContinuousSelecting::Result::Applied) Close();
    // Any other result leaves the mode as it is.
    if (result != ContinuousSelecting::Result::BackToMoving) return;
    ShowName();
    SetMode(Mode::Moving);
  }));
}

// A selected row can only be stored or let go.
void MovingTooltip::SetMode(Mode mode) {
  // OnLateUpdate, OnClickCancel and OnClickToWarehouse all go by this mode, so it has to change
  // together with the buttons.
  currentMode = mode;
  Animator->SetFlag(KEY_SHOW_SELECT, mode == Mode::Selecting);
  OkButton->Object().SetActive(mode == Mode::Moving);
  if (WarehouseMultiButton) WarehouseMultiButton->Object().SetActive(mode == Mode::Moving);
}

void MovingTooltip::ShowExpansionButton() { Animator->SetFlag(KEY_SHOW_EXP_BUTTON, true); }

void MovingTooltip::HideExpansionButton() { Animator->SetFlag(KEY_SHOW_EXP_BUTTON, false); }

void MovingTooltip::OnLateUpdate() {
  if (entity) StandOver(currentMode == Mode::Selecting && lastSelectedEntity ? *lastSelectedEntity : *entity);
}

void MovingTooltip::SetOkButton(bool canBePlaced) {
  MapActionTooltip::SetOkButton(canBePlaced);
  // For kinds without a connection the button is left as it is.
  if (!WarehouseMultiButton || !entity->Data->MapData.SmartConnectionId) return;
  const Grid& grid = *TheMap().Grid;
  // Looks along both axes and both ways. One connected neighbour is enough, as without one there
  // is no row to select.
  const bool hasNeighbour = grid.CheckXRoad(*entity, true) || grid.CheckXRoad(*entity, false) ||
                            grid.CheckYRoad(*entity, true) || grid.CheckYRoad(*entity, false);
  WarehouseMultiButton->SetInteractable(canBePlaced && hasNeighbour && entity->CanMoveToWarehouse());
}

void MovingTooltip::OnSet() {
  if (!canPlace) return ShowLockMessage();
  const bool isOnItsWay = entity->Stored();  // to the warehouse: the buttons go a moment later
  if (entity->IsometricData->Action == MoveEntityAction::Moving && !isOnItsWay)
    entity->IsometricData->ApplyAction();
}

void MovingTooltip::OnClickCancel() {
  // While selecting, cancel goes back only one step, to moving. The move itself ends with the next
  // cancel.
  if (currentMode == Mode::Selecting) return TheContinuousSelecting().BackToMoving();
  GiveUp();
}

void MovingTooltip::OnClickToWarehouse() {
  if (!Opened()) return;
  if (currentMode == Mode::Selecting) {
    // The disaster is not asked about here, because OnClickToWarehouseMulti has done so before the
    // selecting started.
    lastSelectedEntity->IsometricData->ApplyAction();
  } else if (RefuseInDisaster()) {
    entity->IsometricData->CancelAction();
    Close();
  } else {
    TheMap().Expansions->ShowGrid(true);
    TheMap().EntityPlaceManager->PutEntityToWarehouse(*entity, true, true);
  }
}

void MovingTooltip::OnClickToWarehouseMulti() {
  if (!RefuseInDisaster()) entity->IsometricData->StartSelecting();
}

// Has a side effect: when it returns true, the player has already been shown the message. Any
// disaster other than fire gets the text for floods.
bool MovingTooltip::RefuseInDisaster() const {
  const auto* disaster = entity->StateAs<DisasteringState>();
  if (!disaster) return false;
  const bool burns = disaster->GetData().data->DisasterType == DisasterType::fire;
  MessageWindow::MakeOkMessage(
      Localization::Loc(burns ? "#STORE_ERROR_BUILDING_BURNEDING" : "#STORE_ERROR_BUILDING_FLOODEDING"));
  return true;
}

// --- Placing

DESCRIBE(PlaceTooltip) {
  BASE(MapActionTooltip);
  FIELDS(PlaceButton, CancelButton);
  OPERATIONS(OnClickApply, OnClickCancel);
}

void PlaceTooltip::Init(Ostrel::Entity& placed) {
  MapActionTooltip::Init(placed);
  EntityIsometricData& place = *placed.IsometricData;
  // The last one in the warehouse cannot start a row. With 3 stored the button may show Place,
  // with 1 it shows Apply.
  const bool isLastStored = place.Action == MoveEntityAction::MovingFromWarehouse &&
                            OwnCity().CountEntitiesAtWarehouse(placed.Id()) <= 1;
  if (PlaceButton) PlaceButton->SetPlace(place.CanUseContiniousPlacing() && !isLastStored);

  ContinuousPlacing& row = TheContinuousPlacing();
  UntilClose(place.OnContinuousPlacingResult.Add(this, &PlaceTooltip::OnContinuousPlacingResult));
  UntilClose(row.OnStart.Add(this, &PlaceTooltip::UpdateTexts));
  UntilClose(row.OnChange.Add(this, &PlaceTooltip::UpdateTexts));
  UntilClose(row.OnEnd.Add(this, [this] { Close(); }));
}

void PlaceTooltip::OnClickApply() {
  if (!canPlace) return ShowLockMessage();
  if (!Opened()) return;
  if (PlaceButton) PlaceButton->SetPlace(false);
  // Until the row has answered, which it may do at once.
  if (entity->IsometricData->Action == MoveEntityAction::ContinuousPlacingCore) {
    // This also clears canPlace, so a second tap stops at the first check. Both calls have to come
    // before ApplyAction: an answer given at once turns the buttons on again through
    // OnContinuousPlacingResult, and switching them off afterwards would undo that.
    SetOkButton(false);
    SetCancelButton(false);
  }
  entity->IsometricData->ApplyAction();
}

void PlaceTooltip::OnClickCancel() {
  if (Opened()) GiveUp();
}

void PlaceTooltip::OnContinuousPlacingResult(ContinuousPlacingResult result) {
  // DoNothing gives the buttons back for another try. After other results they stay off.
  if (result != ContinuousPlacingResult::DoNothing) return;
  CheckOkButton();
  SetCancelButton(true);
}

// Closes as the base does, except when a step of a row was applied. The tooltip then stays for the
// rest of the row, and the cut ties keep later changes of place or direction from switching the OK
// button.
void PlaceTooltip::OnMoveActionFinish(bool apply, MoveEntityAction finishedAction) {
  if (!apply || finishedAction != MoveEntityAction::ContinuousPlacingCore) return Close();
  positionChanges_->Cut();  // the end of the row closes it
  directionChanges_->Cut();
}

void PlaceTooltip::SetCancelButton(bool value) {
  if (CancelButton) CancelButton->SetInteractable(value);
}

void PlaceTooltip::UpdateTexts() {
  const ContinuousPlacing& row = TheContinuousPlacing();
  SetPrice(row.Price());
  const int count = entity->Stored() ? row.WarehouseCountLeft() : row.CountBuild();
  // New buildings show a number from 2 on, stored ones from 1 on, as there it tells how many are
  // left.
  ShowName(count > (entity->Stored() ? 0 : 1) ? std::optional(count) : std::nullopt);
}

}  // namespace Ostrel
