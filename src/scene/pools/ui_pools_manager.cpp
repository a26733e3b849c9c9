/*
 * Lends out scene objects by name and takes them back for the next use. A living object of the
 * pool moves between two maps of lists: spawning takes it from the idle ones, or makes it from a
 * template, and despawning returns it under the same name. Objects may also be linked, so that
 * despawning one takes others with it. Lists can hold references to objects destroyed meanwhile,
 * so lookups pass over these. Items from SpawnWithoutPools enter neither map until they are
 * despawned.
 */
#include "scene/pools/ui_pools_manager.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UIPoolsManager) {
  BASE(Component);
  FIELDS(TestPrefabName);
  OPERATIONS(Test_SpawnItem, Test_DespawnItems);
}

namespace {

constexpr std::string_view gamePools = "SceneGame/GamePools", popUpPools = "PopUpPools",
                           singleItems = "SceneGame/UIPoolsManager";

bool Holds(const std::vector<Ref<SceneObject>>& list, const SceneObject& object) {
  return std::ranges::any_of(list, [&](const auto& one) { return one == &object; });
}

// Objects may be destroyed wherever they are.
std::vector<Ref<SceneObject>> Living(const std::vector<Ref<SceneObject>>& list) {
  std::vector<Ref<SceneObject>> living;
  std::ranges::copy_if(list, std::back_inserter(living), [](const auto& one) { return bool(one); });
  return living;
}

// Clears out references to destroyed objects on the way, so that a list does not grow with them.
// It does not look for duplicates; a caller that may add an object twice has to check.
void Append(PooledObjects& lists, std::string_view name, SceneObject& object) {
  std::vector<Ref<SceneObject>>& list = lists[std::string(name)];
  std::erase_if(list, [](const auto& one) { return !one; });
  list.push_back(object);
}

// Undoes whatever the last user did to the place, turn and size of the item, so that it starts at
// its parent's origin.
void PutUnder(SceneObject* parent, SceneObject& item) {
  item.SetParent(parent, Keep::Local);
  item.SetLocalPosition({});
  item.SetLocalRotation({});
  item.SetLocalScale(Vector3::One);
}

void TellOfMissing(std::string_view name) { AppUtils::Error(Format("UIPoolsManager Spawn Fail : {}", name)); }

}  // namespace

bool UIPoolsManagerFunc::ContainsValue(const PooledObjects& itemList, const SceneObject& value) {
  return std::ranges::any_of(itemList, [&](const auto& entry) { return Holds(entry.second, value); });
}

// An object that is in no list gives an empty string.
std::string UIPoolsManagerFunc::GetKey(const PooledObjects& itemList, const SceneObject& value) {
  const auto found =
      std::ranges::find_if(itemList, [&](const auto& entry) { return Holds(entry.second, value); });
  return found == itemList.end() ? std::string() : found->first;
}

void UIPoolsManagerFunc::RemoveItem(PooledObjects& itemList, std::string_view key, const SceneObject& value) {
  const auto entry = itemList.find(key);
  if (entry == itemList.end()) return;
  auto& list = entry->second;
  const auto found = std::ranges::find_if(list, [&](const auto& one) { return one == &value; });
  if (found != list.end()) list.erase(found);
  // A name without objects is dropped from the map. This ends the life of the list, so nothing may
  // use it afterwards.
  if (list.empty()) itemList.erase(key);
}

// Gives out the object that has been idle longest and discards the unusable ones before it. From
// [destroyed, doomed, A, B] it returns A and leaves [B]; with no usable one it returns nothing and
// the name goes.
Ref<SceneObject> UIPoolsManagerFunc::DequeueItem(PooledObjects& itemList, std::string_view key) {
  const auto entry = itemList.find(key);
  if (entry == itemList.end()) return {};
  auto& queue = entry->second;
  const auto usable = std::ranges::find_if(queue, [](const auto& one) { return one && !one->IsDoomed(); });
  // Copied before the erase below, which makes the iterator invalid.
  const Ref<SceneObject> oldest = usable == queue.end() ? nullptr : *usable;
  queue.erase(queue.begin(), usable == queue.end() ? usable : usable + 1);
  if (queue.empty()) itemList.erase(key);
  return oldest;
}

