/*
 * Turns the shipped JSON tables into one text in which authored days have become dates. The files
 * are joined first; then the quoted days are found, the first and last day of each season are
 * worked out, and each day is replaced by its number. WithDates knows a season only by the days in
 * the text it is given, so a season split over files moves as a whole only in the joined text.
 */
#include "savedata/tables/authored_tables.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <optional>
#include <ranges>
#include <vector>

#include "platform/content/content.h"
#include "platform/object/errors.h"

namespace Vestra {

using namespace platform;

namespace {

// The files are objects of tables; one after the other they are one object.
std::string JoinedTableFiles() {
  std::string joined;
  for (const std::string& name : ContentNames("tables/")) {
    if (!name.ends_with(".json")) continue;
    const std::string text = *ReadContent(name);
    // The outer braces go, so that the members of all files can stand in one object.
    const std::size_t start = text.find('{') + 1, end = text.rfind('}');
    joined += joined.empty() ? '{' : ',';
    joined.append(text, start, end - start);
  }
  if (joined.empty()) Raise("the program ships without the tables of the merge game");
  return joined + '}';
}

int NumberOfDate(DateTime date) { return date.Year() * 10000 + date.Month() * 100 + date.Day(); }

struct AuthoredDay {
  std::size_t at, length;  // in the text, with its quotes
  int day;
  std::string_view season;  // empty: it comes once
};

// What follows the number; none: it is no day, but a text that begins like one.
std::optional<std::string_view> SeasonIn(std::string_view rest) {
  constexpr std::string_view before = " of ";
  if (rest.empty()) return rest;
  // The capital letter is required: "day 1 of 2" stays a text.
  const bool isNamed = rest.starts_with(before) && rest.size() > before.size() &&
                       rest[before.size()] >= 'A' && rest[before.size()] <= 'Z';
  return isNamed ? std::optional(rest.substr(before.size())) : std::nullopt;
}

std::vector<AuthoredDay> DaysIn(std::string_view text) {
  constexpr std::string_view opening = "\"day ";
  std::vector<AuthoredDay> days;
  for (std::size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
    const std::size_t close = text.find('"', at + 1);
    if (close == text.npos) break;
    // With 16 bits a larger number is a fault, and its text stays as it is.
    std::int16_t day = 0;
    const auto [end, fault] = std::from_chars(&text[at + opening.size()], &text[close], day);
    const auto season = SeasonIn({end, &text[close]});
    if (fault == std::errc() && season) days.push_back({at, close + 1 - at, day, *season});
  }
  return days;
}

}  // namespace

std::string AuthoredTables(DateTime firstDay, int today) {
  return WithDates(JoinedTableFiles(), firstDay, today);
}

std::string WithDates(std::string text, DateTime firstDay, int today) {
  constexpr int ahead = 2;  // so that a game left open over midnight knows the season, wherever it is played
  // Positions and season names refer to this copy, while the text itself changes length below.
  const std::string authored = text;
  const std::vector<AuthoredDay> days = DaysIn(authored);
  struct Season {
    int first, last;
  };
  std::map<std::string_view, Season> seasons;
  for (const AuthoredDay& day : days) {
    Season& season = seasons.emplace(day.season, Season{day.day, day.day}).first->second;
    season = {std::min(season.first, day.day), std::max(season.last, day.day)};
  }
  // From the back, so that a replacement of another length does not shift the positions still to
  // come.
  for (const AuthoredDay& day : days | std::views::reverse) {
    const auto [first, last] = seasons[day.season];
    // A span of 100 days gives 100 / 91 + 1 = 2 years, or 182 days, so a season never runs into
    // its next round.
    const int round = ((last - first) / DaysOfYear + 1) * DaysOfYear;
    // For a first day of 13, today 102 gives 102 + 2 - 13 = 91, one full round; today 101 gives 90
    // and none.
    const int passed = day.season.empty() ? 0 : std::max(today + ahead - first, 0);
    text.replace(day.at, day.length,
                 std::to_string(NumberOfDate(firstDay.AddDays(day.day + passed / round * round))));
  }
  return text;
}

}  // namespace Vestra
