#pragma once

#include "core/constants/items.h"
#include "core/constants/merge_game.h"

// What the merge boards tell everybody. The board has already changed when they arrive.
namespace Vestra {

struct ItemSpawn {
  INNER_ENUM(SpawnedFrom, Exist, UndoSale, ByMergeAdditional, FromCoord, ByConsumed, ByUnhidden, ByBubble,
             ByMerge, ByStack, ByInventory, Unlock, TimerChange, FlowerFactory, Replace, ByWarehouse);
  ItemType itemType;
  SpawnedFrom spawnedFrom;
};
struct ItemRemove {};
struct ItemMove {};
struct ItemMerge {
  ItemType From, To, NewItem;
};
struct ItemStackPush {
  Vestra::ItemType ItemType;
};
struct ItemStackPop {
  Vestra::ItemType ItemType;
};
struct FlowerBoardUpdate {
  INNER_ENUM(UpdateType, NewLevel, Open, Complete);
  UpdateType Type;
};

struct BoardChanged {
  MergeBoardIdent Ident;
};

// --- The screens change: first the one that goes is told, then all

struct ClearMissionGame {};
struct ClearLobby {};
struct EnterScreen {
  ScreenState Screen;
};

}  // namespace Vestra
