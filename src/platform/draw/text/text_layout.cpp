/*
 * Lays a text out in lines and letters, and draws the result. Set compares its input with the last
 * and calls LayOut, which prepares the Pieces, chooses a size, wraps, and hands each line to
 * PlaceLine, which appends to lines_ and letters_. DrawText only reads these through a TextPen,
 * once each for shadow, outline and letters. Heights in the layout count downwards from the upper
 * edge, and the pen subtracts them from the corner.
 */
#include "platform/draw/text/text_layout.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/text/pieces.h"

namespace platform {
namespace {

constexpr float kCapitals = .347f;  // from the middle of the capitals down to the baseline
constexpr float kUnbounded = 1e9f;
constexpr std::string_view kDots = "…";

// The largest size, between the least and the wanted one, at which the text has room.
float FittingSize(const Pieces& pieces, const TextStyle& style, Vector2 room) {
  const auto fits = [&](float size) {
    // Words are not cut here: one that is too wide makes its line fail, so the text shrinks before
    // LayOut cuts anything.
    const auto lines = pieces.Wrap(style.wrap ? room.x / size : kUnbounded, false);
    if (float(lines.size()) * size * style.lineHeight > room.y + kWidthTolerance) return false;
    return std::ranges::all_of(
        lines, [&](PieceRange line) { return pieces.Width(line) * size <= room.x + kWidthTolerance; });
  };
  if (style.smallest <= 0 || style.smallest >= style.size || fits(style.size)) return style.size;
  float low = style.smallest, high = style.size;
  // Halves the range between low and high, trying whole sizes. The least size itself is never
  // tried, and is returned even if the text has no room at it.
  while (high - low > 1) {
    const float middle = std::floor((low + high) / 2);
    // With 10 and 11.5 the middle rounds down to 10; without this the loop would never end.
    if (middle <= low) break;
    (fits(middle) ? low : high) = middle;
  }
  return low;
}

}  // namespace

bool TextLayout::Set(std::string_view text, const TextStyle& style, Vector2 room) {
  // isSet_ is needed for the first call: an empty text in the default style equals the fresh
  // members but still has to be laid out. Fonts are compared by pointer.
  if (isSet_ && text == text_ && style == style_ && room == room_) return false;
  isSet_ = true;
  text_ = text, style_ = style, room_ = room;
  LayOut();
  return true;
}

void TextLayout::LayOut() {
  lines_.clear(), letters_.clear();
  Pieces pieces(text_, style_);
  // Before FittingSize, which wraps too: size and lines must be found with the names in the same
  // order.
  pieces.TurnNames();
  const Vector2 room(room_.x > 0 ? room_.x : kUnbounded, room_.y > 0 ? room_.y : kUnbounded);
  size_ = FittingSize(pieces, style_, room);

  std::vector<PieceRange> lines = pieces.Wrap(style_.wrap ? room.x / size_ : kUnbounded, true);
  const float lineHeight = size_ * style_.lineHeight;
  // At least one line stays, however low the room. At size 40 a line is 51.2 high, so a room of 60
  // holds one. The tolerance keeps a line that fits exactly.
  const int most = std::max(1, int((room.y + kWidthTolerance) / lineHeight));
  const bool goOnBelow = style_.cut && int(lines.size()) > most;
  if (goOnBelow) lines.resize(most);

  needed_ = {0, float(lines.size()) * lineHeight};
  shown_ = 0;
  float top = 0;
  // Asks room_ and not room, since endless room has no middle or bottom. If the lines are higher
  // than the room, top becomes negative.
  if (room_.y > 0 && style_.stand != Stand::Top)
    top = (room_.y - needed_.y) * (style_.stand == Stand::Middle ? .5f : 1);
  bool isWhole = true;
  for (PieceRange line : lines) {
    // PlaceLine adds one entry to lines_ for each call, so its size is the number of the current
    // line.
    const bool isLast = lines_.size() + 1 == lines.size();
    const bool isCut =
        style_.cut && ((isLast && goOnBelow) || pieces.Width(line) * size_ > room.x + kWidthTolerance);
    PlaceLine(pieces, line, isCut, top + (float(lines_.size()) + .5f) * lineHeight);
    isWhole &= !isCut;
  }
  characters_ = pieces.Characters();
  // Line feeds have no letters of their own, so counting letters alone could fall short of the
  // full number.
  if (isWhole) shown_ = characters_;
  // Only after the last line, as it needs the greatest width of all.
  if (pieces.BeginAtTheirEnd() && style_.align == Align::Left) BeginLinesAtTheRight();
}

void TextLayout::PlaceLine(Pieces& pieces, PieceRange line, bool isCut, float middle) {
  std::vector<ShapedGlyph> dots;
  float dotsWidth = 0;
  if (isCut) {
    dots = style_.UsedFont().Shape(kDots);
    for (const ShapedGlyph& dot : dots) dotsWidth += dot.advance * size_;
    // Must come before TurnNamesBack: Shortened drops letters from the reading end, which is right
    // only while names stand as they are read.
    line = pieces.Shortened(line, ((room_.x > 0 ? room_.x : kUnbounded) - dotsWidth) / size_);
  }
  const float width = pieces.Width(line) * size_ + dotsWidth;
  pieces.TurnNamesBack(line);

  const int number = int(lines_.size()),
            first = line.start < line.end ? pieces[line.start].letter.character : shown_;
  // Negative for a line wider than the room; centred, it then hangs over on both sides.
  const float rest = room_.x > 0 ? room_.x - width : 0;
  float x = style_.align == Align::Left ? 0 : style_.align == Align::Center ? rest / 2 : rest;
  lines_.push_back({first, x, width, middle, size_ * style_.lineHeight});
  needed_.x = std::max(needed_.x, width);
  const auto putDots = [&] {
    for (const ShapedGlyph& dot : dots) {
      letters_.push_back({dot, shown_, x, dot.advance * size_, number, false, Color::White});
      x += dot.advance * size_;
    }
  };
  if (pieces.BeginAtTheirEnd()) putDots();
  for (int i = line.start; i < line.end; ++i) {
    Letter letter = pieces[i].letter;
    letter.x = x, letter.width = pieces[i].advance * size_, letter.line = number;
    x += letter.width;
    // In a turned text the numbers fall while reading goes on, so letters are counted instead,
    // each once even if it has several glyphs. Otherwise the highest number counts, because a name
    // turned back has its highest one first.
    shown_ = pieces.BeginAtTheirEnd() ? shown_ + pieces[i].whole : std::max(shown_, letter.character + 1);
    letters_.push_back(letter);
  }
  if (!pieces.BeginAtTheirEnd()) putDots();
}

// The text keeps its place beside whatever stands at its left.
void TextLayout::BeginLinesAtTheRight() {
  // With widths of 140 and 100 the second line moves by 40: lines meet at the right edge of the
  // widest one, not of the room. Letters keep their own x and must move by the same amount.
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
      : list_(list), text_(text), font_(text.Style().UsedFont()), corner_(corner) {
    const float now = list.PixelsPerUnit();
    // Caps the picture at the largest letter: at size 100 a density of 8 becomes 5.12. The real
    // scale then no longer matches, so steady_ turns false.
    density_ = std::min(list.view.density > 0 ? list.view.density : 1, kLargestLetter / text.Size());
    steady_ = list.IsUpright() && std::abs(now / density_ - 1) < .002f && list.view.matrix.right.x > 0;
    pixels_ = text.Size() * density_;
  }

  // With a colour given, everything takes that one, as shadow and outline need; with null, letters
  // take the colour of their tag or of the style.
  void Draw(float outline, Vector2 move, const Color* color) {
    for (const TextLayout::Letter& letter : text_.Letters()) {
      if (letter.glyph.face < 0) continue;
      // The style's alpha is multiplied in, so coloured words fade along with the rest.
      const Color own = letter.colored ? letter.color.WithAlpha(letter.color.a * text_.Style().color.a)
                                       : text_.Style().color;
      const float size = text_.Size();
      // Goes down from the corner to the middle of the capitals and on to the baseline, 34.7 units
      // lower at size 100.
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
    // These pictures have no outline. The shadow pass uses the same outline, so with one set they
    // cast no shadow either.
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
      // The picture is measured in pixels, so dividing by the density brings it back to units.
      const Vector2 low = pen + Vector2(picture->left, picture->top - picture->height) / density_;
      const Vector2 high = low + Vector2(picture->width, picture->height) / density_;
      return list_.Quad(picture->place, {low, {low.x, high.y}, high, {high.x, low.y}}, tint);
    }
    const Vector2 at = list_.ToPixels(pen);
    // Rounds to quarter pixels: 10.6 gives 42 quarters, so the letter starts at pixel 10 with a
    // picture shifted by 2 quarters. Rounding down keeps the shift between 0 and 3 left of zero as
    // well.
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
  // What is drawn later covers what came before: shadow, then outline, then the letters. The
  // text's alpha goes into both effects, so they fade with it.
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
