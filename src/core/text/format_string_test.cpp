/*
 * Feeds FormatString short literal texts and compares whole results: first how the number of forms
 * after a name decides which number takes which form, then special letters, places made by other
 * places, and values that look like places. The World fixture collects reported errors, which
 * TakeErrors hands over.
 */
#include "core/text/format_string.h"

#include "platform/loop/world.h"

using namespace platform;
using Ostrel::Utils::FormatString;

TEST_CASE_FIXTURE(World, "texts count in the ways of their language") {
  const auto counted = [](std::string_view text, const JsonValue& count) {
    return FormatString(text, JsonObject{{"count", count}}, false);
  };
  const std::string russian = "[count|#one|#few|#many]";
  // With three forms the last digits decide: 21 ends in 1, 22 in 2, but 11 belongs to the many.
  CHECK(counted(russian, 21) == "21one");
  CHECK(counted(russian, 22) == "22few");
  CHECK(counted(russian, 11) == "11many");
  // A fourth form is for nothing at all; "#" works in it too.
  CHECK(counted("[count|#one|#few|#many|none #]", 0) == "none 0");
  const std::string arabic = "[count|zero|one|two|# few|# many|# other]";
  // Six forms go by the last two digits from 3 on: 110 leaves 10 and is few, 99 is many, while 100
  // and 202 leave 0 and 2 and fall to the last form.
  for (const auto& [count, words] : {std::pair{0, "zero"},
                                     {1, "one"},
                                     {2, "two"},
                                     {3, "3 few"},
                                     {110, "110 few"},
                                     {11, "11 many"},
                                     {99, "99 many"},
                                     {100, "100 other"},
                                     {202, "202 other"}})
    CHECK(counted(arabic, count) == words);
  CHECK(counted("[count|# item|# items]", 1) == "1 item");
  // A broken number goes up to the next whole one before it is written and counted.
  CHECK(counted("[count|# item|# items]", 2.1) == "3 items");
  CHECK(counted("[count]", true) == "1");
  // Five forms fit no way of counting, so the number stands alone.
  CHECK(counted("[count|a|b|c|d|e]", 5) == "5");
  // Unknown and empty names leave nothing, so only the two spaces around them remain.
  CHECK(counted("[other] [] [count|# [count]x|many]", 1) == "  1 1x");
  CHECK(FormatString("[x] of [y]", 3, true) == "3 of 3");
  CHECK(FormatString("[x]", JsonValue(), false) == "");
}

TEST_CASE_FIXTURE(World, "places may hold special letters and other places") {
  CHECK(FormatString(R"([\=][\-][\n][\])", JsonObject(), false) == "#|\n");
  // The bracket that the special letter leaves opens a place of its own, which is then filled.
  CHECK(FormatString(R"([\(]x])", JsonObject{{"x", "made"}}, false) == "made");
  CHECK(FormatString(R"([\?])", JsonObject(), false) == "");
  CHECK(TakeErrors() == std::vector<std::string>{"Report.Error: '?' not found in specSymbols."});
  CHECK(FormatString("] a [ b", 1, true) == "] a [ b");
  CHECK(FormatString("Build a [x|inside]", "Town hall", true) == "Build a town hall");
  // "TV" keeps its capitals, though "Town" loses its own in the same place.
  CHECK(FormatString("Build a [x|inside]", "TV tower", true) == "Build a TV tower");

  // A name that a player chose can look like a place, even like its own.
  CHECK(FormatString("[name]", JsonObject{{"name", "[name]"}}, false) == "[name]");
  // Filled again and again, this value would double each time; the limit checks only that the
  // growth ends.
  CHECK(FormatString("[name]", JsonObject{{"name", "[name][name]"}}, false).size() < 1'000'000);
}
