#pragma once

#include "merge/board/items/producers.h"

namespace Vestra {

class GDEChestData;
class ItemChestController;

// Closed until the player starts to open it, which takes a time; then each tap gives an item, until it is
// empty.
class ItemChest final
    : public platform::Extends<ItemProducer, IItemTap, IHandlerItemInitialize, IItemRemoved,
                               IHandlerDisposable> {
 public:
  static constexpr int QuestIDFinishTutorial_BrownChest = 1180;
  static constexpr int TutorialOpenChestTime = 3, TutorialOpenBrownChestTime = 30;
  ItemChest(ChestLocal& saved, GDEChestData& row);

  const platform::Property<Vestra::ChestState>& ChestState() const { return saved_->State; }
  Vestra::ItemType ItemType() const { return itemLocal_->ItemType; }
  platform::TimeSpan OpenTime() const { return platform::TimeSpan::Seconds(CurrentWait().seconds); }
  platform::TimeSpan LeftTime() const { return Left(); }
  void TryOpen();

  int JewelSpeedUp() const { return Price(); }
  bool TryTutorialing() const { return Istutorial; }  // then ending the wait is free
  void TrySpeedUp();

  void Tap() override;
  void HandlerInitialize(const ItemSpawnInfo& info) override;
  void HandlerProcess(float deltaTime) override;
  void HandlerItemRemoved() override;
  void HandlerDispose() override;

 private:
  Wait CurrentWait() const override;
  std::optional<int> GuidedOpenTime() const;
  void Open();
  void Announce() const;
  bool HasGuidedItems() const;
  Vestra::ItemType RandomSelect();

  const platform::Ref<ChestLocal> saved_;
  const platform::Ref<GDEChestData> row_;
  platform::Need<ItemChestController> chests_;
  bool Istutorial = false;
};

}  // namespace Vestra