void UIPoolsManager::OnWake() {
  Instance = *this;
  spawnPoolList.clear();
  despawnPoolList.clear();
}

// --- Handing out

Ref<SceneObject> UIPoolsManager::Spawn(std::string_view itemObjName, bool isView, SceneObject* parent) {
  const Ref<SceneObject> item = TakeOrMake(itemObjName, gamePools);
  if (!item) return {};
  Place(*item, parent);
  AddToSpawnPool(itemObjName, *item);
  // Last, so that the item is in its place and in the list before it becomes active.
  item->SetActive(isView);
  return item;
}

// For callers that cannot deal with a failure: a missing template and an exception both end as a
// logged error and an empty reference.
Ref<SceneObject> UIPoolsManager::SpawnOrTell(std::string_view itemObjName, bool isView, SceneObject* parent) {
  try {
    const Ref<SceneObject> item = Spawn(itemObjName, isView, parent);
    if (!item) AppUtils::Error(Format("{} does not exist!", itemObjName));
    return item;
  } catch (...) {
    AppUtils::Error(std::current_exception());
    return {};
  }
}

Ref<SceneObject> UIPoolsManager::SceneGameSpawn(std::string_view itemObjName, bool isView,
                                                SceneObject* parent) {
  const Ref<SceneObject> item = TakeOrMake(itemObjName, popUpPools);
  if (!item) return TellOfMissing(itemObjName), nullptr;
  Place(*item, parent);
  AddToSpawnPool(itemObjName, *item);
  // Unlike Spawn, this does not switch anything off. With isView false, a reused item stays hidden
  // as Despawn left it, and a new one stays as its template made it.
  if (isView) item->SetActive(true);
  return item;
}

// Makes a new object each time and does not list it, so IsSpawned and DespawnAllItems do not know
// of it.
Ref<SceneObject> UIPoolsManager::SpawnWithoutPools(std::string_view itemObjName, bool isView,
                                                   SceneObject* parent) {
  const Ref<Template> original = FindTemplate(singleItems, itemObjName);
  if (!original) return TellOfMissing(itemObjName), nullptr;
  SceneObject& item = Instantiate(*original, &Object());
  Place(item, parent);
  item.SetActive(isView);
  return item;
}

void UIPoolsManager::PoolingAndAddToDespawnPool(std::string_view itemObjName, int cnt, SceneObject* parent) {
  const auto idle = despawnPoolList.find(itemObjName);
  // One living idle object is enough to stop here. The stock is not filled up to cnt: with one
  // idle and a cnt of 5, it stays at one.
  if (idle != despawnPoolList.end() && !Living(idle->second).empty()) return;
  const Ref<Template> original = FindTemplate(singleItems, itemObjName);
  if (!original) return TellOfMissing(itemObjName);
  for (int i = 0; i < cnt; ++i) {
    SceneObject& item = Instantiate(*original, &Object());
    Place(item, parent);
    item.SetActive(false);
    AddToDespawnPool(itemObjName, item);
  }
}

Ref<SceneObject> UIPoolsManager::TakeOrMake(std::string_view itemObjName, std::string_view folder) {
  // Idle objects are found by name alone, and the folder counts only when a new one is made. A
  // name should therefore mean the same thing in each folder.
  if (const auto idle = UIPoolsManagerFunc::DequeueItem(despawnPoolList, itemObjName)) return idle;
  const Ref<Template> original = FindTemplate(folder, itemObjName);
  return original ? Ref(Instantiate(*original, &Object())) : nullptr;
}

// Kept as long as the pool, since its objects come and go.
Ref<Template> UIPoolsManager::FindTemplate(std::string_view folder, std::string_view itemObjName) {
  Ptr<Template>& original = templates_[Format("{}/{}", folder, itemObjName)];
  // A failed load leaves an empty entry, so the next call tries again.
  if (!original) original = Template::Load(Format("{}/{}", folder, itemObjName));
  return original;
}

