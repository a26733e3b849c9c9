#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "platform/object/counted.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

class Entity;

// The entities of a city by their scene id and by the id of their row, always in the order in which they
// came.
class EntitiesDictionary {
 public:
  using List = std::vector<platform::Ptr<Entity>>;

  void Add(Entity& entity);  // a scene id that is there already raises
  bool RemoveBySceneId(int sceneId);

  bool HasEntityWithSceneId(int sceneId) const { return entitiesBySceneId.contains(sceneId); }
  platform::Ptr<Entity> TryGetEntityBySceneId(int sceneId) const;
  const List& GetEntitiesById(int id) const;
  platform::Ptr<Entity> TryGetFirstOrDefaultEntityById(int id) const;
  std::vector<int> UniqueEntityIds() const;  // also those whose last entity has gone

  const List& Values() const { return entitiesList; }
  auto begin() const { return entitiesList.begin(); }
  auto end() const { return entitiesList.end(); }

  template <class Predicate>
  List Where(Predicate predicate) const {
    List found = entitiesList;
    std::erase_if(found, [&](const platform::Ptr<Entity>& entity) { return !predicate(*entity); });
    return found;
  }
  template <class Predicate>
  platform::Ptr<Entity> FirstOrDefault(Predicate predicate) const {
    for (const platform::Ptr<Entity>& entity : entitiesList) {
      if (predicate(*entity)) return entity;
    }
    return {};
  }
  template <class Predicate>
  bool HaveEntity(Predicate predicate) const {
    return FirstOrDefault(predicate) != nullptr;
  }

 private:
  std::unordered_map<int, platform::Ptr<Entity>> entitiesBySceneId;
  platform::OrderedMap<int, List> entitiesById;
  List entitiesList;
};

// Scene ids for what the game makes itself: above all that the server has used.
class SceneIDGenerator final : public platform::Counted {
 public:
  explicit SceneIDGenerator(int lastId = 0) : currentId(lastId) {}

  void Check(int id) { currentId = std::max(currentId, id); }
  int GetNew() { return ++currentId; }
  std::string ToString() const { return platform::Format("NewId: {}", currentId); }

 private:
  int currentId;
};

}  // namespace Ostrel
