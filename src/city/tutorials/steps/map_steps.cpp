/*
 * Runs the steps that ask the player to do something on the map, such as tapping, holding,
 * building or helping a friend. MapTutorialStep locks the interface and the camera at the start
 * and frees the camera at the end; MapEntityTutorialStep adds the lookup of one entity and passes
 * it to Start. Typical control flow is to subscribe to events, scroll the camera and only on
 * arrival cut the hole that points at the target. The entity can vanish during the scroll, so the
 * pointing methods test EntityBeh again. Steps that override OnStartStep or OnEndStep call the
 * base version too.
 */
#include "city/tutorials/steps/map_steps.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/tooltips/feeding_tooltips.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/steps/building_mode.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/windows/window_manager.h"
#include "merge/guide/guide_hand.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

bool IsObjectOf(const Ref<IMapObject>& mapObject, const Ref<EntityBehaviour>& entity) {
  // The first test matters: without it a tap on nothing and an entity without behaviour, both
  // null, would count as a match.
  return entity && mapObject.Get() == entity.Get();
}

}  // namespace

// Wraps a known entity as a getter for steps that normally look theirs up at the start. The
// closure holds the Ptr for as long as the getter exists.
EntityGetter Always(Ptr<Entity> entity) {
  return [entity] { return entity; };
}

// --- MapTutorialStep

bool MapTutorialStep::CanPassClick(const Ref<IMapObject>& mapObject) const {
  // Before EntityBeh is set, taps on all objects pass, unless blockAll is on. With a target, only
  // a tap on that one does.
  return !blockAll && (!EntityBeh || IsObjectOf(mapObject, EntityBeh));
}

// In the building mode a tap would lift what it is to use.
void MapTutorialStep::OnStartStep() {
  // While something is being placed the mode stays on, since leaving it would put that thing back.
  if (!IsPlacing()) LeaveBuildingMode();
  TheCamera().canDrag = canDrag;
  LockUI(true);
}

void MapTutorialStep::OnEndStep() {
  CameraBehaviour& camera = TheCamera();
  // Stops the camera only if this step set it moving, so a movement started elsewhere is left
  // alone.
  if (hasScrolled_) camera.Stop();
  camera.canDrag = true;
}

void MapTutorialStep::ScrollTo(Vector2i cell, Vestra::Callback<> arrived) {
  hasScrolled_ = true;
  TheCamera().ConstSpeedScrollCameraTo(cell, std::move(arrived));
}

void MapTutorialStep::PointAtEntity() {
  if (!EntityBeh) return EndCurrentTutorial();
  CreateHole().SetTo(*EntityBeh, 0, CanPass);
}

// --- MapEntityTutorialStep

void MapEntityTutorialStep::OnStartStep() {
  MapTutorialStep::OnStartStep();
  // Looked up now and not in the constructor, so an entity that came into being during earlier
  // steps is found. Validation must pass before Start may use the reference.
  entity = entityGetter();
  if (!Validate()) return OnValidationFailed();
  EntityBeh = entity->EntityBehaviour;
  Start(*entity);
}

void MapEntityTutorialStep::OnEndStep() {
  // Enable answers only a Disable that this step has made and that returned true.
  if (isPinned_) entity->IsometricData->Enable();
  MapTutorialStep::OnEndStep();
}

bool MapEntityTutorialStep::ValidateEntity(const Ptr<Ostrel::Entity>& found) {
  return found && found->EntityBehaviour;
}

Vector2i MapEntityTutorialStep::Cell() const { return entity->IsometricData->Position(); }

void MapEntityTutorialStep::PinEntity() { isPinned_ = entity->IsometricData->Disable(); }

void MapEntityTutorialStep::FinishOnTap() {
  TheEvents().OnInteract.Add(this, [this](Ostrel::Entity& tapped) {
    // Compares the object itself and not its id, because several entities can share an id.
    if (&tapped == entity.Get()) Finish();
  });
}

// --- TStepToClickBuilding

TStepToClickBuilding::TStepToClickBuilding(Ostrel::Entity& clickEntity, const ClickBuildingOptions& options)
    : TStepToClickBuilding(Always(clickEntity), options) {}

TStepToClickBuilding::TStepToClickBuilding(int entityId, const ClickBuildingOptions& options)
    : TStepToClickBuilding([entityId] { return FindEntityById(entityId); }, options) {}

