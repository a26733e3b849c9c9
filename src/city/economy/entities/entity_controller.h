#pragma once

#include <optional>
#include <set>

#include "city/economy/entities/entities_dictionary.h"
#include "city/economy/pay/pay_data.h"
#include "core/results/callback.h"
#include "platform/data/json_object.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class BuildingEntity;
class EntityData;
class LocationLockModel;
enum class BuildingType;
enum class ShopPage;

// All entities of a city, on every location and in the warehouse: the player's, or those of a friend whom he
// visits. An "entity id" is that of a row of the configuration, and the same for all its copies.
class EntityController final : public platform::Counted {
 public:
  static constexpr int LAST_BOUGHT_ENTITIES_NUMBER = 3;
  static constexpr int MIN_SHOW_IN_QUEST_LEVEL = 3, MAX_SHOW_IN_QUEST_ENTITY_COUNT = 5;

  // --- Loading. What is missing in the server's answer raises.

  EntityController(const platform::JsonObject& profile, bool isFriend);
  void Init();  // of the player's city, when all its managers stand: from now on it tells of unlocks
  void AddLocation(const platform::JsonObject& profile);

  // --- Lookups. Each is empty when there is none. With upgrades, what it has been turned into counts too.

  EntitiesDictionary Entities;
  EntitiesDictionary::List EntitiesOnCurLoc() const;  // also the stored ones
  platform::Ptr<Entity> GetEntityByEntityId(int entityId, bool upgrades = false) const;  // the first
  platform::Ptr<Entity> GetEntityByUniqueId(int uniqueId) const;
  platform::Ptr<Entity> GetEntityBuildingByType(BuildingType entityType) const;  // the only one

  int GetEntityCount(ShopPage page, bool finished = false) const;
  int GetEntityCount(int entityId, bool finished = false, bool upgrades = false) const;
  bool HaveEntity(int entityId, bool finished = false, bool upgrades = false, int needCount = 1) const {
    return GetEntityCount(entityId, finished, upgrades) >= needCount;
  }
  int GetEntityCountIncludingItems(int entityId, bool upgrades = false) const;
  bool HaveEntityIncludingItems(int entityId, bool upgrades = false) const {
    return GetEntityCountIncludingItems(entityId, upgrades) > 0;
  }
  int CountEntitiesAtWarehouse(int entityId) const;  // with those in the inventory
  int CountEntitiesAtInventory(int entityId) const;

  // --- Changes. Only the upgrade tells the server itself.

  void AddEntity(Entity& entity);  // nothing happens when its scene id is taken
  void DestroyEntity(Entity& entity);
  void ApplyBuild(Entity& entity);
  void ApplyBuildToWarehouse(Entity& entity, bool initBuilding = true);
  void ApplyBuildFromWarehouse(Entity& entity);
  void UpgradeEntity(int sceneId);
  void EntityMove(Entity& entity) { OnEntityMove(entity); }
  void EntityRotate(Entity& entity) { OnEntitieRotate(entity); }

  platform::Event<Entity&> OnEntityAdd;  // it was bought
  platform::Event<Entity&> OnEntityMove, OnEntitieRotate;
  platform::Event<Entity&> OnEntityRemove;   // its view has gone
  platform::Event<Entity&> OnEntityRemoved;  // it has left the city
  platform::Stream<platform::Ref<Entity>> EntityAddObservable();

  void AddLastBought(const EntityData& entityData);
  const std::vector<int>& LastBoughtEntities() const { return lastBoughtEntities; }  // the newest first

  // --- What the player may have

  bool IsEntityUnlocked(const EntityData& entityData, bool checkPopulation) const;
  bool IsEntityUnlocked(int entityId, bool checkPopulation = true) const;
  bool IsSceneEntityUnlocked(const Entity& entity, bool checkPopulation) const;
  platform::Event<int> OnEntityUnlocked;
  platform::Stream<int> EntityUnlockedObservable() { return ValuesOf(OnEntityUnlocked, *this); }
  // One signal: at once, or when it comes to that.
  platform::SignalStream ObserveEntityUnlocked(int entityId, bool checkPopulation = true);

  void TryToUnlockEntityByCash(int entityId, Vestra::Callback<PayResult> callback,
                               PaymentPurpose purpose = PaymentPurpose::Quest,
                               PayConfirmType confirmType = PayConfirmType::WindowMode);
  void ForceEntityUnlock(int entityId);  // the server is not told

  bool CanBuildMore(const EntityData& entityData) const;  // counts upgrades and items too
  // These always speak of the player's own city.
  static bool IsLimitedByCount(const EntityData& entityData);
  static bool IsLimitedByExpansionsCount(const EntityData& entityData);
  static int GetNeedExpansionsToUnlockCount(const EntityData& entityData);
  static bool IsTotalExpansionLimitReached(const EntityData& entityData);  // all land would not be enough
  static bool CheckNewEntityUnlock(const EntityData& newEntityData);       // true: it can NOT be offered now
  static std::vector<platform::Ptr<EntityData>> GetEntityShowInQuest();

  // True until the shop has shown it on this device.
  static bool CheckNewEntityNotifier(const EntityData& newEntityData);
  static void SetNewEntityNotifier(const EntityData& newEntityData);

 private:
  void AddEntities(const platform::JsonArray& objects);
  void SetBuildings(const platform::JsonObject& profile);
  void SetNotReadyBuilding(const platform::JsonObject& state);
  void SetReadyBuilding(const platform::JsonObject& state);
  void SetProduction(int sceneId, const platform::JsonObject& state);
  void SetEvent(int eventId, const platform::JsonObject& state);
  void SetCraft(int sceneId, const platform::JsonArray& queue);

  bool HasNeededBuilding(int entityId) const;
  template <class Test>
  void AnnounceUnlocked(Test dependsOnChange);
  void OnLevelChanged(int level, int oldLevel);
  void OnQuestFinished(int questId);
  void OnBuildingFinished(BuildingEntity& building);
  void OnLocationStateChanged(LocationLockModel& location);

  bool isFriend_;
  std::set<int> unlockedByCashEntities;
  std::vector<int> lastBoughtEntities;
};

EntityController& OwnCity();

}  // namespace Ostrel
