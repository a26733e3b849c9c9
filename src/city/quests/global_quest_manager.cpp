#include "city/quests/global_quest_manager.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization.h"
#include "city/config/quests/quests_db.h"
#include "city/config/quests/regular_rnd_quests_db.h"
#include "city/economy/client_vars.h"
#include "city/entities/buildings/building_entity.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/quest_chain_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/exercises/city_exercises.h"
#include "city/quests/quest_buildings.h"
#include "city/quests/quest_manager.h"
#include "city/quests/quest_utils.h"
#include "city/quests/regular/regular_quest_manager.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "platform/draw/text/arabic.h"
#include "telemetry/city/analytics.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view QUESTS_KEY = "QUESTS_ORDER", CURRENT_QUESTS_KEY = "CURRENT_QUESTS",
                           ENTITY_VIEWED_PREFIX = "ENTITY_VIEWED_";

std::string ViewedKey(int entityId) { return Format("{}{}", ENTITY_VIEWED_PREFIX, entityId); }

bool IsListBeingLookedAt() { return TheWindows().IsWindowOpen(QuestsWindow::PREFAB_PATH); }

// What a citizen says about the quest that he brings; null for other quests.
const ConfigsLib::Character::Message* MessageOf(const Ptr<QuestDescription>& quest) {
  const auto* regular = dynamic_cast<const RegularRNDQuestDescription*>(quest.Get());
  if (!regular) return nullptr;
  const auto& characters = TheDataBase().RegularRNDQuestsDB->Characters;
  return &FindOrEmpty(characters, regular->Personage).Messages.at(regular->MessageId);
}

Ptr<LocationData> LocationOpenedBy(const QuestDescription& quest) {
  return TheDataBase().GetLocationData(IntToLocationId(quest.EventId.value()));
}

GlobalQuestManager::Progress StepOf(const BuildingEntity& building) {
  return {std::min(building.CurrentBuildStepNumber() + 1, building.BuildStepsCount()),
          building.BuildStepsCount()};
}

bool HasTaskHere(const Ptr<Quest>& quest) {
  const std::string& here = TheMap().CurrentLocation->Id;
  return quest && std::ranges::any_of(quest->Exercises, [&](const Ptr<Exercise>& task) {
           if (task->Description->LocationId == here) return true;
           if (task->Description->Type != ExerciseType::RemoveSpecificObstacle) return false;
           const Ptr<Entity> obstacle = RemoveSpecificObstacle::GetEntity(task->Description->ItemId);
           return obstacle && obstacle->Location == here;
         });
}

std::string WithProgress(const std::string& name, GlobalQuestManager::Progress progress) {
  return InReadingOrder({name, Format(" ({}/{})", progress.Done, progress.Total)});
}

}  // namespace

QuestInfo::QuestInfo(int id, Ptr<QuestDescription> description) : Id(id) {
  if (!description) return;
  IsWithTimer = description->Time.has_value();
  IsQuestWindowHidden = description->IsQuestWindowHidden;
  QuestGroupType = description->QuestGroupType;
}

void GlobalQuestManager::Init() {
  QuestManager& main = TheQuests();
  const auto list = [&](int id) {
    if (!IsHidden(id)) quests.push_back(MakeInfo(id));
  };
  for (const auto& [id, quest] : main.ActiveQuests) {
    if (quest->Description->IsQuestHolder) continue;
    list(id);
    SubscribeToQuest(id);
  }
  for (const auto& [id, quest] : TheRegularQuests().ActiveQuests) {
    list(id);
    SubscribeToQuest(id);
  }
  for (const auto& [id, failed] : main.FailedQuests) list(id);
  for (const int id : main.QuestHolders()) list(id);
  // He may have left before he could build what the quest is for, perhaps in another place.
  for (const int id : main.FinishedQuests) {
    const Ptr<QuestDescription> row = GetQuestDescription(id);
    const Ptr<BuildingEntity> building = row && !IsHidden(id) ? BuildingWaitingFor(*row) : nullptr;
    if (!building || !main.IsQuestActive(QuestManager::GetQuestholderId(building->Id()))) continue;
    quests.push_back(MakeInfo(id));
    quests.back()->IsPending = true;
  }

  Load();
  SaveOrder();
  SaveCurrent();

  main.OnQuestFailed.Add(this, &GlobalQuestManager::Event);
  main.OnQuestDroped.Add(this, &GlobalQuestManager::RemoveQuest);
  main.OnQuestStarted.Add(this, &GlobalQuestManager::OnQuestStarted);
  main.OnQuestRestarted.Add(this, &GlobalQuestManager::SubscribeToQuest);
  main.OnQuestFinished.Add(this, &GlobalQuestManager::OnQuestFinished);
  main.OnNewQuestHolder.Add(this, &GlobalQuestManager::AddQuest);
  TheRegularQuests().OnQuestStarted.Add(this, &GlobalQuestManager::OnQuestStarted);
  TheRegularQuests().OnQuestFinished.Add(this, &GlobalQuestManager::OnQuestFinished);
  TheRegularQuests().OnQuestFailed.Add(this, [this](int id) {
    Event(id);
    RemoveQuest(id);
    OnRegularRndQuestFailed(id);
  });
  TheEvents().OnStartBuildNextStep.Add(this, &GlobalQuestManager::OnStartBuildNextStep);
}

