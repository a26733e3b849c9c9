#pragma once

#include <optional>

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/progress/settings_tables.h"
#include "city/config/resource.h"
#include "city/net/objects/player_data.h"
#include "core/time/timer_manager.h"
#include "platform/stream/property.h"
#include "telemetry/ads/show_ad_manager.h"

namespace Ostrel {

// How many advertisements a feature may still show. They come back one at a time.
class AdCounter final : public platform::Counted {
 public:
  explicit AdCounter(ShowAdData::Placement placement);

  void SetAdsInfo(ShowAdData::CurrentAds ads);
  bool IsAdsAvailable() const;
  int Count() const { return currentAdsCount; }
  int MaxCount() const { return maxAdsCount; }
  int Timeout() const { return nextAdTimeout; }                   // seconds until one is back
  const platform::Ptr<Vestra::TimerManager::ITimer> nextAdTimer;  // active while one is on its way back

 private:
  void GiveOneBack();

  const int maxAdsCount, nextAdTimeout;
  int currentAdsCount = 0;
};

// Watches one of the two pools of energy and fills it again, a point at a time. The balance itself is the
// currency manager's.
class Energy final : public platform::Counted {
 public:
  Energy(AwardType energyType, const EnergyData& energyData, ShowAdData::Placement adPlacementData,
         ConfigsLib::EnergyUiData energyUiData);

  const AwardType EnergyType;
  const EnergyData Data;
  const ConfigsLib::EnergyUiData UiData;

  int Value() const;
  int MaxEnergy() const;
  bool IsBehind() const;       // points that have come back since are still to be added
  bool HaveEnergy(int count);  // when it is too little, its window opens
  bool TryToUse(int /*sceneId*/, int /*count*/) const { return true; }  // building costs none
  void RestoreEnergy();
  void OnClockPutBack(platform::TimeSpan by);    // the device's: the next point comes when it would have come
  void DoMessage(int sceneId, int count) const;  // what it has cost, over that entity
  static void SetEnergyCount(int count);         // of both pools, for developers

  platform::Property<bool> EnergyIsRecovering;
  const platform::Ptr<Vestra::TimerManager::ITimer> Timer;  // of the next point
  platform::Event<AwardType> OnEnergyLimitReached;
  platform::Event<> OnEnergyLimitReachedByTimer;

  bool IsAdsAvailable() const { return ads_->IsAdsAvailable(); }
  Vestra::TimerManager::IReadOnlyTimer& NextAdTimer() const { return *ads_->nextAdTimer; }
  void ShowAd();
  platform::Event<Vestra::ShowResult, std::optional<ShowAdResponse>> OnShowAdResult;

 private:
  void StartStep(platform::TimeSpan length);
  void OnStepEnded();
  void OnCurrencyCountChanged(AwardType type, int count, int diff);
  AdPlacementType AdPlacement() const;
  void OnAdResult(Vestra::ShowResult result, const std::optional<ShowAdResponse>& response,
                  AdPlacementType placement);

  platform::DateTime nextEnergyUpdate;
  int overTime = 0;  // seconds by which the last step ended late; the next one is so much shorter
  const platform::Ptr<AdCounter> ads_;
};

namespace EnergyHelper {
bool IsEnergyResource(const Resource& resource);
Energy& GetEnergy(const Resource& resource);
}  // namespace EnergyHelper

// A time during which energy is free. The server knows how much of it is left.
class ProtectEnergy final : public platform::Counted {
 public:
  explicit ProtectEnergy(const ProtectEnergyData& protectEnergyData);

  platform::Property<bool> ProtectEnergyIsActive;  // past its end too, until the server has confirmed that
  bool IsActive() const { return DeltaTime > 0; }
  int Value() const;
  std::optional<platform::DateTime> EndDate() const;
  platform::TimeSpan GetDuration() const;  // what is left
  void StartTimer(platform::TimeSpan duration) { Timer->Restart(duration); }
  const platform::Ptr<Vestra::TimerManager::ITimer> Timer;

 private:
  void Take(int seconds);
  void CheckState();
  void OnCurrencyCountChanged(AwardType type, int count, int diff);
  void OnEnded();
  void AskServer();

  int DeltaTime = 0;  // seconds from the start on
  std::optional<platform::DateTime> StartDate;
};

}  // namespace Ostrel
