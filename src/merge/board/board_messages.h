#pragma once

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "merge/board/coord.h"
#include "platform/scenes/scene_object.h"

// What the merge boards tell everybody. The board has already changed when they arrive.
namespace Vestra {

class ItemContent;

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
struct ItemStored {
  bool Value;  // into the bag, else out of it
};
struct ActivationBooster {
  platform::Ref<ItemContent> Item;
};
struct ItemWaitChanged {};     // the player has begun or ended the wait for a chest, or for a producer
struct EffectItemActivation {  // a reward was tapped
  Vestra::ItemType ItemType;
  Vestra::Coord Coord;
};

// --- Of the items' views
struct ForceDirtyItemSelectIndicator {};
struct ItemBeginMove {};
struct ItemOnTheMove {};
struct ItemMoveRestore {};
struct ItemMoveTweenComplete {};

// --- Of the guide, and for it
struct TutorialStepFinish {};
struct GuideHand {
  bool ShowValue;
  GuideHandType TargetType;
  int AnimationType;
};
struct QuestArrowSpawned {};
struct QuestOpenEventEnd {
  int QuestId;
};
struct ShopTabRefresh {
  std::string Key;
};
struct FortressTutorialUpdate {};  // the hint at the last piece may have to come or go
struct ShowCityBuildingTips {};
struct CityBuildingTipsOpened {};
struct CityBuildingTipsClose {};

// --- Of the flower garden
struct FlowerFactoryQuestReady {
  platform::Ref<platform::SceneObject> QuestOwner;
};
struct FlowerFactoryStartWork {};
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
