#pragma once

#include <utility>

#include "city/entities/buildings/production_entities.h"

namespace Ostrel {

class ProductionQueueState;
class Request;
enum class SpeedUpCostType;

// A building in which the player lines up products, as many as it has slots.
class ProductionQueueEntity : public WaitingBuildingEntity {
 public:
  int ProductionSlotsCount() const { return productionSlotsCount_; }
  void SetProductionSlotsCount(int count) { productionSlotsCount_ = count; }
  platform::SignalStream SlotsChangedObservable() const { return slotsChangedSubject; }
  bool CanStartProduction() const;

  // The saved products with their end times.
  void InitState(const std::vector<std::pair<int, platform::DateTime>>& productions);
  // The caller of these three has paid.
  void BuyProductionSlot(int slotIndex);
  void StartProduction(int productionId, platform::TimeSpan duration);
  void SpeedUpProduction(Request& request);
  // What the caller is to give to the player; none when the slot is not ready.
  std::optional<Resources> LootProductionSlot(int slotIndex, Resources takenWithIt = {});

  Resources GoodsInWork() const;  // and those that are ready

  virtual SpeedUpCostType SpeedUpType() const = 0;
  virtual std::string GetProductionIconName(int productionId) const = 0;
  virtual Resources GetLootAwards(int productionId) const = 0;
  virtual platform::TimeSpan GetProductionDuration(int productionId) const = 0;

 protected:
  void Init(const EntityOrigin& origin) override;
  virtual platform::Ptr<Request> GetAddProductionRequest(int productionId) const = 0;
  virtual platform::Ptr<Request> GetLootRequest(int slotIndex) const = 0;
  virtual void NotifyProductionStart(int) {}
  virtual void NotifyLootComplete(int productionId);

 private:
  platform::Ptr<ProductionQueueState> CreateProductionState();
  void StartNextProduction();
  void OnPrepareComplete();
  void OnProductionComplete(bool isSpeedUp);

  int productionSlotsCount_ = 0;
  platform::Subject<platform::Nothing> slotsChangedSubject;
};

// Its products are recipes.
class CraftEntity final : public ProductionQueueEntity {
 public:
  SpeedUpCostType SpeedUpType() const override;
  std::string GetProductionIconName(int craftId) const override;
  Resources GetLootAwards(int craftId) const override;
  platform::TimeSpan GetProductionDuration(int craftId) const override;
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;
  platform::Ptr<IEntityTooltipController> CreateTooltipController() override;

 private:
  platform::Ptr<Request> GetAddProductionRequest(int craftId) const override;
  platform::Ptr<Request> GetLootRequest(int slotIndex) const override;
  void NotifyProductionStart(int craftId) override;
  void NotifyLootComplete(int craftId) override;
};

}  // namespace Ostrel