// --- Looking things up

Ptr<QuestInfo> GlobalQuestManager::Find(int id) const {
  const auto found = std::ranges::find_if(quests, [&](const auto& entry) { return entry->Id == id; });
  return found == quests.end() ? nullptr : *found;
}

Ptr<QuestInfo> GlobalQuestManager::MakeInfo(int id) const {
  return New<QuestInfo>(id, GetQuestDescription(id));
}

bool GlobalQuestManager::IsHidden(int id) const {
  const Ptr<QuestDescription> row = GetQuestDescription(id);
  return row && row->IsQuestWindowHidden;
}

Ptr<QuestDescription> GlobalQuestManager::GetQuestDescription(int questId) const {
  if (const auto regular = TheRegularQuests().GetQuestDescription(questId)) return regular;
  return TheDataBase().QuestsDB->GetQuestDescription(questId);
}
Ptr<Quest> GlobalQuestManager::GetQuestFromManager(int questId) const {
  const Ptr<Quest> main = TheQuests().FindActiveQuest(questId);
  return main ? main : TheRegularQuests().FindActiveQuest(questId);
}

int GlobalQuestManager::UnviewedQuestCount() const {
  return static_cast<int>(std::ranges::count_if(quests, [](const auto& entry) { return !entry->Viewed; }));
}

Ptr<QuestInfo> GlobalQuestManager::GetCurrentMainQuest() const {
  const auto found = std::ranges::find_if(quests, [](const auto& entry) { return entry->IsMain(); });
  return found == quests.end() ? nullptr : *found;
}

bool GlobalQuestManager::IsQuestPending(int id) const {
  const Ptr<QuestInfo> entry = Find(id);
  return entry && entry->IsPending;
}

int GlobalQuestManager::CanRemoveCount(std::string_view group) const {
  int count = 0;
  for (const auto& entry : quests) {
    const Ptr<Quest> quest = GetQuestFromManager(entry->Id);
    if (!quest || entry->QuestGroupType != group) continue;
    for (const auto& exercise : quest->Exercises) count += exercise->CanRemove() && !exercise->IsFinished();
  }
  return count;
}

GlobalQuestManager::Entries GlobalQuestManager::GetCurrentExpeditionQuests() const {
  const auto chain = ThePromotions().GetActivePromotionInCurrentLocation<QuestChainPromotion>();
  Entries entries = quests;
  std::erase_if(entries, [&](const Ptr<QuestInfo>& entry) {
    return !(chain && chain->ContainsQuest(entry->Id)) && !HasTaskHere(GetQuestFromManager(entry->Id));
  });
  return entries;
}

bool GlobalQuestManager::SheckIsExpeditionAndNonExpeditionQuest(int questId) const {
  return TheMap().IsExpedition() && !Vestra::Contains(GetCurrentExpeditionQuests(), Find(questId));
}

// --- Texts

std::string GlobalQuestManager::GetDialogTag(int id) const {
  const auto* message = MessageOf(GetQuestDescription(id));
  return message ? message->Start : QuestUtils::GetDialogTag(id);
}

