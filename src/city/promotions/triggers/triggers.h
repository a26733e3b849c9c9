#pragma once

#include "city/promotions/promotion_type.h"
#include "core/time/timer_manager.h"

// The triggers that promotions make for themselves. Those of the server are in configured_triggers.h.
namespace Ostrel {

class ActionData;
class ItemResource;

// Watches one fact of the city, and fires when it holds.
class ITrigger : public platform::Counted {
 public:
  platform::Event<> OnTriggered;
  bool Triggered = false;

  // It may fire before this returns.
  void StartTracking() {
    StopTracking();
    Watch();
  }
  void StopTracking() { Untie(); }
  void Clear() { OnTriggered.Clear(); }
  void Trigger() {
    Triggered = true;
    OnTriggered();
  }

 protected:
  virtual void Watch() = 0;  // what it ties to `this` ends with the tracking
  // For a fact that can cease to hold.
  void Evaluate(bool holds) {
    Triggered = holds;
    if (holds) OnTriggered();
  }
  void TriggerAt(platform::DateTime time);  // at once when that has come
};

// It fires when it is told to, tracked or not.
class CustomTrigger final : public ITrigger {
  void Watch() override {}
};

class TimeTrigger final : public ITrigger {
 public:
  explicit TimeTrigger(platform::DateTime endTime) : EndTime(endTime) {}
  const platform::DateTime EndTime;

 private:
  void Watch() override { TriggerAt(EndTime); }
};

// It fires at each signal.
class ObservableTrigger : public ITrigger {
 public:
  ObservableTrigger() = default;
  explicit ObservableTrigger(platform::SignalStream signals) : observable(std::move(signals)) {}

 protected:
  virtual platform::SignalStream CreateObservable() { return platform::Empty(); }

 private:
  void Watch() final;
  std::optional<platform::SignalStream> observable;
};

// --- The city

class BuildEntityTrigger final : public ITrigger {
 public:
  explicit BuildEntityTrigger(int entityId) : entityId(entityId) {}

 private:
  void Watch() override;
  const int entityId;
};

class AllExpansionsUnlockedTrigger final : public ITrigger {
 public:
  AllExpansionsUnlockedTrigger();

 private:
  void Watch() override;
  const int expansionCount;
};

class ConnectFBTrigger final : public ITrigger {
  void Watch() override;
};

// All of them.
class QuestFinishedTrigger final : public ITrigger {
 public:
  explicit QuestFinishedTrigger(std::vector<int> questIds) : questIds(std::move(questIds)) {}
  platform::Event<> OnOneQuestFinished;

 private:
  void Watch() override;
  bool AreAllFinished() const;
  const std::vector<int> questIds;
};

// Any of them.
class PromotionStatusTrigger final : public ITrigger {
 public:
  PromotionStatusTrigger(std::vector<int> promotionIds, PromotionStatus status)
      : promotionIds(std::move(promotionIds)), status(status) {}

 private:
  void Watch() override;
  void Check();
  const std::vector<int> promotionIds;
  const PromotionStatus status;
};

// --- Items

// It is heard once.
class CollectItemsTrigger final : public ITrigger {
 public:
  explicit CollectItemsTrigger(const ItemResource& needed);

 private:
  void Watch() override;
  void Check();
  const int itemId, count;
};

class ItemsAllEmptyTrigger final : public ITrigger {
 public:
  explicit ItemsAllEmptyTrigger(std::vector<int> itemIds) : itemIds(std::move(itemIds)) {}

 private:
  void Watch() override;
  void Triggle();
  const std::vector<int> itemIds;
};

// --- Purchases

class PaymentTrigger final : public ITrigger {
 public:
  explicit PaymentTrigger(std::string productId) : productId(std::move(productId)) {}

 private:
  void Watch() override;
  const std::string productId;
};

// The action has been bought as often as it can be.
class MultiPaymentTrigger final : public ITrigger {
 public:
  explicit MultiPaymentTrigger(const ActionData& action);

 private:
  void Watch() override;
  void Check();
  const int actionId;
  const std::string productId;
};

class PaymentCountTrigger final : public ITrigger {
 public:
  explicit PaymentCountTrigger(bool isPayer) : isPayer(isPayer) {}

 private:
  void Watch() override;
  const bool isPayer;
};

}  // namespace Ostrel
