#include "city/entities/buildings/disaster_container.h"

#include "city/config/entities/entity_data.h"
#include "city/config/prices/disaster_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/disaster_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/surroundings.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

// One that waits for an answer of the server would never hear it.
bool CanCatchFire(const BuildingEntity& building) {
  using enum EntityStateType;
  if (!building.Data->BuildingData->CanFire || building.Stored() || !building.State()) return false;
  return !building.IsIn(Building) && !building.IsIn(Disastering) && !building.IsIn(ProductionQueue) &&
         !building.IsIn(Preparing);
}

}  // namespace

std::string_view DisasterContainer::GetFireManModel(int disasterId) {
  constexpr std::string_view models[] = {FIRE_MAN_0, FIRE_MAN_1, FIRE_MAN_2};
  return disasterId >= 0 && disasterId < std::ssize(models) ? models[disasterId] : "";
}

void DisasterContainer::StartPreActivation() {
  if (status != DisasterStatus::wait) return;
  const auto min = static_cast<int>(data->MinDelayTimeSec.TotalSeconds());
  const auto max = static_cast<int>(data->MaxDelayTimeSec.TotalSeconds());
  status = DisasterStatus::preActivation;
  timerWait = TheProfile().TimerManager->MakeTimer(TimeSpan::Seconds(min + RandomInt(min, max)));
  timerWait->OnTimer.Add(this, &DisasterContainer::Activate);
}

void DisasterContainer::Activate() {
  if (timerWait) std::exchange(timerWait, nullptr)->Cancel();
  if (IsActive()) return;
  const DateTime today = DateTime::Now().Date();
  if (std::exchange(day_, today) != today) activationsToday = 0;
  std::vector<BuildingEntity*> candidates;
  for (const auto& entity : OwnCity().EntitiesOnCurLoc()) {
    auto* const building = entity->As<BuildingEntity>();
    if (building && CanCatchFire(*building)) candidates.push_back(building);
  }
  if (candidates.empty() || activationsToday >= data->DayLimit) {
    status = DisasterStatus::wait;
    return StartPreActivation();
  }
  SetBuildingBurning(
      *candidates[static_cast<std::size_t>(RandomInt(0, static_cast<int>(candidates.size())))]);
}

void DisasterContainer::SetBuildingBurning(BuildingEntity& target) {
  TheProfile().DisasterController->DisasterAction(*data, target.SceneId, ActionDisasterType::start);
  LastTarget = target;
  burningSceneId_ = target.SceneId;
  target.SetBurning(DateTime::Now() + data->ActiveTimeSec, *this);
  status = DisasterStatus::active;
  ++activationsToday;
}

void DisasterContainer::Deactivation(int, Vestra::Callback<> callback) {
  if (!IsActive()) return;
  const auto onPaid = [this, callback](PayResult result) {
    if (result != PayResult::Success || !IsActive()) return;
    status = DisasterStatus::wait;
    TheProfile().DisasterController->DisasterAction(*data, burningSceneId_, ActionDisasterType::cure);
    TheProfile().DisasterController->DisasterEnd(*this);
    callback();
  };
  TheCurrencies().TryToUseResources(data->NeedResources, {this, onPaid},
                                    PayData{.CancelObservable = ValuesOf(OnDisasterEnd, *this)});
}

void DisasterContainer::OutOfTime() {
  if (!IsActive()) return;
  status = DisasterStatus::wait;
  TheProfile().DisasterController->DisasterAction(*data, burningSceneId_, ActionDisasterType::disasterEnd);
  TheProfile().DisasterController->CheckAndStart();
  OnDisasterEnd.Raise();
}

}  // namespace Ostrel
