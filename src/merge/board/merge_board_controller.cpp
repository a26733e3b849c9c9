/*
 * Keeps the one merge board that is being played and moves its items through time.
 * MergeBoardController finds or makes the saved board, drops the one that ran before, and builds a
 * MergeBoardContent in a child container. Initialize sets the usable rows and restores the saved
 * items; CatchUp then makes up for the time away and lets FixedStep begin its work. Both measure
 * from LastProcessingTime in the save, so each writes it back after processing, or the same time
 * would count twice.
 */
#include "merge/board/merge_board_controller.h"

#include "core/constants/environment.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "merge/board/board_cells.h"
#include "merge/board/board_messages.h"
#include "merge/board/flower_garden/garden_factories.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_controller.h"
#include "merge/board_views/board/board_slots.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/economy/get_effect.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/board/board_expansion.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/items/item_data_utils.h"
#include "telemetry/analytics/events/board_events.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

// --- One board

Ptr<MergeBoardContent> MergeBoardContent::Create(Container& scene, MergeBoardLocal& boardLocal) {
  const auto board = New<Container>(&scene);
  board->Give(boardLocal);
  board->Bind<Vestra::MergeBoardAreaLockController>();
  board->Bind<MergeBoardItems>();
  board->Bind<MergeItemContentController>();
  board->Bind<MergeBoardSlotController>();
  board->Bind<Vestra::MergeController>();
  board->Bind<MergeBoardContent>();
  return board->Product<MergeBoardContent>();
}

MergeBoardIdent MergeBoardContent::BoardIdent() const { return Data->BoardIdent; }

// Only the main and the lemon tree board grow with a bought expansion. The number is worked out
// anew at each call, so a change needs DirtyRow to reach the slots and the locks.
int MergeBoardContent::GetRow() const {
  if (GlobalVars::BoardEditor) return Define::BoardRowMax;
  const bool isExpanded = HasExpansion(*userData_, BoardIdent());
  switch (BoardIdent()) {
    case MergeBoardIdent::Main:
      return isExpanded ? Define::BoardRowExpand : Define::BoardRow;
    case MergeBoardIdent::LemonTree:
      return isExpanded ? Define::BoardEventRowExpand : Define::BoardEventRow;
    case MergeBoardIdent::FlowerGarden:
      return Define::BoardFlowerGardenRow;
    default:
      return Define::BoardRow;
  }
}

// The rows must be set first, because RestoreItems asks the lock controller which of them are
// open. The garden sources follow the restored items. CatchUp gives up control at its first wait,
// so the items have not yet made up for the time away when this ends.
void MergeBoardContent::Initialize() {
  DirtyRow();
  container_->Resolve<EventCityBoardQuestController>().Init(BoardIdent());
  container_->Resolve<EventQuestController>().Init(BoardIdent());
  container_->Resolve<FlowerGardenFactoryQuestViewController>().Init(BoardIdent());
  RestoreItems();
  if (BoardIdent() == MergeBoardIdent::FlowerGarden) PlaceGardenSources();
  CatchUp().OwnedBy(this);
  Receive<PurchasedMsg>().DelayFrames(1).Subscribe(
      this, [this](const PurchasedMsg& bought) { OnPurchasedMsg(bought.ShopKey); });
  userData_->Level.Changes().Subscribe(this, &MergeBoardContent::DirtyRow);
}

void MergeBoardContent::DirtyRow() {
  slots_->SetRow(GetRow(), BoardIdent());
  MergeBoardAreaLockController->SetRow(GetRow());
}

// What lies in a row that can't be used stays in the save, and waits there; so does an item that this version
// can't make.
void MergeBoardContent::RestoreItems() {
  for (int x = 0; x < BoardItems->COL(); ++x) {
    for (int y = 0; y < BoardItems->ROW(); ++y) {
      const Ref<MergeItemLocal> item = BoardItems->Get({x, y});
      if (!item) continue;
      item->PossibleBoard = MergeBoardAreaLockController->IsUnlock(y);
      // An item that already has its content is passed over, which lets OnPurchasedMsg call this
      // again on a running board and add only what is still without one.
      if (!item->PossibleBoard || ItemContentManager->Contains(*item)) continue;
      Fence([&] { ItemContentManager->CreateExist(*item); });
    }
  }
}

void MergeBoardContent::PlaceGardenSources() {
  static constexpr std::pair<Coord, ItemType> sources[] = {{{0, 1}, ItemType::hua_guo_chanpin_01},
                                                           {{0, 5}, ItemType::hua_guang_chanpin_01},
                                                           {{6, 1}, ItemType::hua_shui_chanpin_01},
                                                           {{6, 5}, ItemType::hua_turang_chanpin_01}};
  for (const auto& [cell, type] : sources) {
    // A source already in place is kept, so later openings change nothing. Another item in its
    // cell goes to the stack before it is taken off the board, and so stays with the player.
    const Ref<MergeItemLocal> there = BoardItems->Get(cell);
    if (there && there->ItemType == type) continue;
    if (there) {
      Data->InsertStack(*there);
      ItemContentManager->Remove(*there);
    }
    ItemContentManager->CreateReplace(type, cell);
  }
}

// All the time away in one step.
Task<> MergeBoardContent::CatchUp() {
  co_await Seconds(0.5f);
  co_await NextFixedStep();
  _processing = true;
  const DateTime now = DateTime::Now();
  // A clock that was set back leaves nothing to make up: with 12:00 saved and 11:50 now, no item
  // advances here. _processing is already true, so the next FixedStep goes on and saves its own
  // time as the new start.
  if (now <= Data->LastProcessingTime) co_return;
  ItemContentManager->ProcessAllItem(static_cast<float>((now - Data->LastProcessingTime).TotalSeconds()));
  Data->LastProcessingTime = now;
}

