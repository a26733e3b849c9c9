/*
 * Carries an entity from the start of an action to its end. StartAction notes the old cell and
 * direction; ApplyAction then runs Apply, which checks the place, the location and the money,
 * clears the ground, and ends in Commit or, for a row, in ApplyRow. CancelAction can come in
 * between, so Apply compares Action with its first value after waiting to learn whether it still
 * counts.
 */
#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/surroundings.h"
#include "city/entities/views/entity_view.h"
#include "city/feature_windows/message_window.h"
#include "city/feature_windows/paying/confirmation_windows.h"
#include "city/map/placing/continuous_placing.h"
#include "city/map/placing/continuous_selecting.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/locations/location_locks.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "platform/scenes/scene_object.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/analytics/events/social_events.h"

// How the moving or placing of an entity begins, and how it is given up or made final.
namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using enum MoveEntityAction;

namespace {

void ReportPlacingPrice(const Resources& price, int entityId) {
  using namespace Vestra::AnalyticsController;
  const std::string id = std::to_string(entityId);
  // Parts of the price that are neither money nor cash go unreported.
  for (const Ptr<Resource>& part : price) {
    if (part->Type == AwardType::money)
      LogEvent_Currency_CoinSpent(part->Count(), CoinSpent::EntityPlacing, id);
    if (part->Type == AwardType::cash)
      LogEvent_Currency_JewelSpent(part->Count(), id, JewelSpent::EntityPlacing);
  }
}

// A house is only heard to be built when it is new.
AudioClipType SoundOfPutting(const Entity& entity, bool isNew) {
  const auto& decor = entity.Data->DecorData;
  if (!decor) return isNew ? AudioClipType::BuildingSetup : AudioClipType::BuildingMenuClose;
  const bool isRoad =
      isNew ? decor->Type == DecorType::Road : entity.IsometricData->CanUseContiniousPlacing();
  return isRoad ? AudioClipType::RoadSetup : AudioClipType::DecorationSetup;
}

}  // namespace

bool EntityIsometricData::CanUseContiniousPlacing() const {
  return entity->Data->DecorData && entity->Data->MapData.SmartConnectionId;
}

void EntityIsometricData::StartAction(MoveEntityAction action) {
  // One action at a time. A new entity may start even if its kind is not movable, since it has to
  // be put down once.
  if (Action != None || (!IsNewEntityAction(action) && !entity->Data->MapData.IsMovable)) return;
  Action = action;
  const Ref<EntityBehaviour> shown = entity->EntityBehaviour;
  if (action == Moving && !entity->Stored()) {
    // CancelAction puts it back with SetOnMap, while Commit hands it to PlaceEntity.
    TheMap().RemoveFromMap(*entity);
    if (shown && shown->EntityView) shown->EntityView->RemoveFromCulling();
  }
  oldDirection_ = m_direction;
  oldPosition_ = m_position;
  if (shown) m_pixelsPosition = shown->Object().LocalPosition();
  // The manager hears of a row at once, while Action and the event keep the given action until
  // Commit makes the entity the core.
  const bool beginsRow = CanUseContiniousPlacing() && (action == MovingFromWarehouse || action == Placing);
  TheEntityActions().StartAction(*shown, beginsRow ? ContinuousPlacingCore : action, false);
  OnMoveActionStart.Raise(action, shown);
}

void EntityIsometricData::StartSelecting() {
  if (Action == Moving && CanUseContiniousPlacing()) TheContinuousSelecting().Init(*entity);
}

void EntityIsometricData::StartContinuousPlacing() {
  Action = ContinuousPlacingCore;
  TheContinuousPlacing().Start(*entity);
}

