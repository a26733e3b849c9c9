#pragma once

#include <map>
#include <string>

#include "journeys/player.h"

namespace Journeys {

// How much of what, by name: "coins", "Gold_03", "order 1010" ...
using Belongings = std::map<std::string, std::int64_t>;

Belongings CountBelongings();  // as the game shows them
// "coins +50, energy -1"; empty when nothing has changed.
std::string ChangesBetween(const Belongings& before, const Belongings& after);

// What the player owns is what he owned, plus what he was told he gets, minus what he was told he pays: in
// the game, in its save and at the city's server.
class Ledger {
 public:
  explicit Ledger(Player& player) : player_(player), owned_(CountBelongings()) {}

  const Belongings& Owned() const { return owned_; }
  // Since the last time. It ends the journey when the game never comes to agree with that.
  void Books(const Belongings& told);

 private:
  Player& player_;
  Belongings owned_;
};

// Where the game, its save and the server differ once nothing is on its way any more; empty when they agree.
std::string Disagreements(const Player& player);

}  // namespace Journeys
