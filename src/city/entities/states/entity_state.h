#pragma once

#include <string>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Ostrel {

ENUM(EntityStateType, Building, Disastering, Timer, Loot, Waiting, Preparing, Disabled, Coupon, Advertisement,
     ProductionQueue);

// What an entity is doing. Those that need nothing but their type are of this very class.
class EntityState : public platform::Counted {
 public:
  explicit EntityState(EntityStateType stateType) : StateType(stateType) {}

  EntityStateType StateType;

  virtual void OnDestroy() {}  // another one takes its place
  virtual std::string ToString() const;
};

// A finished production waits to be collected.
class ProductionLootState final : public EntityState {
 public:
  explicit ProductionLootState(int productionId)
      : EntityState(EntityStateType::Loot), ProductionId(productionId) {}

  const int ProductionId;
};

}  // namespace Ostrel
