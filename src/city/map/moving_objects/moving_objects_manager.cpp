/*
 * Opens and closes the ways of the moving objects as the buildings of the shown city allow.
 * LoadLocation drops the checkers and ways of the previous location, then makes a checker for each
 * vector type of the new one that has a rule. The checkers answer through AddNewWay and CloseWay,
 * and may do so while they are still being constructed. Update hands each frame on to the open
 * ways, which share one pool of views that outlives a change of location.
 */
#include "city/map/moving_objects/moving_objects_manager.h"

#include "city/config/ground/vectors_db.h"
#include "city/map/moving_objects/moving_objects_pull.h"
#include "city/map/moving_objects/object_type_manager.h"
#include "city/map/moving_objects/way_checkers.h"
#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;

namespace {

// The buildings that a way depends on. A kind that is not named here never opens.
struct WayRule {
  VectorType type;
  enum { Built, Working } when;
  std::vector<int> buildings;
};
const WayRule kWayRules[] = {
    {VectorType::defTrain, WayRule::Built, {3001}},     {VectorType::defSki, WayRule::Working, {3009}},
    {VectorType::defCar, WayRule::Built, {3012, 3014}}, {VectorType::defWaterBike, WayRule::Working, {3011}},
    {VectorType::valleyCar, WayRule::Built, {3038}},    {VectorType::nagorCar, WayRule::Built, {3029}},
    {VectorType::winterTrain, WayRule::Built, {3020}},
};

}  // namespace

MovingObjectsManager::MovingObjectsManager() : movingObjectsPull(New<MovingObjectsPull>()) {}

void MovingObjectsManager::Update() {
  for (const Ptr<BaseObjectTypeManager>& way : waysOpen) way->Update();
}

void MovingObjectsManager::LoadLocation(std::string_view locationId) {
  // The checkers are untied before the ways go, so that none of them can open or close a way while
  // the lists are replaced.
  for (const Ptr<BaseCheckerMObject>& checker : std::exchange(checkers, {})) checker->Destroy();
  for (const Ptr<BaseObjectTypeManager>& way : std::exchange(waysOpen, {})) way->Dispose();
  for (const VectorType vt : VectorsDB::DependenceByLocation(locationId)) CheckVectorType(vt);
}

void MovingObjectsManager::CheckVectorType(VectorType vt) {
  const WayRule* const rule = std::ranges::find(kWayRules, vt, &WayRule::type);
  if (rule == std::end(kWayRules)) return;
  if (rule->when == WayRule::Working) {
    // A Working rule looks at its first building alone, while a Built rule waits for its whole
    // list: defCar needs both 3012 and 3014.
    ConnectBuildingToManager(rule->buildings.front(), vt);
  } else {
    ConnectProdctionToManager(rule->buildings, vt);
  }
}

void MovingObjectsManager::ConnectBuildingToManager(int entityId, VectorType type) {
  const Vestra::Callback<> open(this, [this, type] { AddNewWay(type); });
  const Vestra::Callback<> close(this, [this, type] { CloseWay(type); });
  checkers.push_back(New<IsProductionCheckerMObject>(entityId, open, close));
}

void MovingObjectsManager::ConnectProdctionToManager(std::span<const int> ids, VectorType vt) {
  const Vestra::Callback<> open(this, [this, vt] { AddNewWay(vt); });
  checkers.push_back(New<IsBuildCheckerMObject>(ids, open));
}

// A building may go from one timed state straight to the next: its way is open already then.
void MovingObjectsManager::AddNewWay(VectorType type) {
  if (Vestra::Contains(waysOpen, type, &BaseObjectTypeManager::TypeOfVector)) return;
  waysOpen.push_back(New<BaseObjectTypeManager>(type, *movingObjectsPull));
}

void MovingObjectsManager::CloseWay(VectorType type) {
  const auto way = std::ranges::find(waysOpen, type, &BaseObjectTypeManager::TypeOfVector);
  // A production checker reports an idle building as soon as it is made, so a close can arrive for
  // a way that was never opened.
  if (way == waysOpen.end()) return;
  (*way)->Dispose();
  waysOpen.erase(way);
}

}  // namespace Ostrel
