#include "city/quests/consumers_manager.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/craft_db.h"
#include "city/economy/entities/production_helper.h"
#include "city/economy/inventory.h"
#include "city/entities/entity.h"
#include "city/quests/exercises/economy_exercises.h"
#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;

namespace {

template <class Need, class Needs>
void Append(std::vector<Need>& all, const Needs& more) {
  all.insert(all.end(), more.begin(), more.end());
}

}  // namespace

bool NeededItem::IsFulfilledBy(const Entity& entity) const {
  if (!entity.Data->BuildingData) return false;
  for (const auto& [id, production] : entity.Data->BuildingData->Productions) {
    for (const Loot& drop : production->Outcoming)
      if (drop.Resource->ResourceType() == ItemResourceType(ItemId())) return true;
  }
  return std::ranges::any_of(TheDataBase().GetEntityCrafts(entity.Id()), [&](const auto& craft) {
    return craft->Production->ItemId == ItemId() && craft->IsAvailable();
  });
}

bool NeededProduction::IsFulfilledBy(const Entity& entity) const {
  const auto& building = entity.Data->BuildingData;
  return entity.Id() == EntityId && building && building->Productions.contains(ProductionId);
}

void Needs::Add(const std::vector<Ptr<Exercise>>& exercises, BaseNeeds quest) {
  for (int i = 0; i < std::ssize(exercises); ++i) {
    const Exercise& exercise = *exercises[i];
    quest.ExerciseIndex = i;
    quest.AnalyticsItemId = exercise.AnaliticsItemId();
    if (const Ptr<ItemResource> item = exercise.TryGetNeededItem()) Items.push_back({quest, item});
    const auto* production = dynamic_cast<const MakeProduction*>(&exercise);
    if (production && !production->IsComplete())
      Productions.push_back({quest, production->EntityId, production->ProductionId});
  }
}

void ConsumersManager::AddConsumers(const Consumers& added) {
  for (const Ref<IConsumer>& consumer : added) {
    if (Vestra::Contains(consumers, consumer)) continue;
    consumer->OnNeedsUpdated().Add(this, &ConsumersManager::UpdateNeeds);
    consumers.push_back(consumer);
  }
  UpdateNeeds();
}

void ConsumersManager::RemoveConsumers(const Consumers& removed) {
  for (const Ref<IConsumer>& consumer : removed)
    if (std::erase(consumers, consumer))
      consumer->OnNeedsUpdated().Remove(this, &ConsumersManager::UpdateNeeds);
  UpdateNeeds();
}

void ConsumersManager::UpdateNeeds() {
  neededItemResources = MergeNeeds(NeededItems());
  OnNeedsUpdated();
}

std::vector<Ptr<ItemResource>> MergeNeeds(const std::vector<NeededItem>& needs) {
  std::vector<Ptr<ItemResource>> items;
  for (const NeededItem& need : needs) items.push_back(need.ItemResource);
  return ItemResource::MergeResources(items);
}

std::vector<NeededItem> ConsumersManager::NeededItems() const {
  std::vector<NeededItem> all;
  for (const auto& consumer : consumers) Append(all, consumer->NeededItems());
  return all;
}

std::vector<NeededProduction> ConsumersManager::NeededProductions() const {
  std::vector<NeededProduction> all;
  for (const auto& consumer : consumers) Append(all, consumer->NeededProductions());
  return all;
}

std::vector<NeededItem> ConsumersManager::GetNeededItems(int itemId) const {
  std::vector<NeededItem> needs = NeededItems();
  std::erase_if(needs, [&](const NeededItem& need) { return need.ItemId() != itemId; });
  return needs;
}

std::vector<NeededProduction> ConsumersManager::GetNeededProductions(int entityId, int productionId) const {
  std::vector<NeededProduction> needs = NeededProductions();
  std::erase_if(needs, [&](const NeededProduction& need) {
    return need.EntityId != entityId || need.ProductionId != productionId;
  });
  return needs;
}

int ConsumersManager::GetNeededItemCount(int itemId) const {
  for (const Ptr<ItemResource>& item : neededItemResources)
    if (item->ItemId == itemId) return item->Count() - TheInventory().GetItemCount(itemId);
  return 0;
}

std::vector<BaseNeeds> ConsumersManager::NeedsWaitingForItem(int itemId) const {
  std::vector<BaseNeeds> needs;
  if (IsWaitingForItem(itemId)) Append(needs, GetNeededItems(itemId));
  return needs;
}

std::vector<BaseNeeds> ConsumersManager::NeedsFulfilledBy(const Entity& entity,
                                                          bool currentProductionOnly) const {
  if (!entity.Data->BuildingData) return {};
  if (currentProductionOnly) return NeedsOfCurrentProduction(entity);
  std::vector<BaseNeeds> needs;
  for (const NeededItem& need : NeededItems())
    if (IsWaitingForItem(need.ItemId()) && need.IsFulfilledBy(entity)) needs.push_back(need);
  for (const NeededProduction& need : NeededProductions())
    if (need.IsFulfilledBy(entity)) needs.push_back(need);
  return needs;
}

std::vector<BaseNeeds> ConsumersManager::NeedsOfCurrentProduction(const Entity& entity) const {
  const auto current = ProductionHelper::GetCurrentLoot(entity);
  if (!current) return {};
  std::vector<BaseNeeds> needs;
  for (const Loot& drop : current->Loot)
    if (drop.Resource->Type == AwardType::item)
      Append(needs, NeedsWaitingForItem(*drop.Resource->ResourceType().Id));
  if (current->Production) Append(needs, GetNeededProductions(entity.Id(), current->Production->Id));
  return needs;
}

}  // namespace Ostrel
