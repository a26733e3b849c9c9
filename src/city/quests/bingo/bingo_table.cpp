/*
 * Builds a card of five by five cells, marks them and finds the line that wins. Both constructors
 * make their cells through MakeCell(), and each mark goes through FinishQuest(), which searches
 * the card again and raises OnComplete if a line is full. No win is stored: CompleteLine() works
 * it out from the cells at every call.
 */
#include "city/quests/bingo/bingo_table.h"

#include <algorithm>
#include <numeric>

#include "platform/object/random.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr int cardSide = BingoTable::VERT_COUNT, cardMiddle = cardSide / 2;

// A number below 1 makes the cell complete whatever isMarked says, so the middle counts even if
// the data has it as false.
BingoCell MakeCell(BingoLetter letter, int number, bool isMarked) {
  return {letter, number, isMarked || number < 1 ? BingoCellStatus::complete : BingoCellStatus::free};
}

struct CardLine {
  int column, row, columnStep, rowStep;
};

// In the order in which they win.
std::vector<CardLine> CardLines() {
  std::vector<CardLine> lines;
  for (int row = 0; row < cardSide; ++row) lines.push_back({0, row, 1, 0});
  for (int column = 0; column < cardSide; ++column) lines.push_back({column, 0, 0, 1});
  lines.push_back({0, 0, 1, 1});
  // From the top right down to the left: (4, 0), (3, 1), (2, 2), (1, 3), (0, 4).
  lines.push_back({cardSide - 1, 0, -1, 1});
  return lines;
}

}  // namespace

BingoTable::BingoTable() {
  for (int column = 0; column < cardSide; ++column) {
    std::vector<int> pool(LETTER_DELTA);
    // Column 0 draws from 1 to 14, column 1 from 16 to 29, column 4 from 61 to 74. The multiples
    // of 15 stay out.
    std::iota(pool.begin(), pool.end(), (LETTER_DELTA + 1) * column + 1);
    for (int row = 0; row < cardSide; ++row) {
      const bool isMiddle = column == cardMiddle && row == cardMiddle;
      const int number = isMiddle ? 0 : pool[RandomInt(0, static_cast<int>(pool.size()))];
      // A drawn number leaves the pool, so none comes twice. The middle's 0 is not in the pool and
      // takes nothing out.
      std::erase(pool, number);
      columns[column][row] = MakeCell(BingoLetters[column], number, false);
    }
  }
}

BingoTable::BingoTable(const JsonObject& data) {
  for (const BingoLetter letter : BingoLetters) {
    const JsonObject cells = data[NameOf(letter)].AsObject();
    // Checked before the column is filled, because row++ below must not run past the fifth cell.
    if (cells.Size() != cardSide)
      Raise("The column {} of the card has {} cells", NameOf(letter), cells.Size());
    int row = 0;
    // The order of the keys in the object gives the rows.
    for (const auto& [number, isMarked] : cells)
      columns[static_cast<int>(letter)][row++] =
          MakeCell(letter, JsonValue(number).ToInt(), isMarked.AsBool());
  }
}

JsonObject BingoTable::ToJson() const {
  const JsonObject card;
  for (const BingoLetter letter : BingoLetters) {
    const JsonArray numbers;
    for (const BingoCell& cell : GetCellsByLetter(letter)) numbers.Add(cell.Number);
    card.Add(NameOf(letter), numbers);
  }
  return card;
}

std::vector<int> BingoTable::FreeNumbers(BingoLetter letter) const {
  std::vector<int> numbers;
  for (const BingoCell& cell : GetCellsByLetter(letter))
    if (!cell.IsComplete()) numbers.push_back(cell.Number);
  return numbers;
}

std::vector<BingoCell> BingoTable::CompleteLine() const {
  for (const auto [column, row, columnStep, rowStep] : CardLines()) {
    std::vector<BingoCell> line;
    for (int i = 0; i < cardSide; ++i) line.push_back(columns[column + i * columnStep][row + i * rowStep]);
    if (std::ranges::all_of(line, &BingoCell::IsComplete)) return line;
  }
  return {};
}

void BingoTable::CompleteNumber(BingoLetter letter, int number) {
  const std::vector<int> free = FreeNumbers(letter);
  if (number < 1 && !free.empty()) number = free[RandomInt(0, static_cast<int>(free.size()))];
  Column& column = columns[static_cast<int>(letter)];
  const auto cell = std::ranges::find(column, number, &BingoCell::Number);
  // In column N a search for 0 finds the middle, so looking for the end of the column is not
  // enough: with no free cell left, number is still below 1 here.
  if (number < 1 || cell == column.end())
    return Vestra::Report::Error(
        Format("BingoTable: the column {} has no cell for {}", NameOf(letter), number));
  FinishQuest(*cell);
}

void BingoTable::Cheat() {
  for (Column& column : columns)
    for (BingoCell& cell : column) FinishQuest(cell);
}

// Marking a complete cell again is no error, and raises the event again while a line stands. On a
// new card Cheat() raises it 21 times, from the fifth cell of the first column on.
void BingoTable::FinishQuest(BingoCell& cell) {
  cell.Status = BingoCellStatus::complete;
  if (CheckIsBingo()) OnComplete();
}

}  // namespace Ostrel
