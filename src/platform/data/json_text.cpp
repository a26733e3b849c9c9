/*
 * Writes single texts and numbers as JSON. Texts are copied in long plain stretches, with an
 * escape between them where a sign needs one. Numbers are first written into a buffer by the
 * WriteJsonNumber functions, which the Append functions then add to the string; callers with
 * memory of their own use the former directly and must leave room for longestJsonNumber signs.
 */
#include "platform/data/json_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "platform/data/text_encoding.h"

namespace platform {
namespace {

void AppendUnit(std::string& json, unsigned unit) {
  constexpr std::string_view digits = "0123456789abcdef";
  json +=
      {'\\', 'u', digits[unit >> 12 & 15], digits[unit >> 8 & 15], digits[unit >> 4 & 15], digits[unit & 15]};
}

void AppendEscaped(std::string& json, char sign) {
  constexpr std::string_view signs = "\"\\\b\f\n\r\t", written = "\"\\bfnrt";
  const auto which = signs.find(sign);
  if (which == std::string_view::npos) return AppendUnit(json, static_cast<unsigned char>(sign));
  json += {'\\', written[which]};
}

char* Write(char* at, std::string_view text) { return at + text.copy(at, text.size()); }

template <class T>
char* WriteFraction(char* at, T number) {
  // JSON has no numbers for these, so they are written as texts in quotes.
  if (std::isnan(number)) return Write(at, "\"NaN\"");
  if (std::isinf(number)) return Write(at, number > 0 ? "\"Infinity\"" : "\"-Infinity\"");
  char* const end = at + longestJsonNumber;
  const T size = std::abs(number);
  // Zero is kept out of the small numbers, so it reaches the last line and becomes 0.0.
  if (size >= T(1e15) || (size < T(1e-5) && size > 0))
    return std::to_chars(at, end, number, std::chars_format::scientific).ptr;
  const auto whole = static_cast<std::int64_t>(size);
  if (static_cast<T>(whole) != size) return std::to_chars(at, end, number, std::chars_format::fixed).ptr;
  // The sign is written apart because whole was made from the absolute value, and an integer could
  // not carry the sign of -0.0.
  if (std::signbit(number)) *at++ = '-';
  return Write(WriteJsonNumber(at, whole), ".0");
}

template <class T>
void AppendNumber(std::string& json, T number) {
  char digits[longestJsonNumber];
  json.append(digits, WriteJsonNumber(digits, number) - digits);
}

}  // namespace

void AppendJsonText(std::string& json, std::string_view text, bool ascii) {
  json += '"';
  while (!text.empty()) {
    auto plain = EndOfPlainText(text, 0);
    // Shortens the stretch to end before the first byte outside ASCII. Without ascii such bytes
    // are plain and are copied as they are.
    if (ascii)
      plain =
          std::ranges::find_if(text.substr(0, plain), [](char sign) { return sign & 0x80; }) - text.begin();
    json += text.substr(0, plain);
    text.remove_prefix(plain);
    if (text.empty()) break;
    if (text[0] & 0x80) {
      std::size_t size = 0;
      const char32_t letter = NextLetter(text, size);
      text.remove_prefix(size);
      // Letters above 0xFFFF need two units. For 0x1F600 the first is 0xD7C0 + 0x7D = 0xD83D and
      // the second 0xDC00 | 0x200 = 0xDE00.
      if (letter >= 0x10000) AppendUnit(json, 0xD7C0 + (letter >> 10));
      AppendUnit(json, letter >= 0x10000 ? 0xDC00 | (letter & 0x3FF) : letter);
    } else {
      AppendEscaped(json, text[0]);
      text.remove_prefix(1);
    }
  }
  json += '"';
}

char* WriteJsonNumber(char* at, std::int64_t number) {
  return std::to_chars(at, at + longestJsonNumber, number).ptr;
}
char* WriteJsonNumber(char* at, float number) { return WriteFraction(at, number); }
char* WriteJsonNumber(char* at, double number) { return WriteFraction(at, number); }

void AppendJsonNumber(std::string& json, std::int64_t number) { AppendNumber(json, number); }
void AppendJsonNumber(std::string& json, float number) { AppendNumber(json, number); }
void AppendJsonNumber(std::string& json, double number) { AppendNumber(json, number); }

}  // namespace platform
