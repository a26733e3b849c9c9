#include "merge/board/item_registry.h"

#include <algorithm>

#include "merge/board/board_cells.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/items/item_content.h"
#include "merge/board_views/board/board_effects.h"
#include "platform/stream/broker.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/tables/items/data_item.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using Reason = ItemSpawn::SpawnedFrom;

// Only a merge unties an item, so the last of its chain is never tied down.
static bool IsLastOfChain(ItemType type) {
  const auto row = DataItem::GetData(type);
  return row && row->Merge.empty();
}

static MergeItemLocal& NewItem(ItemType type, bool isLock = false) {
  MergeItemLocal& item = *MergeItemLocalFactory::CreateDefault(type);
  item.Lock = isLock && !IsLastOfChain(type);
  return item;
}

// --- Coming

ItemContent& MergeItemContentController::Create(const ItemSpawnInfo& info, Reason reason, bool selects) {
  if (Contains(*info.ItemLocal)) Raise("{} is on this board already", NameOf(info.ItemLocal->ItemType));
  const Ptr<ItemContent> item = ItemContent::Create(*container_, info);
  _mergeItemContents.push_back(item);
  EnterInBook(*item);
  if (selects) selection_->SetSelect(item);
  Publish(ItemSpawn{item->ItemType(), reason});
  return *item;
}

void MergeItemContentController::EnterInBook(const ItemContent& item) {
  const MergeItemLocal& record = *item.ItemLocal;
  if (book_->HasCollection(record.ItemType)) {
    if (!record.Lock) book_->AddFortressCollection(record.ItemType);
    return;
  }
  if (record.Visibility != ItemVisibility::Visible || !item.IsUnlockArea()) return;
  if (record.Lock) return book_->AddCollectionQuest(record.ItemType);
  book_->AddCollection(record.ItemType);
}

void MergeItemContentController::CreateExist(MergeItemLocal& itemLocal) {
  if (itemLocal.Visibility == ItemVisibility::Visible && IsLastOfChain(itemLocal.ItemType))
    itemLocal.Lock = false;
  Create({itemLocal, GetCoord(itemLocal).value(), ItemSpawnType::Exist}, Reason::Exist);
}

void MergeItemContentController::CreateUndoSale(MergeItemLocal& itemLocal, Coord coord) {
  Create({itemLocal, coord, ItemSpawnType::UndoSale}, Reason::UndoSale, true);
}

ItemContent& MergeItemContentController::CreateFromCoord(MergeItemLocal& itemLocal, Coord coord, Coord from) {
  return Create({itemLocal, coord, ItemSpawnType::Coord, from}, Reason::ByMergeAdditional);
}

ItemContent& MergeItemContentController::CreateFromCoord(ItemType type, Coord coord, Coord from,
                                                         bool isLock) {
  return Create({NewItem(type, isLock), coord, ItemSpawnType::Coord, from}, Reason::FromCoord);
}

ItemContent& MergeItemContentController::CreateByConsumed(ItemType type, Coord coord) {
  return Create({NewItem(type), coord, ItemSpawnType::Consumed}, Reason::ByConsumed);
}

ItemContent& MergeItemContentController::CreateByUnhidden(ItemType type, Coord coord) {
  return Create({NewItem(type, true), coord, ItemSpawnType::Unhidden}, Reason::ByUnhidden);
}

ItemContent& MergeItemContentController::CreateByBubble(ItemType type, Coord coord, bool isUnlock) {
  return Create({NewItem(type), coord, ItemSpawnType::Bubble}, Reason::ByBubble, isUnlock);
}

ItemContent& MergeItemContentController::CreateByMerge(MergeItemLocal& itemLocal, Coord coord,
                                                       MergeItemLocal& from, MergeItemLocal& to) {
  return Create(
      {.ItemLocal = itemLocal, .Coord = coord, .SpawnType = ItemSpawnType::Merge, .Merged = {from, to}},
      Reason::ByMerge, true);
}

ItemContent& MergeItemContentController::CreateByStack(MergeItemLocal& itemLocal, Coord coord) {
  return Create({itemLocal, coord, ItemSpawnType::Stack}, Reason::ByStack);
}

ItemContent& MergeItemContentController::CreateByInventory(MergeItemLocal& itemLocal, Coord coord) {
  return Create({itemLocal, coord, ItemSpawnType::Inventory}, Reason::ByInventory);
}

ItemContent& MergeItemContentController::CreateByUnlock(ItemType type, Coord coord) {
  ItemContent& item = Create({NewItem(type), coord, ItemSpawnType::Unlock}, Reason::Unlock, true);
  Unhidden(coord);
  return item;
}

