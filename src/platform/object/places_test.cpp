/*
 * Checks the forms of places through Fill, first with good texts and then with texts that must
 * raise.
 */
#include "platform/object/places.h"

#include <doctest/doctest.h>

#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("values stand in their places in the forms that content asks for") {
  CHECK(Fill("{1} of {0}, {{0}}", 3, "two") == "two of 3, {0}");
  CHECK(Fill("{0:00}:{1:D2}:{2:00}", 7, 5, 123) == "07:05:123");
  CHECK(Fill("{0:N0} {0:N1} {1:n0}", 1234567.25, -999) == "1,234,567 1,234,567.3 -999");
  CHECK(Fill("{0:F2} {0:F} {0:F0} {1:F0}", 2.5, 0.4f) == "2.50 2.50 3 0");
  CHECK(Fill("{0:0.#} {1:0.#} {2:0.00} {3:#,##0}", 2.0, 2.25, 1, 4000) == "2 2.3 1.00 4,000");
  CHECK(Fill("{0} {1} {2} {3}", 1.5f, 3.0, true, -0.1) == "1.5 3 True -0.1");
  CHECK(Fill("[{0,4}|{0,-4}] {1:X2}", 12, 10) == "[  12|12  ] 0A");

  // The only value is 1.5, so "{1}" has no value and "{0:D2}" fails because D wants a whole
  // number.
  for (const char* wrong : {"{1}", "{", "}", "{0", "{x}", "{0:Q}", "{0 }", "{-1}", "{0:D2}"}) {
    CHECK_THROWS_AS(Fill(wrong, 1.5), Error);
  }
}
