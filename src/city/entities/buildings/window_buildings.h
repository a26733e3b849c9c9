#pragma once

#include "city/entities/buildings/building_entity.h"
#include "core/time/timer_manager.h"

// Buildings whose work happens in a window.
namespace Ostrel {

// Shows whether there is a spin to be had: for a coupon, or for an advertisement.
class FortuneWheelEntity final : public BuildingEntity {
 public:
  static constexpr int checkTime = 10;  // seconds

  void Init() { SetFirstState(); }
  void SetFirstState() override;
  void Destroy() override;

 private:
  using BuildingEntity::Init;
  void SetCouponState(bool coupon);
  void OnItemCountChanged(int itemId, int count, int diff);
  void OnTimer();
  void StopWatching();

  platform::Ptr<Vestra::TimerManager::ITimer> timer;
  platform::Ptr<platform::Tie> couponWatch_;
};

// Of the promotion that it is bound to.
class OrderboardEntity final : public BuildingEntity {
 public:
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;
  platform::Ptr<IEntityTooltipController> CreateTooltipController() override;
};

class SeaOrderBoardEntity final : public BuildingEntity {
 public:
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;
  platform::Ptr<IEntityTooltipController> CreateTooltipController() override;
};

}  // namespace Ostrel
