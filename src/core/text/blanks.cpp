/*
 * Trims text by what can be seen: it walks letter by letter and keeps the stretch from the first
 * visible one to the last.
 */
#include "core/text/blanks.h"

#include <algorithm>

#include "platform/data/text_encoding.h"

namespace Vestra {

using namespace platform;

static bool IsBlank(char32_t letter) {
  // Both ends of a range belong to it, so a single letter stands as a pair of equals.
  constexpr std::pair<char32_t, char32_t> blanks[] = {
      {0, ' '},         {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
      {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},
      {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
      {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}};
  return std::ranges::any_of(
      blanks, [letter](const auto& range) { return letter >= range.first && letter <= range.second; });
}

std::string WithoutBlanksAround(std::string_view text) {
  // For "  a b " begin becomes 2 and end 5; the blank between is kept. If end stays 0, nothing was
  // visible.
  std::size_t begin = text.size(), end = 0;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    if (IsBlank(NextLetter(text, at))) continue;
    begin = std::min(begin, start);
    end = at;
  }
  return end > 0 ? std::string(text.substr(begin, end - begin)) : std::string();
}

}  // namespace Vestra
