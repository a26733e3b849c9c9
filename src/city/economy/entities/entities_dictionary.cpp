#include "city/economy/entities/entities_dictionary.h"

#include "city/config/table.h"
#include "city/entities/entity.h"

namespace Ostrel {

using namespace platform;

void EntitiesDictionary::Add(Entity& entity) {
  if (!entitiesBySceneId.emplace(entity.SceneId, entity).second) {
    Raise("two entities have the scene id {}", entity.SceneId);
  }
  entitiesById[entity.Id()].emplace_back(entity);
  entitiesList.emplace_back(entity);
}

bool EntitiesDictionary::RemoveBySceneId(int sceneId) {
  const auto removed = entitiesBySceneId.extract(sceneId);
  if (!removed) return false;
  std::erase(entitiesById[removed.mapped()->Id()], removed.mapped());
  std::erase(entitiesList, removed.mapped());
  return true;
}

Ptr<Entity> EntitiesDictionary::TryGetEntityBySceneId(int sceneId) const {
  return FindOrEmpty(entitiesBySceneId, sceneId);
}

const EntitiesDictionary::List& EntitiesDictionary::GetEntitiesById(int id) const {
  return FindOrEmpty(entitiesById, id);
}

Ptr<Entity> EntitiesDictionary::TryGetFirstOrDefaultEntityById(int id) const {
  const List& copies = GetEntitiesById(id);
  return copies.empty() ? nullptr : copies.front();
}

std::vector<int> EntitiesDictionary::UniqueEntityIds() const {
  std::vector<int> ids;
  for (const auto& [id, copies] : entitiesById) ids.push_back(id);
  return ids;
}

}  // namespace Ostrel
