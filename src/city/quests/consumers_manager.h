#pragma once

#include <vector>

#include "city/config/resource.h"
#include "core/constants/city_game.h"
#include "platform/stream/event.h"

namespace Ostrel {

class Entity;
class Exercise;

// The task that something is needed for.
struct BaseNeeds {
  Ostrel::QuestType QuestType = Ostrel::QuestType::Default;
  int QuestId = 0, PromotionId = 0, ExerciseIndex = 0;
  int AnalyticsItemId = 0;  // the item, or the production
};

struct NeededItem : BaseNeeds {
  platform::Ptr<Ostrel::ItemResource> ItemResource;

  int ItemId() const { return ItemResource->ItemId; }
  bool IsFulfilledBy(const Entity& entity) const;
};

// Each item once, with the sum of its counts.
std::vector<platform::Ptr<ItemResource>> MergeNeeds(const std::vector<NeededItem>& needs);

struct NeededProduction : BaseNeeds {
  int EntityId = 0, ProductionId = 0;

  bool IsFulfilledBy(const Entity& entity) const;
};

// All that some quests are waiting for.
struct Needs {
  std::vector<NeededItem> Items;
  std::vector<NeededProduction> Productions;

  void Add(const std::vector<platform::Ptr<Exercise>>& exercises, BaseNeeds quest);
};

// Has tasks that wait for items or productions.
struct IConsumer {
  virtual platform::Event<>& OnNeedsUpdated() = 0;
  virtual const std::vector<NeededItem>& NeededItems() const = 0;
  virtual const std::vector<NeededProduction>& NeededProductions() const = 0;

 protected:
  ~IConsumer() = default;
};

// What all quests of all kinds together are waiting for.
class ConsumersManager final : public platform::Counted {
 public:
  using Consumers = std::vector<platform::Ref<IConsumer>>;

  platform::Event<> OnNeedsUpdated;

  void AddConsumers(const Consumers& added);
  void RemoveConsumers(const Consumers& removed);
  void UpdateNeeds();

  std::vector<NeededItem> NeededItems() const;
  std::vector<NeededProduction> NeededProductions() const;
  std::vector<NeededItem> GetNeededItems(int itemId) const;
  std::vector<NeededProduction> GetNeededProductions(int entityId, int productionId) const;

  int GetNeededItemCount(int itemId) const;  // beyond what the player has; it may be negative
  bool IsWaitingForItem(int itemId) const { return GetNeededItemCount(itemId) > 0; }
  std::vector<BaseNeeds> NeedsWaitingForItem(int itemId) const;  // none when he has enough

  // Those that a building can serve: by anything that it makes, or by what it is making now.
  std::vector<BaseNeeds> NeedsFulfilledBy(const Entity& entity, bool currentProductionOnly) const;
  bool IsAnyNeedsFulfilledBy(const Entity& entity, bool currentProductionOnly) const {
    return !NeedsFulfilledBy(entity, currentProductionOnly).empty();
  }

 private:
  std::vector<BaseNeeds> NeedsOfCurrentProduction(const Entity& entity) const;

  Consumers consumers;
  std::vector<platform::Ptr<ItemResource>> neededItemResources;  // each item once
};

}  // namespace Ostrel