std::string GlobalQuestManager::GetCompleteTag(int id) const {
  const auto* message = MessageOf(GetQuestDescription(id));
  return message ? message->Finish : QuestUtils::GetCompleteTag(id);
}

std::string GlobalQuestManager::GetQuestName(int id) const {
  const Ptr<QuestDescription> row = GetQuestDescription(id);
  if (const auto* message = MessageOf(row)) return Localization::Loc(message->Header);
  if (row && row->EventType == QuestEventType::OpenLocation)
    return WithProgress(Localization::Loc(LocationOpenedBy(*row)->LocKeyName), GetQuestProgress(id));
  if (row && row->EventType == QuestEventType::Special) return GetBuildingQuestName(row->EventId.value());
  return Localization::Loc(QuestUtils::GetNameTag(id));
}

std::string GlobalQuestManager::GetBuildingQuestName(int entityId) {
  const std::string name = Localization::Loc(Localization::GetEntityNameTag(entityId));
  const Ptr<BuildingEntity> building = FindPlayersBuilding(entityId);
  return building ? WithProgress(name, StepOf(*building)) : name;
}

GlobalQuestManager::Progress GlobalQuestManager::GetQuestProgress(int id) const {
  const Ptr<QuestDescription> row = GetQuestDescription(id);
  if (!row) return {};
  if (const Ptr<BuildingEntity> building = BuildingOfQuest(*row)) return StepOf(*building);
  if (row->EventType != QuestEventType::OpenLocation) return {};
  const std::vector<int>& chain = LocationOpenedBy(*row)->Quests;
  const auto place = std::ranges::find(chain, id);
  return {place == chain.end() ? 0 : static_cast<int>(place - chain.begin()) + 1,
          static_cast<int>(chain.size())};
}

// --- What the player has chosen and seen

void GlobalQuestManager::UpdateCurrent(int id) {
  const Ptr<QuestInfo> entry = Find(id);
  if (!entry) Vestra::Report::Error(Format("GlobalQuestManager: UpdateCurrent: quest {} not exist", id));
  UpdateCurrent(entry);
}

void GlobalQuestManager::UpdateCurrent(Ptr<QuestInfo> quest) {
  CurrentQuest = std::move(quest);
  OnCurrentQuestChanged();
  SaveCurrent();
}

void GlobalQuestManager::UpdateCurrentEntity(Ptr<EntityData> entity) {
  CurrentEntity = entity;
  OnCurrentEntityChanged();
  if (entity && !GetEntityHasViewed(entity->Id)) TheClientVars().SaveVar(ViewedKey(entity->Id), true);
}

bool GlobalQuestManager::GetEntityHasViewed(int entityId) const {
  return TheClientVars().GetBool(ViewedKey(entityId), false);
}

// One that only waits to be handed in keeps its mark. Another goes behind the unseen ones that follow it.
void GlobalQuestManager::QuestViewed(int id) {
  const Ptr<Quest> quest = TheQuests().FindActiveQuest(id);
  const Ptr<QuestInfo> entry = Find(id);
  if (!entry || (quest && quest->IsPreFinished())) return;
  entry->Viewed = true;
  const auto place = std::ranges::find(quests, entry);
  std::rotate(place, place + 1,
              std::find_if(place + 1, quests.end(), [](const auto& next) { return next->Viewed; }));
  SaveOrder();
  OnQuestViewed(id);
  OnUnviewedCountChanged(UnviewedQuestCount());
}

// --- What the quests do

void GlobalQuestManager::AddQuest(int id) {
  if (IsHidden(id)) return;
  if (!Find(id)) quests.insert(quests.begin(), MakeInfo(id));
  OnNewQuest(id);
  Event(id);
}

void GlobalQuestManager::RemoveQuest(int id) {
  const Ptr<QuestInfo> entry = Find(id);
  if (!entry) return;
  const auto next = quests.erase(std::ranges::find(quests, entry));
  const Ptr<QuestInfo> neighbour = next != quests.end() ? *next : quests.empty() ? nullptr : quests.back();
  SaveOrder();
  if (CurrentQuest == entry) UpdateCurrent(neighbour);
  if (!entry->Viewed) OnUnviewedCountChanged(UnviewedQuestCount());
  OnRemoveQuest(id);
  if (quests.empty()) Analytics::Instance->TrackNoQuestsLeft(id);
}

