#pragma once

#include <map>

#include "platform/object/ordered_map.h"
#include "platform/scenes/template.h"

namespace Vestra {

// Objects by the names of their templates.
using PooledObjects = platform::OrderedMap<std::string, std::vector<platform::Ref<platform::SceneObject>>>;

// Looking things up there. An entry goes with its last object.
namespace UIPoolsManagerFunc {
bool ContainsValue(const PooledObjects& itemList, const platform::SceneObject& value);
std::string GetKey(const PooledObjects& itemList, const platform::SceneObject& value);  // empty: under none
void RemoveItem(PooledObjects& itemList, std::string_view key, const platform::SceneObject& value);
platform::Ref<platform::SceneObject> DequeueItem(PooledObjects& itemList, std::string_view key);
}  // namespace UIPoolsManagerFunc

// Effects, floating texts, arrows, rows of lists: made once from their templates, handed out, taken back and
// handed out again, the one first that has been idle longest.
class UIPoolsManager final : public platform::Component {
 public:
  static void Describe(platform::Description<UIPoolsManager>);

  static inline platform::Ref<UIPoolsManager> Instance;

  // --- Handing out. Without a template there is no object; without a parent it stands below the pool.

  platform::Ref<platform::SceneObject> Spawn(std::string_view itemObjName, bool isView,
                                             platform::SceneObject* parent = nullptr);
  template <class T>
  platform::Ref<T> Spawn(std::string_view itemObjName, bool isView, platform::SceneObject* parent = nullptr) {
    const platform::Ref<platform::SceneObject> item = SpawnOrTell(itemObjName, isView, parent);
    return item ? item->Find<T>() : nullptr;
  }
  // From the templates of popups. Not to be shown: it stays as the template or its last user has it.
  platform::Ref<platform::SceneObject> SceneGameSpawn(std::string_view itemObjName, bool isView,
                                                      platform::SceneObject* parent = nullptr);
  template <class T>
  platform::Ref<T> SceneGameSpawn(std::string_view itemObjName, bool isView,
                                  platform::SceneObject* parent = nullptr) {
    const platform::Ref<platform::SceneObject> item = SceneGameSpawn(itemObjName, isView, parent);
    return item ? item->Find<T>() : nullptr;
  }
  // Always a new one, of which the pool knows nothing.
  platform::Ref<platform::SceneObject> SpawnWithoutPools(std::string_view itemObjName, bool isView,
                                                         platform::SceneObject* parent = nullptr);
  // Makes idle ones ahead of time, unless there are some.
  void PoolingAndAddToDespawnPool(std::string_view itemObjName, int cnt,
                                  platform::SceneObject* parent = nullptr);

  // --- Taking back, with what is linked to it

  void Despawn(platform::Ref<platform::SceneObject> itemObj);
  void DespawnText(const platform::Ref<platform::SceneObject>& itemObj) { Despawn(itemObj); }
  void DespawnAllItems(std::string_view itemName);

  void AddToDespawnLink(platform::SceneObject& from, platform::SceneObject& item);
  bool HaveLinkedDespawnItem(const platform::SceneObject& from) const;
  std::vector<platform::Ref<platform::SceneObject>> GetLinkedDespawnItems(
      const platform::SceneObject& from) const;
  void DespawnAllLinkedItems(const platform::SceneObject& from);

  // --- Who is where

  std::vector<platform::Ref<platform::SceneObject>> GetSpawnedItems(std::string_view itemName) const;
  bool IsSpawned(const platform::SceneObject& itemObj) const;
  bool IsSpawned(std::string_view itemName) const;
  void AddToSpawnPool(std::string_view itemObjName, platform::SceneObject& item);
  void AddToDespawnPool(std::string_view itemName, platform::SceneObject& itemObj);

  void Test_SpawnItem() { Spawn(TestPrefabName, true); }
  void Test_DespawnItems() { DespawnAllItems(TestPrefabName); }

 private:
  struct Links {
    platform::Ref<platform::SceneObject> from;  // keeps its address from being used again
    std::vector<platform::Ref<platform::SceneObject>> items;
  };

  void OnWake() override;
  platform::Ref<platform::SceneObject> SpawnOrTell(std::string_view itemObjName, bool isView,
                                                   platform::SceneObject* parent);
  platform::Ref<platform::SceneObject> TakeOrMake(std::string_view itemObjName, std::string_view folder);
  platform::Ref<platform::Template> FindTemplate(std::string_view folder, std::string_view itemObjName);
  void Place(platform::SceneObject& item, platform::SceneObject* parent);

  PooledObjects spawnPoolList;
  PooledObjects despawnPoolList;
  std::map<const platform::SceneObject*, Links> linkedDespawnPrefabList;
  std::vector<const platform::SceneObject*> leaving_;  // those that are just being taken back
  std::map<std::string, platform::Ptr<platform::Template>, std::less<>> templates_;
  std::string TestPrefabName;
};

}  // namespace Vestra
