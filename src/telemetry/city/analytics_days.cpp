/*
 * Keeps the player's calendar in Preferences: first launch, days with a launch, log-in streak,
 * last purchase and advertisements watched each day. AppLaunchMoment runs at the start, writes
 * these records and tells the events that follow from them, and the static readers work the
 * figures out anew from the stored texts at each call. Days are stored as ten-character texts by
 * the device's own clock, and lists of them as one joined text.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "platform/files/key_value_file.h"
#include "platform/text/format.h"
#include "platform/text/texts.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

std::string DayText(DateTime time) {
  std::string text;
  time.Spell(text);
  return text.substr(0, 10);
}

// Compares calendar days, not hours: from late yesterday evening to just after midnight is already
// 1. The day given should be at midnight.
int DaysSince(DateTime day) { return (DateTime::Now().Date() - day).DaysPart(); }

// Lists are kept joined by ";".
std::vector<std::string> KeptList(std::string_view key) {
  std::vector<std::string> entries;
  const std::string stored = Preferences().GetText(key);
  // For "a;b" the first turn ends at 1 and the second at the text's length, as find has no further
  // ";". Empty text gives an empty list. An entry must not contain ";" itself, or it would come
  // back as two.
  for (std::size_t at = 0; at < stored.size();) {
    const std::size_t end = std::min(stored.find(';', at), stored.size());
    entries.push_back(stored.substr(at, end - at));
    at = end + 1;
  }
  return entries;
}
void KeepList(std::string_view key, const std::vector<std::string>& entries) {
  Preferences().Set(key, Joined(entries, ";"));
}

constexpr std::string_view launchRecord = "LaunchRecord";    // the days with a launch
constexpr std::string_view watchAdRecord = "WatchAdRecord";  // 2024-01-31_5: advertisements of that day

}  // namespace

// 6 days give "lt7", 7 days give "ge7".
Analytics::Parameters Analytics::Interval(int days) {
  return {{"days", std::to_string(days)}, {"type", std::string(days < 7 ? "lt7" : "ge7")}};
}

void Analytics::AppLaunchMoment() {
  // Must come before SetLaunchRecord, which sets LastLogin to today and would turn the interval
  // into 0.
  MergeSingleTrack("login_interval_days", Interval(LoginIntervalDays()), true);
  RecordFirstLaunchTime();
  SetLaunchRecord();
  Preferences().Flush();
  TellDaysSinceInstall();
  // Counted after SetLaunchRecord, so today is among the days; more than 2 means that the third
  // day is enough.
  if (GetTotalPlayGameDays(7) > 2) MergeSingleTrack("v1_3days_login_within_7days");
}

// Only the band in which the present day lies.
void Analytics::TellDaysSinceInstall() {
  const int days = InstallAppDays();
  // Runs from the highest band down and stops at the first that fits: day 8 tells login_ge_7_days
  // and not login_ge_2_days, day 1 tells nothing.
  for (const int band : {30, 15, 7, 2}) {
    if (days >= band) return MergeSingleTrack(Format("login_ge_{}_days", band));
  }
}

void Analytics::RecordFirstLaunchTime() {
  // Written once and then left alone, since all counting from the first launch rests on it. The
  // moment serves IsWithin24H, the day the counts of days.
  if (!Preferences().GetText("FirstLaunchMoment").empty()) return;
  std::string now;
  DateTime::Now().Spell(now);
  Preferences().Set("FirstLaunchMoment", now);
  Preferences().Set("FirstLaunchDay", GetTodayString());
}

void Analytics::SetLaunchRecord() {
  KeyValueFile& kept = Preferences();
  const std::string today = GetTodayString(), last = kept.GetText("LastLogin");
  if (std::vector<std::string> days = KeptList(launchRecord); std::ranges::count(days, today) == 0) {
    days.push_back(today);
    KeepList(launchRecord, days);
  }
  // A second start on the same day must not raise the streak or the total.
  if (last == today) return;
  // With a streak of 4, a last log-in yesterday makes it 5, and one three days ago sets it back to
  // 1. At the very first log-in it goes from 0 to 1.
  const bool continues = last.empty() || DaysSince(ConvertTime(last)) == 1;
  kept.Set("ContinuousLoginDays", continues ? ContinuousLoginDays() + 1 : 1);
  kept.Set("LastLogin", today);
  kept.Set("TotalLoginDays", TotalLoginDays() + 1);
}

std::string Analytics::GetTodayString() { return DayText(DateTime::Now()); }

DateTime Analytics::ConvertTime(const std::string& text) {
  DateTime time;
  // Ten characters are a day alone and get midnight added; longer text is read as it stands.
  // Unreadable text counts as the present moment, with a warning.
  if (time.Unspell(text.size() == 10 ? text + "T00:00:00" : text)) return time;
  LogWarning("[Analytics] Convert DateTime Format Error: {}", text);
  return DateTime::Now();
}

DateTime Analytics::FirstLaunchDay() {
  const std::string day = Preferences().GetText("FirstLaunchDay");
  // Before a first launch is recorded today stands in for it, so InstallAppDays gives 1.
  return day.empty() ? DateTime::Now().Date() : ConvertTime(day).Date();
}
DateTime Analytics::FirstLaunchMoment() {
  const std::string moment = Preferences().GetText("FirstLaunchMoment");
  return moment.empty() ? DateTime::Now() : ConvertTime(moment);
}
// After a first launch at 23:00 this gives 2 an hour later, while IsWithin24H stays true until
// 23:00 of the next day.
int Analytics::InstallAppDays() { return (DateTime::Now().Date() - FirstLaunchDay()).DaysPart() + 1; }
bool Analytics::IsWithin24H() { return (DateTime::Now() - FirstLaunchMoment()).TotalHours() <= 24; }

int Analytics::GetTotalPlayGameDays(int beforeDay) {
  const DateTime first = FirstLaunchDay();
  return static_cast<int>(std::ranges::count_if(KeptList(launchRecord), [&](const std::string& day) {
    // The first day has distance 0, and a day at exactly beforeDay still counts.
    return (ConvertTime(day) - first).TotalDays() <= beforeDay;
  }));
}

int Analytics::ContinuousLoginDays() { return Preferences().GetInt("ContinuousLoginDays"); }
int Analytics::TotalLoginDays() { return Preferences().GetInt("TotalLoginDays"); }

// Tells the gap only until SetLaunchRecord has run today; after that it is 0, as it is without any
// log-in.
int Analytics::LoginIntervalDays() {
  const std::string last = Preferences().GetText("LastLogin");
  return last.empty() ? 0 : DaysSince(ConvertTime(last));
}
int Analytics::PurchaseIntervalDays() {
  const std::string last = Preferences().GetText("LastPurchase");
  return last.empty() ? 0 : DaysSince(ConvertTime(last));
}
int Analytics::CountWatchedAd() {
  std::vector<std::string> days = KeptList(watchAdRecord);
  const std::string today = GetTodayString() + "_";
  const auto entry =
      std::ranges::find_if(days, [&](const std::string& day) { return day.starts_with(today); });
  // The number follows the "_", so today's entry ending in "_5" gives 6. It is read before the
  // erase below, which makes the iterator invalid.
  const int count = entry == days.end() ? 1 : std::atoi(entry->c_str() + today.size()) + 1;
  if (entry != days.end()) days.erase(entry);
  // The old entry was taken out first, so each day keeps one entry with its latest count; those of
  // earlier days stay in the list.
  days.push_back(today + std::to_string(count));
  KeepList(watchAdRecord, days);
  Preferences().Flush();
  return count;
}

// Only the latest day is kept, so PurchaseIntervalDays gives 0 for the rest of this day.
void Analytics::MarkLastPurchase() {
  Preferences().Set("LastPurchase", GetTodayString());
  Preferences().Flush();
}

}  // namespace Ostrel