Ptr<Entity> TStepToClickBuilding::FindEntityById(int entityId) {
  // Searches the town on the screen, which may be a friend's. Stored entities have no place on the
  // map and are passed over; without a match the result is null and the step fails its validation.
  return CityOf(TheMap().IsFriend).Entities.FirstOrDefault([&](const Ostrel::Entity& one) {
    return one.Id() == entityId && !one.Stored();
  });
}

void TStepToClickBuilding::Start(Ostrel::Entity& target) {
  target.OnEntityStateChanged.Add(this, &TStepToClickBuilding::OnStateChanged);
  // Only Click and Any end the step by a tap on the entity. StateChange relies on OnStateChanged,
  // and AnyClick on the hole made in Point.
  if (options_.triggerType == TriggerType::Click || options_.triggerType == TriggerType::Any) FinishOnTap();
  PinEntity();
  // An entity with a moving view gets neither scroll nor hand, whatever the options say.
  if (dynamic_cast<const IMovingView*>(EntityBeh->EntityView.Get())) return Point(false);
  if (!options_.cameraMoveEnabled) return Point(options_.mergeHandClick);
  ScrollTo(Cell() + options_.offsetCam, {this, [this] { Point(options_.mergeHandClick); }});
}

void TStepToClickBuilding::OnStateChanged(const Ptr<EntityState>& state) {
  if (!state) return;
  const auto* site = dynamic_cast<const BuildingState*>(state.Get());
  const bool isPauseOver = site && site->BuildingStateType == BuildingStateType::CooldownComplete;
  const bool waitsForState =
      options_.triggerType == TriggerType::StateChange || options_.triggerType == TriggerType::Any;
  // There are two separate ways to finish. With changeBuildingStage, a building state at
  // CooldownComplete is enough, even when triggerType is Click. Otherwise StateChange and Any
  // accept a new state other than Preparing, which doesn't count as a result yet.
  if ((options_.changeBuildingStage && isPauseOver) ||
      (waitsForState && state->StateType != EntityStateType::Preparing))
    Finish();
}

void TStepToClickBuilding::Point(bool withHand) {
  if (!EntityBeh) return EndCurrentTutorial();
  Hole& hole = CreateHole();
  if (withHand) {
    // The hand does the pointing here, so the hole stays invisible and serves only to let the tap
    // through.
    hole.SetHoleType(HoleType::NoVisual);
    Vestra::GuideHandClick::Spawn(EntityBeh->Object(), {.offset = {0, 120}, .angle = 90});
  }
  // Called before SetTo, so the hole is already adjusted when it is placed on the entity.
  options_.callbackInitHole(hole, EntityBeh->Object());
  hole.SetTo(*EntityBeh, 0, CanPass);
  if (options_.triggerType == TriggerType::AnyClick) hole.SkipByAnyClick(true);
}

// --- TStepBuild

Ref<BuildingEntity> TStepBuild::FindSite(int entityId) {
  // Several buildings may share the id. The first one that stands on the map and is unfinished is
  // the site; stored and finished ones are skipped.
  for (const Ptr<Entity>& one : OwnCity().Entities.GetEntitiesById(entityId)) {
    auto* building = one->As<BuildingEntity>();
    if (building && !building->Stored() && !building->IsBuildingFinished()) return *building;
  }
  return {};
}

void TStepBuild::OnStartStep() {
  MapTutorialStep::OnStartStep();
  const Ref<BuildingEntity> site = FindSite(entityId);
  // With no unfinished building of this id, the task counts as done and the tutorial goes on.
  if (!site) return Finish();
  EntityBeh = site->EntityBehaviour;
  // Input stays blocked during the scroll, and Point releases it. Without a scroll, Point follows
  // immediately.
  SetBlockInput(true);
  site->OnStartBuildNextStep.Add(this, &TStepBuild::OnBuildNextStep);
  TheEvents().OnBuildingFinished.Add(this, [this](BuildingEntity& finished) {
    // Matches by id, so finishing another building with the same id also ends the step.
    if (finished.Id() == entityId) Finish();
  });
  if (!scrollCamera) return Point();
  ScrollTo(site->IsometricData->Position() + cameraOffset, {this, &TStepBuild::Point});
}

