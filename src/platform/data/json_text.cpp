#include "platform/data/json_text.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>

namespace platform {
namespace {

void AppendUnit(std::string& json, unsigned unit) {
  constexpr std::string_view digits = "0123456789abcdef";
  json +=
      {'\\', 'u', digits[unit >> 12 & 15], digits[unit >> 8 & 15], digits[unit >> 4 & 15], digits[unit & 15]};
}

// Takes one letter off a text in UTF-8. A wrong byte counts as the replacement sign.
unsigned TakeLetter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text[0]);
  const std::size_t size = first >= 0xF0 && first < 0xF5   ? 4
                           : first >= 0xE0 && first < 0xF0 ? 3
                           : first >= 0xC2 && first < 0xE0 ? 2
                                                           : 1;
  unsigned letter = size == 1 ? 0xFFFD : first & (0x7F >> size);
  for (std::size_t i = 1; i < size; ++i) {
    if (i >= text.size() || (text[i] & 0xC0) != 0x80) {
      text.remove_prefix(i);
      return 0xFFFD;
    }
    letter = letter << 6 | (text[i] & 0x3F);
  }
  text.remove_prefix(size);
  return letter;
}

void AppendEscaped(std::string& json, char sign) {
  constexpr std::string_view signs = "\"\\\b\f\n\r\t", written = "\"\\bfnrt";
  const auto which = signs.find(sign);
  if (which == std::string_view::npos) return AppendUnit(json, static_cast<unsigned char>(sign));
  json += {'\\', written[which]};
}

template <class T>
void AppendFraction(std::string& json, T number) {
  if (!std::isfinite(number)) {
    json += std::isnan(number) ? "\"NaN\"" : number > 0 ? "\"Infinity\"" : "\"-Infinity\"";
    return;
  }
  char digits[40];
  const auto size = std::abs(number);
  const bool plain = number == 0 || (size >= T(1e-5) && size < T(1e15));
  const auto format = plain ? std::chars_format::fixed : std::chars_format::scientific;
  const std::string_view text(digits,
                              std::to_chars(digits, digits + sizeof(digits), number, format).ptr - digits);
  json += text;
  if (text.find_first_of(".e") == std::string_view::npos) json += ".0";
}

}  // namespace

std::size_t EndOfPlainText(std::string_view text, std::size_t at) {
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

void AppendJsonText(std::string& json, std::string_view text, bool ascii) {
  json += '"';
  while (!text.empty()) {
    auto plain = EndOfPlainText(text, 0);
    if (ascii)
      plain =
          std::ranges::find_if(text.substr(0, plain), [](char sign) { return sign & 0x80; }) - text.begin();
    json += text.substr(0, plain);
    text.remove_prefix(plain);
    if (text.empty()) break;
    if (text[0] & 0x80) {
      const auto letter = TakeLetter(text);
      if (letter >= 0x10000) AppendUnit(json, 0xD7C0 + (letter >> 10));
      AppendUnit(json, letter >= 0x10000 ? 0xDC00 | (letter & 0x3FF) : letter);
    } else {
      AppendEscaped(json, text[0]);
      text.remove_prefix(1);
    }
  }
  json += '"';
}

void AppendJsonNumber(std::string& json, std::int64_t number) {
  char digits[24];
  json.append(digits, std::to_chars(digits, digits + sizeof(digits), number).ptr);
}
void AppendJsonNumber(std::string& json, float number) { AppendFraction(json, number); }
void AppendJsonNumber(std::string& json, double number) { AppendFraction(json, number); }

}  // namespace platform
