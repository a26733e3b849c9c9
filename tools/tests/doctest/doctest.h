#pragma once

// The test library, which by itself prints a `const char*` as an address and a list as "{?}".
#include_next <doctest/doctest.h>
#include <vector>

template <>
struct doctest::StringMaker<const char*> {
  static String convert(const char* text) { return text ? text : "null"; }
};

template <class T>
struct doctest::StringMaker<std::vector<T>> {
  static String convert(const std::vector<T>& list) {
    String text;
    for (const T& item : list) text += (text.size() > 0 ? ", " : "") + toString(item);
    return "{" + text + "}";
  }
};
