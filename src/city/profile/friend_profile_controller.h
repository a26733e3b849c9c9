#pragma once

#include <map>
#include <set>

#include "core/results/singletons.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"
#include "platform/stream/event.h"

namespace Ostrel {

class BuildingEntity;
class Entity;
class EntityController;
class Friend;
class FriendExpansionsManager;
class FriendLocationsController;

// How much help the buildings of a visited city can still take. The limits stay from visit to visit until
// the server names others.
class HelpLimits {
 public:
  void BeginVisit(const std::optional<platform::JsonObject>& assistance);

  bool CanHelpGlobal() const { return totalDay < day && totalDayAvailable < dayAvailable; }
  bool CanHelp(int sceneId) const;
  bool HelpedBuilding(int sceneId) const { return clickedByPlayer.contains(sceneId); }
  void Help(int sceneId);

 private:
  int scene = 400, sceneAvailable = 5;  // of one building: all helps, and those that wait
  int day = 4000, dayAvailable = 2000;  // the same of the whole city
  int totalDay = 0, totalDayAvailable = 0;
  std::set<int> clickedByPlayer;
  std::map<int, int> clickedByPlayers;  // the helps that wait
  std::map<int, bool> entitiesCanUse;
};

// A visit to the city of a friend.
class FriendProfileController final : public Vestra::SingletonBehaviour<FriendProfileController> {
 public:
  static void Describe(platform::Description<FriendProfileController>);

  void LoadFriendCity(platform::Ptr<Ostrel::Friend> visited);  // not while another one loads
  void LeaveFriendCity();
  void StopLoading();
  bool IsLoading() const { return isLoading; }

  platform::Ptr<Ostrel::Friend> Friend;  // none at home
  std::string Greeting;
  // Of the city that was visited last.
  platform::Ptr<Ostrel::EntityController> EntityController;
  platform::Ptr<FriendExpansionsManager> ExpansionsManager;
  platform::Ptr<FriendLocationsController> LocationsController;

  bool CanHelpGlobal() const { return limits.CanHelpGlobal(); }
  bool FriendCanAcceptHelp() const { return static_cast<bool>(helpableEntity); }
  bool CanHelpFriendBuilding(const BuildingEntity& building) const;
  bool TryToHelp(BuildingEntity& building);
  bool HelpedBuilding(int sceneId) const { return limits.HelpedBuilding(sceneId); }

  platform::Ptr<Ostrel::Friend> NextFriend;
  void SelectNextFriend();
  void TryStartNextFriendTutorial();

  platform::Event<> OnLoadingStarted;
  platform::Event<Ostrel::Friend&> OnFriendProfileLoaded;
  platform::Event<Entity&> OnHelpEnergyUsed;
  platform::Event<bool> OnFriendCanAcceptHelpChanged;

 private:
  platform::Task<> Load();
  platform::Task<> Leave();
  void TakeCity(const platform::JsonObject& city);
  void FindHelpableEntity();
  void OnHelpableStateChanged();
  void StopWatching();

  HelpLimits limits;
  bool isLoading = false;
  platform::Ptr<platform::Job> loadRoutine;
  platform::Ref<BuildingEntity> helpableEntity;
  platform::Ptr<platform::Tie> helpableWatch;
  std::set<int> friendsWithoutBuildingsToHelp;
};

}  // namespace Ostrel
