#include "platform/draw/text/text_layout.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/text/arabic.h"
#include "platform/draw/text/tags.h"

namespace platform {
namespace {

constexpr float kCapitals = .347f;  // from the middle of the capitals down to the baseline
constexpr float kEvenDigit = .64f;
constexpr float kGroupGap = .22f;  // between the thousands of a number
constexpr float kTolerance = .01f;
constexpr std::string_view kDots = "…";

const Font& FontOf(const TextStyle& style) { return style.font ? *style.font : Font::Named("Bold"); }

bool Among(char32_t letter, std::u32string_view letters) { return letters.find(letter) != letters.npos; }

// Written without spaces: a line may end at any of these letters.
bool IsEastAsian(char32_t letter) {
  return (letter >= 0x1100 && letter <= 0x11FF) || (letter >= 0x2E80 && letter <= 0xA4CF) ||
         (letter >= 0xAC00 && letter <= 0xD7FF) || (letter >= 0xF900 && letter <= 0xFAFF) ||
         (letter >= 0xFF00 && letter <= 0xFFEF) || (letter >= 0x20000 && letter <= 0x3FFFF);
}

bool MayBreak(char32_t before, char32_t after) {
  if (after == ' ') return false;
  if (before == ' ' || before == 0x200B) return true;
  if (Among(after, U"、。，．！？：；）］｝」』】〉》〕ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)]}%…"))
    return false;
  if (Among(before, U"（［｛「『【〈《〔([{")) return false;
  if (IsEastAsian(before) || IsEastAsian(after)) return true;
  if (after >= 0xE40 && after <= 0xE44) return true;  // the vowels that begin a syllable in Thai
  return Among(before, U"-–—") && after > ' ' && !(after >= '0' && after <= '9');
}

struct Piece {
  TextLayout::Letter letter;
  float advance;  // parts of the size
  bool space;
  bool mayBreak;   // a line may begin here
  bool mustBreak;  // a line begins here
  bool whole;      // it does not belong to the letter before it
  Reading reading;
};

struct Range {
  int start, end;
};

struct Pieces {
  std::vector<Piece> list;
  bool fromTheEnd = false;  // a reversed text: its last words are its first line

  float Width(Range range) const {
    while (range.end > range.start && list[range.end - 1].space) --range.end;
    float width = 0;
    for (int i = range.start; i < range.end; ++i) width += list[i].advance;
    return width;
  }

  // Leaves out the words that are read last, letter by letter, until the line is so narrow.
  Range Shortened(Range line, float width) const {
    const auto endsWithSpace = [&] { return list[fromTheEnd ? line.start : line.end - 1].space; };
    while (line.end > line.start && (Width(line) > width || endsWithSpace())) {
      fromTheEnd ? ++line.start : --line.end;
    }
    return line;
  }

  // Fills lines that are so wide; a word that is wider stands alone, or is cut where it must be.
  std::vector<Range> Wrap(float width, bool cutWords) const {
    std::vector<Range> lines;
    for (int start = 0; start < int(list.size());) {
      int end = start + 1;
      while (end < int(list.size()) && !list[end].mustBreak) ++end;
      if (fromTheEnd) {
        WrapBackwards({start, end}, width, cutWords, lines);
      } else {
        WrapParagraph({start, end}, width, cutWords, lines);
      }
      start = end;
    }
    return lines;
  }

  // A name from the right, in a sentence from the left: its first word belongs into the first of its lines.
  // So its letters stand as they are read until the lines are known, and are turned back in each.
  void TurnNames(Range range) {
    for (int start = range.start; !fromTheEnd && start < range.end; ++start) {
      if (list[start].reading != Reading::FromTheRight) continue;
      int end = start + 1;
      for (int i = end; i < range.end && list[i].reading != Reading::FromTheLeft && !list[i].mustBreak; ++i) {
        if (list[i].reading == Reading::FromTheRight) end = i + 1;
      }
      Turn({start, end});
      start = end - 1;
    }
  }

 private:
  void Turn(Range name) {
    const bool mayBreak = list[name.start].mayBreak, mustBreak = list[name.start].mustBreak;
    std::reverse(list.begin() + name.start, list.begin() + name.end);
    for (int i = name.start + 1; i < name.end; ++i) {
      list[i].mayBreak = list[i - 1].space && !list[i].space;
      list[i].mustBreak = false;
    }
    list[name.start].mayBreak = mayBreak, list[name.start].mustBreak = mustBreak;
  }

