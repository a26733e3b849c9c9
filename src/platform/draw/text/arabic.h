#pragma once

#include <string>
#include <string_view>

namespace platform {

bool IsArabic(char32_t letter);        // as it is typed
bool IsJoinedArabic(char32_t letter);  // as this shaper writes it

// It has Arabic letters that are not joined yet. Marks like "؟" do not count: shaping leaves them as they
// are.
bool NeedsShaping(std::string_view text);

bool BeginsAtItsEnd(std::string_view text);  // it was shaped, and so turned round

// Joins the letters and turns the text round, for widgets that write from left to right. Vowel marks are left
// out, digits stay as they are, and tags keep standing around their letters. What was shaped before
// keeps its order, and so does a text without Arabic letters.
std::string ShapeArabic(std::string_view text);
// The same, but a sentence that was shaped before, or is in a language that runs to the right, keeps its
// order around what was put into it: a name.
std::string ShapeRemainingArabic(std::string_view text);

}  // namespace platform
