#include "city/profile/features/skins_controller.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/hud/tooltips/skin_tooltips.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/map.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "core/collections/sequences.h"
#include "platform/data/json.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

namespace {

// Empty, and reported, when the configuration lacks it.
Ptr<SkinData> KnownSkin(int skinId) {
  const Ptr<SkinData> skin = TheDataBase().GetAllSkinsData().Find(skinId);
  if (!skin) Vestra::Report::Error(Format("There is no skin {}", skinId));
  return skin;
}

template <class Test>
Skins SkinsOfKind(int entityId, Test isWanted) {
  Skins skins = TheDataBase().GetSkinsByEntityId(entityId);
  std::erase_if(skins, [&](const Ptr<SkinData>& skin) { return !isWanted(skin->Id()); });
  return skins;
}

// The building's own mark makes way for the offer, and comes back after it.
void SetOffered(Entity& building, bool isOffered) {
  building.HaveNewSkinOffer = isOffered;
  if (building.EntityBehaviour) TooltipController::Instance->RefreshTooltip(*building.EntityBehaviour);
}

}  // namespace

DESCRIBE(SkinItemData) {
  FIELD(SkinId).Named("id");
  FIELD(Count).Named("count");
  FIELD(SceneIds).Named("used");
  FIELD(IsNew).Named("isNew");
}

SkinsController::SkinsController(const std::optional<JsonArray>& skins) {
  for (const SkinItemData& item : ApplySkinsToEntities(skins, OwnCity())) {
    skinsCountBySkinId[item.SkinId] = item.Count;
    haveSkinsByEntityId.insert(KnownSkin(item.SkinId)->EntityId());
    if (item.IsNew) newSkinsIds.insert(item.SkinId);
    for (const int sceneId : item.SceneIds) activeSkinsBySceneId[sceneId] = item.SkinId;
  }

  Map& map = TheMap();
  map.OnLocationStartLoad.Add(this, &SkinsController::OnLocationStartLoad);
  map.OnLocationLoaded.Add(this, &SkinsController::OnLocationLoaded);
  map.OnEntityAdd.Add(this, [this](EntityBehaviour& shown) { OnNewcomer(*shown.Entity); });
  EventManager& events = TheEvents();
  events.OnBuildingFinished.Add(this, [this](BuildingEntity& building) { OnNewcomer(building); });
  events.OnEntityStateChanged.Add(this, &SkinsController::OnEntityStateChanged);
  const EntityActionManager& moves = TheEntityActions();
  moves.EntityStartMoveObservable().Subscribe(this, [](const EntityMoveData& move) {
    TooltipController::Instance->SkinsTooltipController->RemoveTooltip(*move.EntityBehaviour->Entity);
  });
  moves.EntityEndMoveObservable().Subscribe(
      this, [this](const EntityFinishMoveData& move) { ShowNewSkin(*move.EntityBehaviour->Entity); });
}

std::vector<SkinItemData> SkinsController::GetSkinItemDatas(const std::optional<JsonArray>& skins) {
  auto items = FromJson<std::vector<SkinItemData>>(skins.value_or(JsonArray()).ToJson());
  std::erase_if(items, [](const SkinItemData& item) { return !KnownSkin(item.SkinId); });
  return items;
}

std::vector<SkinItemData> SkinsController::ApplySkinsToEntities(const std::optional<JsonArray>& skins,
                                                                EntityController& entities) {
  const std::vector<SkinItemData> items = GetSkinItemDatas(skins);
  ApplySkinItemDatasToEntities(items, entities);
  return items;
}

void SkinsController::ApplySkinItemDatasToEntities(const std::vector<SkinItemData>& items,
                                                   EntityController& entities) {
  for (const SkinItemData& item : items) {
    for (const int sceneId : item.SceneIds) {
      if (const auto building = entities.Entities.TryGetEntityBySceneId(sceneId))
        building->SetSkinData(KnownSkin(item.SkinId));
    }
  }
}

// --- What the player owns

void SkinsController::AddNewSkin(const SkinResource& skin) { AddNewSkin(skin.Id, skin.Count()); }

void SkinsController::AddNewSkin(int skinId, int count) {
  const Ptr<SkinData> skin = KnownSkin(skinId);
  if (!skin) return;
  const bool isFirst = !skinsCountBySkinId.contains(skinId);
  skinsCountBySkinId[skinId] += count;
  if (!isFirst) return;
  newSkinsIds.insert(skinId);
  haveSkinsByEntityId.insert(skin->EntityId());
  MarkEntitiesAsHaveNewSkinOffer(skinId);
  ShowNewSkinTutorial::Start(skin->EntityId());
}

