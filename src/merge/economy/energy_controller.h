#pragma once

#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/time.h"
#include "platform/stream/property.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Vestra {

class UserData;

// Energy as the merge game spends it. The count and its recovery are the city's; boosters add to that here.
class EnergyController final : public platform::Implements<platform::IFixedStep> {
 public:
  static inline platform::Ref<EnergyController> Instance;
  static constexpr int DefaultChargeMinute = 2, BoosterChargeMinute = 1;
  static constexpr float EventSpeedUpBooster = 0.3f;
  EnergyController();

  int Energy() const;
  int MaxEnergy() const;
  bool EnoughEnergy(int value = 1) const;
  bool UseEnergy(int value, AnalyticsController::EnergySpent spent);  // false: nothing was spent
  void AddEnergy(int energy);                                         // also beyond the maximum
  void FullCharge();

  // --- Boosters: the one of the shop, and the flowers of an event in all beds of the garden
  platform::Property<int> EnergyChargeTime{DefaultChargeMinute};  // minutes
  platform::Property<bool> PossibleBooster;
  float SpeedUp() const { return PossibleBooster.Get() ? 1 + EventSpeedUpBooster : 1; }
  static platform::Stream<float> ObservableEventSpeedUp(const platform::Stream<bool>& flags, float value) {
    return flags.Map([value](bool isOn) { return isOn ? value : 0.0f; });
  }
  platform::TimeSpan GetChargeTime(int multi = 1) const {
    return platform::TimeSpan::Minutes(multi * EnergyChargeTime.Get());
  }
  platform::DateTime NextEnergyChargeTime() const;
  platform::TimeSpan LeftChargeTime() const { return NextEnergyChargeTime() - platform::DateTime::Now(); }
  platform::TimeSpan LeftToBoosterPoint() const;  // which comes beside the city's; endless without one
  void CheckEnergy(float speed);
  platform::DateTime SetEnergyBooster();  // gives its end
  bool IsEnergyBooster(std::string_view eventKey, platform::DateTime& finalEndTime) const;

  // --- Times of endless energy, and of a raised maximum
  platform::Property<bool> EnergyInfinite, EnergyIncMax;
  void Sethuoli_wuqiongTime(platform::DateTime start, platform::DateTime end);
  void Addhuoli_wuqiongTime(int minutes);
  void Clearhuoli_wuqiongTime() { Sethuoli_wuqiongTime({}, {}); }
  platform::TimeSpan GetLefthuoli_wuqiongTime() const;
  void SetEnergyIncMax(platform::DateTime start, platform::DateTime end);
  void ProlongEnergyIncMax(platform::DateTime start, platform::DateTime end);  // never cuts one short
  void ClearEnergyIncMax() { SetEnergyIncMax({}, {}); }

  // While energy is endless, or protected by the city, nothing is spent.
  platform::Stream<bool> ObservableIsFree() const;
  platform::TimeSpan GetLeftFreeTime() const;

  void FixedStep(float) override;

 private:
  bool IsFree() const;
  void Checkhuoli_wuqiong();
  void CheckEnergyIncMax();
  std::string FlowerEvent() const;
  void NoteBooster(bool on);

  platform::Need<UserData> _userData;
};

// For a time, generators and chests hold more.
class ProductBuffController final : public platform::Implements<platform::IInitialize, platform::IFixedStep> {
 public:
  const platform::Property<float>& Buff() const;  // 0.2: a fifth more
  int CalcAmount(int amount) const { return amount + static_cast<int>(Buff().Get() * amount); }

  void SetBuff(platform::DateTime start, platform::DateTime end, float buffPer);
  void ProlongBuff(platform::DateTime start, platform::DateTime end, float buffPer);  // never cuts one short
  void AddBuff(int minutes, float buffPer);
  void ClearBuff() { SetBuff({}, {}, 0); }
  void CheckBuff();
  void ImmediatelyIncreaseProduct(float per);  // of all that the player has

  void Initialize() override { CheckBuff(); }
  void FixedStep(float) override { CheckBuff(); }

 private:
  platform::Need<UserData> _userData;
};

}  // namespace Vestra
