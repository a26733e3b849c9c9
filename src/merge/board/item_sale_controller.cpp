#include "merge/board/item_sale_controller.h"

#include "core/collections/sequences.h"
#include "merge/board/board_cells.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/board_slots.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/board_events.h"

namespace Vestra {

using namespace platform;

ItemSaleController::ItemSaleController() {
  Merge(selection_->Select().Values().Present().Signal(), Receive<BoardChanged>().Signal())
      .Subscribe(this, &ItemSaleController::Clear);
}

void ItemSaleController::Sale(ItemContent& item) {
  using AnalyticsController::AppEventType;
  const auto row = DataItem::GetData(item.ItemType());
  const auto cell = item.Cell();
  if (!row || !cell) return;
  funds_->AddGold(row->SaleGold, FundController::CoinEarnedBy::Object_Sell);
  _lastCoord = *cell;
  _lastSale.Set(*item.ItemLocal);
  boards_->Content()->ItemContentManager->Remove(*item.ItemLocal);
  AddIfNotContained(userData_->ItemSold, item.ItemType());
  effects_->ScaledOut(item.ItemType(), slots_->PositionOf(*cell));
  Invalidate::Publish(Invalidate::TargetType::Gold);
  AnalyticsController::LogEvent_MissionGame_Sale(row->Name);
  AnalyticsController::LogDBEvent(row->ReachingProduct ? AppEventType::sell_object_source
                                                       : AppEventType::sell_object);
  CountForEvent(row->ReachingProduct ? &EventAppEventData::SellSourceObjCount
                                     : &EventAppEventData::SellObjCount);
}

void ItemSaleController::UndoSale() {
  const Ref<MergeBoardContent> board = boards_->Content();
  const Ptr<MergeItemLocal> item = _lastSale.Get();
  if (!board || !item) return;
  const auto row = DataItem::GetData(item->ItemType);
  if (!funds_->EnoughGold(row->SaleGold)) {
    return FundController::DialogNotEnoughResourceCoin("Coins", row->SaleGold,
                                                       FundController::CoinSpent::ETC);
  }
  funds_->AddGold(-row->SaleGold, FundController::CoinEarnedBy::ETC);
  const auto cell =
      board->SlotManager->IsEmpty(_lastCoord) ? _lastCoord : board->SlotManager->GetEmptyAnyCoord(_lastCoord);
  if (cell) {
    board->ItemContentManager->CreateUndoSale(*item, *cell);
  } else {
    stack_->Push(*item);
  }
  Invalidate::Publish(Invalidate::TargetType::Gold);
  Clear();
  AnalyticsController::LogEvent_MissionGame_UndoSale(row->Name);
}

bool ItemSaleController::HasBeenSold(ItemType type) const { return Contains(userData_->ItemSold, type); }

Stream<bool> ItemSaleController::PossibleUndoSale() const {
  return _lastSale.Values().Map([](const Ptr<MergeItemLocal>& item) { return static_cast<bool>(item); });
}

}  // namespace Vestra
