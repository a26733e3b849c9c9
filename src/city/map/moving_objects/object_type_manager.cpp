/*
 * Runs the traffic of one way. A timer that renews itself sends off objects up to a limit set by
 * the type, and each gets its route and a view from the shared pool. Update moves the objects on,
 * and one that is destroyed leaves the list through its OnDestroy event. The owner has to call
 * Dispose before it lets go of a way, since that stops the timer and clears the objects.
 */
#include "city/map/moving_objects/object_type_manager.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/vectors_db.h"
#include "city/map/moving_objects/moving_object_views.h"
#include "city/map/moving_objects/moving_objects_pull.h"
#include "city/profile/profile_controller.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

namespace {

// Where nothing else is drawn on the map.
constexpr Vector2 kWayStart{-6838, -3144}, kWayTurn{-4416, -4384};

struct Traffic {
  std::size_t maxElements = 1;
  float periodMSec = 1;
};

Route WayOf(VectorType vt) {
  const VectorsDB& drawn = *TheDataBase().VectorsDB;
  // A type without a drawn way goes out to the turn and back again.
  return drawn.mapVectors.contains(vt) ? drawn.GetVectorByType(vt) : Route{kWayStart, kWayTurn, kWayStart};
}

Traffic TrafficOf(VectorType vt) {
  using enum VectorType;
  if (vt == defTrain || vt == valleyTrain || vt == winterTrain) return {1, 45'000};
  if (vt == defSki || vt == defSnowBoard || vt == defWaterBike) return {12, 3000};
  if (vt == defCar || vt == valleyCar || vt == nagorCar) return {111, 900};
  return {};
}

}  // namespace

BaseObjectTypeManager::BaseObjectTypeManager(VectorType vt, MovingObjectsPull& pool)
    : TypeOfVector(vt), movingObjectsPull(pool) {
  DoTimer();
}

void BaseObjectTypeManager::DoTimer() {
  const auto [maxElements, periodMSec] = TrafficOf(TypeOfVector);
  // At the limit the timer still runs on, so a place that falls free is filled at a later tick.
  if (movingObjects.size() < maxElements) CreateMovingObject();

  // Up to an eighth more or less keeps the gaps uneven: trains follow after 39375 to 50625 ms.
  const float delay = periodMSec + RandomFloat(-periodMSec / 8, periodMSec / 8);
  timer = TheProfile().TimerManager->MakeTimer(TimeSpan::Milliseconds(delay));
  timer->OnTimer.Add(this, &BaseObjectTypeManager::DoTimer);
}

void BaseObjectTypeManager::CreateMovingObject() {
  const Ptr<MovingObject> made = MovingObject::Create(TypeOfVector, WayOf(TypeOfVector));
  made->OnDestroy.Add(this, &BaseObjectTypeManager::OnObjectDestroy);
  movingObjects.push_back(made);
  movingObjectsPull->GetBehaviour(TypeOfVector).Init(*made);
}

// From the back, since those at the end of their way leave the list.
void BaseObjectTypeManager::Update() {
  for (std::size_t i = movingObjects.size(); i-- > 0;) movingObjects[i]->Update();
}

// The loop in Dispose ends because this takes the destroyed object off the list.
void BaseObjectTypeManager::OnObjectDestroy(MovingObject& obj) { std::erase(movingObjects, &obj); }

void BaseObjectTypeManager::Dispose() {
  // Cancelled first, so that no tick sends off another object afterwards.
  timer->Cancel();
  while (!movingObjects.empty()) movingObjects.front()->Destroy();
}

}  // namespace Ostrel
