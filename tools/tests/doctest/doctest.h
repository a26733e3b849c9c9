#pragma once

// The test library, which by itself prints a `const char*` as an address.
#include_next <doctest/doctest.h>

template <>
struct doctest::StringMaker<const char*> {
  static String convert(const char* text) { return text ? text : "null"; }
};
