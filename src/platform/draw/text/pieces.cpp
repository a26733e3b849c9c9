/*
 * Turns a text into shaped pieces in screen order and finds where its lines end. The constructor
 * turns text that runs from the right, takes out the tags and shapes line by line, so each glyph
 * becomes a piece with its width and break flags. From then on the methods work on index ranges
 * into list_, with widths as parts of the letter size. The order of calls matters: TurnNames comes
 * before Wrap and Shortened, and TurnNamesBack once for each finished line, because both reorder
 * list_ in place.
 */
#include "platform/draw/text/pieces.h"

#include <algorithm>
#include <span>

#include "platform/draw/text/tags.h"

namespace platform {
namespace {

// A part of the letter size, like every advance here: at size 100 an even digit takes 64 units,
// and 86 where a group begins.
constexpr float kEvenDigit = .64f;
constexpr float kGroupGap = .22f;  // between the thousands of a number

bool Among(char32_t letter, std::u32string_view letters) { return letters.find(letter) != letters.npos; }

// Written without spaces: a line may end at any of these letters.
bool IsEastAsian(char32_t letter) {
  return (letter >= 0x1100 && letter <= 0x11FF) || (letter >= 0x2E80 && letter <= 0xA4CF) ||
         (letter >= 0xAC00 && letter <= 0xD7FF) || (letter >= 0xF900 && letter <= 0xFAFF) ||
         (letter >= 0xFF00 && letter <= 0xFFEF) || (letter >= 0x20000 && letter <= 0x3FFFF);
}

// The order of the tests decides. The signs that may not begin or end a line come before the East
// Asian test, since many of them lie in its ranges and would otherwise allow a break on both
// sides.
bool MayBreak(char32_t before, char32_t after) {
  // A blank stays with the word before it, so it hangs over the edge and never begins a wrapped
  // line.
  if (after == ' ') return false;
  if (before == ' ' || before == 0x200B) return true;
  if (Among(after, U"、。，．！？：；）］｝」』】〉》〕ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)]}%…"))
    return false;
  if (Among(before, U"（［｛「『【〈《〔([{")) return false;
  if (IsEastAsian(before) || IsEastAsian(after)) return true;
  if (after >= 0xE40 && after <= 0xE44) return true;  // the vowels that begin a syllable in Thai
  // "well-known" may be divided after its hyphen, but "600-1200" may not, because a digit follows.
  return Among(before, U"-–—") && after > ' ' && !(after >= '0' && after <= '9');
}

struct Character {
  char32_t letter;
  // In bytes into PlainText::text; the constructor finds the character of a glyph by it.
  int offset;
  std::optional<Color> color;
  bool beginsGroup = false;

  bool EndsWord() const { return letter == ' ' || letter == '\n'; }
  bool IsDigit() const { return letter >= '0' && letter <= '9'; }
  // "x" is left out because it also stands for "times": "x1234567" is still grouped, while "64c7"
  // counts as a code.
  bool IsOfAWord() const { return !IsDigit() && letter != 'x' && ReadingOf(letter) != Reading::AsAround; }
};

struct PlainText {
  std::string text;
  std::vector<Character> characters;

  void Add(char32_t letter, std::optional<Color> color) {
    characters.push_back({letter, int(text.size()), color});
    AddLetter(text, letter);
  }

  // Every large number reads "13 000", in all languages. Digits among letters are a code, and beside words
  // four of them stay together, as a year does.
  void GroupDigits() {
    // Asked of the whole text, not of one word: "1962" alone becomes "1 962", but "Jam from 1962"
    // keeps its year whole.
    const bool hasWords = std::ranges::any_of(characters, &Character::IsOfAWord);
    for (auto word = characters.begin(); word != characters.end();) {
      const auto end = std::ranges::find_if(word, characters.end(), &Character::EndsWord);
      if (std::ranges::none_of(word, end, &Character::IsOfAWord)) GroupDigits({word, end}, hasWords ? 5 : 4);
      word = end == characters.end() ? end : end + 1;
    }
  }