  void WrapParagraph(Range all, float width, bool cutWords, std::vector<Range>& lines) const {
    int start = all.start, lastBreak = -1;
    float used = 0;
    for (int i = all.start; i < all.end; ++i) {
      if (i > start && list[i].mayBreak) lastBreak = i;
      if (!list[i].space && used + list[i].advance > width + kTolerance && i > start) {
        const int next = lastBreak > start ? lastBreak : cutWords && list[i].whole ? i : -1;
        if (next > 0) {
          lines.push_back({start, next});
          start = next, lastBreak = -1;
          used = 0;
          for (int k = start; k < i; ++k) used += list[k].advance;
        }
      }
      used += list[i].advance;
    }
    lines.push_back({start, all.end});
  }

  void WrapBackwards(Range all, float width, bool cutWords, std::vector<Range>& lines) const {
    int end = all.end, lastBreak = -1;
    float used = 0;
    for (int i = all.end - 1; i >= all.start; --i) {
      if (used + list[i].advance > width + kTolerance && i + 1 < end && !list[i].space) {
        const int next = lastBreak > 0 && lastBreak < end ? lastBreak : cutWords ? i + 1 : -1;
        if (next > 0) {
          lines.push_back({next, end});
          end = next, lastBreak = -1;
          used = 0;
          for (int k = i + 1; k < end; ++k) used += list[k].advance;
        }
      }
      used += list[i].advance;
      if (list[i].mayBreak) lastBreak = i;
    }
    lines.push_back({all.start, end});
  }
};

struct PlainLetter {
  char32_t letter;
  int offset;
  std::optional<Color> color;
  bool beginsGroup = false;
};

bool IsDigit(const PlainLetter& letter) { return letter.letter >= '0' && letter.letter <= '9'; }

bool IsOfAWord(const PlainLetter& letter) {
  return !IsDigit(letter) && letter.letter != 'x' && ReadingOf(letter.letter) != Reading::AsAround;
}

// Every large number reads "13 000", in all languages. Beside words four digits stay together, as a year
// does; and digits that follow a letter or a point are a code.
void GroupDigits(std::vector<PlainLetter>& letters) {
  const int count = int(letters.size());
  for (int start = 0, end; start < count; start = end + 1) {
    end = start;
    while (end < count && IsDigit(letters[end])) ++end;
    if (end - start < 4 || (start > 0 && !Among(letters[start - 1].letter, U" \n+-–×x/:("))) continue;
    if (end - start == 4 && std::ranges::any_of(letters, IsOfAWord)) continue;
    for (int group = end - 3; group > start; group -= 3) letters[group].beginsGroup = true;
  }
}

// Reads the tags and makes pictures of what is left.
Pieces Shaped(std::string_view text, const TextStyle& style, int& characters) {
  Pieces result;
  std::string plain;
  std::vector<PlainLetter> letters;
  std::optional<Color> color;
  for (std::size_t at = 0; at < text.size();) {
    if (const std::size_t length = TagLength(text.substr(at))) {
      const std::string_view tag = text.substr(at, length);
      at += length;
      if (tag.starts_with("<color")) color = TagColor(tag);
      if (tag == "</color>") color.reset();
      if (tag != "<br>") continue;
      letters.push_back({'\n', int(plain.size()), color});
      plain += '\n';
      continue;
    }
    const char32_t letter = NextLetter(text, at);
    if (letter == '\r') continue;
    letters.push_back({letter, int(plain.size()), color});
    AddLetter(plain, letter);
  }
  characters = int(letters.size());
  GroupDigits(letters);

  const Font& font = FontOf(style);
  int number = 0;
  bool mustBreak = false;
  for (std::size_t start = 0; start <= plain.size();) {
    const std::size_t end = std::min(plain.find('\n', start), plain.size());
    int previous = -1;
    for (ShapedGlyph glyph : font.Shape(std::string_view(plain).substr(start, end - start))) {
      glyph.offset += int(start);
      while (number + 1 < characters && letters[number + 1].offset <= glyph.offset) ++number;
      const PlainLetter& letter = letters[number];
      const bool whole = glyph.offset != previous;
      const bool isEven = style.evenDigits && IsDigit(letter);
      Piece piece{{glyph, number, 0, 0, 0, letter.color.has_value(), letter.color.value_or(Color::White)}};
      piece.advance = isEven ? kEvenDigit : glyph.advance;
      if (isEven) piece.letter.glyph.x += (kEvenDigit - glyph.advance) / 2;
      if (letter.beginsGroup) piece.advance += kGroupGap, piece.letter.glyph.x += kGroupGap;
      piece.space = letter.letter == ' ' || letter.letter == 0x3000;
      piece.whole = whole;
      piece.mayBreak = whole && number > 0 && MayBreak(letters[number - 1].letter, letter.letter);
      piece.mustBreak = mustBreak;
      piece.reading = ReadingOf(letter.letter);
      result.list.push_back(piece);
      previous = glyph.offset;
      mustBreak = false;
    }
    if (end < plain.size()) {
      // An empty line keeps its place by a blank without width.
      if (mustBreak || result.list.empty()) {
        result.list.push_back({{{-1, 0, int(end)}, number}, 0, true, false, mustBreak, true});
      }
      mustBreak = true;
    }
    start = end + 1;
  }
  return result;
}

}  // namespace

bool TextLayout::Set(std::string_view text, const TextStyle& style, Vector2 room) {
  if (isSet_ && text == text_ && style == style_ && room == room_) return false;
  isSet_ = true;
  text_ = text, style_ = style, room_ = room;
  LayOut();
  return true;
}

void TextLayout::LayOut() {
  lines_.clear(), letters_.clear();
  const auto turned = TurnedForScreen(text_);
  Pieces pieces = Shaped(turned ? turned->text : text_, style_, characters_);
  pieces.fromTheEnd = turned ? turned->beginsAtItsEnd : BeginsAtItsEnd(text_);
  pieces.TurnNames({0, int(pieces.list.size())});
  const float endless = 1e9f;
  const float width = room_.x > 0 ? room_.x : endless, height = room_.y > 0 ? room_.y : endless;
  const auto wrap = [&](float size, bool cutWords) {
    return pieces.Wrap(style_.wrap ? width / size : endless, cutWords);
  };
  const auto fits = [&](float size) {
    const auto lines = wrap(size, false);
    if (float(lines.size()) * size * style_.lineHeight > height + kTolerance) return false;
    return std::all_of(lines.begin(), lines.end(),
                       [&](Range line) { return pieces.Width(line) * size <= width + kTolerance; });
  };

  size_ = style_.size;
  if (style_.smallest > 0 && style_.smallest < size_ && !fits(size_)) {
    float low = style_.smallest, high = size_;
    while (high - low > 1) {
      const float middle = std::floor((low + high) / 2);
      if (middle <= low) break;
      (fits(middle) ? low : high) = middle;
    }
    size_ = low;
  }

  std::vector<Range> ranges = wrap(size_, true);
  const float lineHeight = size_ * style_.lineHeight;
  const int most = std::max(1, int((height + kTolerance) / lineHeight));
  int dotsLine = -1;
  if (style_.cut && int(ranges.size()) > most) ranges.resize(most), dotsLine = most - 1;

  const float all = float(ranges.size()) * lineHeight;
  float top = 0;
  if (room_.y > 0 && style_.stand != Stand::Top)
    top = (room_.y - all) * (style_.stand == Stand::Middle ? .5f : 1);
  needed_ = {0, all};
  shown_ = 0;
  bool isCut = false;
  for (int i = 0; i < int(ranges.size()); ++i) {
    Range range = ranges[i];
    float used = pieces.Width(range) * size_;
    std::vector<ShapedGlyph> dots;
    if (style_.cut && (i == dotsLine || used > width + kTolerance)) {
      dots = FontOf(style_).Shape(kDots);
      float dotsWidth = 0;
      for (const ShapedGlyph& dot : dots) dotsWidth += dot.advance * size_;
      range = pieces.Shortened(range, (width - dotsWidth) / size_);
      isCut = true;
      used = pieces.Width(range) * size_ + dotsWidth;
    }
    pieces.TurnNames(range);
    const float rest = room_.x > 0 ? room_.x - used : 0;
    float x = style_.align == Align::Left ? 0 : style_.align == Align::Center ? rest / 2 : rest;
    const int first = range.start < range.end ? pieces.list[range.start].letter.character : shown_;
    lines_.push_back({first, x, used, top + (float(i) + .5f) * lineHeight, lineHeight});
    needed_.x = std::max(needed_.x, used);
    const auto putDots = [&] {
      for (const ShapedGlyph& dot : dots) {
        letters_.push_back({dot, shown_, x, dot.advance * size_, i, false, Color::White});
        x += dot.advance * size_;
      }
    };
    if (pieces.fromTheEnd) putDots();
    for (int k = range.start; k < range.end; ++k) {
      Letter letter = pieces.list[k].letter;
      letter.x = x, letter.width = pieces.list[k].advance * size_, letter.line = i;
      x += letter.width;
      shown_ = pieces.fromTheEnd ? shown_ + pieces.list[k].whole : std::max(shown_, letter.character + 1);
      letters_.push_back(letter);
    }
    if (!pieces.fromTheEnd) putDots();
  }
  if (!isCut) shown_ = characters_;
  if (pieces.fromTheEnd && style_.align == Align::Left) BeginLinesAtTheRight();
}

// The text keeps its place beside whatever stands at its left.
void TextLayout::BeginLinesAtTheRight() {
  for (Letter& letter : letters_) letter.x += needed_.x - lines_[letter.line].width;
  for (Line& line : lines_) line.x += needed_.x - line.width;
}

namespace {

constexpr float kLargestLetter = 512;  // in pixels: its picture must fit on a page with others

// Letters are made for the pixels they will cover; a camera that stands close enlarges the largest of them.
// Only a text that stands still is laid on whole pixels.
class TextPen {
 public:
  TextPen(DrawList& list, const TextLayout& text, Vector2 corner)
      : list_(list), text_(text), font_(FontOf(text.Style())), corner_(corner) {
    const float now = list.PixelsPerUnit();
    density_ = std::min(list.view.density > 0 ? list.view.density : 1, kLargestLetter / text.Size());
    steady_ = list.IsUpright() && std::abs(now / density_ - 1) < .002f && list.view.matrix.right.x > 0;
    pixels_ = text.Size() * density_;
  }

