#pragma once

#include <map>
#include <set>

#include "city/config/goods/skins_db.h"
#include "platform/data/json_object.h"
#include "platform/stream/event.h"

namespace Ostrel {

class Entity;
class EntityController;
class SkinResource;

struct SkinItemData {
  static void Describe(platform::Description<SkinItemData>);
  int SkinId = 0, Count = 0;
  std::vector<int> SceneIds;  // of the buildings that wear it
  bool IsNew = false;
};

// The skins that the player owns, and which building wears which. Each copy dresses one building.
class SkinsController final : public platform::Counted {
 public:
  explicit SkinsController(const std::optional<platform::JsonArray>& skins);

  // Also for a friend's city. Skins that the configuration lacks are reported and left out.
  static std::vector<SkinItemData> ApplySkinsToEntities(const std::optional<platform::JsonArray>& skins,
                                                        EntityController& entities);
  static std::vector<SkinItemData> GetSkinItemDatas(const std::optional<platform::JsonArray>& skins);
  static void ApplySkinItemDatasToEntities(const std::vector<SkinItemData>& items,
                                           EntityController& entities);

  void AddNewSkin(const SkinResource& skin);
  void AddNewSkin(int skinId, int count);

  // --- By the kind of building
  bool HaveSkins(int entityId) const { return haveSkinsByEntityId.contains(entityId); }
  const std::set<int>& EntityIdsWithSkins() const { return haveSkinsByEntityId; }
  Skins GetSkinsByEntityId(int entityId) const;
  platform::Ptr<SkinData> GetFirstSkinByEntityId(int entityId) const;  // empty when he owns none
  Skins GetAwailableSkinsByEntityId(int entityId) const;               // with a copy that nobody wears

  bool CanReskin(const Entity& building) const;
  void SetSkinViewed(const Entity& building);
  void SetSkin(Entity& building, platform::Ptr<SkinData> skin);
  void RemoveSkin(Entity& building);

 private:
  int AvailableCount(int skinId) const;
  void OnLocationStartLoad() { marksNewcomers = false; }
  void OnLocationLoaded();
  void OnEntityStateChanged(Entity& building);
  void OnNewcomer(Entity& building);
  void MarkEntitiesAsHaveNewSkinOffer(int skinId);
  void MarkEntityAsHaveNewSkinOffer(Entity& building);
  void ShowNewSkin(Entity& building);

  std::map<int, int> activeSkinsBySceneId, skinsCountBySkinId;
  std::set<int> haveSkinsByEntityId, newSkinsIds;
  std::map<int, std::vector<platform::Ref<Entity>>> haveNewSkinsEntityIdToEntities;
  std::map<int, platform::Ptr<platform::Tie>> enableWatches;  // by scene id
  bool marksNewcomers = false;                                // only in the player's own city
};

}  // namespace Ostrel
