/*
 * Finds the tags in a text and reads their colours. TagLength alone decides what counts as a tag;
 * AsTyped asks it at each byte and breaks up what it accepts, so both keep to one rule. TagColor
 * reads the value of a tag already found.
 */
#include "platform/draw/text/tags.h"

#include <algorithm>
#include <array>
#include <utility>

namespace platform {
namespace {

// Brackets included: if no ">" comes within 64 bytes, the "<" is plain text.
constexpr std::size_t longestTag = 64;
constexpr std::string_view colorTag = "<color=";

constexpr std::array<std::pair<std::string_view, Color>, 16> colors = {{
    {"red", Color::Bytes(255, 0, 0)},
    {"yellow", Color::Bytes(255, 255, 0)},
    {"white", Color::Bytes(255, 255, 255)},
    {"black", Color::Bytes(0, 0, 0)},
    {"green", Color::Bytes(0, 128, 0)},
    {"lime", Color::Bytes(0, 255, 0)},
    {"blue", Color::Bytes(0, 0, 255)},
    {"cyan", Color::Bytes(0, 255, 255)},
    {"aqua", Color::Bytes(0, 255, 255)},
    {"orange", Color::Bytes(255, 165, 0)},
    {"purple", Color::Bytes(128, 0, 128)},
    {"magenta", Color::Bytes(255, 0, 255)},
    {"brown", Color::Bytes(165, 42, 42)},
    {"grey", Color::Bytes(128, 128, 128)},
    {"gray", Color::Bytes(128, 128, 128)},
    {"silver", Color::Bytes(192, 192, 192)},
}};

constexpr std::array<std::string_view, 7> names = {"b", "br", "color", "i", "s", "size", "u"};

}  // namespace

std::size_t TagLength(std::string_view text) {
  if (!text.starts_with('<')) return 0;
  // Another "<" ends the search, so in "<3 x<y>" the first bracket does not reach the last one.
  const std::size_t end = text.substr(0, longestTag).find_first_of("<>\n", 1);
  if (end == std::string_view::npos || text[end] != '>') return 0;
  std::string_view name = text.substr(1, end - 1);
  if (name.starts_with('/')) name.remove_prefix(1);
  return std::ranges::count(names, name.substr(0, name.find('='))) > 0 ? end + 1 : 0;
}

std::string AsTyped(std::string_view text) {
  constexpr std::string_view nothing = "\u200C";  // takes no room, and is no part of any tag
  std::string shown;
  for (std::size_t at = 0; at < text.size(); ++at) {
    shown += text[at];
    // Set right behind the "<", it becomes part of the name, which then matches none in the list.
    if (TagLength(text.substr(at)) > 0) shown += nothing;
  }
  return shown;
}

std::optional<Color> TagColor(std::string_view tag) {
  if (!tag.starts_with(colorTag)) return {};
  // Needs the whole tag with its ">": "<color=red>" has 11 bytes, less 7 and 1 leaves the 3 of
  // "red".
  std::string_view value = tag.substr(colorTag.size(), tag.size() - colorTag.size() - 1);
  if (value.size() > 2 && value.front() == '"' && value.back() == '"')
    value = value.substr(1, value.size() - 2);
  for (const auto& [name, color] : colors) {
    if (value == name) return color;
  }
  Color color;
  if (value.starts_with('#') && color.Unspell(value)) return color;
  return {};
}

}  // namespace platform
