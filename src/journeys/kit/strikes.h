#pragma once

#include <string>
#include <vector>

#include "journeys/player.h"

namespace Journeys {

// What each kill would have left that could have struck while this lives: a copy of the player's files
// whenever half of a new one lay beside the old one, and the last copy with all of them whole.
class Strikes {
 public:
  Strikes();
  ~Strikes();
  Strikes(const Strikes&) = delete;
  Strikes& operator=(const Strikes&) = delete;

  std::vector<std::string> TakeCopies();  // nothing is copied any more
};

// He does something once, and then lives on after each kill that could have struck meanwhile. He is looked at
// when the game has loaded again.
void IsKilledWith(Player& player, const std::string& copy);  // as if the program had got no further than that
template <class Deed, class Look>
void IsKilledThroughout(Player& player, Deed deed, Look look) {
  Strikes strikes;
  deed();
  const std::vector<std::string> copies = strikes.TakeCopies();
  const platform::DateTime then = platform::DateTime::Now();
  for (std::size_t i = 0; i < copies.size(); ++i) {
    INFO("killed at write ", i + 1, " of ", copies.size());
    player.clock.Set(then);
    IsKilledWith(player, copies[i]);
    look();
  }
}

}  // namespace Journeys