 private:
  // Walks the runs of digits in one word. A run counts as a number at the start of the word or
  // after one of the listed signs. A point is not among them, so what follows it stays whole.
  static void GroupDigits(std::span<Character> word, int least) {
    const int count = int(word.size());
    for (int start = 0, end; start < count; start = end + 1) {
      end = start;
      while (end < count && word[end].IsDigit()) ++end;
      const bool isNumber = start == 0 || Among(word[start - 1].letter, U"+-–×x/:(");
      if (!isNumber || end - start < least) continue;
      // Counts from the right: for "1234567" groups begin at 4 and 1, which reads "1 234 567". The
      // first digit is left out, or "123456" would begin with a gap.
      for (int group = end - 3; group > start; group -= 3) word[group].beginsGroup = true;
    }
  }
};

// Copies the text letter by letter and notes the colour at each. There is one current colour and
// no stack: "</color>" goes back to the colour of the style, even inside another colour. Carriage
// returns are dropped.
PlainText WithoutTags(std::string_view text) {
  PlainText plain;
  std::optional<Color> color;
  for (std::size_t at = 0; at < text.size();) {
    if (const std::size_t length = TagLength(text.substr(at))) {
      const std::string_view tag = text.substr(at, length);
      at += length;
      if (tag.starts_with("<color")) color = TagColor(tag);
      if (tag == "</color>") color.reset();
      if (tag == "<br>") plain.Add('\n', color);
    } else if (const char32_t letter = NextLetter(text, at); letter != '\r') {
      plain.Add(letter, color);
    }
  }
  // Only now, since the rule needs all characters, and a tag in the middle of a number must not
  // divide it.
  plain.GroupDigits();
  return plain;
}

Pieces::Piece PieceOf(ShapedGlyph glyph, int number, const PlainText& text, bool evenDigits) {
  const Character& character = text.characters[number];
  float advance = glyph.advance;
  if (evenDigits && character.IsDigit()) {
    advance = kEvenDigit;
    // Centres the digit in its equal width: one that is .5 wide moves right by .07. This needs the
    // glyph's own advance, not the new one.
    glyph.x += (kEvenDigit - glyph.advance) / 2;
  }
  // The gap belongs to the digit after it, so the glyph moves by as much as its advance grows.
  if (character.beginsGroup) advance += kGroupGap, glyph.x += kGroupGap;
  const auto& color = character.color;
  return {.letter = {glyph, number, 0, 0, 0, color.has_value(), color.value_or(Color::White)},
          .advance = advance,
          .space = character.letter == ' ' || character.letter == 0x3000,
          .mayBreak = number > 0 && MayBreak(text.characters[number - 1].letter, character.letter),
          .isDigit = character.IsDigit(),
          .reading = ReadingOf(character.letter)};
}

}  // namespace

Pieces::Pieces(std::string_view text, const TextStyle& style) {
  const std::optional<TurnedText> turned = TurnedForScreen(text);
  // Both facts must come from the text before its tags are removed and must belong together: if it
  // was turned just now, the answer is in the result, else the text itself is asked.
  beginAtTheirEnd_ = turned ? turned->beginsAtItsEnd : BeginsAtItsEnd(text);
  const PlainText plain = WithoutTags(turned ? turned->text : text);
  characters_ = int(plain.characters.size());

  int number = 0;
  // Runs up to and including the size, so the part behind the last line feed is visited too; start
  // passes the size when that part is done.
  for (std::size_t start = 0; start <= plain.text.size();) {
    const std::size_t end = std::min(plain.text.find('\n', start), plain.text.size()), first = list_.size();
    for (ShapedGlyph glyph :
         style.UsedFont().Shape(std::string_view(plain.text).substr(start, end - start))) {
      // The font counts offsets from the start of the line it was given, while the characters
      // count from the start of the text.
      glyph.offset += int(start);
      while (number + 1 < characters_ && plain.characters[number + 1].offset <= glyph.offset) ++number;
      Piece piece = PieceOf(glyph, number, plain, style.evenDigits);
      // Several glyphs can come from one place in the text. Only the first is whole, and no line
      // may begin at the others.
      piece.whole = list_.empty() || glyph.offset != list_.back().letter.glyph.offset;
      piece.mayBreak &= piece.whole;
      list_.push_back(piece);
    }
    const bool isEmpty = list_.size() == first;
    // An empty line keeps its place by a blank without width.
    if (isEmpty && end < plain.text.size()) {
      // Face -1 marks a glyph that is not drawn. Without this piece Wrap would have nothing to
      // make a line of.
      list_.push_back({.letter = {{-1, 0, int(end)}, number}, .space = true, .whole = true});
    }
    if (start > 0 && list_.size() > first) list_[first].mustBreak = true;
    start = end + 1;
  }
}

float Pieces::Width(PieceRange line) const {
  while (line.end > line.start && list_[line.end - 1].space) --line.end;
  float width = 0;
  for (int i = line.start; i < line.end; ++i) width += list_[i].advance;
  return width;
}

std::vector<PieceRange> Pieces::Wrap(float width, bool cutWords) const {
  std::vector<PieceRange> lines;
  // Each stretch up to the next mustBreak is wrapped by itself. The search starts one piece later,
  // so a paragraph holds at least one piece.
  for (int start = 0; start < int(list_.size());) {
    int end = start + 1;
    while (end < int(list_.size()) && !list_[end].mustBreak) ++end;
    if (beginAtTheirEnd_) {
      WrapBackwards({start, end}, width, cutWords, lines);
    } else {
      WrapParagraph({start, end}, width, cutWords, lines);
    }
    start = end;
  }
  return lines;
}

PieceRange Pieces::Shortened(PieceRange line, float width) const {
  const auto endsWithSpace = [&] { return list_[beginAtTheirEnd_ ? line.start : line.end - 1].space; };
  // The check for an empty range must come first, as endsWithSpace reads a piece of the line. The
  // result may be empty if not even one letter has room.
  while (line.end > line.start && (Width(line) > width || endsWithSpace())) {
    beginAtTheirEnd_ ? ++line.start : --line.end;
  }
  return line;
}

// Finds runs that read against the text and reverses them. A run reaches to its last such piece,
// so neutral signs between two words are turned with them but those behind the name are not. A
// letter of the text's own direction or a new line ends it.
void Pieces::TurnNames() {
  Reading own = Reading::FromTheLeft, ofNames = Reading::FromTheRight;
  if (beginAtTheirEnd_) std::swap(own, ofNames);
  for (int start = 0; start < Count(); ++start) {
    // A digit opens no run: in a text from the right, "20 - 15" already stands so that wrapping
    // from the end meets 15 first.
    if (list_[start].reading != ofNames || list_[start].isDigit) continue;
    int end = start + 1;
    for (int i = end; i < Count() && list_[i].reading != own && !list_[i].mustBreak; ++i) {
      if (list_[i].reading == ofNames) end = i + 1;
    }
    Turn({start, end});
    start = end - 1;
  }
}

// Blanks at the end stay there; turned with the name, they would come before it and push it aside.
// isTurned is not cleared, so a second call on the same line would reverse the name again.
void Pieces::TurnNamesBack(PieceRange line) {
  while (line.end > line.start && list_[line.end - 1].space) --line.end;
  for (int start = line.start, end; start < line.end; start = end + 1) {
    end = start;
    while (end < line.end && list_[end].isTurned) ++end;
    std::reverse(list_.begin() + start, list_.begin() + end);
  }
}

void Pieces::Turn(PieceRange name) {
  // These two flags belong to the place in front of the name, not to the letter, so they must not
  // travel with it to the other end. Inside, breaks are set anew after blanks.
  const bool mayBreak = list_[name.start].mayBreak, mustBreak = list_[name.start].mustBreak;
  std::reverse(list_.begin() + name.start, list_.begin() + name.end);
  for (int i = name.start; i < name.end; ++i) {
    list_[i].isTurned = true;
    list_[i].mayBreak = i > name.start && list_[i - 1].space && !list_[i].space;
    list_[i].mustBreak = false;
  }
  list_[name.start].mayBreak = mayBreak, list_[name.start].mustBreak = mustBreak;
}

// Takes pieces until one goes over the width, then ends the line at the last break. With a width
// of 5 and letters of 1, "one two" overflows at "w": the line {0, 4} is stored, "t" is counted
// again as 1, and {4, 7} follows.
void Pieces::WrapParagraph(PieceRange all, float width, bool cutWords, std::vector<PieceRange>& lines) const {
  int start = all.start, lastBreak = -1;
  float used = 0;
  for (int i = all.start; i < all.end; ++i) {
    if (i > start && list_[i].mayBreak) lastBreak = i;
    if (!list_[i].space && used + list_[i].advance > width + kWidthTolerance && i > start) {
      // Without a break the word is cut before this piece, if that is allowed and the piece starts
      // a letter; otherwise it runs on over the width.
      const int next = lastBreak > start ? lastBreak : cutWords && list_[i].whole ? i : -1;
      if (next > 0) {
        lines.push_back({start, next});
        start = next, lastBreak = -1;
        used = 0;
        for (int k = start; k < i; ++k) used += list_[k].advance;
      }
    }
    used += list_[i].advance;
  }
  lines.push_back({start, all.end});
}

// The same from the end, for turned texts: the last pieces become the first line, so lines still
// come out in reading order.
void Pieces::WrapBackwards(PieceRange all, float width, bool cutWords, std::vector<PieceRange>& lines) const {
  int end = all.end, lastBreak = -1;
  float used = 0;
  for (int i = all.end - 1; i >= all.start; --i) {
    if (used + list_[i].advance > width + kWidthTolerance && i + 1 < end && !list_[i].space) {
      const int next = lastBreak > 0 && lastBreak < end ? lastBreak : cutWords ? i + 1 : -1;
      if (next > 0) {
        lines.push_back({next, end});
        end = next, lastBreak = -1;
        used = 0;
        for (int k = i + 1; k < end; ++k) used += list_[k].advance;
      }
    }
    used += list_[i].advance;
    // Noted after the test, unlike in WrapParagraph: a break at i puts piece i into this line, so
    // it must have had room first.
    if (list_[i].mayBreak) lastBreak = i;
  }
  lines.push_back({all.start, end});
}

}  // namespace platform
