#pragma once

#include <optional>

#include "core/results/callback.h"
#include "merge/board/coord.h"
#include "platform/container/container.h"
#include "platform/stream/property.h"
#include "savedata/board/merge_item_local.h"

namespace Vestra {

class ItemBooster;
class ItemBubble;
class ItemContent;
class ItemFacade;
class ItemMixer;
class MergeBoardAreaLockController;
class MergeBoardSlotController;
class MergeItemContentController;
struct EventAppEventData;

// Which item comes where, and why.
struct ItemSpawnInfo {
  platform::Ref<MergeItemLocal> ItemLocal;
  Vestra::Coord Coord;
  ItemSpawnType SpawnType = ItemSpawnType::Exist;
  Vestra::Coord FromCoord;                            // Coord: the cell that it jumps out of
  std::vector<platform::Ref<MergeItemLocal>> Merged;  // Merge: the two that it was made of
  platform::Ref<platform::SceneObject> Factory;       // FlowerFactory
};

// --- What a feature of an item can take part in. All that do are called in the order of their binding.

struct IHandlerItemInitialize {
  virtual void HandlerInitialize(const ItemSpawnInfo& info) = 0;
};
struct IHandlerLateInitialize {
  virtual void HandlerLateInitialize() = 0;  // at the end of its first frame
};
struct IHandlerProcess {
  virtual void HandlerProcess(float deltaTime) = 0;  // a fixed step, or the hours that the player was away
};
struct IHandlerLateProcess {
  virtual void HandlerLateProcess() = 0;
};
struct IItemRemoved {
  virtual void HandlerItemRemoved() = 0;  // for good, not just with its board
};
struct IHandlerDisposable {
  virtual void HandlerDispose() = 0;
};

// --- What it can offer the player. Of several, the first that is possible counts.

struct IItemTap {
  platform::Property<bool> PossibleTap;
  virtual void Tap() = 0;
  virtual bool CostsEnergy() const { return false; }
};
struct IItemProductProgress {
  platform::Property<float> Progress;
  platform::Property<bool> ActiveProgress;
};
struct IItemSpeedUp {
  platform::Property<bool> PossibleSpeedUp;
  virtual int JewelSpeedUp() const = 0;
  virtual void TrySpeedUp() = 0;
  virtual platform::TimeSpan LeftTime() const = 0;
};
struct IItemSpeedUpAd {
  platform::Property<bool> PossibleSpeedUpAd;
  virtual void TrySpeedUpAd() = 0;
};

// An item on a board: its record in the save, the features that its row in the table gives it, and its view.
class ItemContent final : public platform::Counted {
 public:
  // Binds the features in a container of the item's own, and puts it on its cell.
  static platform::Ptr<ItemContent> Create(platform::Container& board, const ItemSpawnInfo& info);

  const platform::Need<MergeItemLocal> ItemLocal;
  Vestra::ItemType ItemType() const { return ItemLocal->ItemType; }
  platform::Ref<ItemFacade> Facade() const { return facade_; }  // empty once it is disposed
  std::optional<Coord> Cell() const;                            // none in the bag, and once it is removed
  int Index() const;

  bool IsUnlockArea() const;
  bool PossibleMove() const;
  bool PossibleMerge() const;  // a locked one too, as the one that is merged into
  bool InventoryCanBeAdded() const;

  // --- Its features
  template <class T>
  platform::Ref<T> TryResolve() const {
    return container_->TryResolve<T>();
  }
  const platform::NeedIfAny<ItemBubble> Bubble;
  const platform::NeedIfAny<ItemBooster> Booster;
  const platform::NeedIfAny<ItemMixer> Mixer;
  platform::Ref<IItemProductProgress> ActiveProgress() const;
  platform::Ref<IItemSpeedUp> PossibleSpeedUp() const;  // a chest has its own button, and is none of these
  platform::Ref<IItemSpeedUpAd> PossibleSpeedUpAd() const;
  platform::Stream<bool> ObservableActiveProgress() const;
  platform::Stream<bool> ObservablePossibleSpeedUp() const;
  platform::Stream<bool> ObservablePossibleSpeedUpAd() const;

  // --- Time
  void Process(float deltaTime);
  void BoosterProcess(float deltaTime);      // a second step, by a booster beside it
  platform::Property<bool> ObservableApply;  // a booster worked on it in the last step
  void LateProcess();

  void Removed();
  void Dispose();

 private:
  void HandlerInitialize(const ItemSpawnInfo& info);
  bool HasFilms() const;

  platform::Need<platform::Container> container_;
  platform::Need<MergeItemContentController> items_;
  platform::Need<MergeBoardAreaLockController> rows_;
  platform::NeedAll<IHandlerProcess> processes_;
  platform::NeedAll<IHandlerLateProcess> lateProcesses_;
  platform::NeedAll<IItemProductProgress> progresses_;
  platform::NeedAll<IItemSpeedUp> speedUps_;
  platform::NeedAll<IItemSpeedUpAd> speedUpAds_;
  platform::Ref<ItemFacade> facade_;
  bool isBoosted_ = false;
};

// What all features know of their item.
class ItemFeature : public platform::Counted {
 protected:
  std::optional<Coord> Cell() const;
  bool ProcessAble() const;  // neither locked, hidden, in a bubble nor in the editor
  // At the end of the frame the item goes, and `then` gets its cell. Once, and only if it still has a cell.
  void LeaveSoon(Callback<Coord> then);
  bool IsLeaving() const { return isLeaving_; }

  platform::Need<MergeItemLocal> itemLocal_;
  platform::NeedLater<ItemContent> item_;
  platform::Need<MergeItemContentController> items_;
  platform::Need<MergeBoardSlotController> cells_;

 private:
  bool isLeaving_ = false;
};

// What is done on the board of a story event is counted for its run.
void CountForEvent(int EventAppEventData::* counter, int by = 1);

}  // namespace Vestra
