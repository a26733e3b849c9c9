/*
 * Builds tutorials that depend on the state of the map: gestures on buildings, obstacles, land for
 * sale and travel. The constructors search the map or the player's locations first and then queue
 * steps for what they found, so a search without a result can leave a tutorial empty. Where the
 * target may lie in another location, travel steps come first; some tutorials stop there, others
 * continue through a callback on arrival. The search for land also records a blocked expansion in
 * a member, which is shown when too little is for sale.
 */
#include "city/tutorials/library/map_tutorials.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/expansions_db.h"
#include "city/config/ground/locations_db.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/actions/move_tooltips.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/map.h"
#include "city/map/units/unit_behaviour_base.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/citizens/civilian_tooltips.h"
#include "city/quests/exercises/city_exercises.h"
#include "city/quests/exercises/switch_zoom.h"
#include "city/quests/quest.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/entity_search_engine.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/steps/camera_steps.h"
#include "city/tutorials/steps/tooltip_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_parts.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;
using TutorialLibraryHelper::AddTravelStepsIfNeeded;
using TutorialLibraryHelper::IsOpenToWork;
using TutorialLibraryHelper::NearestWorkplace;

namespace {

// A reference into the current location, so do not keep it across a journey.
const std::string& ShownLocation() { return TheMap().CurrentLocation->Id; }

// Nothing else can be touched meanwhile, so it says what to do, and offers a way out.
void AddHoldNearestBuilding(BaseTutorial& tutorial, bool EntityMapData::* ability, std::string hint) {
  // The pointer to member chooses which flag is read, so one helper serves both movable and
  // rotatable buildings.
  const auto isAble = [ability](const EntityData& data) { return data.MapData.*ability; };
  const EntitySearchEngine query{
      .entityType = EntityType::Building, .stored = false, .dataCondition = isAble, .nearest = true};
  // Searched once, here, and then fixed by Always, so that the journey and the long tap concern
  // the same building even if another becomes nearer meanwhile.
  const Ptr<Entity> building = query.FindExisting();
  if (building) AddTravelStepsIfNeeded(*tutorial.CurrentSteps, *building);
  tutorial.Step(New<EntityLongClickTutorialStep>(Always(building)),
                Bubble(std::move(hint), {.PositionType = AssistDataPosition::Bottom,
                                         .HoleType = HoleType::HandLongClick,
                                         .SkipTutorialEnabled = true}));
}

// Without an id, value_or compares data.Id with itself and lets every kind of obstacle through;
// with id 7, only data whose Id is 7 passes.
EntitySearchEngine ObstacleFilter(std::optional<int> obstacleEntityId) {
  return {
      .entityType = EntityType::Decor,
      .decorType = DecorType::Obstacle,
      .location = std::string(NearestWorkplace()),
      .onUnlockedExpansion = true,
      .dataCondition = [=](const EntityData& data) { return obstacleEntityId.value_or(data.Id) == data.Id; },
      .entityCondition = [](const Entity& entity) { return IsOpenToWork(entity.Location); },
      .nearest = true};
}

// The filter is a copy, so widening it leaves the caller's untouched. The second search drops the
// location and the point it measures from, and is made just when another location is open.
Ptr<Entity> FindHereOrElsewhere(EntitySearchEngine filter) {
  const Ptr<Entity> here = filter.FindExisting();
  if (here || !TheProfile().LocationsController->HasAnotherOpenedLocation()) return here;
  filter.location = {};
  filter.nearestEntity = {};
  return filter.FindExisting();
}

void AddUnlockStep(BaseTutorial& tutorial, int expansionId) {
  tutorial.Step(New<UnlockExpansionStep>(expansionId), TutorialAssistData::PointerOnly(HoleType::NoVisual));
}

}  // namespace

// --- Gestures