  void Draw(float outline, Vector2 move, const Color* color) {
    for (const TextLayout::Letter& letter : text_.Letters()) {
      if (letter.glyph.face < 0) continue;
      const Color own = letter.colored ? letter.color.WithAlpha(letter.color.a * text_.Style().color.a)
                                       : text_.Style().color;
      const float size = text_.Size();
      const Vector2 pen =
          corner_ + move +
          Vector2(letter.x + letter.glyph.x * size,
                  letter.glyph.y * size - text_.Lines()[letter.line].middle - kCapitals * size);
      if (StoredImage* picture = font_.ColorPicture(letter.glyph)) {
        DrawPicture(*picture, pen, color ? Tint::Filled(*color) : Tint{Color::White.WithAlpha(own.a)},
                    outline);
      } else {
        DrawLetter(letter.glyph, pen, {color ? *color : own}, outline);
      }
    }
  }

 private:
  void DrawPicture(StoredImage& picture, Vector2 pen, const Tint& tint, float outline) {
    if (outline > 0) return;
    const Rect part = Font::ColorArea();
    const float size = text_.Size();
    list_.Picture(picture, {0, 0, float(picture.Width()), float(picture.Height())},
                  Rect{part.x * size, part.y * size, part.width * size, part.height * size}.Moved(pen), tint);
  }

