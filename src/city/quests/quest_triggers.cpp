/*
 * Starts quests, or lets holders wait, in answer to what happens in the city. CheckNewQuests()
 * walks the quest table: with an event it looks for rows that name this event, without one it asks
 * IsDue() about the past, the parents and the level. What passes goes to Offer(), which separates
 * holders from quests that start at once. Steps of buildings and locations take a shorter way
 * through SpecialEvent(). StartTracking() has to run once the entities exist, since it hooks up
 * the city's events and catches up on what is already due.
 */
#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/ground/locations_db.h"
#include "city/config/quests/quest_upgrades_db.h"
#include "city/config/quests/quests_db.h"
#include "city/economy/client_vars.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_buildings.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/collections/sequences.h"

// Which quests start, and when.
namespace Ostrel {

using namespace platform;

namespace {

// Whether what the row waits for has happened at some time before.
bool HasHappened(const QuestDescription& row) {
  // The 0 is never looked up: the cases that use an entity test EventId first, and a row without
  // one counts as not happened.
  const int entity = row.EventId.value_or(0);
  switch (row.EventType) {
    case QuestEventType::BuildingUnlock:
      return row.EventId && OwnCity().IsEntityUnlocked(entity, false);
    case QuestEventType::Built:
      return row.EventId && OwnCity().HaveEntity(entity, true, false, 1);
    case QuestEventType::HaveEntity:
      return row.EventId && OwnCity().HaveEntityIncludingItems(entity, false);
    case QuestEventType::TutorialEnd:
      return TheTutorials().IsFirstStartTutorialFinished();
    case QuestEventType::SocialWindowFirstOpen:
      return TheClientVars().GetBool("SOCIAL_WINDOW_FIRST_OPEN", false);
    // Other types leave nothing here that could be asked afterwards, so a check without an event
    // does not start them on these grounds.
    default:
      return false;
  }
}

}  // namespace

// --- At the start of a session

void QuestManager::StartTracking() {
  // Taken before the build steps add theirs. StartNewQuest() already calls Init() and
  // StartTracking() on new quests, and a later list would make the loop below do it a second time.
  const std::vector<Ptr<Quest>> restored = ActiveQuestsNow();
  StartBuildStepQuests();
  ListenToCity();
  for (const Ptr<Quest>& quest : restored) {
    quest->Init();
    quest->StartTracking();
  }
  // The list is taken afresh, because Init() may have finished some quests and the build steps may
  // have added others.
  for (const Ptr<Quest>& quest : ActiveQuestsNow()) {
    if (!IsHolderAheadOfItsUpgrade(*quest)) continue;
    // The drop comes first, so that its handler takes the id out of the active quests before it
    // joins the waiting holders.
    quest->Drop();
    SetCanActivateQuestHolder(quest->Id());
  }
  StartHoldersOfBuildings();
  CheckNewQuests();
}

// Empty if the current step has no quest or that quest is finished. An active or failed one is
// still returned, and callers sort it out with CanBeAdded().
std::optional<int> QuestManager::OpenStepQuest(const BuildingEntity& building) const {
  const std::optional<int> quest = QuestOfStep(building, building.CurrentBuildStepNumber());
  return quest && !IsQuestFinished(*quest) ? quest : std::nullopt;
}

void QuestManager::StartBuildStepQuests() {
  // Collected first and started afterwards, so that nothing a starting quest does to the city can
  // disturb the walk over Entities.
  std::vector<int> due;
  for (const auto& entity : OwnCity().Entities) {
    const auto* building = entity->As<BuildingEntity>();
    const std::optional<int> quest = building ? OpenStepQuest(*building) : std::nullopt;
    // While the building's holder still has to be started, its step quest stays back;
    // StartEntityQuestHolder() brings it along later.
    if (quest && OwnCity().IsSceneEntityUnlocked(*entity, false) && !NeedToStartQuestHolder(entity->Id()))
      due.push_back(*quest);
  }
  for (const int id : due) {
    const Ptr<QuestDescription> row = TheDataBase().QuestsDB->GetQuestDescription(id);
    // Two buildings of a kind can put the same id on the list. The first start makes the quest
    // active, and CanBeAdded() then refuses the second.
    if (row && row->EventType != QuestEventType::Promotion && CanBeAdded(id)) StartNewQuest(row);
  }
}

void QuestManager::ListenToCity() {
  using enum QuestEventType;
  const ProfileController& profile = TheProfile();
  TheTutorials().OnStartTutorFinished.Add(this, [this] { CheckNewQuests({{TutorialEnd}}); });
  profile.EventManager->OnBuildingFinished.Add(this, [this](BuildingEntity& building) {
    CheckNewQuests({{Built, building.Id()}});
    UpdateNeeds();
  });
  profile.EventManager->OnBuildingStepStarted.Add(this, [this](BuildingEntity& building) {
    StartEntityQuestHolder(building.Id());
    // Needed for the later steps, when the holder already runs and the call above returns early.
    // If that call has just started the step quest, CanBeAdded() stops a second start.
    CheckBuildingState(building);
  });
  profile.EventManager->OnSocialWindowFirstOpen.Add(this,
                                                    [this] { CheckNewQuests({{SocialWindowFirstOpen}}); });
  profile.Level->OnLevelChanged.Add(this, [this] { CheckNewQuests(); });
  OwnCity().OnEntityUnlocked.Add(this, [this](int entity) { CheckNewQuests({{BuildingUnlock, entity}}); });
  OwnCity().OnEntityAdd.Add(this, [this](Entity& entity) { CheckNewQuests({{HaveEntity, entity.Id()}}); });
  profile.Inventory->OnItemCountChanged.Add(this, [this](int itemId, int count) {
    const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
    // An item that stands for an entity counts as having the entity, matching
    // HaveEntityIncludingItems() in HasHappened(). A count of 0 triggers nothing.
    if (count > 0 && item && item->EntityId) CheckNewQuests({{HaveEntity, item->EntityId}});
  });
}

// The holder runs, but the upgrade that it is about was never begun: the player must be offered it again.
bool QuestManager::IsHolderAheadOfItsUpgrade(const Quest& quest) const {
  if (!quest.Description->IsQuestHolder || quest.State != QuestState::InProgress) return false;
  const ExerciseDescription& first = *quest.Description->Exercises.front();
  if (first.Type != ExerciseType::HaveBuilding) return false;
  const Ptr<EntityData> goal = TheDataBase().GetEntityData(first.ItemId);
  if (!goal || !goal->BuildingData || OwnCity().GetEntityByEntityId(goal->Id, true)) return false;
  const EntityBuildingData& upgrade = *goal->BuildingData;
  // Without the building to upgrade, or without steps to build, there is nothing to offer again.
  if (!upgrade.UpgradesFrom || !FindPlayersBuilding(*upgrade.UpgradesFrom) || !upgrade.BuildSteps)
    return false;
  const std::optional<int> step = upgrade.BuildSteps->front().QuestId;
  // A step quest that is active, finished or failed proves that the upgrade was begun. Say the
  // holder wants building 20, made from 10: if 10 stands, 20 does not, and the first step's quest
  // is in none of these states, the answer is true.
  return step && !IsQuestActive(*step) && !IsQuestFinished(*step) && !IsQuestFailed(*step);
}

void QuestManager::StartHoldersOfBuildings() {
  // A copy, because starting a holder removes it from questHoldersCanActivate. It is reversed, so
  // the latest comes first: 3, 5, 8 is handled as 8, 5, 3.
  const std::vector<int> waiting(questHoldersCanActivate.rbegin(), questHoldersCanActivate.rend());
  for (const int id : waiting) {
    const ExerciseDescription& first = *Row(id).Exercises.front();
    if (first.Type != ExerciseType::HaveBuilding) continue;
    const Ptr<BuildingEntity> building = FindPlayersBuilding(first.ItemId);
    // A building that is itself an upgrade starts its holder even while under construction; one
    // built from nothing has to be finished first.
    if (building && (building->Data->BuildingData->UpgradesFrom || building->IsBuildingFinished()))
      StartEntityQuestHolder(building->Id());
  }
}

// --- The check

void QuestManager::CheckNewQuests(const std::optional<QuestEvent>& event) {
  for (const auto& [id, row] : TheDataBase().QuestsDB->Quests) {
    if (!CanBeAdded(id)) continue;
    // With an event, type and id must match, and neither parents nor level are asked. Without one,
    // IsDue() decides.
    if (event ? *event == QuestEvent{row->EventType, row->EventId} : IsDue(*row)) Offer(row);
  }
}

bool QuestManager::IsDue(const QuestDescription& row) const {
  // These rows depend on parents and level alone. A promotion's row belongs to them just while its
  // id is on the enabled list.
  const bool waitsForNoEvent =
      row.IgnoreEvent || row.EventType == QuestEventType::None ||
      row.EventType == QuestEventType::OpenLocation ||
      (row.EventType == QuestEventType::Promotion && Vestra::Contains(promotionEnabledQuests, row.Id));
  if (!waitsForNoEvent) return HasHappened(row);
  return CheckParents(row) && TheProfile().Level->Value.Get() >= row.Level;
}

bool QuestManager::CheckParents(const QuestDescription& row) const {
  // A row without parents passes. A building's step also accepts a parent that is still running if
  // that parent is a holder, since the holder stays open while its steps are done.
  return std::ranges::all_of(row.Parents, [&](int parent) {
    const bool isStepOfIt =
        row.EventType == QuestEventType::Special && IsQuestActive(parent) && IsQuestHolder(parent);
    return isStepOfIt || IsQuestFinished(parent);
  });
}

void QuestManager::Offer(Ptr<QuestDescription> row) {
  if (row->IsQuestHolder) return SetCanActivateQuestHolder(row->Id);
  StartNewQuest(row);
}

// Skips the tests of event, parents and level; the caller vouches that the moment has come. A
// quest that is already known in some state is left alone.
void QuestManager::SpecialEvent(int id) {
  if (CanBeAdded(id)) Offer(Row(id));
}

void QuestManager::EnablePromotionQuests(const std::vector<int>& ids) {
  promotionEnabledQuests.insert(promotionEnabledQuests.end(), ids.begin(), ids.end());
  CheckNewQuests();
}

void QuestManager::DisablePromotionQuests(const std::vector<int>& ids) {
  for (const int id : ids) {
    // Removes a single entry. If two promotions enabled quest 7, one entry for it remains after
    // the first of them ends.
    if (const auto one = std::ranges::find(promotionEnabledQuests, id); one != promotionEnabledQuests.end())
      promotionEnabledQuests.erase(one);
    if (const Ptr<Quest> quest = FindActiveQuest(id)) quest->Drop();
    // The local pointer keeps the failed quest alive while its drop handler erases it from the
    // map.
    if (const Ptr<FailedQuest> failed = FindOrEmpty(FailedQuests, id)) failed->Drop();
  }
}

// --- Quest holders

int QuestManager::GetQuestholderId(int entityId) {
  return TheDataBase().QuestsDB->GetQuestHolderIdByEntityId(entityId).value_or(-1);
}

bool QuestManager::NeedToStartQuestHolder(int entityId) const {
  const std::optional<int> holder = TheDataBase().QuestsDB->GetQuestHolderIdByEntityId(entityId);
  // A holder that failed, or that is waiting for the player, still counts as one to start.
  return holder && !IsQuestActive(*holder) && !IsQuestFinished(*holder);
}

void QuestManager::SetCanActivateQuestHolder(int id) {
  // The id is listed once, however often the holder is offered; the request and the events go out
  // in either case.
  if (!CanActivateQuestHolder(id)) questHoldersCanActivate.push_back(id);
  BeginQuestHolder(id);
  OnQuestChanged(id);
  OnNewQuestHolder(id);
}

bool QuestManager::StartQuestHolder(Ptr<QuestDescription> row) {
  if (!row || IsQuestActive(row->Id) || IsQuestFinished(row->Id)) return false;
  // Nothing erased means that the holder never waited and the server has not been given it. That
  // is made up for here, because StartNewQuest() just reports a holder as in progress.
  if (std::erase(questHoldersCanActivate, row->Id) == 0) BeginQuestHolder(row->Id);
  FailedQuests.erase(row->Id);
  StartNewQuest(row);
  return true;
}

void QuestManager::StartEntityQuestHolder(int entityId) {
  if (!StartQuestHolder(TheDataBase().QuestsDB->GetQuestHolderDescriptionByEntityId(entityId))) return;
  if (const Ptr<BuildingEntity> building = FindPlayersBuilding(entityId)) CheckBuildingState(*building);
}

void QuestManager::StartLocationQuestHolder(const std::string& locationId) {
  // The first quest of the location follows only if the holder really started now, so a repeated
  // call does not offer it again.
  if (StartQuestHolder(TheDataBase().QuestsDB->GetQuestHolderDescriptionByLocation(locationId)))
    SpecialEvent(TheDataBase().GetLocationData(locationId)->Quests.at(0));
}

void QuestManager::CheckBuildingState(const BuildingEntity& building) {
  if (const std::optional<int> quest = OpenStepQuest(building)) SpecialEvent(*quest);
}

// --- Buildings that a quest turns into others

void QuestManager::CheckUpgradeByQuest(int id, UpgradeType type) {
  const auto& upgrades = TheDataBase().QuestUpgradesDB->UpgradesDataByQuest;
  const auto found = upgrades.find(id);
  if (found == upgrades.end() || found->second.UpgradeType != type) return;
  // One building of the kind is upgraded, picked by its place in the scene; if the city has none,
  // nothing happens.
  if (const Ptr<Entity> entity = OwnCity().GetEntityByEntityId(found->second.FromEntityId, false))
    OwnCity().UpgradeEntity(entity->SceneId);
}

// Only those that have not happened yet: else every start would upgrade one more building of the kind.
void QuestManager::CheckPotentialUpgrades() {
  for (const auto& [quest, upgrade] : TheDataBase().QuestUpgradesDB->UpgradesDataByQuest) {
    // Say quest 4 turns building 10 into 11. If it is finished and the city has no 11, a 10 is
    // upgraded now; with an 11 present it is passed over.
    if (IsQuestFinished(quest) && !OwnCity().GetEntityByEntityId(upgrade.ToEntityId, true))
      CheckUpgradeByQuest(quest, UpgradeType::end);
  }
}

}  // namespace Ostrel
