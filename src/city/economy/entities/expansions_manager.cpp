#include "city/economy/entities/expansions_manager.h"

#include "city/config/database/data_base_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/expansions/expansions.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;

namespace {

using Group = Expansions::ExpansionType;

// Land that can be reached only when this building is finished.
constexpr std::pair<Group, int> kGatekeepers[] = {
    {Group::Bridge, 3008}, {Group::Railway, 3016}, {Group::Airport, 3002}};

Group GroupOfExpansion(int id) {
  const ExpansionData* const row = TheDataBase().MapDB->GetExpansionData(id);
  return row ? static_cast<Group>(row->Group) : Group::Disabled;
}

std::vector<int> ExpansionIds(const JsonArray& list) {
  std::vector<int> ids;
  for (const JsonValue& id : list) ids.push_back(id.ToInt());
  return ids;
}

}  // namespace

bool IExpansionsManager::IsExpansionUnlocked(int id) const {
  return Vestra::Contains(UnlockedExpansions, id) ||
         TheDataBase().GetExpansionsData().IsExceptionExpansion(id);
}

bool IExpansionsManager::IsExpansionDisabled(int id) const { return GroupOfExpansion(id) == Group::Disabled; }

FriendExpansionsManager::FriendExpansionsManager(const std::optional<JsonArray>& expansions) {
  if (expansions) UnlockedExpansions = ExpansionIds(*expansions);
}

ExpansionsManager::ExpansionsManager(const JsonObject& profile)
    : UnlockedExpansionsExtra(ExpansionIds(profile["expansionsExtra"].AsArray())) {
  UnlockedExpansions = ExpansionIds(profile["expansions"].AsArray());
}

bool ExpansionsManager::IsExpansionUnlocked(int id) const {
  return IExpansionsManager::IsExpansionUnlocked(id) || Vestra::Contains(UnlockedExpansionsExtra, id);
}

bool ExpansionsManager::CanUnlock(int id) const {
  if (!Expansions::IsExpansionEnabled(id) || IsExpansionUnlocked(id)) return false;
  const LocationLocksController& locations = *TheProfile().LocationsController;
  if (locations.GetLocationModel(Expansions::GetLocation(id)).LockObject()) return false;
  const Ptr<ExpansionReqData> price = GetExpansionCostData(id);
  return price && !IsExpansionLockedByLevel(*price) && !IsExpansionLockedByBuilding(id);
}

void ExpansionsManager::Unlock(int id, bool extra) {
  std::vector<int>& opened = extra ? UnlockedExpansionsExtra : UnlockedExpansions;
  if (Vestra::Contains(opened, id)) return;
  opened.push_back(id);
  ExpansionUnlocked(id);
}

int ExpansionsManager::GetExpansionsCount() const {
  std::size_t count = 0;
  for (const Ptr<LocationLockModel>& location : TheProfile().LocationsController->Locations) {
    if (!location->Data->ComingSoon) count += GetExpansions(location->Data->Id).size();
  }
  return int(count);
}

std::vector<ExpansionData> ExpansionsManager::GetExpansions(std::string_view location) const {
  std::vector<ExpansionData> rows = TheDataBase().MapDB->GetExpansions(location);
  std::erase_if(rows, [](const ExpansionData& row) { return !Expansions::IsExpansionEnabled(&row); });
  return rows;
}

std::vector<ExpansionData> ExpansionsManager::GetUnlockedExpansions(std::string_view location) const {
  std::vector<ExpansionData> rows = GetExpansions(location);
  std::erase_if(rows, [&](const ExpansionData& row) { return !IsExpansionUnlocked(row.Id); });
  return rows;
}

Ptr<ExpansionReqData> ExpansionsManager::GetExpansionCostData(int id) const {
  return TheDataBase().GetExpansionsData().FindExpansionCostData(id, UnlockedExpansions);
}

int ExpansionsManager::GetExpansionUnlockLevelCostData(int level) const {
  return TheDataBase().GetExpansionsData().GetExpansionUnlockLevelCostData(level);
}

bool ExpansionsManager::IsExpansionLockedByLevel(int id) const {
  const Ptr<ExpansionReqData> price = GetExpansionCostData(id);
  return price && IsExpansionLockedByLevel(*price);
}

bool ExpansionsManager::IsExpansionLockedByLevel(const ExpansionReqData& expansionReqData) const {
  return TheProfile().Level->Value.Get() < expansionReqData.Level;
}

std::optional<int> ExpansionsManager::IsExpansionLockedByBuilding(int id) const {
  for (const auto& [group, buildingId] : kGatekeepers) {
    if (group != GroupOfExpansion(id)) continue;
    const Ptr<Entity> entity = OwnCity().GetEntityByEntityId(buildingId);
    const auto* const building = entity ? entity->As<BuildingEntity>() : nullptr;
    if (building && !building->IsBuildingFinished()) return buildingId;
  }
  return {};
}

ExpansionsManager& TheExpansions() { return *ProfileController::Instance->ExpansionsManager; }

}  // namespace Ostrel
