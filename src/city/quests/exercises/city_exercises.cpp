/*
 * Tracks tasks that depend on what the city holds: buildings, land, obstacles and people.
 * StartTracking looks at the present state before it listens for changes, so a task that is
 * already met can finish at once. Buildings and population are counted afresh from the city, while
 * land and obstacles keep a stored count that the handlers update.
 */
#include "city/quests/exercises/city_exercises.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/expansions_db.h"
#include "city/config/ground/map_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/population.h"
#include "city/entities/buildings/building_entity.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_utils.h"

namespace Ostrel {

using namespace platform;

namespace {

// An id outside these three gives no group, and UnlockedCount then takes pieces of any group. For
// 129 it counts only those of group 3.
std::optional<int> GroupNamedBy(int expansion) {
  switch (expansion) {
    case HaveExpansion::EXP_ID_BRIGE_NUMBER:
      return 3;
    case HaveExpansion::EXP_ID_RR_NUMBER:
      return 4;
    case HaveExpansion::EXP_ID_AIRPORT_NUMBER:
      return 5;
    default:
      return {};
  }
}

}  // namespace

std::optional<int> HaveBuilding::Count() const { return OwnCity().GetEntityCount(entityId, true, false); }

// Each finished building of this kind causes a new count instead of adding one, so the result
// follows what the city holds at that moment.
void HaveBuilding::StartTracking() {
  if (FinishIf(Count() >= Need())) return;
  Listen(TheEvents().OnBuildingFinished, [this](BuildingEntity& building) {
    if (building.Id() == entityId && !FinishIf(Count() >= Need())) OnCountVusialChanged();
  });
}

// Who has upgraded further has done that upgrade too, and cannot go back for it.
std::optional<int> HaveEntity::Count() const {
  return OwnCity().GetEntityCount(ItemId(), false, Description->Type == ExerciseType::UpgradeBuilding);
}

void HaveEntity::StartTracking() {
  if (FinishIf(Count() >= Need())) return;
  Listen(OwnCity().OnEntityAdd, [this](Entity& entity) { CountAgain(entity); });
  // A building that is upgraded stays on the map, and is told as a step of its site.
  if (Description->Type == ExerciseType::UpgradeBuilding)
    Listen(TheEvents().OnBuildingStepStarted, [this](BuildingEntity& building) { CountAgain(building); });
}

// Serves both handlers of StartTracking; entities with another id are ignored.
void HaveEntity::CountAgain(const Entity& changed) {
  if (changed.Id() == ItemId() && !FinishIf(Count() >= Need())) OnCountVusialChanged();
}

void HaveExpansion::StartTracking() {
  SetCount(UnlockedCount());
  // SetCount may already have finished the task, and then there is nothing to wait for.
  if (IsFinished()) return;
  Listen(TheExpansions().OnExpansionUnlocked, [this] { SetCount(UnlockedCount()); });
}

int HaveExpansion::UnlockedCount() const {
  const DataBaseController& tables = TheDataBase();
  const ExpansionsManager& land = TheExpansions();
  const std::optional<int> group = GroupNamedBy(ItemId());
  return static_cast<int>(std::ranges::count_if(tables.MapDB->Expansions(), [&](const ExpansionData& piece) {
    return land.IsExpansionUnlocked(piece.Id) && !tables.GetExpansionsData().IsExceptionExpansion(piece.Id) &&
           (!group || piece.Group == group);
  }));
}

// When no match is left, the count jumps to the full need. If 5 are needed and 3 stand, the third
// removal counts 3, finds none left and sets 5.
void ObstacleExercise::StartTracking() {
  if (!IsAnyLeft()) return SetCount(Need());
  Listen(OwnCity().OnEntityRemoved, [this](Entity& entity) {
    if (!Matches(entity)) return;
    CountOne();
    // The removed entity is passed along because it may still be in the list while its removal is
    // being told.
    if (!IsFinished() && !IsAnyLeft(&entity)) SetCount(Need());
  });
}

bool ObstacleExercise::IsAnyLeft(const Entity* removed) const {
  for (const auto& entity : OwnCity().Entities)
    if (entity != removed && Matches(*entity)) return true;
  return false;
}

// An ItemId of 0 accepts every obstacle.
bool ClearJunk::Matches(const Entity& entity) const {
  const std::optional<EntityDecorData>& decor = entity.Data->DecorData;
  return decor && decor->Type == DecorType::Obstacle && (ItemId() == 0 || decor->Id == ItemId());
}

std::optional<float> ClearJunk::CalculateItemPrice() const {
  return QuestUtils::GetDefaultItemPrice(*Description);
}

Ptr<Entity> RemoveSpecificObstacle::GetEntity(int editorId) {
  for (const auto& entity : OwnCity().Entities)
    if (entity->EditorId == editorId) return entity;
  return {};
}

// For this task ItemId holds the number given on the map, not the id of a kind of entity.
bool RemoveSpecificObstacle::Matches(const Entity& entity) const { return entity.EditorId == ItemId(); }

std::optional<int> MakePopulation::Count() const { return TheProfile().Population->Current(); }

void MakePopulation::StartTracking() {
  // Without a Value the task neither checks nor listens.
  if (!Description->Value || FinishIf(Count() >= Need())) return;
  Listen(TheProfile().Population->OnCurrentPopulationChange, [this](int current) {
    if (!FinishIf(current >= Need())) OnCountVusialChanged();
  });
}

}  // namespace Ostrel
