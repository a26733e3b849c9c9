#pragma once

#include "city/tutorials/tutorial_step.h"

namespace Ostrel {

class Entity;
class EntityData;
enum class BuildingType;
enum class DecorType;
enum class EntityStateType;
enum class EntityType;

// A test of something, which may be a closure. An empty one lets all pass.
template <class T>
class SearchCondition {
 public:
  SearchCondition() = default;
  template <class F>
    requires std::predicate<const F&, const T&>
  SearchCondition(F test)
      : test_(platform::Process(), [test](const T* tested, bool& passes) { passes = test(*tested); }) {}

  bool operator()(const T& tested) const {
    bool passes = true;
    test_(&tested, passes);
    return passes;
  }

 private:
  Vestra::Callback<const T*, bool&> test_;
};

// A query for entities; what is left out does not matter:
//
//   EntitySearchEngine{.entityId = 45, .stored = false, .nearest = true}.FindExisting()
struct EntitySearchEngine {
  std::optional<int> sceneId = {};   // this one, whatever else is asked
  std::optional<int> entityId = {};  // of a unique kind: that one, wherever it is and however far it is built
  std::optional<EntityType> entityType = {};
  std::optional<BuildingType> buildingType = {};
  std::optional<DecorType> decorType = {};
  std::optional<std::string> location = {};
  std::optional<bool> stored = {}, finished = {}, unlocked = {};
  std::optional<int> productionId = {};      // it is at work on this
  std::vector<EntityStateType> states = {};  // it is in one of these
  bool onUnlockedExpansion = false;
  std::optional<int> expansionId = {};
  SearchCondition<EntityData> dataCondition = {};
  SearchCondition<Entity> entityCondition = {};
  bool belongsToFriend = false;
  // Both prefer the location that is shown.
  bool nearest = false;  // to the camera
  platform::Ref<Entity> nearestEntity = {};

  void AddDataCondition(SearchCondition<EntityData> condition);

  std::vector<platform::Ptr<Entity>> FindExistingEntities() const;
  platform::Ptr<Entity> FindExisting() const;
  int FindExistingEntitiesCount() const { return static_cast<int>(FindExistingEntities().size()); }
  platform::Ptr<EntityData> FindInDB() const;  // among what the shop has, by kind, lock and data condition
};

// Turns a query into the way to such an entity, or to building one. No list at all: nothing was found.
struct EntityTutorEngine {
  EntitySearchEngine query;
  std::optional<bool> existing = {};  // none: one that exists, else a new one
  bool mergeHandClick = false;

  platform::Ptr<TutorialSteps> Run() const;
  platform::Ptr<TutorialSteps> TryToShowExisting() const;
  platform::Ptr<TutorialSteps> BuildNew() const;
  // For each of the choices in turn, until one gives steps. The last one that was tried stays in the query.
  platform::Ptr<TutorialSteps> RunInStates(const std::vector<std::vector<EntityStateType>>& choices);
};

}  // namespace Ostrel
