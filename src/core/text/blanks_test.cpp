/*
 * Checks that unseen letters go from both ends and that a text made of them becomes empty.
 */
#include "core/text/blanks.h"

#include <doctest/doctest.h>

TEST_CASE("what nobody would see is no name, and no part of one") {
  using Vestra::WithoutBlanksAround;
  CHECK(WithoutBlanksAround("  a b ") == "a b");
  CHECK(WithoutBlanksAround("\u200B\u3000Ann\u00A0\u202E") == "Ann");
  // U+200D stands inside and stays; U+FE0F ends the text but is not in the table.
  CHECK(WithoutBlanksAround("👨\u200D👩❤\uFE0F") == "👨\u200D👩❤\uFE0F");
  for (const char* nothing : {"", "   ", "\u200B\u200B\u200B", "\u3164\u3164\u3164"})
    CHECK(WithoutBlanksAround(nothing).empty());
}
