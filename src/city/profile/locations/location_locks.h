#pragma once

#include "city/config/ground/locations_db.h"
#include "core/results/callback.h"
#include "platform/data/json_object.h"
#include "platform/stream/stream.h"

namespace Ostrel {

enum class PayConfirmType;
enum class PayResult;

ENUM(LocationState, Locked, OpenedForUnlock, CanBeVisited);

// Whether one can travel to a location: of one's own city, or of a friend's.
class ILocationLockModel : public platform::Counted {
 public:
  const platform::Ptr<LocationData> Data;
  LocationState State() const { return state; }
  platform::Event<LocationState> OnStateChanged;

 protected:
  ILocationLockModel(platform::Ptr<LocationData> data, LocationState state)
      : Data(std::move(data)), state(state) {}

  LocationState state;
};

// The building that must stand in a location before anything else can be done there.
struct LocationLockObject {
  std::string UnlockMessageLocKey;
  int EntityId = 0;
};

class LocationLockModel final : public ILocationLockModel {
 public:
  LocationLockModel(platform::Ptr<LocationData> data, bool locationOpened);

  platform::Stream<LocationState> StateChangedObservable() { return ValuesOf(OnStateChanged, *this); }
  std::optional<LocationLockObject> LockObject() const;  // none once that building is finished
  std::vector<int> LockingQuests;

  void TryToOpenWithCash(PayConfirmType payConfirmType, Vestra::Callback<PayResult> callback);
  void Dispose() { Untie(); }
  static void CheatUnlockLocation(std::string_view locationId);

 private:
  void SetState(LocationState next);
  LocationState QuestLockState() const;
  void OnQuestChanged(int questId);
  void OnNewQuestHolder(int questId);
  void Open(bool withCash);
};

class LocationLocksController final : public platform::Counted {
 public:
  explicit LocationLocksController(const platform::JsonObject& profile);

  std::vector<platform::Ptr<LocationLockModel>> Locations;  // in the order of the configuration
  platform::Event<LocationLockModel&> OnLocationStateChanged;

  LocationLockModel& GetLocationModel(std::string_view location) const;  // an unknown one raises
  void TryToOpenLocationWithCash(std::string_view location, PayConfirmType payConfirmType,
                                 Vestra::Callback<PayResult> callback);
  bool HasAnotherOpenedLocation() const;
  void Dispose();
};

class FriendLocationModel final : public ILocationLockModel {
 public:
  FriendLocationModel(platform::Ptr<LocationData> data, bool isOpened);
  bool KeeperUnlocked() const;  // only for locations with a lock building
};

class FriendLocationsController final : public platform::Counted {
 public:
  explicit FriendLocationsController(const std::optional<platform::JsonObject>& locations);

  std::vector<platform::Ptr<FriendLocationModel>> Locations;
  FriendLocationModel& GetLocationModel(std::string_view locationId) const;  // an unknown one raises
};

namespace LocationHelper {
std::string GetLocationFileName(std::string_view locationId);  // of its default map
std::optional<LocationState> GetPreviousState(LocationState state);
}  // namespace LocationHelper

}  // namespace Ostrel
