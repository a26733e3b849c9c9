#include "platform/data/text_encoding.h"

#include <doctest/doctest.h>

using namespace platform;

TEST_CASE("texts of files are read in the form that their mark names") {
  const std::string text = "a\xC3\xA9\xF0\x9F\x8F\xA0";  // one, two and four bytes
  CHECK(DecodeText(text) == text);
  CHECK(DecodeText("\xEF\xBB\xBF" + text) == text);
  CHECK(DecodeText({"\xFF\xFE"
                    "a\0\xE9\0\x3C\xD8\xE0\xDF",
                    10}) == text);
  CHECK(DecodeText({"\xFE\xFF"
                    "\0a\0\xE9\xD8\x3C\xDF\xE0",
                    10}) == text);
  CHECK(DecodeText({"\xFF\xFE\0\0"
                    "a\0\0\0\xE9\0\0\0\xE0\xF3\x01\0",
                    16}) == text);
  CHECK(DecodeText({"\xFF\xFE"
                    "\x3C\xD8"
                    "a\0",
                    6}) ==
        "\xEF\xBF\xBD"
        "a");
}
