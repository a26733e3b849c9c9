#include "platform/data/json_text.h"

#include <charconv>
#include <cmath>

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

void AppendJsonText(std::string& json, std::string_view text, bool ascii) {
  json += '"';
  while (!text.empty()) {
    std::size_t plain = 0;
    while (plain < text.size()) {
      const char sign = text[plain];
      if (static_cast<unsigned char>(sign) < 0x20 || sign == '"' || sign == '\\' || (ascii && sign & 0x80))
        break;
      ++plain;
    }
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