// Draws the player's eye to a quest. The list keeps its order while he looks at it.
void GlobalQuestManager::Event(int id) {
  const Ptr<QuestInfo> entry = Find(id);
  const bool isLookedAt = IsListBeingLookedAt();
  if (!entry || (isLookedAt && entry == CurrentQuest)) return;
  entry->Viewed = false;
  OnQuestEvent(id);
  OnUnviewedCountChanged(UnviewedQuestCount());
  const bool comesFirst = !isLookedAt && std::erase(quests, entry) > 0;
  if (comesFirst) quests.insert(quests.begin(), entry);
  SaveOrder();
  if (comesFirst && entry != CurrentQuest) UpdateCurrent(entry);
}

void GlobalQuestManager::Progressed(int id) {
  Event(id);
  if (!IsListBeingLookedAt()) OnQuestProgress(id);
}

void GlobalQuestManager::SubscribeToQuest(int id) {
  const Ref<Quest> quest = GetQuestFromManager(id);
  if (!quest || IsHidden(id)) return;
  for (const auto& exercise : quest->Exercises) {
    exercise->OnChanged.Add(this, [this, quest](bool finished) {
      if (finished && quest && quest->State != QuestState::Finished) Progressed(quest->Id());
    });
    exercise->OnCanRemove.Add(this, [this, id](bool canRemove) {
      if (canRemove) Progressed(id);
    });
  }
}

// A holder that has begun makes way for its steps.
void GlobalQuestManager::OnQuestStarted(int id) {
  if (GetQuestDescription(id)->IsQuestHolder) return RemoveQuest(id);
  AddQuest(id);
  SubscribeToQuest(id);
}

// The step of a building that it was for is still to be taken, perhaps in another place or another session.
void GlobalQuestManager::OnQuestFinished(int id) {
  const QuestDescription& row = *GetQuestDescription(id);
  if (row.IsQuestWindowHidden) return;
  if (BuildingWaitingFor(row)) {
    if (const Ptr<QuestInfo> entry = Find(id)) entry->IsPending = true;
    SaveOrder();
    return;
  }
  if (row.IsQuestHolder) return;
  RemoveQuest(id);
  OnQuestFinishedEvent(id);
}

void GlobalQuestManager::OnStartBuildNextStep(BuildingEntity& building, int previousStep) {
  const std::optional<int> quest = QuestOfStep(building, previousStep);
  if (quest && IsQuestPending(*quest)) RemoveQuest(*quest);
}

// --- What outlasts the session

// Unseen ones come first and seen ones last, each in their old order; new ones stand between them.
void GlobalQuestManager::Load() {
  const std::optional<JsonArray> order = TheClientVars().GetArray(QUESTS_KEY);
  Entries unseen, seen;
  for (const JsonValue& value : order.value_or(JsonArray())) {
    const JsonObject saved = value.AsObject();
    const Ptr<QuestInfo> entry = Find(saved.GetInt("id", 0));
    if (!entry) continue;
    std::erase(quests, entry);
    entry->Viewed = saved.GetBool("viewed", false);
    (entry->Viewed ? seen : unseen).push_back(entry);
  }
  quests.insert(quests.begin(), unseen.begin(), unseen.end());
  quests.insert(quests.end(), seen.begin(), seen.end());

  const std::optional<JsonObject> current = TheClientVars().GetObject(CURRENT_QUESTS_KEY);
  if (current && UnviewedQuestCount() == 0) CurrentQuest = Find(current->GetInt("id", 0));
  if (!CurrentQuest && !quests.empty()) CurrentQuest = quests.front();
}

void GlobalQuestManager::SaveOrder() const {
  const JsonArray order;
  for (const auto& entry : quests) order.Add(entry->Serialize());
  TheClientVars().SaveVar(QUESTS_KEY, order);
}

void GlobalQuestManager::SaveCurrent() const {
  if (CurrentQuest) TheClientVars().SaveVar(CURRENT_QUESTS_KEY, CurrentQuest->Serialize());
}

GlobalQuestManager& TheGlobalQuests() { return *ProfileController::Instance->GlobalQuestManager; }

}  // namespace Ostrel
