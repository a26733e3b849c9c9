/*
 * Works out which locations can be visited, from the profile, the quests and the buildings that
 * stand. A player's model starts as visitable, falls back to what its quests allow, and then
 * follows the quest events; its controller passes each change on together with the model. The lock
 * building is a second condition, asked afresh on every call and not part of the state. A friend's
 * models take their state once from his data and keep it.
 */
#include "city/profile/locations/location_locks.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/map.h"
#include "city/net/network_controller.h"
#include "city/net/requests/map_requests.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;

namespace {

// The presence of the id as a key is what counts, its value is not read. Without any data only the
// default location is open.
bool IsOpenedIn(const std::optional<JsonObject>& locations, const LocationData& location) {
  return location.Id == LocationData::def || (locations && locations->Contains(location.Id));
}

// value() throws for a location that has no lock building, so callers have to know that there is
// one. LockObject checks it first; KeeperUnlocked leaves it to its caller.
bool HasLockBuilding(const LocationData& location, bool isFriend) {
  return CityOf(isFriend).HaveEntity(location.ObjectUnlockBuildingMode.value(), true, false, 1);
}

template <class Model>
Model& ModelOfLocation(const std::vector<Ptr<Model>>& models, std::string_view id) {
  for (const Ptr<Model>& model : models) {
    if (model->Data->Id == id) return *model;
  }
  Raise("location not implemented: {}", id);
}

}  // namespace

// The valley is opened before its quests are done, so the server's word is not enough there.
LocationLockModel::LocationLockModel(Ptr<LocationData> data, bool locationOpened)
    : ILocationLockModel(std::move(data), LocationState::CanBeVisited) {
  if (locationOpened && Data->Id != LocationData::valley) return;
  // Past this point the state depends on the quests. A location that returned above keeps an empty
  // list and listens to no quest.
  LockingQuests = Data->Quests;
  if (Data->QuestHolderOpen) LockingQuests.insert(LockingQuests.begin(), *Data->QuestHolderOpen);
  // With nothing to wait for, the location stays CanBeVisited even if the profile does not list
  // it.
  if (LockingQuests.empty()) return;
  // Nobody can listen to OnStateChanged during construction, so the first state is not announced;
  // the controller adds its handler afterwards.
  SetState(QuestLockState());
  if (state != LocationState::CanBeVisited)
    TheQuests().OnQuestChanged.Add(this, &LocationLockModel::OnQuestChanged);
}

std::optional<LocationLockObject> LocationLockModel::LockObject() const {
  if (!Data->ObjectUnlockBuildingMode || HasLockBuilding(*Data, false)) return {};
  return LocationLockObject{Data->NeedForBuildingLocKey, *Data->ObjectUnlockBuildingMode};
}

// All quests finished means CanBeVisited; otherwise one that is active or can be activated is
// enough for OpenedForUnlock. With quests 7 and 8, where 7 is finished, the state is
// OpenedForUnlock once 8 is active, and Locked if neither is active or can be activated.
LocationState LocationLockModel::QuestLockState() const {
  const QuestManager& quests = TheQuests();
  if (std::ranges::all_of(LockingQuests, [&](int id) { return quests.IsQuestFinished(id); }))
    return LocationState::CanBeVisited;
  const bool isUnderWay = std::ranges::any_of(
      LockingQuests, [&](int id) { return quests.IsQuestActiveOrCanActivateQuestHolder(id); });
  return isUnderWay ? LocationState::OpenedForUnlock : LocationState::Locked;
}

void LocationLockModel::SetState(LocationState next) {
  // Setting the same state again does nothing, so listeners hear of real changes only.
  if (std::exchange(state, next) == next) return;
  OnStateChanged(next);
  // Taken off before it may be added, so just a Locked model waits for its quest holder, and with
  // a single handler.
  TheQuests().OnNewQuestHolder.Remove(this, &LocationLockModel::OnNewQuestHolder);
  if (next == LocationState::Locked)
    TheQuests().OnNewQuestHolder.Add(this, &LocationLockModel::OnNewQuestHolder);
}

// The handler stays after the location has opened, so a later change of one of these quests
// computes the state anew.
void LocationLockModel::OnQuestChanged(int questId) {
  if (Vestra::Contains(LockingQuests, questId)) SetState(QuestLockState());
}

void LocationLockModel::OnNewQuestHolder(int questId) {
  // An empty QuestHolderOpen differs from any id, so a location without one is not opened this
  // way.
  if (state != LocationState::Locked || questId != Data->QuestHolderOpen) return;
  // The state is still Locked until the quests change, so without this a second signal would send
  // the request again.
  TheQuests().OnNewQuestHolder.Remove(this, &LocationLockModel::OnNewQuestHolder);
  Open(false);
}

