/*
 * Decides when the monster appears and when it must go. If the quest isn't active yet, it first
 * waits for its start; then it counts interactions at home until a randomly drawn number is
 * reached and has the monster come out of the entity touched last. CheckShowDuzid sets showDuzid
 * from the state of the quest and of one particular building, and that flag gates the counting.
 * Progress on the building, or Dispose, withdraws the monster.
 */
#include "city/map/units/vodiraze_logic.h"

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/units/unit_behaviour_base.h"
#include "city/map/units/unit_factory.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr int kStepThatBanishesIt = 7;

bool IsHomeShown() {
  if (!ProfileController::Instance) return false;  // the game ends, and the monster goes last
  const Ref<MapController> controller = MapController::Instance;
  return controller && controller->Map && controller->Map->CurrentLocation->Id == "def";
}

}  // namespace

VodirazeLogic::VodirazeLogic() {
  if (TheQuests().IsQuestActive(kQuest)) {
    CheckShowDuzid();
    CountKnocks();
  } else {
    TheQuests().OnQuestStarted.Add(this, &VodirazeLogic::OnQuestStarted);
  }
}

void VodirazeLogic::Dispose() {
  StopShowDuzid();
  Untie();
}

void VodirazeLogic::OnQuestStarted(int questId) {
  if (questId != kQuest) return;
  TheQuests().OnQuestStarted.Remove(this, &VodirazeLogic::OnQuestStarted);
  // Only looks the building up. showDuzid stays false until the first interaction at home runs
  // CheckShowDuzid.
  FindBuilding();
  CountKnocks();
}

void VodirazeLogic::CountKnocks() { TheEvents().OnInteract.Add(this, &VodirazeLogic::OnEntityInteract); }

bool VodirazeLogic::FindBuilding() {
  // The building is kept once found, so its event is subscribed to only once; until then each
  // check looks for it again.
  if (buildingEntity) return true;
  const Ref<Entity> entity = OwnCity().GetEntityByEntityId(kQuestBuilding, false);
  buildingEntity = dynamic_cast<BuildingEntity*>(entity.Get());
  if (!buildingEntity) return false;
  buildingEntity->OnBuildStepFinished.Add(this, &VodirazeLogic::OnBuildStepFinished);
  return true;
}

bool VodirazeLogic::NeedShowVodiraze() const {
  // Needs buildingEntity, which CheckShowDuzid makes sure of. Step 6 still allows the monster,
  // step 7 doesn't.
  return TheQuests().IsQuestActiveOrCanActivateQuestHolder(kQuest) &&
         buildingEntity->CurrentBuildStepNumber() < kStepThatBanishesIt;
}

void VodirazeLogic::CheckShowDuzid() {
  if (!FindBuilding()) return;
  showDuzid = NeedShowVodiraze();
  RndClicks();
}

void VodirazeLogic::RndClicks() {
  if (showDuzid) needBuildingClicks = RandomInt(MIN_BUILDING_CLICKS, MAX_BUILDING_CLICKS);
}

void VodirazeLogic::OnEntityInteract(Entity& entity, bool isBuildingMode) {
  if (isBuildingMode || !IsHomeShown()) return;
  if (!showDuzid) CheckShowDuzid();
  if (!showDuzid || duzid || TheMap().IsFriend) return;
  const auto* const building = entity.As<BuildingEntity>();
  if (building && !building->IsBuildingFinished()) return;
  // The knock is counted before the test, so a threshold of 5 is met by the fifth.
  if (++buildingClicks < needBuildingClicks) return;

  // If the entity has no usable door the result is empty, and as the count stays, the next knock
  // tries again.
  duzid = UnitFactory::TrySpawnGodizlla(entity);
  if (duzid) duzid->OnDestroyed.Add(this, &VodirazeLogic::OnDuzidDestroyed);
}

void VodirazeLogic::OnDuzidDestroyed() {
  duzid = nullptr;
  if (IsHomeShown()) CheckShowDuzid();
}

void VodirazeLogic::OnBuildStepFinished() {
  CheckShowDuzid();
  if (showDuzid) return;
  buildingEntity->OnBuildStepFinished.Remove(this, &VodirazeLogic::OnBuildStepFinished);
  StopShowDuzid();
}

void VodirazeLogic::StopShowDuzid() {
  showDuzid = false;
  const Ref<UnitBehaviourBase> monster = std::exchange(duzid, nullptr);
  if (!monster) return;
  // Removed before Despawn, since OnDuzidDestroyed would otherwise run CheckShowDuzid and could
  // set showDuzid again.
  monster->OnDestroyed.Remove(this, &VodirazeLogic::OnDuzidDestroyed);
  monster->Despawn();
}

}  // namespace Ostrel
