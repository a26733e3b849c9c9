/*
 * Turns typed text into numbers, booleans and enum members. IntIfAny and BoolIfAny answer with an
 * empty optional for what they can't read, so the caller decides what to do; Int and Member raise
 * instead.
 */
#pragma once

#include <charconv>
#include <optional>

#include "core/text/letters.h"
#include "platform/object/enum.h"
#include "platform/object/errors.h"
#include "platform/text/texts.h"

// Reads what a developer has typed.
namespace Ostrel::Arguments {

inline std::optional<int> IntIfAny(std::string_view text) {
  text = platform::Trimmed(text);
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The trimmed text has to be used up to its end: " 12 " gives 12, while "12a", "+5", an empty
  // text and a number too big for int give nothing.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return number;
}

inline std::optional<bool> BoolIfAny(std::string_view text) {
  const std::string word = InSmallLetters(platform::Trimmed(text));
  if (word != "true" && word != "false") return {};
  return word == "true";
}

// These raise for a text that is no such thing.

inline int Int(std::string_view text) {
  const auto number = IntIfAny(text);
  if (!number) platform::Raise("\"{}\" is no whole number", text);
  return *number;
}

template <platform::NamedEnum E>
E Member(std::string_view name) {
  E value{};
  if (!platform::FromName(name, value)) platform::Raise("\"{}\" is none of the names to choose from", name);
  return value;
}

}  // namespace Ostrel::Arguments
