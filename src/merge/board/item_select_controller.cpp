#include "merge/board/item_select_controller.h"

#include "merge/board/item_registry.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "platform/stream/broker.h"

namespace Vestra {

using namespace platform;

ItemSelectController::ItemSelectController() {
  Merge(Receive<ItemRemove>().Signal(), Receive<ItemStored>().Signal()).Subscribe(this, [this] {
    const Ref<ItemContent> item = _select.Get();
    const Ref<MergeBoardContent> board = boards_->Content();
    if (item && board && (item->ItemLocal->Stored || !board->ItemContentManager->Contains(*item))) Clear();
  });
  Receive<BoardChanged>().Subscribe(this, &ItemSelectController::Clear);
}

ItemChestController::ItemChestController() {
  Receive<ClearMissionGame>().Subscribe(this, &ItemChestController::Clear);
}

void ItemChestController::SetOpeningChest(ItemChest& chest) { _openingChest.Set(chest); }

void ItemChestController::ClearIf(const ItemChest& chest) {
  if (_openingChest.Get().Get() == &chest) Clear();
}

}  // namespace Vestra
