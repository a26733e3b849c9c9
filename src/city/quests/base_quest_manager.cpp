/*
 * Keeps the sum of what the running quests need. UpdateNeedsInternal rebuilds it from
 * ActiveQuests, tells the listeners and gives back the former needs, which SendSaveNeedItems
 * compares with the present ones to decide whether the server must hear.
 */
#include "city/quests/base_quest_manager.h"

#include <algorithm>

#include "city/config/table.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"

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
  // A null filter lets every item pass.
  for (const NeededItem& need : needs_.Items)
    if (!passes || passes(need.ItemId())) ids.insert(need.ItemId());
  return ids;
}

BaseQuestManager::ItemResources BaseQuestManager::UpdateNeedsInternal() {
  // Taken before the reset below, which would leave nothing to compare with.
  ItemResources before = GetNeededItemResources();
  needs_ = {};
  for (const auto& [id, quest] : ActiveQuests) {
    needs_.Add(quest->Exercises, {.QuestType = QuestType(),
                                  .QuestId = quest->Description->StatisticId(),
                                  .PromotionId = quest->PromotionId});
  }
  onNeedsUpdated_();
  return before;
}

void BaseQuestManager::SendSaveNeedItems(const ItemResources& before) const {
  const ItemResources now = GetNeededItemResources();
  // Order does not count: A, B before and B, A now send nothing.
  if (std::ranges::is_permutation(before, now, ItemResource::EqualityComparer())) return;
  CityServer().SaveNeedItems(now);
}

}  // namespace Ostrel
