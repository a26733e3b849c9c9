#pragma once

#include <string>
#include <string_view>

namespace platform {

void AddLetter(std::string& text, char32_t letter);  // in UTF-8
// Reads the letter that begins there and moves on behind it; damaged bytes count as U+FFFD.
char32_t NextLetter(std::string_view text, std::size_t& at);
int LettersIn(std::string_view text);

// The text of a file: UTF-8, unless a byte-order mark says that it is UTF-16 or UTF-32. The mark itself is
// left out, and half a letter becomes a replacement sign.
std::string DecodeText(std::string_view bytes);

}  // namespace platform