  void DrawLetter(const ShapedGlyph& glyph, Vector2 pen, const Tint& tint, float outline) {
    if (!steady_) {
      const GlyphPicture* picture = font_.Picture(glyph, pixels_, 0, outline * density_);
      if (!picture) return;
      const Vector2 low = pen + Vector2(picture->left, picture->top - picture->height) / density_;
      const Vector2 high = low + Vector2(picture->width, picture->height) / density_;
      return list_.Quad(picture->place, {low, {low.x, high.y}, high, {high.x, low.y}}, tint);
    }
    const Vector2 at = list_.ToPixels(pen);
    const float quarters = std::floor(at.x * 4 + .5f), whole = std::floor(quarters / 4);
    const GlyphPicture* picture =
        font_.Picture(glyph, pixels_, int(quarters - whole * 4), outline * density_);
    if (!picture) return;
    list_.QuadInPixels(picture->place,
                       {whole + picture->left, std::round(at.y) + picture->top - picture->height,
                        picture->width, picture->height},
                       tint);
  }

  DrawList& list_;
  const TextLayout& text_;
  const Font& font_;
  Vector2 corner_;
  float density_, pixels_;
  bool steady_;
};

}  // namespace

void DrawText(DrawList& list, const TextLayout& text, Vector2 corner, const TextEffect& effect) {
  TextPen pen(list, text, corner);
  const float alpha = text.Style().color.a;
  if (effect.shadow != Vector2::Zero) {
    const Color color = effect.shadowColor.WithAlpha(effect.shadowColor.a * alpha);
    pen.Draw(effect.outline, effect.shadow, &color);
  }
  if (effect.outline > 0) {
    const Color color = effect.outlineColor.WithAlpha(effect.outlineColor.a * alpha);
    pen.Draw(effect.outline, {}, &color);
  }
  pen.Draw(0, {}, nullptr);
}

}  // namespace platform
