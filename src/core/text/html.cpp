/*
 * Turns the five letters that mean something in HTML into entities and back. Encoding looks each
 * byte up in one table; decoding tries each "&" against the same table and then as a number, and
 * copies what fits neither. Decoded text is not read again, so "&amp;lt;" becomes "&lt;" and no
 * more.
 */
#include "core/text/html.h"

#include <charconv>
#include <optional>

#include "platform/data/text_encoding.h"

namespace Vestra {

namespace {

struct Entity {
  char letter;
  std::string_view name;
};
constexpr Entity entities[] = {
    {'&', "&amp;"}, {'<', "&lt;"}, {'>', "&gt;"}, {'"', "&quot;"}, {'\'', "&#39;"}};

// "&#33406;" and "&#x8279;".
std::optional<char32_t> NumberIn(std::string_view entity) {
  // The shortest number is "&#1;", four bytes; this also makes the look at the third byte valid.
  if (!entity.starts_with("&#") || entity.size() < 4) return {};
  const bool hexadecimal = entity[2] == 'x' || entity[2] == 'X';
  // Leaves out the semicolon, which the caller has made the last byte.
  const char* const end = entity.data() + entity.size() - 1;
  std::uint32_t number = 0;
  const auto [stop, error] =
      std::from_chars(entity.data() + (hexadecimal ? 3 : 2), end, number, hexadecimal ? 16 : 10);
  // Surrogates, zero and what lies beyond Unicode are no letters.
  const bool isLetter = number > 0 && number <= 0x10FFFF && (number < 0xD800 || number > 0xDFFF);
  // Digits must reach up to the semicolon: "&#12z;" stops early and is refused.
  if (error != std::errc() || stop != end || !isLetter) return {};
  return number;
}

bool AppendEntity(std::string& text, std::string_view entity) {
  for (const Entity& known : entities) {
    if (known.name == entity) return text += known.letter, true;
  }
  const auto letter = NumberIn(entity);
  if (letter) platform::AddLetter(text, *letter);
  return letter.has_value();
}

}  // namespace

std::string HtmlEncode(std::string_view text) {
  std::string encoded;
  for (const char letter : text) {
    std::string_view written(&letter, 1);
    for (const Entity& entity : entities) {
      if (entity.letter == letter) written = entity.name;
    }
    encoded += written;
  }
  return encoded;
}

std::string HtmlDecode(std::string_view text) {
  // As long as "&#1114111;", the highest letter in decimal; a semicolon further on is not looked
  // for.
  constexpr std::size_t longestEntity = 10;
  std::string decoded;
  while (!text.empty()) {
    const std::size_t end = text[0] == '&' ? text.substr(0, longestEntity).find(';') : std::string_view::npos;
    // AppendEntity writes to decoded only when it succeeds, so a length of 0 means that nothing
    // was added and the "&" itself must be copied.
    const std::size_t length =
        end != std::string_view::npos && AppendEntity(decoded, text.substr(0, end + 1)) ? end + 1 : 0;
    if (length == 0) decoded += text[0];
    text.remove_prefix(length == 0 ? 1 : length);
  }
  return decoded;
}

}  // namespace Vestra
