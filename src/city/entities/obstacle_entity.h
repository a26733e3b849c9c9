#pragma once

#include "city/entities/entity.h"
#include "platform/loop/task.h"

namespace Ostrel {

enum class PayResult;

// A tree, a rock or rubble that the player pays to have removed. On an expedition it is dug away, also a part
// at a time.
class ObstacleEntity final : public Entity {
 public:
  std::optional<Resources> DestroyBonus;  // what digging can still bring
  std::optional<int> EnergyHealth;        // what digging still takes
  platform::Event<int> EnergyHealthChanged;
  platform::Stream<int> EnergyHealthChangedObservable() { return ValuesOf(EnergyHealthChanged, *this); }

  Resources DestroyPriceFull() const;
  Resources DestroyPrice() const;  // what is left of it

  platform::Ptr<platform::Job> Demolish();
  // Asks the player once for all of them. Whether they are gone.
  static platform::Task<bool> Demolish(std::vector<platform::Ptr<ObstacleEntity>> obstacles);
  void DemolishImmediately();

  void DestroyEntity();
  void SellEntity(Answered callback = {});
  void DamageEntity(int energyCount, Answered callback = {});

  // What the items would cost that the player lacks.
  static int GetCashPriceToGet(const Resources& resources);
  static int GetCashPriceToGet(const Resource& resource);

  void SetEnabled(bool) override { Entity::SetEnabled(true); }
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;

 private:
  void Init(const EntityOrigin& origin) override;
  platform::Task<> DemolishInternal();
  platform::Task<> ExpeditionDamage();
  platform::Task<bool> Pay(Resources price);
  void TakeDamage(std::optional<int> energy);
  Resources PriceWithEnergy(int energy) const;
  platform::Ptr<platform::Tie> GetAnalyticsChecker();
};

}  // namespace Ostrel
