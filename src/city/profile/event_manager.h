/*
 * Passes news of the city from those who cause it to those who listen. Each method raises the
 * event of its own name with the arguments unchanged; nothing is stored, checked or queued in
 * between. Raisers call the methods, listeners add themselves to the public events. Since
 * listeners run inside the call, a raiser should have its own state in order before it reports.
 */
#pragma once

#include "platform/stream/event.h"

namespace Ostrel {

class BuildingEntity;
class Entity;
class EntityState;
// An enum class declared without its values has int as its underlying type, so it can be passed by
// value below without its full definition.
enum class TrackCode;

// What happens in the city, for quests, tutorials, promotions and tooltips to hear. Listeners are called at
// once, in the order in which they came; the error of one reaches the raiser.
class EventManager final : public platform::Counted {
 public:
  // --- Buildings
  platform::Event<Entity&, bool> OnInteract;
  platform::Event<Entity&, EntityState&> OnEntityStateChanged;
  platform::Event<BuildingEntity&> OnBuildingFinished;
  // The three share a type but not the meaning of the number: the first two are raised with step,
  // the last with prevStep. A listener moved from one to another still compiles.
  platform::Event<BuildingEntity&, int> OnBuildingStepFinished, OnBuildingStepStarted, OnStartBuildNextStep;

  void Interact(Entity& entity, bool isBuildingMode) { OnInteract(entity, isBuildingMode); }
  void EntityStateChanged(Entity& entity, EntityState& state) { OnEntityStateChanged(entity, state); }
  void BuildingFinished(BuildingEntity& building) { OnBuildingFinished(building); }
  void BuildingStepFinished(BuildingEntity& building, int step) { OnBuildingStepFinished(building, step); }
  void BuildingStepStarted(BuildingEntity& building, int step) { OnBuildingStepStarted(building, step); }
  void StartBuildNextStep(BuildingEntity& building, int prevStep) {
    OnStartBuildNextStep(building, prevStep);
  }

  // --- Their work
  platform::Event<int> OnCollectFromBuilding, OnCollectFromHouse, OnFillShop, OnHelpFriend;
  // The entity comes first and the production second; both are plain ints, so the compiler does
  // not notice a swap.
  platform::Event<int, int> OnProductionStart, OnProductionEnd;
  // Unlike the numbers above, these are not entities: the first two events carry an eventId, the
  // last two a craftId.
  platform::Event<int> OnStartEvent, OnLootEvent, OnCraftStart, OnCraftEnd;

  void CollectFromBuilding(int entityId) { OnCollectFromBuilding(entityId); }
  void CollectFromHouse(int entityId) { OnCollectFromHouse(entityId); }
  void FillShop(int entityId) { OnFillShop(entityId); }
  void HelpFriend(int entityId) { OnHelpFriend(entityId); }
  void ProductionStart(int entityId, int productionId) { OnProductionStart(entityId, productionId); }
  void ProductionEnd(int entityId, int productionId) { OnProductionEnd(entityId, productionId); }
  void StartEvent(int eventId) { OnStartEvent(eventId); }
  void LootEvent(int eventId) { OnLootEvent(eventId); }
  void CraftStart(int craftId) { OnCraftStart(craftId); }
  void CraftEnd(int craftId) { OnCraftEnd(craftId); }

  // --- The player
  platform::Event<TrackCode> OnTutorStepEnd;
  platform::Event<int> OnFindTicketStarts;
  platform::Event<bool> OnFullscreenChanged;
  platform::Event<> OnSocialWindowFirstOpen;

  void TutorStepEnd(TrackCode trackCode) { OnTutorStepEnd(trackCode); }
  void FindTicketStarts(int itemId) { OnFindTicketStarts(itemId); }
  void FullscreenChanged(bool show) { OnFullscreenChanged(show); }
  void SocialWindowFirstOpen() { OnSocialWindowFirstOpen(); }

  // --- Expeditions
  platform::Event<int> OnExpeditionZoneOpened, OnExpeditionObstaclePathAwailable,
      OnExpeditionCharaterAnimationFinished;

  // Each of these three reports a different kind of id: a zone, an editorId and an animation
  // model.
  void ExpeditionZoneOpened(int zoneId) { OnExpeditionZoneOpened(zoneId); }
  void ExpeditionObstaclePathAwailable(int editorId) { OnExpeditionObstaclePathAwailable(editorId); }
  void ExpeditionCharaterAnimationFinished(int animationModelId) {
    OnExpeditionCharaterAnimationFinished(animationModelId);
  }
};

EventManager& TheEvents();

}  // namespace Ostrel
