#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Single values as JSON text.
namespace platform {

// Where the first quote, backslash or control sign stands from there on, or the end of the text.
std::size_t EndOfPlainText(std::string_view text, std::size_t from);

// In quotes. With `ascii` all other letters are written as escapes.
void AppendJsonText(std::string& json, std::string_view text, bool ascii = false);
void AppendJsonNumber(std::string& json, std::int64_t number);
// The shortest text that reads back as the same number, always with a fraction or exponent: 2.0 is no whole
// number.
void AppendJsonNumber(std::string& json, float number);
void AppendJsonNumber(std::string& json, double number);

}  // namespace platform