ZoomTutorial::ZoomTutorial() {
  Ptr<Quest> zoomQuest;
  SwitchZoom* task = nullptr;
  for (const auto& [id, quest] : TheQuests().ActiveQuests) {
    const auto asZoom = [](const Ptr<Exercise>& one) { return dynamic_cast<SwitchZoom*>(one.Get()); };
    const auto found = std::ranges::find_if(quest->Exercises, asZoom);
    if (found == quest->Exercises.end()) continue;
    zoomQuest = quest;
    task = asZoom(*found);
  }
  // No active quest with a zoom exercise: the tutorial stays without steps.
  if (!task) return;
  // Only the gestures that the exercise still lacks get a step: one done leaves one step, both
  // done leave none.
  if (!task->ZoomIn())
    Step(New<ZoomStep>(false, *task, *zoomQuest),
         Bubble("#EXERCISE_PINCH_TO_ZOOM_HINT", {AssistDataPosition::Top}));
  if (!task->ZoomOut())
    Step(New<ZoomStep>(true, *task, *zoomQuest),
         Bubble("#EXERCISE_PINCH_OUT_TO_ZOOM_HINT", {AssistDataPosition::Top}));
}

MoveEntityTutorial::MoveEntityTutorial() {
  AddHoldNearestBuilding(*this, &EntityMapData::IsMovable, "#EXERCISE_MOVE_ENTITY_HINT");
}

RotateEntityTutorial::RotateEntityTutorial() {
  AddHoldNearestBuilding(*this, &EntityMapData::IsRotatable, "#EXERCISE_ROTATE_ENTITY_HINT");
  // The rotate button belongs to the tooltip that the long tap opens, so the tooltip is awaited
  // first.
  Step(New<WaitActionTooltipStep>());
  const auto turn = New<ClickUiStep>();
  // The button cannot be known when the list is built, so the step gets its target and its hole at
  // its start. If another tooltip is open, or this one has no rotate button, the step is left
  // without either.
  turn->OnStart.Add(turn, [step = Ref(*turn)] {
    const Ref<ActionTooltip> open = TheActionTooltips().Tooltip();
    const auto* moving = dynamic_cast<const MapActionTooltip*>(open.Get());
    if (!moving || !moving->RotateButton) return;
    step->UIElement = moving->RotateButton->Object();
    step->CreateHole().SetTo(*moving->RotateButton, {});
  });
  Step(turn);
}

// --- Obstacles

ObstacleTutorial::ObstacleTutorial() : ObstacleTutorial(ObstacleFilter({})) {}
ObstacleTutorial::ObstacleTutorial(int obstacleEntityId)
    : ObstacleTutorial(ObstacleFilter(obstacleEntityId)) {}

// There are three outcomes. An obstacle on unlocked land gets the journey and a removal step. One
// found by the second search adds no step here, but starts the tutorial for the expansion it
// stands on. With neither, the tutorial stays empty.
ObstacleTutorial::ObstacleTutorial(EntitySearchEngine filter) {
  if (const Ptr<Entity> obstacle = FindHereOrElsewhere(filter)) {
    AddTravelStepsIfNeeded(*CurrentSteps, *obstacle);
    Step(New<RemoveObstacleStep>(Always(obstacle)));
    return;
  }
  // FindHereOrElsewhere widened just its own copy, so the filter is still the caller's. The
  // location is set anew, because a caller's filter may name another one or none.
  filter.onUnlockedExpansion = false;
  filter.location = NearestWorkplace();
  if (const Ptr<Entity> beyond = FindHereOrElsewhere(filter)) {
    TheTutorials().StartShowExpansion(
        Expansions::GetExpansionIdByPosition(beyond->IsometricData->Position(), beyond->Location));
  }
}

RemoveSpecificObstacleTutorial::RemoveSpecificObstacleTutorial(int obstacleEditorId) {
  const Ptr<Entity> obstacle = RemoveSpecificObstacle::GetEntity(obstacleEditorId);
  // AddTravelStepsIfNeeded returns true when it has queued a journey. The tutorial then consists
  // of the journey alone, unlike ObstacleTutorial, which queues the removal behind it.
  if (!obstacle || AddTravelStepsIfNeeded(*CurrentSteps, *obstacle)) return;
  RemoveObstacleStep::AddRemoveObstacleStep(*CurrentSteps, *obstacle,
                                            TutorialLibraryHelper::IsWithinReach(*obstacle));
}

// The zone can be examined only on its own map. If a journey is needed, FindEntity therefore runs
// as the callback on arrival and adds its step then; otherwise it runs at once.
OpenExpeditionZoneTutorial::OpenExpeditionZoneTutorial(std::string_view locationId, int zoneId) {
  if (!AddTravelStepsIfNeeded(*CurrentSteps, locationId, {this, [this, zoneId] { FindEntity(zoneId); }}))
    FindEntity(zoneId);
}

