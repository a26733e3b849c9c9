#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/time/timer_manager.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

class UnitBehaviourBase;
class VodirazeLogic;

// Keeps the shown location lively: as many walkers and cars as its roads and houses call for.
class UnitsManager final : public platform::Counted {
 public:
  static constexpr float CARS_RATIO = .25f;
  static constexpr int MAX_UNITS = 250;
  static constexpr platform::TimeSpan UNITS_SPAWN_PERIOD = platform::TimeSpan::Seconds(3.5);

  // What decides how many there are.
  struct Census {
    int houses = 0, inhabitants = 0, roadCells = 0;

    int MaxUnits() const;
  };

  UnitsManager();  // when the first location stands; it gets its first units at once

  void LocationChange();  // the same for each later one
  void Restart();         // when the load is over: further units, and the monster may come
  void ClearAllUnits();

  void SetActive(bool enable);  // whether new ones come as time goes by
  void SetAllEnabled(bool enabled);
  void ShowAll(bool val);  // hidden ones stand still

  // So many of this template are kept, whatever the limit says; further ones go at once.
  void SetSpecialUnit(const std::string& id, int min);
  void StartZombieApocalypse(int remainZombieCount, bool firstPass);

  const std::vector<platform::Ref<UnitBehaviourBase>>& Units() const { return units; }
  int MaxUnits() const { return maxUnits; }

 private:
  void UpdateUnitsCount();
  void StartLoad();
  void ActivateTimer();
  void OnTimer();

  void AddUnit(bool initial);
  std::string_view MissingSpecialUnit() const;
  std::string_view PickOrdinaryUnit() const;
  void CreateUnit(std::string_view name, bool initial);
  void Despawn(UnitBehaviourBase& unit);
  void OnUnitDestroyed(UnitBehaviourBase& unit);
  std::vector<platform::Ref<UnitBehaviourBase>> UnitsNamed(std::string_view name) const;

  void ShowVodiraze();
  void HideVodiraze();
  void OnQuestFinished(int questId);

  int maxUnits = 0;
  std::vector<platform::Ref<UnitBehaviourBase>> units;  // each is named after its template
  platform::OrderedMap<std::string, int> specialUnits;
  platform::Ptr<Vestra::TimerManager::ITimer> timer;
  platform::Ptr<VodirazeLogic> vodirazeLogic;
};

}  // namespace Ostrel
