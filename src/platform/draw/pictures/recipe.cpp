/*
 * Reads a line of words into a Recipe and finds the cook that can make an image of it. Read sorts
 * each word by its form, and Text writes the parts back in a fixed order as a key for the finished
 * picture. The cooks pick their details through Has, ColorOr, Step and Glyph.
 */
#include "platform/draw/pictures/recipe.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "platform/text/format.h"

namespace platform {

Recipe Recipe::Read(std::string_view text) {
  Recipe recipe;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t end = std::min(text.find_first_of(" \t", at), text.size());
    const std::string word(text.substr(at, end - at));
    at = end + 1;
    if (word.empty()) continue;
    Color color;
    int across = 0, down = 0;
    // A "#" word that spells no colour goes on to the tests below and can end up as the kind.
    if (word[0] == '#' && color.Unspell(word)) {
      recipe.colors.push_back(color);
    } else if (std::sscanf(word.c_str(), "%dx%d", &across, &down) == 2) {
      // "0x20" becomes 1 by 12. Without such a word both stay 0, which tells a cook that no size
      // was given.
      recipe.cellsAcross = std::clamp(across, 1, 12), recipe.cellsDown = std::clamp(down, 1, 12);
    } else if (std::uint8_t(word[0]) >= 0x80 || IsDrawnGlyph(word)) {
      recipe.glyphs.push_back(word);
    } else if (recipe.kind.empty()) {
      recipe.kind = word;
    } else {
      recipe.words.push_back(word);
    }
  }
  return recipe;
}

std::string Recipe::Text() const {
  std::string text = Format("{}({}) {}x{}", kind, star, cellsAcross, cellsDown);
  for (const std::string& word : words) text += " " + word;
  for (const std::string& glyph : glyphs) text += " " + glyph;
  for (const Color& color : colors) color.Spell(text += ' ');
  return text;
}

bool Recipe::Has(std::string_view word) const {
  return std::find(words.begin(), words.end(), word) != words.end();
}

Color Recipe::ColorOr(std::size_t index, const Color& otherwise) const {
  return index < colors.size() ? colors[index] : otherwise;
}

int Recipe::Step() const {
  const std::size_t digits = star.find_first_of("0123456789");
  // "_12" gives 12; "_0" is raised to 1, which Glyph() relies on when it subtracts 1.
  return digits == star.npos ? 1 : std::max(1, std::atoi(star.c_str() + digits));
}

std::string_view Recipe::Glyph() const {
  if (glyphs.empty()) return {};
  return glyphs[std::min(std::size_t(Step()), glyphs.size()) - 1];
}

std::optional<Dish> Cook(const Recipe& recipe) {
  for (const auto cook :
       {CookSticker, CookItem, CookBuilding, CookTraffic, CookGround, CookGarden, CookMark, CookEffect}) {
    // The first dish wins, so the order decides if two cooks know the same kind.
    if (auto dish = cook(recipe)) return dish;
  }
  return {};
}

Color Shade(const Color& color, float light) {
  const Color dusk = Color::Hex(0x5A2E5E);
  // A light of .88 mixes in .138 of dusk, one of 1.15 mixes in .18 of white.
  const Color shaded =
      light < 1 ? Lerp(color, dusk, 1.15f * (1 - light)) : Lerp(color, Color::White, 1.2f * (light - 1));
  return shaded.WithAlpha(color.a);
}

}  // namespace platform
