#pragma once

#include <string_view>
#include <vector>

#include "platform/draw/text/arabic.h"
#include "platform/draw/text/text_layout.h"

namespace platform {

// Sums of widths are not exact.
inline constexpr float kWidthTolerance = .01f;

struct PieceRange {
  int start, end;
};

// The shaped letters of a text, and where its lines may end. Widths are parts of the size of its letters, so
// one text is shaped once and then tried in several sizes.
class Pieces {
 public:
  struct Piece {
    TextLayout::Letter letter;
    float advance = 0;
    bool space = false;
    bool mayBreak = false;   // a line may begin here
    bool mustBreak = false;  // a line begins here
    bool whole = false;      // it does not belong to the letter before it
    bool isDigit = false;
    bool isTurned = false;  // it stands as it is read
    Reading reading = Reading::FromTheLeft;
  };

  Pieces(std::string_view text, const TextStyle& style);

  int Count() const { return int(list_.size()); }
  int Characters() const { return characters_; }  // those of the text without tags
  bool BeginAtTheirEnd() const { return beginAtTheirEnd_; }
  const Piece& operator[](int i) const { return list_[i]; }

  float Width(PieceRange line) const;  // without the blanks at its end
  // Fills lines that are so wide; a word that is wider stands alone, or is cut where it must be.
  std::vector<PieceRange> Wrap(float width, bool cutWords) const;
  // Leaves out the words that are read last, letter by letter, until the line is so narrow.
  PieceRange Shortened(PieceRange line, float width) const;
  // A name from the right, in a sentence from the left, or the other way round: its first word belongs into
  // the first of its lines. So its letters stand as they are read until the lines are known, and are turned
  // back in each.
  void TurnNames();
  void TurnNamesBack(PieceRange line);

 private:
  void Turn(PieceRange name);
  void WrapParagraph(PieceRange all, float width, bool cutWords, std::vector<PieceRange>& lines) const;
  void WrapBackwards(PieceRange all, float width, bool cutWords, std::vector<PieceRange>& lines) const;

  std::vector<Piece> list_;
  int characters_ = 0;
  bool beginAtTheirEnd_;  // a text that was turned round: its last words are its first line
};

}  // namespace platform