int SkinsController::AvailableCount(int skinId) const {
  const auto worn = std::ranges::count(activeSkinsBySceneId, skinId, &std::pair<const int, int>::second);
  return FindOrEmpty(skinsCountBySkinId, skinId) - static_cast<int>(worn);
}

Skins SkinsController::GetSkinsByEntityId(int entityId) const {
  return SkinsOfKind(entityId, [this](int skinId) { return skinsCountBySkinId.contains(skinId); });
}

Ptr<SkinData> SkinsController::GetFirstSkinByEntityId(int entityId) const {
  const Skins owned = GetSkinsByEntityId(entityId);
  return owned.empty() ? nullptr : owned.front();
}

Skins SkinsController::GetAwailableSkinsByEntityId(int entityId) const {
  return SkinsOfKind(entityId, [this](int skinId) { return AvailableCount(skinId) > 0; });
}

// --- Dressing

bool SkinsController::CanReskin(const Entity& building) const {
  return building.SkinData() || !GetAwailableSkinsByEntityId(building.Id()).empty();
}

void SkinsController::SetSkin(Entity& building, Ptr<SkinData> skin) {
  activeSkinsBySceneId[building.SceneId] = skin->Id();
  building.SetSkinData(skin);
  NetworkController::Instance->SendRequest(NetworkRequests::SetSkinRequest(building.SceneId, skin->Id()));
}

void SkinsController::RemoveSkin(Entity& building) {
  if (!activeSkinsBySceneId.erase(building.SceneId)) return;
  building.SetSkinData(nullptr);
  NetworkController::Instance->SendRequest(NetworkRequests::SetSkinRequest(building.SceneId, {}));
}

// --- Buildings that offer a new skin

void SkinsController::SetSkinViewed(const Entity& building) {
  const int kind = building.Id();
  for (const Ptr<SkinData>& skin : GetSkinsByEntityId(kind)) {
    newSkinsIds.erase(skin->Id());
    NetworkController::Instance->SendRequest(NetworkRequests::RemoveFlagNewRequest(skin->Id()));
  }
  for (const Ref<Entity>& marked : haveNewSkinsEntityIdToEntities[kind]) {
    if (marked) SetOffered(*marked, false);
  }
  haveNewSkinsEntityIdToEntities.erase(kind);
  TooltipController::Instance->SkinsTooltipController->Clear(kind);
}

void SkinsController::OnLocationLoaded() {
  marksNewcomers = !TheMap().IsFriend;
  if (!marksNewcomers) return;
  for (const int skinId : newSkinsIds) MarkEntitiesAsHaveNewSkinOffer(skinId);
}

void SkinsController::OnNewcomer(Entity& building) {
  if (!marksNewcomers) return;
  MarkEntityAsHaveNewSkinOffer(building);
  ShowNewSkin(building);
}

void SkinsController::OnEntityStateChanged(Entity& building) {
  if (!building.HaveNewSkinOffer) return;
  if (building.IsIn(EntityStateType::Disabled))
    return TooltipController::Instance->SkinsTooltipController->RemoveTooltip(building);
  ShowNewSkin(building);
}

// A skin is worth nothing without its building, so it unlocks that.
void SkinsController::MarkEntitiesAsHaveNewSkinOffer(int skinId) {
  const int kind = KnownSkin(skinId)->EntityId();
  EntityController& city = OwnCity();
  if (!city.IsEntityUnlocked(kind, false)) city.ForceEntityUnlock(kind);
  for (const auto& building : city.Entities.GetEntitiesById(kind)) {
    MarkEntityAsHaveNewSkinOffer(*building);
    ShowNewSkin(*building);
  }
}

void SkinsController::MarkEntityAsHaveNewSkinOffer(Entity& entity) {
  const auto* building = entity.As<BuildingEntity>();
  if (!building || !building->IsBuildingFinished() || newSkinsIds.empty()) return;
  if (SkinsOfKind(entity.Id(), [this](int skinId) { return newSkinsIds.contains(skinId); }).empty()) return;
  Vestra::AddIfNotContained(haveNewSkinsEntityIdToEntities[entity.Id()], Ref(entity));
  SetOffered(entity, true);
}

void SkinsController::ShowNewSkin(Entity& building) {
  if (!building.HaveNewSkinOffer || !building.EntityBehaviour) return;
  TooltipController::Instance->SkinsTooltipController->ShowNewSkin(building);
  Ptr<Tie>& watch = enableWatches[building.SceneId];
  if (watch) watch->Cut();
  watch = building.OnEnableChange.Add(building.EntityBehaviour, [](Entity& changed) {
    if (!changed.HaveNewSkinOffer) return;
    if (changed.Enabled()) return TooltipController::Instance->SkinsTooltipController->ShowNewSkin(changed);
    TooltipController::Instance->SkinsTooltipController->RemoveTooltip(changed);
  });
}

}  // namespace Ostrel
