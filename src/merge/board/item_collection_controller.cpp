#include "merge/board/item_collection_controller.h"

#include "savedata/document/user_data.h"

namespace Vestra {

namespace {

constexpr int seenOnly = 2;  // as the save has it; lower states are items that the player has had

}  // namespace

bool ItemCollectionController::HasCollection(ItemType type) const {
  const auto& items = userData_->CollectionItems;
  const auto state = items.find(type);
  return state != items.end() && state->second != seenOnly;
}

bool ItemCollectionController::HasCollectionQuest(ItemType type) const {
  const auto& items = userData_->CollectionItems;
  const auto state = items.find(type);
  return state != items.end() && state->second == seenOnly;
}

}  // namespace Vestra
