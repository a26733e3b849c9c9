#pragma once

#include "platform/draw/draw_list.h"
#include "platform/draw/text/font.h"
#include "platform/object/enum.h"

namespace platform {

ENUM(Align, Left, Center, Right);
ENUM(Stand, Top, Middle, Bottom);

struct TextStyle {
  const Font* font = nullptr;  // none: Bold
  float size = 38;
  Color color{.263f, .141f, .227f};
  Align align = Align::Left;
  Stand stand = Stand::Top;
  bool wrap = true;          // else lines run on over the right edge
  bool cut = false;          // lines that don't fit below are left out, with "..." at the end of the last
  bool evenDigits = false;   // for clocks and counters: the text stands still while they change
  float smallest = 0;        // above 0: shrinks to fit, down to this size
  float lineHeight = 1.28f;  // times the size

  const Font& UsedFont() const { return font ? *font : Font::Named("Bold"); }
  bool operator==(const TextStyle&) const = default;
};

class Pieces;
struct PieceRange;

// A text in lines and letters, measured without drawing. Colour tags are understood, other tags are hidden.
class TextLayout {
 public:
  struct Letter {
    ShapedGlyph glyph;
    int character;   // its number in the text without tags
    float x, width;  // from the left edge of the room, in units
    int line;
    bool colored;  // by a tag
    Color color;
  };
  struct Line {
    int firstCharacter;
    float x, width;
    float middle;  // of its capitals, from the upper edge of the room downwards
    float height;
  };

  TextLayout() = default;
  // Lays out only when something differs from the last time. Room without width or height is endless.
  TextLayout(std::string_view text, const TextStyle& style, Vector2 room = {}) { Set(text, style, room); }
  bool Set(std::string_view text, const TextStyle& style, Vector2 room = {});

  const std::string& Text() const { return text_; }
  const TextStyle& Style() const { return style_; }
  Vector2 Room() const { return room_; }
  float Size() const { return size_; }  // the one that was chosen
  const std::vector<Line>& Lines() const { return lines_; }
  const std::vector<Letter>& Letters() const { return letters_; }
  int Characters() const { return characters_; }
  int ShownCharacters() const { return shown_; }
  Vector2 Needed() const { return needed_; }  // how much room the lines take

 private:
  void LayOut();
  void PlaceLine(Pieces& pieces, PieceRange line, bool isCut, float middle);
  void BeginLinesAtTheRight();

  std::string text_;
  TextStyle style_;
  Vector2 room_;
  bool isSet_ = false;
  float size_ = 0;
  int characters_ = 0, shown_ = 0;
  Vector2 needed_;
  std::vector<Line> lines_;
  std::vector<Letter> letters_;
};

struct TextEffect {
  float outline = 0;  // in units
  Color outlineColor{.263f, .141f, .227f};
  Vector2 shadow;  // how far it lies off; none at zero
  Color shadowColor{.231f, .122f, .169f, .5f};
};

// `corner`: the upper left one of the room.
void DrawText(DrawList& list, const TextLayout& text, Vector2 corner, const TextEffect& effect = {});

}  // namespace platform