void OpenExpeditionZoneTutorial::FindEntity(int zoneId) {
  // Not every map has a zone manager; without one, or without the zone, no step is added.
  const auto* zone = TheMap().ZoneManager ? TheMap().ZoneManager->GetZoneData(zoneId) : nullptr;
  if (!zone) return;
  // Adds one step, for the first locking entity that still exists and has a behaviour to point at;
  // the rest are not looked at.
  for (const int editorId : zone->lockingEntities) {
    const Ptr<Entity> obstacleEntity = RemoveSpecificObstacle::GetEntity(editorId);
    if (!obstacleEntity || !obstacleEntity->EntityBehaviour) continue;
    const bool showTooltip = TutorialLibraryHelper::IsWithinReach(*obstacleEntity);
    // Decor is cleared through the obstacle steps, anything else is tapped like a building. Being
    // within reach decides whether the tooltip counts too.
    if (obstacleEntity->Data->DecorData)
      return RemoveObstacleStep::AddRemoveObstacleStep(*CurrentSteps, *obstacleEntity, showTooltip);
    return Step(New<TStepToClickBuilding>(
        *obstacleEntity,
        ClickBuildingOptions{.triggerType = showTooltip ? ClickTrigger::Any : ClickTrigger::AnyClick}));
  }
}

// --- Land

ShowExpansionTutorial::ShowExpansionTutorial(int id) {
  if (AddTravelStepsIfNeeded(*CurrentSteps, Expansions::GetLocation(id))) return;
  // Both conditions are needed for the unlocking step: unlocked land next to it, and permission to
  // unlock it. If either fails, the player is led to tap the locked expansion instead.
  if (TheMap().Expansions->HaveUnlockedExpansionNear(id) && TheExpansions().CanUnlock(id))
    AddUnlockStep(*this, id);
  else
    Step(New<ClickLockedExpansionStep>(id));
}

// The cases are tried from the most restricted: an expedition leads to the default location, a
// locked location to an open one with land, or else to its own first expansion. In an open
// location the land here comes first, and travel is the last resort.
ShowManyExpansionsTutorial::ShowManyExpansionsTutorial(int needExpansionsCount)
    : needExpansionsCount(needExpansionsCount) {
  if (TheMap().IsExpedition()) {  // where nothing is for sale
    TravelTo(LocationData::def);
    return;
  }
  if (TheProfile().LocationsController->GetLocationModel(ShownLocation()).LockObject()) {
    const std::vector<ExpansionData> here = TheExpansions().GetExpansions(ShownLocation());
    // Passing false admits only unlocked places that have land to unlock. If there is none, this
    // tutorial gives way to one for the first expansion here.
    if (!TravelToLand(false) && !here.empty()) ReplaceTutorial(*New<ShowExpansionTutorial>(here.front().Id));
    return;
  }
  ShowLandHere();
  // No step was added, so there is nothing to show here; now even a locked location is worth the
  // journey.
  if (IsEmpty()) TravelToLand(true);
}

// Called directly and also on arrival after TravelTo, so it reads the shown location afresh
// instead of keeping the one from construction.
void ShowManyExpansionsTutorial::ShowLandHere() {
  // TravelToLand probes other locations through the same search, which fills this member as a side
  // effect. Without the reset, a blocked expansion of another place could be shown here.
  expansionLockedByLevelOrBuilding.reset();
  const std::vector<int> forSale = GetExpansionsToUnlock(ShownLocation());
  for (const int id : forSale) AddUnlockStep(*this, id);
  // With 3 needed, 2 for sale and a blocked one met on the way, the player gets two unlocking
  // steps and then a tap on the blocked one.
  if (std::ssize(forSale) < needExpansionsCount && expansionLockedByLevelOrBuilding)
    Step(New<ClickLockedExpansionStep>(*expansionLockedByLevelOrBuilding));
}

bool ShowManyExpansionsTutorial::TravelTo(std::string_view location) {
  return AddTravelStepsIfNeeded(*CurrentSteps, location, {this, &ShowManyExpansionsTutorial::ShowLandHere});
}

