/*
 * Joins Arabic letters and puts text that is read from the right into the order in which it is
 * drawn from the left. The entry points pick a base direction and hand the text to a Turner, which
 * gathers one line at a time and runs fribidi over it. Nothing marks a text as turned but its
 * letters: joined forms count as done, and later passes keep their order. Hebrew has no such
 * forms, so it is turned in TurnedForScreen alone, which has to come last and just once.
 */
#include "platform/draw/text/arabic.h"

#include <fribidi.h>

#include <ranges>
#include <utility>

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

// Tags are skipped, or the Latin letters in "<color" would make every coloured text count.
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

// In a language that runs to the right, around a name or a few words that don't.
bool IsForeign(std::string_view text) { return !Terms::IsRightToLeft() && HasLettersFromTheLeft(text); }

// Arabic letters have a bidi type of their own, so they do not match here.
bool IsHebrewOrAlike(char32_t letter) { return fribidi_get_bidi_type(letter) == FRIBIDI_TYPE_RTL; }

struct TaggedLetter {
  char32_t letter;
  std::string_view tag;  // the colour tag it stands in
  // Its place in the text as it is read. Tags other than "<br>" are not counted, but vowel marks
  // that are left out are.
  int number;
};

enum class Turns { Arabic, All };

// Good for one text: Turn moves the result out and leaves the last line behind.
class Turner {
 public:
  Turner(FriBidiParType direction, Turns turns) : direction_(direction), turns_(turns) {}

  TurnedText Turn(std::string_view text) {
    std::string_view tag;
    int number = 0;
    for (std::size_t at = 0; at < text.size();) {
      if (const std::size_t length = TagLength(text.substr(at))) {
        const std::string_view found = text.substr(at, length);
        // A "<br>" takes up a number like a letter: in "a<br>b" the letters are 0 and 2.
        if (found == "<br>") EndLine(number++);
        // The tag is not copied at once, because turning may part its letters. Each letter carries
        // it instead, and AddReversed writes the tags anew. The tag outlives the end of a line, so
        // a colour goes on in the next one.
        if (found.starts_with("<color")) tag = found;
        if (found == "</color>") tag = {};
        at += length;
        continue;
      }
      const char32_t letter = NextLetter(text, at);
      if (letter == '\r') continue;
      if (letter == '\n') {
        EndLine(number);
      } else if (!IsVowelMark(letter)) {
        line_.push_back({letter, tag, number});
      }
      ++number;
    }
    // The last line has no break after it that would add it.
    AddReversed();
    return std::move(result_);
  }

 private:
  void EndLine(int number) {
    AddReversed();
    line_.clear();
    result_.text += '\n';
    // The break gets an entry too, so that the letters keep step with the text without its tags.
    result_.letters.push_back({number, false});
  }

  FriBidiCharType TypeOf(char32_t letter) const {
    // Posing as letters from the left keeps these in the order they already have.
    const bool stays = IsJoinedArabic(letter) || (turns_ == Turns::Arabic && IsHebrewOrAlike(letter));
    return stays ? FRIBIDI_TYPE_LTR : fribidi_get_bidi_type(letter);
  }

  // "+25%" and "×2" are read as one, from the left as all numbers are.
  bool IsSignOfNumber(std::size_t at) const {
    constexpr std::u32string_view signs = U"+-−×";
    const auto isDigit = [this](std::size_t place) {
      return place < line_.size() && line_[place].letter >= '0' && line_[place].letter <= '9';
    };
    // In "+25%" the plus comes before a digit and the percent sign after one, so all four count as
    // digits and stay together. In "3-5" the minus follows a digit and keeps its own type.
    const bool isAfterDigit = at > 0 && isDigit(at - 1);
    return isAfterDigit ? line_[at].letter == '%' : signs.contains(line_[at].letter) && isDigit(at + 1);
  }

