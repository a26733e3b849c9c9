#pragma once

#include <array>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/object/enum.h"
#include "platform/stream/event.h"

namespace Ostrel {

ENUM(BingoLetter, B, I, N, G, O);
inline constexpr BingoLetter BingoLetters[] = {BingoLetter::B, BingoLetter::I, BingoLetter::N, BingoLetter::G,
                                               BingoLetter::O};
ENUM(BingoCellStatus, free, complete);

struct BingoCell {
  BingoLetter Letter = BingoLetter::B;
  int Number = 0;  // 0: the middle, which is complete from the start
  BingoCellStatus Status = BingoCellStatus::complete;

  bool IsComplete() const { return Status == BingoCellStatus::complete; }
  bool operator==(const BingoCell&) const = default;
};

// A card of five columns. A full row, column or diagonal wins it.
class BingoTable final : public platform::Counted {
 public:
  static constexpr int VERT_COUNT = 5;
  static constexpr int LETTER_DELTA = 14;            // so many numbers can stand in a column
  using Column = std::array<BingoCell, VERT_COUNT>;  // from the top

  BingoTable();  // of random numbers
  // {"B": {"7": false, ...}, ...}: true marks a number. Anything but five columns of five raises.
  explicit BingoTable(const platform::JsonObject& data);
  platform::JsonObject ToJson() const;  // {"B": [7, ...], ...}

  platform::Event<> OnComplete;  // at every mark while there is a line

  const Column& GetCellsByLetter(BingoLetter letter) const { return columns[static_cast<int>(letter)]; }
  std::vector<int> FreeNumbers(BingoLetter letter) const;
  std::vector<BingoCell> CompleteLine() const;  // the first one; empty without
  bool CheckIsBingo() const { return !CompleteLine().empty(); }

  // With 0, any free one. One that the column lacks is reported and changes nothing.
  void CompleteNumber(BingoLetter letter, int number);
  void Cheat();

 private:
  void FinishQuest(BingoCell& cell);

  std::array<Column, std::size(BingoLetters)> columns;
};

}  // namespace Ostrel