void TStepBuild::Point() {
  SetBlockInput(false);
  PointAtEntity();
}

// Runs when the player has started the next stage. The pointer and hint go away and input is
// blocked again, as nothing is left to tap; from here the step waits for OnBuildingFinished.
void TStepBuild::OnBuildNextStep() {
  onBuildNextStep();
  ShowUserAssist(false);
  DeactivateHole();
  SetBlockInput(true);
}

// --- Waiting for a state

TStepBuildingWaitState::TStepBuildingWaitState(int entityId, StatePredicate statePredicate,
                                               const WaitStateOptions& options)
    : TStepBuildingWaitState([entityId] { return OwnCity().GetEntityByEntityId(entityId); }, statePredicate,
                             options) {}

void TStepBuildingWaitState::Start(Ostrel::Entity& target) {
  // The predicate sees only states that are entered from now on; the one the entity is already in
  // is not tested here.
  target.OnEntityStateChanged.Add(this, [this](const Ptr<EntityState>& state) {
    if (state && statePredicate(*state)) Finish();
  });
  PinEntity();
  if (!options_.moveCamera) return OnCamArrived();
  // Without a camPosition of its own, the camera goes to the cell of the entity.
  ScrollTo(options_.camPosition.value_or(Cell()), {this, &TStepBuildingWaitState::OnCamArrived});
}

FillBusinessStep::FillBusinessStep(int entityId, const WaitStateOptions& options)
    : TStepBuildingWaitState(
          entityId, [](const EntityState& state) { return state.StateType == EntityStateType::Timer; },
          options) {}

void FillBusinessStep::Start(Ostrel::Entity& target) {
  // The start of the step has locked the whole interface, so an open feeding tooltip has to be
  // freed for the player to use it. If none is open, nothing needs unlocking.
  if (const auto tooltip = TooltipController::Instance->FeedingTooltipController->GetTooltip(target))
    UILock->UnlockChild(tooltip->Object());
  TStepBuildingWaitState::Start(target);
}

// --- StepToClickAnyEntity

StepToClickAnyEntity::EntityAdjustmentsHolder::EntityAdjustmentsHolder(Entity& marked)
    : entity(marked), blinking(marked.EntityBehaviour->EntityView->MakeBlinking()) {
  clickableHighlight.SetHighlightIfNeeded(marked);
  // Switched off while the entity is marked; Clear switches it on again, so each holder has to be
  // cleared before it is dropped.
  marked.IsometricData->Disable();
}

void StepToClickAnyEntity::EntityAdjustmentsHolder::Clear() {
  entity->IsometricData->Enable();
  clickableHighlight.RemoveHighlight();
  blinking.Kill();
}

void StepToClickAnyEntity::OnStartStep() {
  MapTutorialStep::OnStartStep();
  const Entities entities = entitiesGetter();
  if (entities.empty()) return EndCurrentTutorial();
  for (const Ptr<Entity>& one : entities) {
    // One missing entity ends the whole tutorial, as the player could not tap the complete set.
    // Entities marked before it are still in entityAdjustments, where OnEndStep clears them.
    if (!one) return EndCurrentTutorial();
    if (!one->EntityBehaviour)
      return AssertAndEnd(Format("entity with id {} has EntityBehavior == null", one->Id()));
    entityAdjustments.emplace_back(*one);
  }
  TheEvents().OnInteract.Add(this, &StepToClickAnyEntity::OnInteract);
}

bool StepToClickAnyEntity::CanPassClick(const Ref<IMapObject>& mapObject) const {
  // Replaces the single target of the base by the entities still marked. One that has been tapped
  // is no longer in the list, so a second tap on it doesn't pass.
  return std::ranges::any_of(entityAdjustments, [&](const EntityAdjustmentsHolder& holder) {
    return IsObjectOf(mapObject, holder.entity->EntityBehaviour);
  });
}

// Despite the name of the class, the step lasts until the whole set is tapped. With three
// entities, the first two taps clear their marks and call OnClickedEntity, and the third also
// finishes the step. A tap on an unmarked entity, or in building mode, changes nothing.
void StepToClickAnyEntity::OnInteract(Entity& tapped, bool isBuildingMode) {
  const auto holder =
      std::ranges::find(entityAdjustments, &tapped, [](auto& one) { return one.entity.Get(); });
  if (isBuildingMode || holder == entityAdjustments.end()) return;
  holder->Clear();
  entityAdjustments.erase(holder);
  OnClickedEntity();
  if (entityAdjustments.empty()) Finish();
}

