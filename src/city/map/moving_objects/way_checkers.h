#pragma once

#include <span>
#include <vector>

#include "core/results/callback.h"

namespace Ostrel {

class BuildingEntity;
class Entity;

// Watches the buildings of the shown city on which a way depends.
class BaseCheckerMObject : public platform::Counted {
 public:
  void Destroy() { Untie(); }
};

// Tells once, when all of them are finished. Never when the city lacks one.
class IsBuildCheckerMObject final : public BaseCheckerMObject {
 public:
  IsBuildCheckerMObject(std::span<const int> ids, Vestra::Callback<> enableAction);

 private:
  void Check();

  Vestra::Callback<> enableAction;
  std::vector<platform::Ref<BuildingEntity>> awaited;
};

// Tells at once and at every change of its state whether a building is at work.
class IsProductionCheckerMObject final : public BaseCheckerMObject {
 public:
  IsProductionCheckerMObject(int entityId, Vestra::Callback<> enableAction, Vestra::Callback<> disableAction);

 private:
  void CheckState();

  Vestra::Callback<> enableAction, disableAction;
  platform::Ref<Entity> entity;
};

}  // namespace Ostrel
