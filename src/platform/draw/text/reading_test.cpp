/*
 * Checks the least time, and that thirty letters or ten Chinese signs take two seconds, with tags
 * uncounted.
 */
#include "platform/draw/text/reading.h"

#include <doctest/doctest.h>

using namespace platform;

TEST_CASE("a text stands for as long as it takes to read") {
  CHECK(SecondsToRead("Short.", 2) == 2);
  for (const char* text :
       {"It has <b>thirty</b> letters in total", "هذا النص فيه ثلاثون حرفا كاملة", "这一句话有十个汉字。"}) {
    CHECK(SecondsToRead(text, 1) == 2);
  }
}
