#pragma once

#include <set>

#include "city/quests/consumers_manager.h"
#include "city/quests/quest.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// Owns running quests, and knows what they need.
class BaseQuestManager : public platform::Counted, public IConsumer {
 public:
  using ItemResources = std::vector<platform::Ptr<ItemResource>>;

  platform::OrderedMap<int, platform::Ptr<Quest>> ActiveQuests;
  platform::Ptr<Quest> FindActiveQuest(int id) const;  // empty when it is not running

  platform::Event<>& OnNeedsUpdated() final { return onNeedsUpdated_; }
  const std::vector<NeededItem>& NeededItems() const final { return needs_.Items; }
  const std::vector<NeededProduction>& NeededProductions() const final { return needs_.Productions; }
  ItemResources GetNeededItemResources() const { return MergeNeeds(needs_.Items); }
  std::set<int> GetNeededItemsIds(bool (*passes)(int itemId) = nullptr) const;

  virtual Ostrel::QuestType QuestType() const = 0;
  virtual void UpdateNeeds() = 0;

 protected:
  ItemResources UpdateNeedsInternal();  // gives what was needed before
  void SendSaveNeedItems(const ItemResources& before) const;
  // For walks that start or end quests.
  std::vector<platform::Ptr<Quest>> ActiveQuestsNow() const;

 private:
  platform::Event<> onNeedsUpdated_;
  Needs needs_;
};

}  // namespace Ostrel
