#pragma once

#include <optional>

#include "platform/object/counted.h"

// Some quests are steps in the construction of a building.
namespace Ostrel {

class BuildingEntity;
class Entity;
class QuestDescription;

// Each is empty when there is none.
platform::Ptr<BuildingEntity> FindPlayersBuilding(int entityId);
platform::Ptr<BuildingEntity> BuildingOfQuest(const QuestDescription& quest);
platform::Ptr<BuildingEntity> BuildingWaitingFor(const QuestDescription& quest);  // it is its present step

std::optional<int> QuestOfStep(const BuildingEntity& building, int step);

bool IsInSight(const Entity& entity);  // it stands in the location that is shown
// Takes the player to the building, which begins its next step.
void GoAndBuild(BuildingEntity& building);

}  // namespace Ostrel