// Takes the first location that is worth it and for which travel steps were really added; a false
// from TravelTo lets the search go on to the next.
bool ShowManyExpansionsTutorial::TravelToLand(bool evenIfLocked) {
  for (const Ptr<LocationLockModel>& place : TheProfile().LocationsController->Locations) {
    const LocationData& data = *place->Data;
    if (data.ComingSoon || data.IsExpedition) continue;
    const bool isWorthIt = place->LockObject() ? evenIfLocked : !GetExpansionsToUnlock(data.Id).empty();
    if (isWorthIt && TravelTo(data.Id)) return true;
  }
  return false;
}

// The list is shared by the searches from every unlocked expansion, so land that borders on two of
// them is listed once.
std::vector<int> ShowManyExpansionsTutorial::GetExpansionsToUnlock(std::string_view location) {
  std::vector<int> listed;
  for (const ExpansionData& owned : TheExpansions().GetUnlockedExpansions(location))
    CheckNeighbors(owned.Id, listed);
  return listed;
}

// Goes depth first: a neighbour that can be unlocked is listed, and its own neighbours are tried
// as if it were already bought. With 2 needed, owned A next to B and D, and B next to C, the
// result is B and C; D is not reached. The count is checked before each neighbour, so the list
// does not grow beyond the need.
void ShowManyExpansionsTutorial::CheckNeighbors(int id, std::vector<int>& listed) {
  for (const int neighbour : Expansions::GetNeighbors(id)) {
    if (std::ssize(listed) >= needExpansionsCount) return;
    if (std::ranges::count(listed, neighbour) > 0 || TheExpansions().IsExpansionUnlocked(neighbour)) continue;
    if (!TheExpansions().CanUnlock(neighbour)) {
      // Blocked land is remembered, not listed, and the search does not go on behind it. A later
      // blocked neighbour replaces an earlier one.
      expansionLockedByLevelOrBuilding = neighbour;
      continue;
    }
    listed.push_back(neighbour);
    CheckNeighbors(neighbour, listed);
  }
}

// --- Other places

TravelTutorial::TravelTutorial(std::string_view location) { AddTravelStepsIfNeeded(*CurrentSteps, location); }

TravelTutorial::TravelTutorial(std::vector<std::string> locations) {
  // The shown location needs no journey; if it was the only choice, the tutorial stays empty.
  std::erase(locations, ShownLocation());
  if (locations.empty()) return;
  // false sorts before true, so the first location that is no expedition wins. From an expedition
  // and then two ordinary places, the first ordinary one is taken; expeditions are chosen just
  // when nothing else is left.
  AddTravelStepsIfNeeded(*CurrentSteps, std::ranges::min(locations, {}, [](const std::string& id) {
    return TheDataBase().GetLocationData(id)->IsExpedition;
  }));
}

// The citizen is disabled before its position is read for the camera, and stays so until End. The
// button is pointed at when its step starts, after the camera step.
ShowCivilianTooltipTutorial::ShowCivilianTooltipTutorial(CivilianTooltip& shown, bool canPass)
    : tooltip(shown) {
  citizen_ = shown.Civilian;
  citizen_->SetEnabled(false);
  Step(New<MoveCameraStep>(citizen_->Position()));
  const auto tap = New<ClickUiStep>(shown.button->Object(), TutorialStepOptions{.canPass = canPass}, true);
  tap->OnStart.Add(tap, [step = Ref(*tap), button = shown.button] { PointAt(*step, *button); });
  Step(tap);
  shown.OnClosed.Add(this, &ShowCivilianTooltipTutorial::OnTooltipClosed);
}

// Once the tooltip is closed its button can no longer be tapped, so the tutorial ends instead of
// waiting for it.
void ShowCivilianTooltipTutorial::OnTooltipClosed() { TheTutorials().EndCurrentTutorial(true); }

// The citizen and the tooltip may both be gone by now, so each is checked. The handler is removed
// before the base ends the tutorial, so a later closing does not call into a finished one.
void ShowCivilianTooltipTutorial::End() {
  if (citizen_) citizen_->SetEnabled(true);
  if (tooltip) tooltip->OnClosed.Remove(this, &ShowCivilianTooltipTutorial::OnTooltipClosed);
  BaseTutorial::End();
}

}  // namespace Ostrel
