#include "platform/draw/text/reading.h"

#include <algorithm>

#include "platform/data/text_encoding.h"
#include "platform/draw/text/tags.h"

namespace platform {

// A sign of Chinese, Japanese or Korean says as much as three letters.
static int LettersWorth(char32_t sign) { return sign >= 0x2E80 && sign <= 0xD7FF ? 3 : 1; }

float SecondsToRead(std::string_view text, float least) {
  constexpr float lettersPerSecond = 15;
  int letters = 0;
  for (std::size_t at = 0; at < text.size();) {
    if (const std::size_t tag = TagLength(text.substr(at)); tag > 0) {
      at += tag;
    } else {
      letters += LettersWorth(NextLetter(text, at));
    }
  }
  return std::max(least, static_cast<float>(letters) / lettersPerSecond);
}

}  // namespace platform
