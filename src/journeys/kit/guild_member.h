#pragma once

#include <string>

#include "journeys/player.h"

namespace Journeys {

// Somebody for whom the guilds have just opened.
class GuildMember : public Player {
 public:
  static constexpr int diamonds = 60;  // that he has at first

  void Arrives(Beginning beginning = {});
  void NamesHimself(const std::string& name);
  void OpensGuild();
  void Closes();
  void Picks(const char* tab);
  void AsksToJoin(int row);
  void JoinsSunflowers();
  void Founds(const std::string& name, bool isOpen);
  void Writes(const std::string& line);
};

}  // namespace Journeys
