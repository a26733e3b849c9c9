#pragma once

#include <string>
#include <string_view>

namespace platform {

bool IsArabic(char32_t letter);            // as it is typed
bool IsJoinedArabic(char32_t letter);      // as this shaper writes it
bool NeedsShaping(std::string_view text);  // it has Arabic in it, and has not been shaped yet

// Joins the letters and turns the text round, for widgets that write from left to right. Vowel marks are left
// out, digits stay as they are, and tags keep standing around their letters.
std::string ShapeArabic(std::string_view text);

}  // namespace platform
