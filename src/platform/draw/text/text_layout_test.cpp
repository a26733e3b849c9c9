/*
 * Checks layouts by their numbers, without drawing: line widths, first characters, chosen sizes
 * and counts of shown letters. The later cases also use the functions that shape and turn Arabic
 * and Hebrew, since a layout expects line breaks to follow the order of reading while its letters
 * are numbered as they stand on the screen. Widths come from the real font, so many checks compare
 * two layouts or allow a margin.
 */
#include "platform/draw/text/text_layout.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cctype>

#include "platform/draw/text/arabic.h"
#include "platform/draw/text/tags.h"

using namespace platform;

TEST_CASE("lines end at spaces, and between any two letters of Chinese, Japanese and Korean") {
  const TextLayout english("one two three four five six", {.size = 40}, {200, 0});
  REQUIRE(english.Lines().size() >= 3);
  for (const auto& line : english.Lines()) CHECK(line.width <= 200);
  CHECK(english.Lines()[1].firstCharacter > 0);
  const std::string text = "one two three four five six";
  for (const auto& line : english.Lines()) {
    // The text has no tags and one byte per letter, so the number of a character is also its index
    // in the string.
    if (line.firstCharacter) CHECK(text[line.firstCharacter - 1] == ' ');
  }
  // Signs are about as wide as the size, so 205 units hold five of them and 19 signs need four
  // lines.
  const TextLayout chinese("建造新的房子，让城市更大。建造新的房子", {.size = 40}, {205, 0});
  REQUIRE(chinese.Lines().size() == 4);
  CHECK(chinese.Lines()[0].width > 150);
  // The empty line in the middle counts, though it has no visible letter.
  const TextLayout lines("a\n\nb", {.size = 40});
  CHECK(lines.Lines().size() == 3);
}

TEST_CASE("best fit takes the largest size that fits; what is cut off is counted") {
  const std::string text = "A long sentence that needs room";
  const TextLayout fitted(text, {.size = 60, .smallest = 10}, {300, 100});
  CHECK(fitted.Size() < 60);
  CHECK(fitted.Needed().x <= 300.1f);
  CHECK(fitted.Needed().y <= 100.1f);
  // One step larger must overflow in one direction, which shows that the chosen size was not
  // merely small enough.
  const TextLayout larger(text, {.size = fitted.Size() + 1}, {300, 100});
  CHECK((larger.Needed().y > 100 || larger.Needed().x > 300));

  // At size 40 a line is 51.2 high, so a height of 60 leaves room for just one.
  const TextLayout whole(text, {.size = 40, .cut = true}, {2000, 60});
  CHECK(whole.ShownCharacters() == whole.Characters());
  const TextLayout cut(text, {.size = 40, .cut = true}, {300, 60});
  CHECK(cut.Lines().size() == 1);
  CHECK(cut.ShownCharacters() < cut.Characters());
  CHECK(cut.Needed().x <= 300);
}

TEST_CASE("tags colour or disappear; other signs stay") {
  const TextLayout text("a<color=#FF0000>b</color><size=3>c</size> <3 x<y>", {});
  // Left over are a, b, c, a blank and the seven signs of "<3 x<y>", whose brackets hold no known
  // name.
  CHECK(text.Characters() == 11);
  CHECK(text.Letters()[1].colored);
  CHECK(text.Letters()[1].color == Color{1, 0, 0});
  CHECK(!text.Letters()[2].colored);
  CHECK(TextLayout("a < b > c", {}).Characters() == 9);
}

TEST_CASE("what a person has written is shown as it is") {
  CHECK(AsTyped("<Anna> & <3") == "<Anna> & <3");
  const auto width = [](std::string_view text) { return TextLayout(text, {.size = 40}).Needed().x; };
  CHECK(width(AsTyped("<b>")) == doctest::Approx(width("<") + width("b>")).epsilon(0.05));
  const std::string written = AsTyped("<color=red>Anna");
  CHECK_FALSE(TextLayout(written, {}).Letters().back().colored);
  // Doing it twice changes nothing, because a tag that was broken up is no longer found.
  CHECK(AsTyped(written) == written);
}

TEST_CASE("digits of equal width keep a clock in its place") {
  const TextStyle style{.size = 32, .evenDigits = true};
  // Four digits of .64 each and the same colon, whatever the digits are.
  CHECK(TextLayout("11:11", style).Needed().x == doctest::Approx(TextLayout("00:48", style).Needed().x));
}

