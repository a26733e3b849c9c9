#pragma once

#include <string>
#include <string_view>

namespace platform {

void AddLetter(std::string& text, char32_t letter);  // in UTF-8
// The text of a file: UTF-8, unless a byte-order mark says that it is UTF-16 or UTF-32. The mark itself is
// left out, and half a letter becomes a replacement sign.
std::string DecodeText(std::string_view bytes);

}  // namespace platform
