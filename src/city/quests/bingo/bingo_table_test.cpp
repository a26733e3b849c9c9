/*
 * Checks the random card, the order in which lines win, and marking by number. CardMarked() turns
 * a drawing of the card into the JSON that BingoTable reads, and LineOf() reduces the winning line
 * to its numbers, so that a test can compare both at a glance.
 */
#include "city/quests/bingo/bingo_table.h"

#include <set>

#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

namespace {

// Rows from the top, with an x for each mark. The number of a cell is ten times its column, plus its row.
Ptr<BingoTable> CardMarked(std::array<std::string_view, 5> rows) {
  // Columns count from 1 in the numbers: the fourth column's second cell is 41. The middle is 0.
  const JsonObject data;
  for (int column = 0; column < 5; ++column) {
    const JsonObject cells;
    for (int row = 0; row < 5; ++row)
      cells.Add(std::to_string(column == 2 && row == 2 ? 0 : 10 * (column + 1) + row),
                rows[row][column] == 'x');
    data.Add(NameOf(BingoLetters[column]), cells);
  }
  return New<BingoTable>(data);
}

std::vector<int> LineOf(std::array<std::string_view, 5> rows) {
  std::vector<int> numbers;
  // CompleteLine() returns copies, so the loop does not need the card, which is gone before the
  // first round.
  for (const BingoCell& cell : CardMarked(rows)->CompleteLine()) numbers.push_back(cell.Number);
  return numbers;
}

}  // namespace

TEST_CASE_FIXTURE(World, "a new bingo card has different numbers of each column's range, and a free middle") {
  for (int round = 0; round < 50; ++round) {
    const auto card = New<BingoTable>();
    std::set<int> numbers;
    for (const BingoLetter letter : BingoLetters) {
      for (const int number : card->FreeNumbers(letter)) {
        // For I, the second letter, 16 to 29 pass, while 15 and 30 fail on the remainder.
        REQUIRE((number / 15 == static_cast<int>(letter) && number % 15 != 0));
        numbers.insert(number);
      }
    }
    // 25 cells less the middle. A number that came twice would count once in the set and leave
    // fewer.
    REQUIRE(numbers.size() == 24);
    REQUIRE(card->ToJson()["N"].AsArray()[2] == JsonValue(0));
  }
}

TEST_CASE_FIXTURE(World, "rows win before columns, and those before diagonals") {
  CHECK(LineOf({".xxxx", "x.xxx", "xx.x.", "xxx.x", "xx..x"}) == std::vector{50, 41, 0, 23, 14});
  // The first column and a diagonal are full here too, but the middle row wins, with its middle
  // unmarked in the drawing.
  CHECK(LineOf({"x....", "xx...", "xx.xx", "x..x.", "x...x"}) == std::vector{12, 22, 0, 42, 52});
  CHECK(LineOf({"x....", "xx...", "x....", "x..x.", "x...x"}) == std::vector{10, 11, 12, 13, 14});
  CHECK(LineOf({"x....", ".x...", ".....", "...x.", "....x"}) == std::vector{10, 21, 0, 43, 54});
  CHECK(LineOf({"xxxx.", ".....", "xx.x.", ".....", "....."}).empty());
}

TEST_CASE_FIXTURE(World, "only a number of its column marks a card") {
  const auto card = CardMarked({"x....", "x....", "x....", "x....", "....."});
  card->CompleteNumber(BingoLetter::B, 24);
  CHECK(TakeErrors().size() == 1);
  CHECK_FALSE(card->CheckIsBingo());
  // Only 14 is still free in this column, so the random choice has to take it and fill the column.
  card->CompleteNumber(BingoLetter::B, 0);
  CHECK(card->CheckIsBingo());
  CHECK_THROWS(New<BingoTable>(JsonObject{{"B", JsonObject{{"7", false}}}}));
}