ItemContent& MergeItemContentController::CreateByTimerChange(ItemType type, Coord coord) {
  return Create({NewItem(type), coord, ItemSpawnType::SelfLevelUp}, Reason::TimerChange);
}

ItemContent& MergeItemContentController::CreateByFlowerFactory(MergeItemLocal& itemLocal, Coord coord,
                                                               SceneObject& from) {
  return Create(
      {.ItemLocal = itemLocal, .Coord = coord, .SpawnType = ItemSpawnType::FlowerFactory, .Factory = from},
      Reason::FlowerFactory);
}

ItemContent& MergeItemContentController::CreateReplace(ItemType type, Coord coord) {
  return Create({NewItem(type), coord, ItemSpawnType::Replace}, Reason::Replace);
}

ItemContent& MergeItemContentController::CreateByWarehouse(MergeItemLocal& itemLocal) {
  return Create({itemLocal, Coord::Invalid, ItemSpawnType::Warehouse}, Reason::ByWarehouse);
}

void MergeItemContentController::TryCreateEventItems(Coord from, CreateType createType, ItemType fromType,
                                                     ItemType newItemType) {
  for (const ItemType type : events_->GetRandomCreates(createType, fromType, newItemType)) {
    const auto cell = cells_->GetEmptyAnyCoord(from);
    if (!cell) return;
    CreateFromCoord(NewItem(type), *cell, from);
  }
}

void MergeItemContentController::Unhidden(Coord coord) {
  for (const Coord cell : coord.GetNearHorizontalAndVertical()) {
    const Ref<ItemContent> item = Get(cell);
    if (!item || item->ItemLocal->Visibility != ItemVisibility::HiddenWithVisibleInside) continue;
    if (item->IsUnlockArea()) {
      container_->Resolve<BoardEffectController>().Spawn(PrefabType::Effect_DestroyMergeItem, cell);
      GameSoundController::Instance->PlaySfx(SFX::xu_dakaibaozhuang_hezi);
    }
    Remove(*item->ItemLocal);
    CreateByUnhidden(item->ItemType(), cell);
  }
}

// --- Going and moving

void MergeItemContentController::Remove(MergeItemLocal& itemLocal) {
  const Ref<ItemContent> item = Get(itemLocal);
  if (!item) return;
  item->Removed();
  item->Dispose();
  std::erase_if(_mergeItemContents, [&](const auto& other) { return other.Get() == item.Get(); });
  grid_->Remove(itemLocal);
  Publish(ItemRemove());
}

void MergeItemContentController::Remove(Coord coord) {
  if (const auto item = grid_->Get(coord)) Remove(*item);
}

void MergeItemContentController::RemoveBoardCoord(MergeItemLocal& itemLocal) { grid_->Remove(itemLocal); }

void MergeItemContentController::Move(MergeItemLocal& itemLocal, Coord coord) {
  grid_->Remove(itemLocal);
  grid_->SetItem(itemLocal, coord);
  Publish(ItemMove());
}

// --- Finding

Ref<ItemContent> MergeItemContentController::Get(Coord coord) const {
  const Ref<MergeItemLocal> item = grid_->Get(coord);
  return item ? Get(*item) : nullptr;
}

Ref<ItemContent> MergeItemContentController::Get(const MergeItemLocal& itemLocal) const {
  const auto item =
      std::ranges::find(_mergeItemContents, &itemLocal, [](const auto& one) { return one->ItemLocal.Get(); });
  return item == _mergeItemContents.end() ? nullptr : Ref<ItemContent>(*item);
}

bool MergeItemContentController::Contains(const MergeItemLocal& itemLocal) const {
  return static_cast<bool>(Get(itemLocal));
}
bool MergeItemContentController::Contains(const ItemContent& item) const {
  return Get(*item.ItemLocal).Get() == &item;
}
std::optional<Coord> MergeItemContentController::GetCoord(const MergeItemLocal& itemLocal) const {
  return grid_->GetCoord(itemLocal);
}
int MergeItemContentController::GetIndex(const MergeItemLocal& itemLocal) const {
  return grid_->GetIndex(itemLocal);
}

// --- Time

// An item that fails costs no other its time.
void MergeItemContentController::ProcessAllItem(float deltaTime) {
  for (const auto& item : std::vector(_mergeItemContents)) {
    if (!item->ItemLocal->Stored) Fence([&] { item->Process(deltaTime); });
  }
}

void MergeItemContentController::ProcessAllItemLate() {
  for (const auto& item : std::vector(_mergeItemContents)) Fence([&] { item->LateProcess(); });
}

void MergeItemContentController::Dispose() {
  for (const auto& item : std::exchange(_mergeItemContents, {})) item->Dispose();
}

}  // namespace Vestra
