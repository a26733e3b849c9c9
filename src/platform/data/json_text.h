#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

// Single values as JSON text.
namespace platform {

// Where the first quote, backslash or control sign stands from there on, or the end of the text.
inline std::size_t EndOfPlainText(std::string_view text, std::size_t at) {
  constexpr std::uint64_t ones = 0x0101010101010101, highs = 0x8080808080808080;
  while (at + 8 <= text.size()) {
    std::uint64_t word;
    std::memcpy(&word, text.data() + at, 8);
    const auto zeroes = [](std::uint64_t w) { return (w - ones) & ~w & highs; };
    const auto found =
        zeroes(word ^ (ones * '"')) | zeroes(word ^ (ones * '\\')) | ((word - ones * 0x20) & ~word & highs);
    if (found) return at + std::countr_zero(found) / 8;
    at += 8;
  }
  while (at < text.size() && text[at] != '"' && text[at] != '\\' &&
         static_cast<unsigned char>(text[at]) >= 0x20)
    ++at;
  return at;
}

// In quotes. With `ascii` all other letters are written as escapes.
void AppendJsonText(std::string& json, std::string_view text, bool ascii = false);
void AppendJsonNumber(std::string& json, std::int64_t number);
// The shortest text that reads back as the same number, always with a fraction or exponent: 2.0 is no whole
// number.
void AppendJsonNumber(std::string& json, float number);
void AppendJsonNumber(std::string& json, double number);

// The same into memory that has room for the longest; each gives the end of what it wrote.
inline constexpr std::size_t longestJsonNumber = 40;
char* WriteJsonNumber(char* at, std::int64_t number);
char* WriteJsonNumber(char* at, float number);
char* WriteJsonNumber(char* at, double number);

}  // namespace platform
