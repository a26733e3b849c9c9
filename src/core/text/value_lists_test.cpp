/*
 * Checks that StringToAnyTypeArray keeps empty pieces, even after the last separator, gives no
 * list for an empty text, and raises on a piece that is no number.
 */
#include "core/text/value_lists.h"

#include <doctest/doctest.h>

using Vestra::Extensions::StringToAnyTypeArray;

TEST_CASE("a text with separators is a list of values") {
  CHECK(StringToAnyTypeArray<int>("3;-5;8", ';') == std::vector{3, -5, 8});
  CHECK(StringToAnyTypeArray<std::string>("a,,b,", ',') == std::vector<std::string>{"a", "", "b", ""});
  CHECK_FALSE(StringToAnyTypeArray<int>("", ';'));
  CHECK_THROWS_AS(StringToAnyTypeArray<int>("3;x", ';'), platform::Error);
}