TEST_CASE("large numbers stand in groups of three digits; years and codes stay whole") {
  const auto groups = [](std::string_view text) {
    std::string seen;
    const TextLayout layout(text, {.size = 100, .evenDigits = true});
    for (const TextLayout::Letter& letter : layout.Letters()) {
      // At size 100 a digit is 64 wide, or 86 with the gap before it, so 70 tells the two apart.
      // An underscore in the expected texts marks such a gap.
      if (std::isdigit(text[letter.character]) && letter.width > 70) seen += '_';
      seen += text[letter.character];
    }
    return seen;
  };
  for (const char* text :
       {"999", "1_400", "+13_000", "x1_234_567", "900/12_000", "Jam from 1962", "Only 13_000 !", "600-1_200",
        "Ver.1.20261227", "UID.90264", "Save 40590863-64c7"}) {
    // The input is the expected text without its marks, so each entry states both at once.
    std::string plain = text;
    std::erase(plain, '_');
    CHECK(groups(plain) == text);
  }
}

TEST_CASE("Arabic is joined, turned round, and wrapped from its beginning") {
  const std::string shaped = ShapeArabic("<color=red>سلام</color> 25");
  // The number goes to the left but keeps the order of its digits, and the tags still enclose the
  // same word.
  CHECK(shaped == "25 <color=red>ﻡﻼﺳ</color>");
  CHECK(ShapeArabic("سلام: +25%") == "+25% :ﻡﻼﺳ");
  CHECK(ShapeArabic("سلام ×2") == "×2 ﻡﻼﺳ");
  const TextLayout text("سلام عليكم يا صديقي", {.size = 40}, {150, 0});
  REQUIRE(text.Lines().size() >= 2);
  // The first line holds the last letters of the reversed text.
  CHECK(text.Lines()[0].firstCharacter > text.Lines()[1].firstCharacter);
  // Right edges meet at the widest line, although the style is aligned left.
  for (const TextLayout::Line& line : text.Lines())
    CHECK(line.x + line.width == doctest::Approx(text.Needed().x));

  // What does not fit is the end of the sentence, at the left.
  const TextLayout cut("سلام عليكم يا صديقي", {.size = 40, .wrap = false, .cut = true}, {150, 60});
  // The dots come first in the list, at the left, so the last letter is still the beginning of the
  // sentence. They are one glyph, hence the 1 taken off below.
  CHECK(cut.Letters().back().character == cut.Characters() - 1);
  CHECK(cut.ShownCharacters() == int(cut.Letters().size()) - 1);
  CHECK(cut.ShownCharacters() < cut.Characters());
}

TEST_CASE("no text is turned round twice, and none without Arabic letters at all") {
  const std::string question = ShapeArabic("نعم، هل تريد؟");
  CHECK(ShapeArabic(question) == question);
  CHECK(ShapeArabic("ابن " + ShapeArabic("محل زهور") + " أولا") == ShapeArabic("ابن محل زهور أولا"));
  CHECK(ShapeRemainingArabic(ShapeArabic("أولا") + " محل زهور " + ShapeArabic("ابن")) ==
        ShapeArabic("ابن محل زهور أولا"));
  // The sentence is English, so only the name is shaped and the words keep their places.
  CHECK(ShapeRemainingArabic("سلام would like to join") == ShapeArabic("سلام") + " would like to join");
  CHECK(ShapeRemainingArabic("<b>سلام</b>!") == "!" + ShapeArabic("سلام"));
  CHECK(ShapeArabic("Oops!") == "Oops!");
  // Each side of the break is turned by itself; turned as one, the two lines would change places.
  CHECK(ShapeArabic("نعم<br>لا") == ShapeArabic("نعم") + "\n" + ShapeArabic("لا"));
}

TEST_CASE("what is put together of Arabic texts reads as if it had been written in one") {
  const std::string hammer = ShapeArabic("مطرقة"), level = ShapeArabic("المستوى 3");
  // The parts are given in the order they are read, and the result must equal shaping the whole
  // sentence at once.
  CHECK(InReadingOrder({hammer, " (", level, ")"}) == ShapeArabic("مطرقة (المستوى 3)"));
  CHECK(InReadingOrder({hammer, " (2/5)"}) == ShapeArabic("مطرقة (2/5)"));
  CHECK(InReadingOrder({"[1/50] ", hammer, ", ", level, "..."}) == ShapeArabic("[1/50] مطرقة, المستوى 3..."));
  CHECK(InReadingOrder({"Hammer", " (", "Level 3", ")"}) == "Hammer (Level 3)");
  // The first part is English, so the order stays from left to right even with an Arabic name
  // inside.
  CHECK(InReadingOrder({"Invite ", ShapeArabic("سلام"), "!"}) == "Invite " + ShapeArabic("سلام") + "!");

  CHECK(WithSign("+", ShapeArabic("3 أيام")) == ShapeArabic("+3 أيام"));
  CHECK(WithSign("- ", ShapeArabic("مطرقة ×2")) == ShapeArabic("- مطرقة ×2"));
  CHECK(WithSign("+", "3 days") == "+3 days");
}

