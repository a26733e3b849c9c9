/*
 * Turns tariffs of waiting time into diamonds. A load builds one table for each type, and a
 * question finds the table and walks its parts from the shortest time on, adding up what each
 * costs. The rows keep their order, so their ends must rise.
 */
#include "city/config/prices/speed_up_cost_db.h"

#include <cmath>

namespace Ostrel {

using namespace platform;

// An end below 1 stands for no end, so such a row takes all the time that is left.
SpeedUpCostDB::SpeedUpTimeSpan::SpeedUpTimeSpan(const ConfigsLib::DbSpeedupCosts::DbTimeInfo& row)
    : TimeTo(row.To < 1 ? TimeSpan(INT64_MAX) : TimeSpan::Seconds(static_cast<double>(row.To))),
      FlushTimer(TimeSpan::Seconds(static_cast<double>(row.FlushTimer))) {
  // FlushTimer is the divisor of the cost, so zero must not get through.
  if (row.FlushTimer < 1) Raise("a diamond must buy some time, not {} s", row.FlushTimer);
}

int SpeedUpCostDB::SpeedUpCostTable::GetSpeedUpCost(TimeSpan time) const {
  if (time <= TimeSpan()) return 0;  // a timer that has run out pays nothing back
  TimeSpan previousEnd;
  double cost = 0;
  for (const SpeedUpTimeSpan& span : TimeSpans) {
    // A time equal to the end goes on to the next part, where nothing is left and nothing is
    // added.
    const bool isLast = span.TimeTo > time;
    const TimeSpan within = (isLast ? time : span.TimeTo) - previousEnd;
    // Each part is rounded up by itself: with 10 s a diamond up to 60 s and 60 s after that, 65 s
    // cost 6 + 1.
    cost += std::ceil(within.TotalSeconds() / span.FlushTimer.TotalSeconds());
    if (isLast) break;
    previousEnd = span.TimeTo;
  }
  return static_cast<int>(cost);
}

int SpeedUpCostDB::GetSpeedUpCost(TimeSpan time, SpeedUpCostType type) const {
  const auto found = speedUpTimeTablesDict.find(type);
  if (found == speedUpTimeTablesDict.end()) Raise("nothing says what it costs to speed up {}", ToText(type));
  return found->second.GetSpeedUpCost(time);
}

void SpeedUpCostDB::DbInitialized(bool) {
  Given(Db.Constants, "constants");
  speedUpTimeTablesDict.clear();
  for (const auto& row : Given(Db.TimeTable, "timeTable")) {
    SpeedUpCostTable table;
    if (!FromName(row.Id, table.Type)) Raise("\"{}\" can't be sped up", row.Id);
    for (const auto& time : row.Times) table.TimeSpans.emplace_back(time);
    // Without this check the later tariff would silently replace the earlier one.
    if (speedUpTimeTablesDict.contains(table.Type)) Raise("{} has two tariffs", row.Id);
    speedUpTimeTablesDict[table.Type] = std::move(table);
  }
}

}  // namespace Ostrel
