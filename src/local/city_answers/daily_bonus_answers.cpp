#include <algorithm>

#include "city/config/configs_lib/progress_tables.h"
#include "core/constants/city_game.h"
#include "local/city/city.h"
#include "local/city/city_clock.h"
#include "local/city/city_tables.h"
#include "local/shipped_table.h"

// What greets a player who comes back: the daily bonus, and the news of converted diamonds.
namespace Vestra {

using namespace platform;

namespace {

constexpr int daysOfRoll = 5;

// From the second start on, until today's is taken. The game ticks the days before today's as received, so
// whoever has missed one begins anew.
void OfferDailyBonus(LocalCity& city) {
  const JsonObject bonus = city.Section("dailyBonus"), roll = city.Section("dailyRollAuto");
  const std::int64_t today = DayOf(ServerSeconds()), takenOn = bonus.GetLong("takenOn", 0);
  roll.Clear();
  if (!bonus.Contains("firstDay")) {
    bonus.Set("firstDay", today);
  } else if (today > takenOn) {
    if (takenOn != today - 1) bonus.Set("firstDay", today);
    const std::int64_t daysBehind = (today - bonus.GetLong("firstDay", 0)) % daysOfRoll;
    roll.Set("day", daysBehind + 1);
    roll.Set("start", StartOfDay(today - daysBehind));
    roll.Set("offeredOn", today);
  }
  city.HasChanged();
}

JsonArray FirstMissingChip(LocalCity& city) {
  for (const auto& chip : Ostrel::DailyBonus::CHIPS) {
    if (city.Holds(chip.ItemID) < chip.Count)
      return JsonArray::Of(JsonObject{{"type", "item"}, {"itemId", chip.ItemID}, {"count", chip.Count}});
  }
  return {};
}

JsonArray BonusOfDay(int day, bool isDoubled) {
  const auto& rows = ShippedTable<ConfigsLib::DbDailyBonus>().Bonuses;
  const auto row = std::ranges::find(rows, day, &ConfigsLib::DbBonus::Id);
  if (row == rows.end()) Raise("There is no bonus for day {}", day);
  std::vector<ConfigsLib::DbResource> awards = row->Resources;
  for (ConfigsLib::DbResource& award : awards) award.Count *= isDoubled ? 2 : 1;
  return CityTables::Drop(awards);
}

// It is the bonus of the day on which the session began.
JsonObject ChoiceDailyBonus(LocalCity& city, const JsonObject& question) {
  const JsonObject roll = city.Section("dailyRollAuto");
  const int day = roll.GetInt("day", 0);
  const bool wantsChip = question.Contains("type") && question.GetText("type") == "item";
  if (day == 0 || (wantsChip && day != daysOfRoll)) return city.Give({});
  const JsonArray awards =
      wantsChip ? FirstMissingChip(city) : BonusOfDay(day, question.GetBool("show_ad", false));
  if (awards.IsEmpty()) return city.Give({});
  city.Section("dailyBonus").Set("takenOn", roll.GetLong("offeredOn", 0));
  roll.Clear();
  return city.Give(awards);
}

void ForgetSeenConversion(LocalCity& city) {
  if (city.Section("clientVars").Contains("cash_denomination")) city.Profile().Remove("cash_denomination");
}

const SessionSteps dailyBonusSteps{{"daily bonus", OfferDailyBonus},
                                   {"cash conversion", ForgetSeenConversion}};
const CityAnswers dailyBonusAnswers{{"ChoiceDailyBonus", ChoiceDailyBonus}};

}  // namespace
}  // namespace Vestra
