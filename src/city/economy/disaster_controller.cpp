#include "city/economy/disaster_controller.h"

#include "city/config/database/data_base_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

void DisasterController::Init() {
  if (std::exchange(isInited, true)) return;
  TheEvents().OnBuildingFinished.Add(this, &DisasterController::OnBuildingFinished);
  CheckAvailableDisasters();
  CheckAndStart();
}

void DisasterController::OnBuildingFinished() {
  if (CheckAvailableDisasters()) CheckAndStart();
}

Ptr<DisasterData> DisasterController::GetActiveDisasterBytype(DisasterType type) {
  Ptr<DisasterData> highest;
  for (const Ptr<DisasterData>& disaster : TheDataBase().DisasterDB->DisastersData) {
    if (disaster->DisasterType != type || (highest && highest->Id >= disaster->Id)) continue;
    if (OwnCity().HaveEntity(disaster->RequiredBuilding, true, false, 1)) highest = disaster;
  }
  return highest;
}

// One that takes another's place stays idle: the end of the other's next fire starts it.
bool DisasterController::CheckAvailableDisasters() {
  bool hasNewType = false;
  for (const DisasterType type : {DisasterType::fire, DisasterType::flood}) {
    const Ptr<DisasterData> data = GetActiveDisasterBytype(type);
    const Ptr<DisasterContainer> before = FindOrEmpty(activeDisasters, type);
    if (data == (before ? before->data : nullptr)) continue;
    if (before) replaced.push_back(before);
    activeDisasters.erase(type);
    if (!data) continue;
    activeDisasters[type] = New<DisasterContainer>(data);
    if (before) activeDisasters[type]->LastTarget = before->LastTarget;
    hasNewType |= !before;
  }
  return hasNewType;
}

void DisasterController::CheckAndStart() {
  for (const auto& [_, container] : std::map(activeDisasters)) container->StartPreActivation();
}

Ptr<DisasterContainer> DisasterController::GetActiveDisaster(DisasterType type) {
  Init();
  return FindOrEmpty(activeDisasters, type);
}

bool DisasterController::IsDisastering(DisasterType type) const {
  return activeDisasters.contains(type) && activeDisasters.at(type)->IsActive();
}

void DisasterController::DisasterAction(DisasterData& data, int sceneId, ActionDisasterType type) {
  const std::array events{&OnDisasterStart, &OnDisasterCure, &OnDisasterEnd, &OnCorruptedCure};
  events.at(std::to_underlying(type))->Raise(data, sceneId);
}

void DisasterController::DoCheatFire() { activeDisasters.at(DisasterType::fire)->Activate(); }

void DisasterController::ClearTimer() {
  for (const auto& [_, container] : activeDisasters) container->activationsToday = 0;
}

}  // namespace Ostrel
