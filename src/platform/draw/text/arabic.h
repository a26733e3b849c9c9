#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

bool IsArabic(char32_t letter);        // as it is typed
bool IsJoinedArabic(char32_t letter);  // as this shaper writes it

// On the screen. Blanks, most signs and the marks on letters go with what stands around them.
enum class Reading { FromTheLeft, FromTheRight, AsAround };
Reading ReadingOf(char32_t letter);

// It has Arabic letters that are not joined yet. Marks like "؟" do not count: shaping leaves them as they
// are.
bool NeedsShaping(std::string_view text);

// It was shaped, and so turned round. A sentence in a language that runs to the right was not, whatever name
// stands in it.
bool BeginsAtItsEnd(std::string_view text);

// One line of translations, names, signs and numbers. Translations were turned round already, so what follows
// one in Arabic stands at its left: a part for each of them, and none that was put together in another way.
std::string InReadingOrder(std::initializer_list<std::string_view> parts);

// "+3 days". The sign stands before the number, also where that is at the right end.
std::string WithSign(std::string_view sign, std::string text);

// Joins the letters and turns the text round, for widgets that write from left to right. Vowel marks are left
// out, digits stay as they are, and tags keep standing around their letters. What was shaped before
// keeps its order, and so does a text without Arabic letters.
std::string ShapeArabic(std::string_view text);
// The same, but a sentence that was shaped before, or is in a language that runs to the right, keeps its
// order around what was put into it: a name.
std::string ShapeRemainingArabic(std::string_view text);

// A text as it stands on the screen, and where each of its letters comes from.
struct TurnedText {
  struct Letter {
    int number;  // in the text as it is read, without tags
    bool fromTheRight;
  };
  std::string text;
  std::vector<Letter> letters;
  bool beginsAtItsEnd;
};

// The last step, for the layout alone: Arabic that remains, and Hebrew. Nothing in Hebrew letters would tell
// that they were turned round before. None when the text can be written as it is.
std::optional<TurnedText> TurnedForScreen(std::string_view text);

}  // namespace platform
