/*
 * Counts what the player spends in dollars and jewels by day and by week, with a total for dollars
 * alone. Every read and every addition passes through SpentToday or SpentThisWeek, which first
 * clear a sum whose period is over.
 */
#include "merge/shop/spent_data_local.h"

#include "platform/object/described.h"

namespace Vestra {

template <>
DESCRIBE(SpentDataF) {
  // DailyTime is stored beside the sum, as it tells whether the sum's day or week has passed.
  FIELDS(Spent, DailyTime);
}
template <>
DESCRIBE(SpentDataI) {
  FIELDS(Spent, DailyTime);
}
DESCRIBE(USDSpentDataLocal) { FIELDS(DailyData, WeeklyData, TotalUSDSpent); }
DESCRIBE(JewelSpentDataLocal) { FIELDS(DailyData, WeeklyData); }

namespace {

template <class T>
T& SpentToday(SpentData<T>& day) {
  if (day.TryChangeDay()) day.Clear();
  return day.Spent;
}
template <class T>
T& SpentThisWeek(SpentData<T>& week) {
  if (week.TryChangeWeek()) week.Clear();
  return week.Spent;
}

}  // namespace

void USDSpentDataLocal::AddSpentUSD(float usd) {
  SpentThisWeek(WeeklyData) += usd;
  SpentToday(DailyData) += usd;
  TotalUSDSpent += usd;
}
// Not const, because even a read may clear last week's sum.
float USDSpentDataLocal::GetSpentWeeklyUSD() { return SpentThisWeek(WeeklyData); }
float USDSpentDataLocal::GetSpentDailyUSD() { return SpentToday(DailyData); }

void JewelSpentDataLocal::AddSpentJewel(int jewel) {
  SpentThisWeek(WeeklyData) += jewel;
  SpentToday(DailyData) += jewel;
}
float JewelSpentDataLocal::GetSpentWeeklyJewel() { return SpentThisWeek(WeeklyData); }
float JewelSpentDataLocal::GetSpentDailyJewel() { return SpentToday(DailyData); }

}  // namespace Vestra