void EntityIsometricData::CancelAction() {
  // Cleared before anything else, so a listener that cancels again from inside these calls returns
  // at once.
  const MoveEntityAction finished = std::exchange(Action, None);
  if (finished == None) return;
  if (finished == Moving) {
    // With Action at None, a turn made by a listener of SetPosition would overwrite oldDirection_,
    // so the value is copied first.
    const Ostrel::Direction direction = oldDirection_;
    SetPosition(oldPosition_);
    SetDirection(direction);
    if (!entity->Stored()) TheMap().SetOnMap(*entity, Position());
  }
  OnMoveActionFinish.Raise(false, finished, entity->EntityBehaviour);
  // An entity from the warehouse loses just its view, a new one is destroyed. Both come after the
  // event, which still passes the behaviour.
  if (finished == MovingFromWarehouse) entity->DestroyView();
  if (IsNewEntityAction(finished)) entity->Destroy();
  if (finished == ContinuousPlacingCore) TheContinuousPlacing().Cancel();
  if (finished == MoveEntityAction::ContinuousSelecting) TheContinuousSelecting().Cancel();
}

// --- Applying

// A second tap on the button joins the first: nothing is paid twice.
Ptr<Job> EntityIsometricData::ApplyAction() {
  // The flag is up only while Apply runs, so a finished job is not handed out again.
  if (allowWindows_ && applying_) return applying_;
  const Ptr<Job> job = Apply().OwnedBy(TheProfile());
  applying_ = job;
  return job;
}

Task<> EntityIsometricData::Apply() {
  const MoveEntityAction action = Action;
  if (action == None) co_return;
  // CancelAction may destroy the entity during a wait; this reference keeps the object alive until
  // the coroutine ends.
  const Ptr<Entity> kept = entity;
  allowWindows_ = true;
  const Finally done([this] { allowWindows_ = false; });

  // While a window is open, the action can be cancelled from elsewhere.
  if (!co_await MayApply() || Action != action) co_return;
  if (!IsContinuousPlacingAction(action)) {
    if (!co_await CheckAndDemolishObstaclesUnderBuilding() || Action != action) co_return;
    // A piece that can begin a row is not charged here: Commit makes it the core, and ApplyRow
    // deals with the row later.
    if (action == Placing && !CanUseContiniousPlacing() && !co_await PayForPlacing()) co_return;
  }
  if (action == ContinuousPlacingCore) co_return co_await ApplyRow();
  Commit();
}

Task<bool> EntityIsometricData::MayApply() {
  // A place that does not fit ends the action, whereas a locked location below shows a message and
  // leaves it going.
  if (Action != MoveEntityAction::ContinuousSelecting && !CanBePlaced()) {
    CancelAction();
    co_return false;
  }
  if (const auto lock =
          TheProfile().LocationsController->GetLocationModel(TheMap().CurrentLocation->Id).LockObject()) {
    MessageWindow::MakeOkMessage(Localization::Loc(lock->UnlockMessageLocKey));
    co_return false;
  }
  if (Action != Placing) co_return true;
  // This looks after the means beforehand; PayForPlacing uses them once the obstacles are gone. No
  // current price counts as an empty one.
  const auto offer = TheCurrencies().TryToBuyResIfNotEnough(
      TheMap().EntityPlaceManager->CurrentPrice().value_or(Resources()), true,
      MoveFinishObservable().Signal());
  const CanPayResult result = co_await *offer;
  if (result == CanPayResult::NotEnoughStartTutor) CancelAction();
  co_return result == CanPayResult::EnoughResources;
}

Task<bool> EntityIsometricData::PayForPlacing() {
  const Resources price = TheMap().EntityPlaceManager->CurrentPrice().value_or(Resources());
  const auto payment = TheCurrencies().TryToUseResources(
      price, PayData{.Purpose = PaymentPurpose::Shop, .CancelObservable = MoveFinishObservable().Signal()});
  if (co_await *payment != PayResult::Success) co_return false;
  ReportPlacingPrice(price, entity->Id());
  co_return true;
}

