#include "merge/board/item_inventory_controller.h"

#include "core/widgets/bubbleup_notice.h"
#include "merge/board/board_cells.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/economy/fund_controller.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/quest_tables.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/board_events.h"

namespace Vestra {

using namespace platform;

const ReactiveList<Ptr<MergeItemLocal>>& ItemInventoryController::Inventory() const {
  return userData_->Inventory;
}

Stream<bool> ItemInventoryController::EnableInventory() const {
  return CombineLatest(
      [](int level, const Ref<MergeBoardContent>& board) {
        return level > 0 && board && board->BoardIdent() == MergeBoardIdent::Main;
      },
      userData_->Level.Values(), boards_->BoardContainer().Values());
}

// --- Places

const Property<int>& ItemInventoryController::Amount() const { return userData_->InventoryAmount; }

int ItemInventoryController::TotalAmount() const {
  return Amount().Get() + userData_->InventoryAmountStarterPack.Get() +
         userData_->InventoryAmountPeriodicalEvent.Get();
}

Stream<int> ItemInventoryController::ObservableTotalAmount() const {
  return CombineLatest([](int bought, int ofPack, int ofPass) { return bought + ofPack + ofPass; },
                       Amount().Values(), userData_->InventoryAmountStarterPack.Values(),
                       userData_->InventoryAmountPeriodicalEvent.Values());
}

bool ItemInventoryController::PossibleExpansion() const {
  return static_cast<bool>(InventoryData::GetData(Amount().Get() + 1));
}
int ItemInventoryController::ExpansionGold() const {
  return PossibleExpansion() ? InventoryData::GetData(Amount().Get() + 1)->Gold : 0;
}

bool ItemInventoryController::TryExpansion() {
  const bool isForSale = PossibleExpand() && PossibleExpansion();
  if (!isForSale || !funds_->UseGold(ExpansionGold(), FundController::CoinSpent::Inventory)) return false;
  userData_->InventoryAmount.Set(Amount().Get() + 1);
  AnalyticsController::LogDBEvent(AnalyticsController::AppEventType::buy_inventory);
  return true;
}

// --- In and out

bool ItemInventoryController::PossiblePush() const {
  return static_cast<int>(Inventory().Size()) < TotalAmount();
}

bool ItemInventoryController::CheakToPush(const ItemContent& itemContent) const {
  return PossiblePush() && itemContent.InventoryCanBeAdded();
}

void ItemInventoryController::Push(ItemContent& item, std::optional<int> pushIndex) {
  MergeItemLocal& record = *item.ItemLocal;
  if (Inventory().Contains(record)) return;
  record.Stored = true;
  boards_->Content()->ItemContentManager->RemoveBoardCoord(record);
  item.Facade()->EnterBag(pushIndex);
  userData_->Inventory.Add(record);
  Publish(ItemStored{true});
  AnalyticsController::LogEvent_OBJ_INVENTORY(MergeBoardController::Current(), record.ItemType, true);
}

bool ItemInventoryController::Pop(MergeItemLocal& item, bool isDrop) {
  if (!Inventory().Contains(item)) return false;
  const MergeBoardContent& board = *boards_->Content();
  const auto cell = board.SlotManager->GetEmptyNearestFromStack();
  if (!cell && !isDrop) {
    BubbleupNoticeView::Toast(AppUtils::I2Format("SpaceNotEnough_Tips_01"));
    return false;
  }
  item.Stored = false;
  item.FromStored = true;
  SetInventoryData(item);
  const Ref<ItemContent> content = board.ItemContentManager->Get(item);
  if (!isDrop) {
    board.ItemContentManager->Move(item, *cell);
    content->Facade()->JumpFromBag();
  }
  Publish(ItemStored{false});
  selection_->SetSelect(content);
  AnalyticsController::LogEvent_OBJ_INVENTORY(MergeBoardController::Current(), item.ItemType, false);
  return true;
}

void ItemInventoryController::SetInventoryData(MergeItemLocal& item) { userData_->Inventory.Remove(item); }

}  // namespace Vestra
