#pragma once

#include "city/net/objects/player_data.h"
#include "core/constants/city_game.h"
#include "core/time/timer_manager.h"

namespace Ostrel {

// The five days of the daily bonus, and the building that the last one offers.
class DailyRoll final : public platform::Counted {
 public:
  explicit DailyRoll(const DailyRollAutoApi& data);  // with both its day and its start

  static constexpr std::string_view CurrentDailyEntity = "current_dailyroll_entity";
  static constexpr int DaysTotal = 5;
  const platform::DateTime EndRollDateTime;  // of the calendar: the clocks may change on the way
  const int DaySessionStarted;

  static bool canHaveMoreBonus(int entityID, int itemID);
  static bool CanHaveMoreCasino();
  static bool CanHaveMoreBonusEntity();
  // The casino first. Then the one of which the player has fewest, until he has five. Raises when he can have
  // no more of any.
  static ChipsEntityBonusData GetEnableEntityBonusData();
  static std::string DebugSetCurrentDailyEntity(int id);
};

struct DayliExpeditionFreeEnergyAutoApi {
  static void Describe(platform::Description<DayliExpeditionFreeEnergyAutoApi>);
  std::int64_t NextFreeEnergyTime = 0;
  int AwardEnergyCount = 0;
  bool HaveAwardEnergy = false;
};

// The expedition energy that is free once a day. Whoever asks for it also gives it.
class DayliExpeditionFreeEnergy final : public platform::Counted {
 public:
  explicit DayliExpeditionFreeEnergy(const DayliExpeditionFreeEnergyAutoApi& data);

  bool HaveAwardEnergy;
  const int AwardEnergyCount;
  platform::Ptr<Vestra::TimerManager::ITimer> NextFreeenergyTimer;  // empty while the first award waits

  void GetFreeEnergy();
  platform::Stream<Resources> OnGetFreeEnergyObservable() const { return taken_; }

 private:
  void WaitUntil(std::int64_t serverTime);

  platform::Subject<Resources> taken_;
};

}  // namespace Ostrel
