#include "city/quests/base_quest_manager.h"

#include <algorithm>

#include "city/config/table.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/quests/exercises/economy_exercises.h"

namespace Ostrel {

using namespace platform;

Ptr<Quest> BaseQuestManager::FindActiveQuest(int id) const { return FindOrEmpty(ActiveQuests, id); }

std::vector<Ptr<Quest>> BaseQuestManager::ActiveQuestsNow() const {
  std::vector<Ptr<Quest>> quests;
  for (const auto& [id, quest] : ActiveQuests) quests.push_back(quest);
  return quests;
}

std::set<int> BaseQuestManager::GetNeededItemsIds(bool (*passes)(int itemId)) const {
  std::set<int> ids;
  for (const NeededItem& need : neededItems)
    if (!passes || passes(need.ItemId())) ids.insert(need.ItemId());
  return ids;
}

BaseQuestManager::ItemResources BaseQuestManager::UpdateNeedsInternal() {
  ItemResources before = GetNeededItemResources();
  neededItems.clear();
  neededProductions.clear();
  for (const auto& [id, quest] : ActiveQuests)
    for (int i = 0; i < std::ssize(quest->Exercises); ++i) AddNeedsOf(*quest, i);
  onNeedsUpdated_();
  return before;
}

void BaseQuestManager::AddNeedsOf(const Quest& quest, int index) {
  const Exercise& exercise = *quest.Exercises[index];
  const BaseNeeds task{.QuestType = QuestType(),
                       .QuestId = quest.Description->StatisticId(),
                       .PromotionId = quest.PromotionId,
                       .ExerciseIndex = index,
                       .AnalyticsItemId = exercise.AnaliticsItemId()};
  if (const Ptr<ItemResource> item = exercise.TryGetNeededItem()) neededItems.push_back({task, item});
  const auto* production = dynamic_cast<const MakeProduction*>(&exercise);
  if (production && !production->IsComplete())
    neededProductions.push_back({task, production->EntityId, production->ProductionId});
}

void BaseQuestManager::SendSaveNeedItems(const ItemResources& before) const {
  const ItemResources now = GetNeededItemResources();
  if (std::ranges::is_permutation(before, now, ItemResource::EqualityComparer())) return;
  NetworkController::Instance->Request->SaveNeedItems(now);
}

}  // namespace Ostrel
