/*
 * Keeps the books of what the player owns and holds them against the game. Books() adds the
 * announced changes to the last count, then lets time pass until the game, its server and its save
 * agree with the sum, or until the patience ends.
 */
#include "journeys/kit/ledger.h"

#include "journeys/kit/mirror.h"

namespace Journeys {

Belongings CountBelongings() {
  Belongings owned = BoardsInGame();
  owned.merge(PurseInGame());
  return owned;
}

void Ledger::Books(const Belongings& told) {
  // A payment is a negative change: with 100 coins owned and -30 told, 70 are expected. A name not
  // owned before starts from zero.
  for (const auto& [name, change] : told) owned_[name] += change;
  std::string faults;
  const auto agree = [&] {
    faults = ChangesBetween(owned_, CountBelongings());
    if (!faults.empty()) faults = "the game has " + faults + " ";
    faults += Disagreements(*player_.servers);
    return faults.empty();
  };
  constexpr float longestWay = 5;  // seconds that rewards fly for
  // agree() stands before the time limit, so it runs once more after the last wait, and `faults`
  // tells of the final state and not of one 0.2 seconds older.
  for (float waited = 0; !agree() && waited < longestWay; waited += 0.2f) player_.Waits(0.2f);
  CHECK(faults == "");
  // The next booking starts from what the game shows now, not from the sum.
  owned_ = CountBelongings();
}

}  // namespace Journeys