void UIPoolsManager::Place(SceneObject& item, SceneObject* parent) {
  PutUnder(parent ? parent : &Object(), item);
}

// --- Taking back

void UIPoolsManager::Despawn(Ref<SceneObject> itemObj) {
  // With the scene all objects end, wherever they are.
  if (!itemObj || itemObj->IsEnding() || Object().IsEnding()) return;
  // Linked objects may lead back to one that is on its way already.
  if (Contains(leaving_, itemObj.Get())) return;
  SceneObject& item = *itemObj;
  // Marks the item for the length of this call. If A is linked to B and B to A, despawning A
  // despawns B, which asks for A again and is turned away by the check above.
  leaving_.push_back(&item);
  const Finally gone([&] { std::erase(leaving_, &item); });

  item.SetActive(false);
  // While the pool itself is inactive, the item gets no parent instead.
  PutUnder(Object().IsActive() ? &Object() : nullptr, item);

  // A copy of the name, since RemoveItem may erase the entry that holds it and the idle list needs
  // it afterwards.
  const std::string name = UIPoolsManagerFunc::GetKey(spawnPoolList, item);
  UIPoolsManagerFunc::RemoveItem(spawnPoolList, name, item);
  DespawnAllLinkedItems(item);
  // Despawning an idle object again must not list it twice, or two callers would be given the same
  // object.
  if (!UIPoolsManagerFunc::ContainsValue(despawnPoolList, item)) AddToDespawnPool(name, item);
}

void UIPoolsManager::DespawnAllItems(std::string_view itemName) {
  // GetSpawnedItems returns a list of its own, so Despawn can take items out of the pool's list
  // during the loop.
  for (const Ref<SceneObject>& item : GetSpawnedItems(itemName)) Despawn(item);
}

void UIPoolsManager::AddToDespawnLink(SceneObject& from, SceneObject& item) {
  // Links are kept by address. Entries of destroyed objects have to go first, or a new object at
  // the same address would inherit their links.
  std::erase_if(linkedDespawnPrefabList, [](const auto& entry) { return !entry.second.from; });
  Links& links = linkedDespawnPrefabList[&from];
  links.from = from;
  links.items.push_back(item);
}

// True as soon as a link was made, even if the linked objects have been destroyed since;
// GetLinkedDespawnItems gives only the living.
bool UIPoolsManager::HaveLinkedDespawnItem(const SceneObject& from) const {
  return linkedDespawnPrefabList.contains(&from);
}

std::vector<Ref<SceneObject>> UIPoolsManager::GetLinkedDespawnItems(const SceneObject& from) const {
  const auto found = linkedDespawnPrefabList.find(&from);
  return found == linkedDespawnPrefabList.end() ? std::vector<Ref<SceneObject>>()
                                                : Living(found->second.items);
}

void UIPoolsManager::DespawnAllLinkedItems(const SceneObject& from) {
  for (const Ref<SceneObject>& item : GetLinkedDespawnItems(from)) Despawn(item);
  // Links serve for one despawn. When the object is spawned again, they have to be made anew.
  linkedDespawnPrefabList.erase(&from);
}

// --- Who is where

std::vector<Ref<SceneObject>> UIPoolsManager::GetSpawnedItems(std::string_view itemName) const {
  const auto found = spawnPoolList.find(itemName);
  return found == spawnPoolList.end() ? std::vector<Ref<SceneObject>>() : Living(found->second);
}

bool UIPoolsManager::IsSpawned(const SceneObject& itemObj) const {
  return UIPoolsManagerFunc::ContainsValue(spawnPoolList, itemObj);
}
bool UIPoolsManager::IsSpawned(std::string_view itemName) const { return !GetSpawnedItems(itemName).empty(); }

void UIPoolsManager::AddToSpawnPool(std::string_view itemObjName, SceneObject& item) {
  Append(spawnPoolList, itemObjName, item);
}
void UIPoolsManager::AddToDespawnPool(std::string_view itemName, SceneObject& itemObj) {
  Append(despawnPoolList, itemName, itemObj);
}

}  // namespace Vestra
