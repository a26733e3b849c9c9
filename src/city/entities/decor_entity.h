#pragma once

#include "city/entities/entity.h"
#include "core/time/timer_manager.h"

namespace Ostrel {

class SimpleEntity;

// A decoration, a road or a fence. Some raise the rent of the houses around, and some wither.
class DecorEntity final : public Entity {
 public:
  static std::string DieTimeVar(int sceneId);  // the client variable that keeps it

  platform::Ptr<Vestra::TimerManager::ITimer> Timer;  // of one that withers
  void SetDieTime(platform::DateTime dieTime);

  bool GivesBonusTo(const SimpleEntity& house) const;
  void UpdateBonus();
  void ClearBonus();
  void AddToAffectedList(SimpleEntity& house);
  void RemoveFromAffectedList(SimpleEntity& house);

  void SetStored(bool value) override;
  void SetEnabled(bool) override { Entity::SetEnabled(true); }
  void Destroy() override;
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;

 private:
  void Init(const EntityOrigin& origin) override;
  void Activate();

  std::vector<platform::Ref<SimpleEntity>> affectedEntities;
};

}  // namespace Ostrel