void StepToClickAnyEntity::OnEndStep() {
  // The list is emptied before the marks are cleared, so a repeated call would find nothing to
  // undo.
  for (EntityAdjustmentsHolder& holder : std::exchange(entityAdjustments, {})) holder.Clear();
  MapTutorialStep::OnEndStep();
}

// --- EntityLongClickTutorialStep

EntityLongClickTutorialStep::EntityLongClickTutorialStep(EntityGetter entityGetter,
                                                         std::optional<Vector2i> placeCam,
                                                         const TutorialStepOptions& options)
    : MapEntityTutorialStep(std::move(entityGetter), options), placeCam(placeCam) {
  // No ability is granted until the camera has arrived; OnCamArrived then allows the long click.
  MapStepAbility = MapStepAbility::None;
  AssitData = TutorialAssistData::PointerOnly(HoleType::HandLongClick);
}

void EntityLongClickTutorialStep::Start(Ostrel::Entity&) {
  ScrollTo(placeCam.value_or(Cell()), {this, &EntityLongClickTutorialStep::OnCamArrived});
}

void EntityLongClickTutorialStep::OnCamArrived() {
  if (!EntityBeh) return EndCurrentTutorial();
  MapStepAbility = MapStepAbility::LongClickEntity;
  CreateHole().SetTo(*EntityBeh, 0, false);
  ShowUserAssist(true);
  BaseInputHandler& finger = *EntityBeh->InputHandler();
  // The hint would be in the way of the finger, so it hides on touch and returns if the hold is
  // broken off. A completed hold finishes the step.
  finger.OnDown.Add(this, [this] { ShowUserAssist(false); });
  finger.OnLongClickCancelEvent.Add(this, [this] { ShowUserAssist(true); });
  finger.OnLongClickSuccess.Add(this, &TutorialStep::Finish);
}

// --- The others

void TStepHelpInFriendTown::OnStartStep() {
  MapTutorialStep::OnStartStep();
  // The way home stays usable, so the player is not held in the friend's town until the helps are
  // used up.
  if (const auto home = HudTutorialStep::Find(HudPath::HomeFromFriend)) UILock->UnlockChild(*home);
  const Ptr<Friend> visited = FriendProfileController::Instance->Friend;
  // Fixed at the start as the number of helps to wait for: with 3 left, the third OnHelpFriend
  // finishes the step. With none left, or with no friend visited, the tutorial ends.
  maxHelps = visited ? visited->HelpEnergyLeft : 0;
  if (maxHelps == 0) return EndCurrentTutorial();
  TheEvents().OnHelpFriend.Add(this, [this] {
    if (++currentHelps >= maxHelps) Finish();
  });
}

WaitWindowOpen::WaitWindowOpen(std::string_view windowName, Getter<bool> isStillExpected)
    : MapTutorialStep({.canPass = false}),
      windowName(windowName),
      isStillExpected(std::move(isStillExpected)) {
  blockAll = true;
}

bool WaitWindowOpen::IsWaiting() const {
  // A queued window counts as well. Without isStillExpected the window is expected throughout;
  // with it, a false answer also stops the waiting, and the step then finishes as if the window
  // had come.
  return !TheWindows().IsWindowInQueueOrOpen(windowName) && (!isStillExpected || isStillExpected());
}

void WaitWindowOpen::OnStartStep() {
  MapTutorialStep::OnStartStep();
  Wait().OwnedBy(this);
}

Task<> WaitWindowOpen::Wait() {
  for (int curIndex = 0; IsWaiting(); ++curIndex) {
    // Tested after IsWaiting, so a window that appears during the last pause still counts. If
    // WAIT_TIMES were 3, there would be three pauses and four looks before the step gives up and
    // ends the tutorial.
    if (curIndex == WAIT_TIMES) co_return AssertAndEnd("WaitWindowOpen wait too long");
    co_await Seconds(STEP_SPAN_MS / 1000.0f);
  }
  Finish();
}

}  // namespace Ostrel