void EntityIsometricData::Commit() {
  EntityController& city = OwnCity();
  // With one piece in the warehouse it is simply put down; from two on, the first becomes the core
  // of a row.
  const bool beginsRow =
      CanUseContiniousPlacing() && (Action == Placing || (Action == MovingFromWarehouse &&
                                                          city.CountEntitiesAtWarehouse(entity->Id()) >= 2));
  // Played first, because StartContinuousPlacing changes Action and the test would then fail.
  if (Action == Placing) PlaySound(SoundOfPutting(*entity, true));

  if (beginsRow) {
    StartContinuousPlacing();
  } else if (Action == Moving) {
    // The old values are those from the start of the action, so a piece put back as it was reports
    // neither a move nor a turn.
    if (m_position != oldPosition_) city.EntityMove(*entity);
    if (m_direction != oldDirection_) city.EntityRotate(*entity);
    TheMap().EntityPlaceManager->PlaceEntity(*entity, false);
    entity->SetStored(false);
    PlaySound(SoundOfPutting(*entity, false));
  } else if (Action == Placing) {
    city.ApplyBuild(*entity);
  } else if (Action == MovingFromWarehouse || Action == FromItem) {
    city.ApplyBuildFromWarehouse(*entity);
  } else if (Action == MoveEntityAction::ContinuousSelecting) {
    TheContinuousSelecting().Apply();
  } else if (Action == ContinuousPlacingSub && TheContinuousPlacing().IsFromWarehouseOnly()) {
    // Changes just what FinishAction reports for this piece.
    Action = MovingFromWarehouse;
  }
  // For a new row Action is already ContinuousPlacingCore, so FinishAction raises no event: the
  // placing goes on.
  FinishAction(beginsRow ? ContinuousPlacingCore : None);
}

Task<> EntityIsometricData::ApplyRow() {
  const bool fromWarehouse = TheContinuousPlacing().IsFromWarehouseOnly();
  if (!fromWarehouse && TheContinuousPlacing().IsBuyUp()) {
    const auto answer = New<Vestra::RequestResult<bool>>();
    TheWindows().OpenWindowOnTop(BuyUpWindow::Data{*entity,
                                                   TheContinuousPlacing().Price(),
                                                   TheContinuousPlacing().CountBuild(),
                                                   {*answer, &Vestra::RequestResult<bool>::OnResult}});
    if (!co_await *answer) {
      OnContinuousPlacingResult.Raise(ContinuousPlacingResult::DoNothing);
      co_return;
    }
  }
  const ContinuousPlacingResult result = co_await TheContinuousPlacing().Build();
  OnContinuousPlacingResult.Raise(result);
  if (result == ContinuousPlacingResult::CancelAction) CancelAction();
  if (result != ContinuousPlacingResult::ApplyAction) co_return;
  // FinishAction is silent for ContinuousPlacingCore, so a row from the warehouse needs this for
  // OnMoveActionFinish to be raised. A bought row reports here through OnContinuousPlacingResult
  // alone.
  if (fromWarehouse) Action = MovingFromWarehouse;
  FinishAction(None);
}

void EntityIsometricData::FinishAction(MoveEntityAction next) {
  // The comparisons in Commit must come before this, since it makes the new place the old one.
  oldPosition_ = m_position;
  oldDirection_ = m_direction;
  const MoveEntityAction finished = std::exchange(Action, next);
  if (finished != ContinuousPlacingCore) OnMoveActionFinish.Raise(true, finished, entity->EntityBehaviour);
}

Task<bool> EntityIsometricData::CheckAndDemolishObstaclesUnderBuilding() {
  return CheckAndDemolishObstaclesUnderBuilding({entity});
}

Task<bool> EntityIsometricData::CheckAndDemolishObstaclesUnderBuilding(std::vector<Ptr<Entity>> entities) {
  std::vector<Ptr<ObstacleEntity>> obstacles;
  for (const Ptr<Entity>& placed : entities) {
    // An obstacle under two pieces is listed once, so Demolish does not get it twice.
    for (const auto& found : TheMap().GetObstaclesUnderBuilding(*placed, placed->IsometricData->m_position))
      Vestra::AddIfNotContained(obstacles, Ptr<ObstacleEntity>(*found));
  }
  return ObstacleEntity::Demolish(std::move(obstacles));
}

}  // namespace Ostrel
