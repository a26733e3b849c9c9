#pragma once

#include "merge/board/items/item_content.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Vestra {

class BoardEffectController;
class EnergyController;
class GDEDisposableProductData;
class GDEReachingProductData;
class GuideController;
class ProductBuffController;
class TimeSkipRewardAdController;

// A feature that makes the player wait for its products. Diamonds or an advertisement end the wait.
class ItemProducer
    : public platform::Extends<ItemFeature, IHandlerProcess, IItemProductProgress, IItemSpeedUpAd> {
 public:
  void TrySpeedUpAd() final;
  void SpeedUp();

 protected:
  struct Wait {
    float& passed;  // seconds, in the save
    int seconds;
    int fullPrice;
    bool allowsAd;
  };
  virtual Wait CurrentWait() const = 0;
  int Price() const;
  platform::TimeSpan Left() const;
  bool PayToSkip(int price);
  void ShowWaiting(bool ignoreWatchDelay = false);
  void ShowReady(float progress = 1);

  // Onto the nearest free cell, with all that goes with a product of a tap. Energy is spent before.
  std::optional<Coord> FindRoom() const;  // for a product; the player is told when there is none
  void Release(ItemType product, Coord cell, bool isLock = false);
  bool IsTooLate() const;  // to spend any on it, which the player is told
  void ReportZeroEnergy() const;
  void Notify(bool onOff, platform::TimeSpan in = {}) const;  // while the game is closed

  platform::Need<TimeSkipRewardAdController> ads_;
  platform::Need<GuideController> guide_;
  platform::Need<EnergyController> energy_;
  platform::Need<ProductBuffController> buff_;
  platform::Need<BoardEffectController> effects_;
};

// Holds charges, which come back in cycles. Only an empty one shows that it is charging.
class ItemReachingProductBase : public platform::Extends<ItemProducer, IItemSpeedUp, IHandlerItemInitialize> {
 public:
  ItemReachingProductBase(ReachingItemProductLocal& saved, GDEReachingProductData& row);

  void HandlerProcess(float deltaTime) final;
  int JewelSpeedUp() const final { return Price(); }
  void TrySpeedUp() final;
  platform::TimeSpan LeftTime() const final { return Left(); }

 protected:
  void OnMade() override { HandlerProcess(0); }
  Wait CurrentWait() const final;
  virtual int CalcAmount(int amount) const { return amount; }
  int Charges() const { return saved_->ProductAmount.Get(); }
  void UseCharge();

  const platform::Ref<ReachingItemProductLocal> saved_;
  const platform::Ref<GDEReachingProductData> row_;
};

// A generator: a tap turns a charge and a point of energy into an item.
class ItemReachingProduct final : public platform::Extends<ItemReachingProductBase, IItemTap, IItemRemoved> {
 public:
  using Extends::Extends;
  void HandlerInitialize(const ItemSpawnInfo& info) override;
  void HandlerItemRemoved() override { Notify(false); }
  void Tap() override;
  bool CostsEnergy() const override { return true; }

 private:
  int CalcAmount(int amount) const override;
  ItemType RandomSelect();
};

// Fills the cells around it by itself, one a frame.
class ItemSelfReachingProduct final
    : public platform::Extends<ItemReachingProductBase, IHandlerLateInitialize> {
 public:
  using Extends::Extends;
  void HandlerInitialize(const ItemSpawnInfo& info) override;
  void HandlerLateInitialize() override;

 private:
  void CheckSpawn();
};

// Gets ready once, is tapped until it is used up, and may leave an item behind.
class ItemDisposableProduct final
    : public platform::Extends<ItemProducer, IItemSpeedUp, IItemTap, IHandlerItemInitialize, IItemRemoved> {
 public:
  ItemDisposableProduct(DisposableItemProductLocal& saved, GDEDisposableProductData& row);

  void HandlerInitialize(const ItemSpawnInfo& info) override;
  void HandlerProcess(float deltaTime) override;
  void HandlerItemRemoved() override { Notify(false); }
  int JewelSpeedUp() const override { return Price(); }
  void TrySpeedUp() override { PayToSkip(Price()); }
  platform::TimeSpan LeftTime() const override { return Left(); }
  void Tap() override;
  bool CostsEnergy() const override;

 private:
  Wait CurrentWait() const override;
  ItemType RandomSelect();
  void UseUp(Coord cell);

  const platform::Ref<DisposableItemProductLocal> saved_;
  const platform::Ref<GDEDisposableProductData> row_;
};

}  // namespace Vestra
