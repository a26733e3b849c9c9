/*
 * Checks the text helpers at their edges: signs beside the letters, empty elements, control signs.
 */
#include "platform/text/texts.h"

#include <doctest/doctest.h>

#include <vector>

#include "platform/text/terminal.h"

using namespace platform;

TEST_CASE("texts: trimming keeps the white space inside") {
  CHECK(Trimmed("\r\n\t a b \f\v") == "a b");
  CHECK(Trimmed(" \n").empty());
}

TEST_CASE("texts: only letters have two cases") {
  CHECK(EqualInAnyCase("Craft_AZ", "cRAFT_az"));
  // These signs stand just outside A to Z and a to z, 32 apart like the two cases of a letter.
  CHECK_FALSE(EqualInAnyCase("@[", "`{"));
  CHECK_FALSE(EqualInAnyCase("craft", "crafts"));
  CHECK(ContainsInAnyCase("A Virtual adapter", "virtual"));
  CHECK_FALSE(ContainsInAnyCase("Virtua", "virtual"));
}

TEST_CASE("texts: an empty element keeps its place in a list") {
  CHECK(Joined(std::vector<std::string>{"", "b", ""}, ";") == ";b;");
  CHECK(Joined(std::vector{1, -2}, ", ") == "1, -2");
  CHECK(Joined(std::vector<int>{}, ", ").empty());
}

TEST_CASE("texts: no control sign reaches the terminal") {
  CHECK(ForTerminal("a\tb\n\x1B[2J\x07\x7F\u009B1mé") == "a\tb\n?[2J???1mé");
}
