/*
 * Declares the sums of spending that are stored with a time stamp, so that each can start again
 * from zero when its period ends.
 */
#pragma once

#include "platform/object/enum.h"
#include "savedata/counters/daily_data.h"

// What the player spends: in a day, in a week, in all.
namespace Vestra {

// The same type serves for a day and a week; which one it is depends on whether its user asks
// TryChangeDay or TryChangeWeek.
template <class T>
struct SpentData : DailyData {
  static void Describe(platform::Description<SpentData>);
  T Spent = 0;
  void Clear() { Spent = 0; }
};
using SpentDataF = SpentData<float>;
using SpentDataI = SpentData<int>;

struct USDSpentDataLocal {
  static void Describe(platform::Description<USDSpentDataLocal>);
  SpentDataF DailyData;
  SpentDataF WeeklyData;
  float TotalUSDSpent = 0;

  void AddSpentUSD(float usd);
  float GetSpentWeeklyUSD();
  float GetSpentDailyUSD();
};

struct JewelSpentDataLocal {
  static void Describe(platform::Description<JewelSpentDataLocal>);
  SpentDataI DailyData;
  SpentDataI WeeklyData;

  void AddSpentJewel(int jewel);
  float GetSpentWeeklyJewel();
  float GetSpentDailyJewel();
};

}  // namespace Vestra
