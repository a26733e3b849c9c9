#include "merge/board/item_collection_controller.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/document/visits_local.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

namespace {

// As the save has them.
constexpr int discovered = 0, rewarded = 1, seenOnly = 2;
constexpr int unseenLook = 0, seenLook = 1, chosenLook = 2;

std::optional<int> MarkOf(const platform::OrderedMap<ItemType, int>& marks, ItemType type) {
  const auto mark = marks.find(type);
  return mark == marks.end() ? std::nullopt : std::optional(mark->second);
}

}  // namespace

bool ItemCollectionController::HasCollection(ItemType type) const {
  return MarkOf(userData_->CollectionItems, type).value_or(seenOnly) != seenOnly;
}
bool ItemCollectionController::HasCollectionQuest(ItemType type) const {
  return MarkOf(userData_->CollectionItems, type) == seenOnly;
}
bool ItemCollectionController::HasCollectionReward(ItemType type) const {
  return MarkOf(userData_->CollectionItems, type) == rewarded;
}

void ItemCollectionController::AddCollection(ItemType type) {
  if (!HasCollection(type)) userData_->CollectionItems[type] = discovered;
  AddFortressCollection(type);
  if (const auto season = PeriodicalEventController::Instance) season->AddPeriodicalEventCollection(type);
}

void ItemCollectionController::AddCollectionQuest(ItemType type) {
  if (!HasCollection(type)) userData_->CollectionItems[type] = seenOnly;
}

void ItemCollectionController::AddCollectionReward(ItemType type) {
  userData_->CollectionItems[type] = rewarded;
  userData_->Visits->NoteDeed();
}

void ItemCollectionController::AddFortressCollection(ItemType type) {
  EventDataLocal& event = *userData_->EventDataLocal;
  if (DataItem::GetCategory(type) != ItemCategory::baolei_zhenxiang ||
      !event.CheckEventKey(LocalEvent::Fortress))
    return;
  if (event.IsProgress() && !event.ContainsCustomKey(platform::NameOf(type)))
    event.TryAddCustomKey(platform::ToText(type), 0);
}

bool ItemCollectionController::CheckPerfectCollection(ItemCategory category) const {
  return std::ranges::all_of(DataItem::GetItemTypes(category),
                             [this](ItemType type) { return HasCollection(type); });
}

bool ItemCollectionController::HasCollectionReward(ItemCategory category) const {
  return Contains(userData_->CollectionCategories, category);
}
void ItemCollectionController::AddCollectionReward(ItemCategory category) {
  AddIfNotContained(userData_->CollectionCategories, category);
}

bool ItemCollectionController::IsNewChangeable(ItemType type) const {
  return HasCollection(type) && MarkOf(userData_->ChangeableItems, type).value_or(unseenLook) == unseenLook;
}

bool ItemCollectionController::IsEverChosenChangeable(ItemType type) const {
  return HasCollection(type) && MarkOf(userData_->ChangeableItems, type) == chosenLook;
}

void ItemCollectionController::SetChangeable(ItemType type) {
  int& mark = userData_->ChangeableItems[type];
  mark = std::max(mark, seenLook);
}

void ItemCollectionController::ChooseChangeable(ItemType type) {
  userData_->ChangeableItems[type] = chosenLook;
}

}  // namespace Vestra