TEST_CASE("an English sentence begins in its first line, whatever name stands in it") {
  for (const std::string& name : {std::string("سلام عليكم"), ShapeArabic("سلام عليكم"), std::string("לאה")}) {
    const TextLayout text("Hello " + name + ", would you like to see my town?", {.size = 40}, {300, 0});
    REQUIRE(text.Lines().size() >= 2);
    CHECK(text.Lines()[0].firstCharacter == 0);
    // Only texts that begin at their end are moved to the right; a name inside must not cause
    // that.
    CHECK(text.Lines()[1].x == 0);
  }
}

TEST_CASE("a name that runs the other way goes on in the next line, and not in the one before") {
  struct {
    std::string text;
    // In the first case the name fills 22 to 28 on the screen: 28 is the letter read first, 26 the
    // last of the same word, and 22 belongs to the second word.
    int first, alsoFirst, second;  // letters of two words, as they stand on the screen
  } cases[] = {{"Do you want to remove לאה כהן from your friends?", 28, 26, 22},
               {ShapeArabic("هل تريد إزالة Rosa Wage"), 0, 3, 5},
               {ShapeArabic("اجمع من الزهور 15 - 20"), 5, 6, 0}};
  for (const auto& one : cases) {
    INFO(one.text);
    bool isDivided = false;
    for (float width = 200; width < 700; width += 10) {
      const TextLayout text(one.text, {.size = 40}, {width, 0});
      const auto lineOf = [&](int letter) {
        return std::ranges::find(text.Letters(), letter, &TextLayout::Letter::character)->line;
      };
      // The word read first may never stand in a later line than the second, at any width.
      CHECK(lineOf(one.first) <= lineOf(one.second));
      CHECK(lineOf(one.alsoFirst) == lineOf(one.first));
      isDivided |= lineOf(one.first) < lineOf(one.second);
    }
    // Makes sure that some width really divided the name, or the checks above would prove nothing.
    CHECK(isDivided);
  }
  const TextLayout lines("Hello\nלאה\nכהן", {.size = 40});
  // Two Hebrew lines in a row are not taken for one name: "Hello", three letters and two line
  // feeds put the third line at 10.
  CHECK(lines.Lines()[2].firstCharacter == 10);
}

TEST_CASE("Hebrew runs from the right, around words and numbers that do not") {
  // Reads the result without asking whether there is one, so it may only be used on texts that are
  // turned.
  const auto seen = [](std::string_view text) { return TurnedForScreen(text)->text; };
  CHECK(seen("לאה") == "האל");
  CHECK(seen("<color=red>לאה</color> גרה ב-Rome, 25!") == "ב הרג <color=red>האל</color>-Rome, 25!");
  // The number directly after the name moves to its left along with it, but is still read as 25.
  CHECK(seen("Hello לאה 25, how are you?") == "Hello 25 האל, how are you?");
  CHECK(seen(ShapeArabic("سلام לאה 7 نعم")) == seen("سلام לאה 7 نعم"));
  CHECK(seen(ShapeArabic("سلام") + " לאה כהן") == ShapeArabic("سلام") + " ןהכ האל");
  CHECK_FALSE(TurnedForScreen("Leah 25"));
}

TEST_CASE("a text without spaces shrinks no more than wrapping between any two letters needs") {
  // Four signs of 40 fit into 170, so twelve make three lines, 153.6 high in a room of 160:
  // nothing has to shrink.
  const TextLayout text("東京都心大阪京都神戸奈良", {.size = 40, .smallest = 10}, {170, 160});
  CHECK(text.Size() == 40);
  CHECK(text.Lines().size() == 3);
}

TEST_CASE("Arabic that is shaped already is not turned round again") {
  for (const char* typed : {"إلغاء", "نعم، شكرا", "هل تغادر؟"}) {
    CHECK(NeedsShaping(typed));
    CHECK_FALSE(NeedsShaping(ShapeArabic(typed)));
  }
}

TEST_CASE("an equal text is not laid out again") {
  TextLayout text;
  CHECK(text.Set("abc", {}));
  CHECK(!text.Set("abc", {}));
  // The text is the same and only the size differs, which must be enough for a new layout.
  CHECK(text.Set("abc", {.size = 12}));
}
