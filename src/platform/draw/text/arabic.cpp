#include "platform/draw/text/arabic.h"

#include <fribidi.h>

#include <utility>
#include <vector>

#include "platform/content/terms.h"
#include "platform/draw/text/font.h"
#include "platform/draw/text/tags.h"

namespace platform {
namespace {

// It joins no other letter, and is the only one that would look unshaped afterwards.
constexpr char32_t kHamza = 0x621, kShapedHamza = 0xFE80;

bool IsVowelMark(char32_t letter) {
  return (letter >= 0x610 && letter <= 0x61A) || (letter >= 0x64B && letter <= 0x65F) || letter == 0x670 ||
         (letter >= 0x6D6 && letter <= 0x6ED && letter != 0x6DD && letter != 0x6DE && letter != 0x6E9);
}

bool HasLettersFromTheLeft(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    if (const std::size_t length = TagLength(text.substr(at))) {
      at += length;
    } else if (fribidi_get_bidi_type(NextLetter(text, at)) == FRIBIDI_TYPE_LTR) {
      return true;
    }
  }
  return false;
}

struct TaggedLetter {
  char32_t letter;
  std::string_view tag;  // the colour tag it stands in
};

std::string Reversed(const std::vector<TaggedLetter>& line, FriBidiParType direction) {
  const auto count = FriBidiStrIndex(line.size());
  std::vector<FriBidiChar> letters(line.size());
  std::vector<FriBidiCharType> types(line.size());
  std::vector<FriBidiBracketType> brackets(line.size());
  std::vector<FriBidiLevel> levels(line.size());
  std::vector<FriBidiJoiningType> joins(line.size());
  std::vector<FriBidiStrIndex> places(line.size());
  for (std::size_t i = 0; i < line.size(); ++i) letters[i] = line[i].letter, places[i] = FriBidiStrIndex(i);
  fribidi_get_bidi_types(letters.data(), count, types.data());
  for (std::size_t i = 0; i < line.size(); ++i) {
    if (IsJoinedArabic(letters[i])) types[i] = FRIBIDI_TYPE_LTR;  // turned round already
  }
  fribidi_get_bracket_types(letters.data(), count, types.data(), brackets.data());
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()))
    return {};
  fribidi_get_joining_types(letters.data(), count, joins.data());
  fribidi_join_arabic(types.data(), count, levels.data(), joins.data());
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), count, joins.data(),
                letters.data());
  if (!fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, types.data(), count, 0, direction, levels.data(),
                            letters.data(), places.data())) {
    return {};
  }

  std::string text;
  std::string_view open;
  for (std::size_t i = 0; i < line.size(); ++i) {
    if (letters[i] == FRIBIDI_CHAR_FILL) continue;  // the second half of two letters that became one
    const std::string_view tag = line[std::size_t(places[i])].tag;
    if (tag != open) {
      if (!open.empty()) text += "</color>";
      text += tag;
      open = tag;
    }
    AddLetter(text, letters[i] == kHamza ? kShapedHamza : letters[i]);
  }
  if (!open.empty()) text += "</color>";
  return text;
}

std::string Shaped(std::string_view text, FriBidiParType direction) {
  if (!NeedsShaping(text)) return std::string(text);
  std::string result;
  std::vector<TaggedLetter> line;
  std::string_view tag;
  const auto endLine = [&] { result += Reversed(std::exchange(line, {}), direction) + '\n'; };
  for (std::size_t at = 0; at < text.size();) {
    if (const std::size_t length = TagLength(text.substr(at))) {
      const std::string_view found = text.substr(at, length);
      if (found == "<br>") endLine();
      if (found.starts_with("<color")) tag = found;
      if (found == "</color>") tag = {};
      at += length;
      continue;
    }
    const char32_t letter = NextLetter(text, at);
    if (letter == '\n') {
      endLine();
    } else if (!IsVowelMark(letter)) {
      line.push_back({letter, tag});
    }
  }
  return result + Reversed(line, direction);
}

}  // namespace

bool IsArabic(char32_t letter) { return letter >= 0x601 && letter <= 0x6FE; }

bool IsJoinedArabic(char32_t letter) {
  return (letter >= 0xFB50 && letter <= 0xFDFF) || (letter >= 0xFE70 && letter <= 0xFEFC);
}

bool NeedsShaping(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    const char32_t letter = NextLetter(text, at);
    if ((letter >= 0x621 && letter <= 0x63A) || (letter >= 0x641 && letter <= 0x64A)) return true;
  }
  return false;
}

bool BeginsAtItsEnd(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    if (IsJoinedArabic(NextLetter(text, at))) return true;
  }
  return false;
}

std::string ShapeArabic(std::string_view text) { return Shaped(text, FRIBIDI_PAR_RTL); }

std::string ShapeRemainingArabic(std::string_view text) {
  const bool isForeign = !Terms::IsRightToLeft() && HasLettersFromTheLeft(text);
  return Shaped(text, BeginsAtItsEnd(text) || isForeign ? FRIBIDI_PAR_LTR : FRIBIDI_PAR_RTL);
}

}  // namespace platform
