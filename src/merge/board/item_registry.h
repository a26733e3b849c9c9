#pragma once

#include <optional>

#include "lobby/events/mission_game_event_manager.h"
#include "merge/board/board_messages.h"
#include "merge/board/coord.h"
#include "platform/container/container.h"

namespace Vestra {

class ItemCollectionController;
class ItemContent;
class ItemSelectController;
class MergeBoardItems;
class MergeBoardSlotController;
class MergeItemLocal;
struct ItemSpawnInfo;

// The items of one board: the only place where they come, move and go.
class MergeItemContentController final : public platform::Counted {
 public:
  // --- Each way onto the board looks and sounds different
  void CreateExist(MergeItemLocal& itemLocal);
  void CreateUndoSale(MergeItemLocal& itemLocal, Coord coord);
  ItemContent& CreateFromCoord(MergeItemLocal& itemLocal, Coord coord, Coord from);
  ItemContent& CreateFromCoord(ItemType type, Coord coord, Coord from, bool isLock = false);
  ItemContent& CreateByConsumed(ItemType type, Coord coord);
  ItemContent& CreateByUnhidden(ItemType type, Coord coord);
  ItemContent& CreateByBubble(ItemType type, Coord coord, bool isUnlock);
  ItemContent& CreateByMerge(MergeItemLocal& itemLocal, Coord coord, MergeItemLocal& from,
                             MergeItemLocal& to);
  ItemContent& CreateByStack(MergeItemLocal& itemLocal, Coord coord);
  ItemContent& CreateByInventory(MergeItemLocal& itemLocal, Coord coord);
  ItemContent& CreateByUnlock(ItemType type, Coord coord);
  ItemContent& CreateByTimerChange(ItemType type, Coord coord);
  ItemContent& CreateByFlowerFactory(MergeItemLocal& itemLocal, Coord coord, platform::SceneObject& from);
  ItemContent& CreateReplace(ItemType type, Coord coord);
  ItemContent& CreateByWarehouse(MergeItemLocal& itemLocal);  // in the bag, without a cell
  void TryCreateEventItems(Coord from, CreateType createType, ItemType fromType, ItemType newItemType);
  void Unhidden(Coord coord);  // unpacks the hidden items beside it

  void Remove(MergeItemLocal& itemLocal);
  void Remove(Coord coord);
  void RemoveBoardCoord(MergeItemLocal& itemLocal);   // it leaves its cell, and stays an item of this board
  void Move(MergeItemLocal& itemLocal, Coord coord);  // the caller moves away what lay there

  const std::vector<platform::Ptr<ItemContent>>& ItemContents() const { return _mergeItemContents; }
  platform::Ref<ItemContent> Get(Coord coord) const;
  platform::Ref<ItemContent> Get(const MergeItemLocal& itemLocal) const;
  bool Contains(const MergeItemLocal& itemLocal) const;
  bool Contains(const ItemContent& item) const;
  std::optional<Coord> GetCoord(const MergeItemLocal& itemLocal) const;
  int GetIndex(const MergeItemLocal& itemLocal) const;

  void ProcessAllItem(float deltaTime);  // not those in the bag
  void ProcessAllItemLate();
  void Dispose();

 private:
  ItemContent& Create(const ItemSpawnInfo& info, ItemSpawn::SpawnedFrom reason, bool selects = false);
  void EnterInBook(const ItemContent& item);

  platform::Need<platform::Container> container_;
  platform::Need<MergeBoardItems> grid_;
  platform::Need<MergeBoardSlotController> cells_;
  platform::Need<ItemCollectionController> book_;
  platform::Need<ItemSelectController> selection_;
  platform::Need<MissionGameEventManager> events_;
  std::vector<platform::Ptr<ItemContent>> _mergeItemContents;
};

}  // namespace Vestra