  void AddReversed() {
    const auto count = FriBidiStrIndex(line_.size());
    std::vector<FriBidiChar> letters(line_.size());
    std::vector<FriBidiCharType> types(line_.size());
    std::vector<FriBidiBracketType> brackets(line_.size());
    std::vector<FriBidiLevel> levels(line_.size());
    std::vector<FriBidiJoiningType> joins(line_.size());
    std::vector<FriBidiStrIndex> places(line_.size());
    for (std::size_t i = 0; i < line_.size(); ++i) {
      // The places start as 0, 1, 2 and are reordered together with the letters. Three Arabic
      // letters end with 2, 1, 0, which leads each one back to its tag and number.
      letters[i] = line_[i].letter, places[i] = FriBidiStrIndex(i);
      types[i] = IsSignOfNumber(i) ? FRIBIDI_TYPE_EN : TypeOf(letters[i]);
    }
    fribidi_get_bracket_types(letters.data(), count, types.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction_,
                                             levels.data())) {
      return;
    }
    // Joining depends on the neighbours in reading order, so it has to happen before the line is
    // reordered.
    fribidi_get_joining_types(letters.data(), count, joins.data());
    fribidi_join_arabic(types.data(), count, levels.data(), joins.data());
    fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), count, joins.data(),
                  letters.data());
    if (!fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, types.data(), count, 0, direction_, levels.data(),
                              letters.data(), places.data())) {
      return;
    }

    std::string_view open;
    for (std::size_t i = 0; i < line_.size(); ++i) {
      if (letters[i] == FRIBIDI_CHAR_FILL) continue;  // the second half of two letters that became one
      const auto place = std::size_t(places[i]);
      const TaggedLetter& source = line_[place];
      // Tags are compared by their text, so neighbours of one colour share a single pair. A colour
      // whose letters were parted is closed and opened again.
      if (source.tag != open) {
        if (!open.empty()) result_.text += "</color>";
        result_.text += source.tag;
        open = source.tag;
      }
      // The shaped form lies in the range of IsJoinedArabic, so NeedsShaping won't ask for it
      // again.
      AddLetter(result_.text, letters[i] == kHamza ? kShapedHamza : letters[i]);
      // The levels stay in reading order, unlike the letters, and so are looked up by place and
      // not by i.
      result_.letters.push_back({source.number, FRIBIDI_LEVEL_IS_RTL(levels[place]) != 0});
    }
    if (!open.empty()) result_.text += "</color>";
  }

  FriBidiParType direction_;
  Turns turns_;
  std::vector<TaggedLetter> line_;
  TurnedText result_;
};

std::string Shaped(std::string_view text, FriBidiParType direction) {
  return NeedsShaping(text) ? Turner(direction, Turns::Arabic).Turn(text).text : std::string(text);
}

// What was turned round keeps its order, and so does what never needs it.
FriBidiParType DirectionOfRest(std::string_view text) {
  return BeginsAtItsEnd(text) || IsForeign(text) ? FRIBIDI_PAR_LTR : FRIBIDI_PAR_RTL;
}

bool HasHebrew(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    if (IsHebrewOrAlike(NextLetter(text, at))) return true;
  }
  return false;
}

}  // namespace

bool IsArabic(char32_t letter) { return letter >= 0x601 && letter <= 0x6FE; }

bool IsJoinedArabic(char32_t letter) {
  return (letter >= 0xFB50 && letter <= 0xFDFF) || (letter >= 0xFE70 && letter <= 0xFEFC);
}

Reading ReadingOf(char32_t letter) {
  const FriBidiCharType type = fribidi_get_bidi_type(letter);
  if (!FRIBIDI_IS_STRONG(type) && !FRIBIDI_IS_NUMBER(type)) return Reading::AsAround;
  return FRIBIDI_IS_STRONG(type) && FRIBIDI_IS_RTL(type) ? Reading::FromTheRight : Reading::FromTheLeft;
}

bool NeedsShaping(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    const char32_t letter = NextLetter(text, at);
    if ((letter >= 0x621 && letter <= 0x63A) || (letter >= 0x641 && letter <= 0x64A)) return true;
  }
  return false;
}

// The first joined letter decides. Letters from the left overrule it, unless the language itself
// runs from the right.
bool BeginsAtItsEnd(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    if (IsJoinedArabic(NextLetter(text, at))) return !IsForeign(text);
  }
  return false;
}

std::string InReadingOrder(std::initializer_list<std::string_view> parts) {
  std::string text;
  for (const std::string_view part : parts) text += part;
  if (!BeginsAtItsEnd(text)) return text;
  text.clear();
  // Each part was or is turned by itself, so the parts have to change places as well. With "5 "
  // before a shaped word, the word comes first and " 5" after it, which reads 5, blank, word from
  // the right.
  for (const std::string_view part : parts | std::views::reverse) {
    text += BeginsAtItsEnd(part) ? part : Turner(FRIBIDI_PAR_RTL, Turns::Arabic).Turn(part).text;
  }
  return text;
}

std::string WithSign(std::string_view sign, std::string text) {
  // Where the digits at the right end begin. With digits alone, find_last_not_of gives npos, and
  // adding 1 makes that 0.
  const std::size_t number = text.find_last_not_of("0123456789") + 1;
  // Without digits at the right end the sign goes in as a part of its own. Otherwise a shaped word
  // with " 3" after it becomes the word with " +3".
  if (!BeginsAtItsEnd(text) || number == text.size()) return InReadingOrder({sign, text});
  return text.insert(number, sign);
}

std::string ShapeArabic(std::string_view text) { return Shaped(text, FRIBIDI_PAR_RTL); }
std::string ShapeRemainingArabic(std::string_view text) { return Shaped(text, DirectionOfRest(text)); }

std::optional<TurnedText> TurnedForScreen(std::string_view text) {
  if (!NeedsShaping(text) && !HasHebrew(text)) return {};
  TurnedText turned = Turner(DirectionOfRest(text), Turns::All).Turn(text);
  turned.beginsAtItsEnd = !IsForeign(text);
  return turned;
}

}  // namespace platform