void MergeBoardContent::FixedStep(float seconds) {
  if (!_processing) return;
  // No steps run while the program is in the background: that time counts too.
  constexpr double longestFrame = 2;
  // Several steps may run close together in one frame, so a short gap counts as the length of the
  // step. After 90 seconds away the first step hands on 90, and the next, finding almost nothing
  // passed, its usual seconds.
  const DateTime now = DateTime::Now();
  const double passed = (now - Data->LastProcessingTime).TotalSeconds();
  ItemContentManager->ProcessAllItem(passed > longestFrame ? static_cast<float>(passed) : seconds);
  ItemContentManager->ProcessAllItemLate();
  Data->LastProcessingTime = now;
}

void MergeBoardContent::OnPurchasedMsg(std::string_view shopKey) {
  if (shopKey != "BoardExpand_0" && shopKey != "EventBoardExpand_0") return;
  // The slots take the new row count before the items snap to them, and the lock controller has it
  // before RestoreItems asks about the rows.
  DirtyRow();
  for (const auto& item : ItemContentManager->ItemContents()) {
    if (item->Cell()) item->Facade()->SnapToCell();
  }
  GetEffectController::Instance->SpawnDespawnEffect("FX_Paperconfetti");
  RestoreItems();
}

void MergeBoardContent::Dispose() {
  ItemContentManager->Dispose();
  container_->UntieAll();
}

// --- Which one

MergeBoardController::MergeBoardController() {
  Instance = *this;
  Receive<ClearMissionGame>().Subscribe(this, &MergeBoardController::Clear);
  _boardIdent.Subscribe(this, [](MergeBoardIdent ident) {
    AnalyticsController::CurrentBoard = ident;
    Publish(BoardChanged{ident});
  });
}

MergeBoardIdent MergeBoardController::Current() {
  return Instance ? Instance->_boardIdent.Get() : MergeBoardIdent::None;
}

void MergeBoardController::Init(MergeBoardIdent type) {
  Init(GetBoard(type));
  // Runs even when the overload found the board already open and returned early.
  if (type == MergeBoardIdent::FlowerGarden)
    container_->Resolve<FlowerGardenFactoryContentController>().Init();
}

void MergeBoardController::Init(MergeBoardLocal& boardLocal) {
  if (content_ && content_->Data.Get() == &boardLocal) return;
  Drop();
  // Listeners to the ident are told while content_ is still empty. The container property follows
  // after Initialize, so its listeners get a board with its rows set and its items restored.
  _boardIdent.Set(boardLocal.BoardIdent);
  content_ = MergeBoardContent::Create(*container_, boardLocal);
  content_->Initialize();
  _boardContainer.Set(content_);
}

void MergeBoardController::Drop() {
  if (!content_) return;
  container_->Resolve<FlowerGardenFactoryContentController>().Clear();
  // content_ is emptied before Dispose runs, so code that asks for the board meanwhile finds none.
  // The temporary holds the object until Dispose returns.
  std::exchange(content_, nullptr)->Dispose();
}

void MergeBoardController::Clear() {
  Drop();
  _boardContainer.Set(nullptr);
  _boardIdent.Set(MergeBoardIdent::None);
}

MergeBoardLocal& MergeBoardController::GetBoard(MergeBoardIdent type) {
  if (const auto* saved = userData_->DictBoardLocals.Find(type)) return **saved;
  Ptr<MergeBoardLocal> board = MergeBoardLocal::CreateBoard(type);
  if (!board) board = New<MergeBoardLocal>(type, Define::BoardCol, Define::BoardRowMax);
  userData_->DictBoardLocals.Set(type, Record(board));
  return *board;
}

void MergeBoardController::BringHome(MergeBoardIdent left) {
  const auto* const board = userData_->DictBoardLocals.Find(left);
  if (!board || left == MergeBoardIdent::Main) return;
  MergeBoardLocal& home = GetBoard(MergeBoardIdent::Main);
  const auto bring = [&home](const Ptr<MergeItemLocal>& item) {
    const bool isForHome = MergeItemLocalAssistant::IsNormal(item, ItemType::None) &&
                           ItemDataUtils::GetBoard(item->ItemType) == MergeBoardIdent::Main;
    if (isForHome) home.InsertStack(item);
    return isForHome;
  };
  // The test itself moves the item, which works because replace_if tests each cell exactly once;
  // the cell is then emptied. The stack is walked as a copy, since Remove changes the original
  // during the loop.
  for (auto& column : (*board)->BoardItems) std::ranges::replace_if(column, bring, nullptr);
  for (const Ptr<MergeItemLocal>& item : std::vector((*board)->Stack.Get())) {
    if (bring(item)) (*board)->Stack.Remove(item);
  }
}

Stream<bool> MergeBoardController::ObservableIsMain(bool isMain) const {
  return _boardIdent.Values().Map([isMain](MergeBoardIdent board) {
    return board != MergeBoardIdent::None && (board == MergeBoardIdent::Main) == isMain;
  });
}

Stream<bool> MergeBoardController::ObservableIsIdent(MergeBoardIdent ident) const {
  return _boardIdent.Values().Map([ident](MergeBoardIdent board) { return board == ident; });
}

void MergeBoardController::FixedStep(float seconds) {
  if (content_) content_->FixedStep(seconds);
}

// Only for use while a board is open, as neither Instance nor Content() is checked.
MergeBoardContent& TheBoard() { return *MergeBoardController::Instance->Content(); }

}  // namespace Vestra
