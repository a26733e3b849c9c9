#include "savedata/tables/authored_tables.h"

#include <charconv>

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
    const std::size_t start = text.find('{') + 1, end = text.rfind('}');
    joined += joined.empty() ? '{' : ',';
    joined.append(text, start, end - start);
  }
  if (joined.empty()) Raise("the program ships without the tables of the merge game");
  return joined + '}';
}

int NumberOfDate(DateTime date) { return date.Year() * 10000 + date.Month() * 100 + date.Day(); }

}  // namespace

std::string AuthoredTables(DateTime firstDay) { return WithDates(JoinedTableFiles(), firstDay); }

std::string WithDates(std::string text, DateTime firstDay) {
  constexpr std::string_view opening = "\"day ";
  for (std::size_t at = text.find(opening); at != std::string::npos; at = text.find(opening, at + 1)) {
    std::int16_t days = 0;
    const auto [end, fault] = std::from_chars(&text[at + opening.size()], text.data() + text.size(), days);
    if (fault != std::errc() || *end != '"') continue;
    text.replace(at, end + 1 - &text[at], std::to_string(NumberOfDate(firstDay.AddDays(days))));
  }
  return text;
}

}  // namespace Vestra
