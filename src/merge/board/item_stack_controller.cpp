#include "merge/board/item_stack_controller.h"

#include "city/offer_windows/bank/bank_window.h"
#include "core/widgets/bubbleup_notice.h"
#include "merge/board/board_cells.h"
#include "merge/board/item_inventory_controller.h"
#include "merge/board/item_merge_hint_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/merge_board_controller.h"
#include "merge/guide/guide_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/board/board_expansion.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

void ItemStackController::Push(MergeItemLocal& item) {
  const Ref<MergeBoardContent> board = boards_->Content();
  if (!board) return;
  board->Data->InsertStack(item);
  Publish(ItemStackPush{item.ItemType});
}

void ItemStackController::Pop() {
  const Ref<MergeBoardContent> board = boards_->Content();
  if (!board) return;
  const auto cell = board->SlotManager->GetEmptyNearestFromStack();
  if (!cell) return SoltNoEnough();
  auto& stack = board->Data->Stack;
  if (stack.IsEmpty()) return;
  MergeItemLocal& next = *stack.Get().back();
  stack.RemoveAt(stack.Size() - 1);
  board->ItemContentManager->CreateByStack(next, *cell);
  Publish(ItemStackPop{next.ItemType});
}

Stream<Ref<MergeItemLocal>> ItemStackController::StackItem() const {
  const auto nextOf = [](const Ref<MergeBoardContent>& board) {
    return board->Data->Stack.Changes().Signal().StartWith(Nothing()).GatherPerFrame().Map(
        [saved = Ref(*board->Data)](Nothing) {
          return saved->Stack.IsEmpty() ? nullptr : Ref<MergeItemLocal>(saved->Stack.Get().back());
        });
  };
  return boards_->BoardContainer().Values().Present().Map(nextOf).Latest();
}

// Shows the player how to make room: with a larger board, else with the bag, which only the main board has.
void ItemStackController::SoltNoEnough() {
  const auto sayNoRoom = [] { BubbleupNoticeView::Toast(AppUtils::I2Format("SpaceNotEnough_Tips_01")); };
  const MergeBoardIdent board = MergeBoardController::Current();
  const bool isMain = board == MergeBoardIdent::Main;
  const bool isRowForSale = IsExpansionOffered(*userData_, board) && !HasExpansion(*userData_, board) &&
                            Ostrel::BankWindow::IsOpenToPlayer();
  if (isRowForSale) {
    Ostrel::BankWindow::OpenWindowOnTop(Ostrel::BankType::Material, false, true,
                                        isMain ? ShopFrom::Lobby : ShopFrom::MissionGameEvent,
                                        isMain ? DataShop::LimitedTimeSpecial : DataShop::EventSale_Lemon);
    Publish(GuideHand{true, GuideHandType::Shop_ExpandBoard, -1});
    return Publish(GuideHand{false, GuideHandType::MainPlate_InventroyButton, 0});
  }
  if (!isMain || !userData_->Quest->Completed.Contains(GuideController::QuestIdInventory)) return sayNoRoom();
  const bool hasPlace = bag_->PossiblePush(), bagHelps = hasPlace || bag_->PossibleExpand();
  Publish(GuideHand{bagHelps, GuideHandType::MainPlate_InventroyButton, hasPlace ? 1 : 0});
  if (!bagHelps && hints_->ItemHint().Size() <= 1) sayNoRoom();
}

}  // namespace Vestra
