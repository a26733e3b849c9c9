#pragma once

#include "journeys/kit/belongings.h"
#include "journeys/player.h"

namespace Journeys {

Belongings CountBelongings();  // what he can gain or pay, as the game shows it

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

}  // namespace Journeys