// Sends the request and adds the location from the answer to the player's city. The state is not
// touched here; it follows from the quests.
void LocationLockModel::Open(bool withCash) {
  NetworkController::Instance->ObserveRequest(NetworkRequests::OpenLocationRequest(Data->Id, withCash))
      .Subscribe(this, [](const JsonObject& location) { OwnCity().AddLocation(location); });
}

void LocationLockModel::TryToOpenWithCash(PayConfirmType payConfirmType,
                                          Vestra::Callback<PayResult> callback) {
  // Both optionals are read below without another check, so they must be filled here. A refusal is
  // reported, and the callback is not called.
  if (state != LocationState::Locked || !Data->UnlockCost || !Data->QuestHolderOpen)
    return Vestra::Report::Error("try to open location with incorrect state");
  const auto onPaid = [this, callback](PayResult paid) {
    // Only a successful payment opens the location and signals its quest, but the caller hears of
    // every result that arrives here.
    if (paid == PayResult::Success) {
      Open(true);
      TheQuests().SpecialEvent(*Data->QuestHolderOpen);
    }
    callback(paid);
  };
  TheCurrencies().TryToUseResources(
      {New<Resource>(AwardType::cash, *Data->UnlockCost)}, {this, onPaid},
      {payConfirmType, PaymentPurpose::Quest, StateChangedObservable().Signal()});
}

void LocationLockModel::CheatUnlockLocation(std::string_view locationId) {
  LocationLockModel& model = TheProfile().LocationsController->GetLocationModel(locationId);
  // The first flag is false here and true in LockObject, so a lock building that stands unfinished
  // is found and then finished. One that was not placed is not made up for, and LockObject goes on
  // naming it.
  if (const auto lock = model.LockObject(); lock && OwnCity().HaveEntity(lock->EntityId, false, false, 1))
    BuildingEntity::CheatFinishBuilding(lock->EntityId);
  model.SetState(LocationState::CanBeVisited);
}

// --- All locations of the player

LocationLocksController::LocationLocksController(const JsonObject& profile) {
  if (!profile.Contains("locations")) Raise("The profile lacks \"locations\"");
  for (const auto& [id, data] : TheDataBase().GetLocationDatas()) {
    const auto model = New<LocationLockModel>(data, IsOpenedIn(profile.GetObject("locations"), *data));
    // The model's event carries just the state, so the handler captures the model in order to pass
    // it on.
    model->OnStateChanged.Add(this, [this, changed = Ref(*model)] { OnLocationStateChanged(*changed); });
    Locations.push_back(model);
  }
}

LocationLockModel& LocationLocksController::GetLocationModel(std::string_view location) const {
  return ModelOfLocation(Locations, location);
}

void LocationLocksController::TryToOpenLocationWithCash(std::string_view location,
                                                        PayConfirmType payConfirmType,
                                                        Vestra::Callback<PayResult> callback) {
  GetLocationModel(location).TryToOpenWithCash(payConfirmType, std::move(callback));
}

// The state alone is not enough: a location whose quests are done but whose lock building is
// missing does not count.
bool LocationLocksController::HasAnotherOpenedLocation() const {
  return std::ranges::any_of(Locations, [](const Ptr<LocationLockModel>& model) {
    return model->Data != TheMap().CurrentLocation && model->State() == LocationState::CanBeVisited &&
           !model->LockObject();
  });
}

void LocationLocksController::Dispose() {
  for (const auto& model : Locations) model->Dispose();
}

// --- Those of a friend

FriendLocationModel::FriendLocationModel(Ptr<LocationData> data, bool isOpened)
    : ILocationLockModel(std::move(data), isOpened ? LocationState::CanBeVisited : LocationState::Locked) {}

bool FriendLocationModel::KeeperUnlocked() const { return HasLockBuilding(*Data, true); }

FriendLocationsController::FriendLocationsController(const std::optional<JsonObject>& locations) {
  for (const auto& [id, data] : TheDataBase().GetLocationDatas())
    Locations.push_back(New<FriendLocationModel>(data, IsOpenedIn(locations, *data)));
}

FriendLocationModel& FriendLocationsController::GetLocationModel(std::string_view locationId) const {
  return ModelOfLocation(Locations, locationId);
}

std::string LocationHelper::GetLocationFileName(std::string_view locationId) {
  return Format("default_map_{}.dat", locationId);
}

// Steps back from CanBeVisited to OpenedForUnlock to Locked. Before Locked there is nothing, which
// is no error, while an unknown value is reported and gives nothing too.
std::optional<LocationState> LocationHelper::GetPreviousState(LocationState state) {
  if (state == LocationState::CanBeVisited) return LocationState::OpenedForUnlock;
  if (state == LocationState::OpenedForUnlock) return LocationState::Locked;
  if (state != LocationState::Locked)
    Vestra::Report::Error("GetPreviousState not implemented for " + ToText(state));
  return {};
}

}  // namespace Ostrel
