#include "core/text/letters.h"

#include <cwctype>

#include "platform/data/text_encoding.h"

namespace Ostrel {

namespace {

std::string Changed(std::string_view text, wint_t (*change)(wint_t, locale_t)) {
  // The letters of the program's own locale are those of English alone.
  static const locale_t allAlphabets = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::string changed;
  for (std::size_t at = 0; at < text.size();) {
    const char32_t letter = platform::NextLetter(text, at);
    platform::AddLetter(changed, allAlphabets ? change(letter, allAlphabets) : letter);
  }
  return changed;
}

}  // namespace

std::string InCapitals(std::string_view text) { return Changed(text, &towupper_l); }
std::string InSmallLetters(std::string_view text) { return Changed(text, &towlower_l); }

}  // namespace Ostrel
