/*
 * Declares the helpers that sell the rest of a building's wait. The common one does the work on
 * whatever timer Running gives, and the two derived ones narrow that to one kind of state.
 */
#pragma once

#include "city/config/resource.h"
#include "core/results/callback.h"
#include "platform/loop/time.h"

namespace Ostrel {

class BuildingEntity;
class ProductionEntity;
class TimerState;
// A scoped enum has int beneath it unless told otherwise, so this is enough to pass it by value.
enum class PayConfirmType;
enum class PayResult;

// The wait of one building, which can be skipped for cash.
class ISpeedUp : public platform::Counted {
 public:
  virtual bool IsActive() const = 0;
  virtual platform::TimeSpan TimeLeft() const = 0;
  virtual platform::Ptr<Resource> Cost() const = 0;
  // The result comes through the callback, which may run before this returns.
  virtual void TryToSpeedUp(PayConfirmType payConfirmType, Vestra::Callback<PayResult> callback) = 0;
};

// Whatever the building is waiting for.
class CommonSpeedUpHelper : public ISpeedUp {
 public:
  explicit CommonSpeedUpHelper(BuildingEntity& entity);

  bool IsActive() const final { return Running() != nullptr; }
  platform::TimeSpan TimeLeft() const final;
  platform::Ptr<Resource> Cost() const override;
  void TryToSpeedUp(PayConfirmType payConfirmType, Vestra::Callback<PayResult> callback) override;

 protected:
  // Null when there is nothing to skip. IsActive and TimeLeft are final and rest on this, so a
  // derived helper changes them here.
  virtual TimerState* Running() const;
  // For the end of the payment; it outlives this helper.
  Vestra::Callback<PayResult> FinishingThen(Vestra::Callback<PayResult> callback) const;

  const platform::Ptr<BuildingEntity> entity;
};

class FactorySpeedUpHelper final : public CommonSpeedUpHelper {
 public:
  explicit FactorySpeedUpHelper(ProductionEntity& entity);

 private:
  TimerState* Running() const override;
};

// A step of construction.
class CooldownSpeedUpHelper final : public CommonSpeedUpHelper {
 public:
  using CommonSpeedUpHelper::CommonSpeedUpHelper;

  bool IsPreparing() const;
  platform::TimeSpan TimeTotal() const;
  bool IsFree() const;
  platform::Ptr<Resource> Cost() const override;
  void TryToSpeedUp(PayConfirmType payConfirmType, Vestra::Callback<PayResult> callback) override;

 private:
  TimerState* Running() const override;
};

}  // namespace Ostrel
