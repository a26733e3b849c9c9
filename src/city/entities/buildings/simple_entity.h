#pragma once

#include "city/entities/buildings/building_entity.h"

namespace Ostrel {

class DecorEntity;

// A house. It pays rent again and again, and more of it with decorations near by.
class SimpleEntity final : public BuildingEntity {
 public:
  static constexpr int MAX_DECOR_RAD = 7;
  static constexpr int MAX_PERCENT_BONUS = 500;
  static int SumOfBonuses(const std::vector<platform::Ref<DecorEntity>>& decorations);

  void InitSimple(platform::DateTime endTime);
  void SetFirstState() override;
  void Destroy() override;

  int TotalBonus() const { return totalBonus; }  // in percent
  int GetCurrentSimpleEntityBonus();             // counted anew
  bool CanGetBonusFromDecor() const;
  bool IsAffectedBy(const DecorEntity& decor) const;
  void UpdateBonus();
  void OnDecorAdded(DecorEntity& decor);
  void OnDecorRemoved(DecorEntity& decor);

 private:
  void Init(const EntityOrigin& origin) override;
  void NetworkSendLoot(Answered callback) override;
  void Looted() override;
  void MakeTimerState(platform::DateTime endTime);
  void ClearBonus();

  std::vector<platform::Ref<DecorEntity>> closestDecorWithBonus;
  int totalBonus = 0;
};

}  // namespace Ostrel
