#pragma once

#include "journeys/kit/belongings.h"

namespace Vestra {
class LocalServers;
}

// The city stands twice: as the game shows it, and as its server keeps it for the next start. The merge game
// stands twice, too, since the next start has only its save.
namespace Journeys {

Belongings PurseInGame();   // with the goods, the level and the energy, which also changes by the clock
Belongings CityInGame();    // all but the energy
Belongings BoardsInGame();  // whatever lies on them, and the orders

// Where the game differs from its server or its save, once nothing is on its way any more; empty when they
// agree. What a feature keeps at the city's server gets a line in mirror.cpp, with both ways to read it.
std::string Disagreements(const Vestra::LocalServers& servers);

}  // namespace Journeys
