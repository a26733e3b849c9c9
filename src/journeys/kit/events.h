#pragma once

#include "journeys/player.h"

// For journeys through the events of the lobby and their passes.
namespace Journeys {

// For a beginning: he has seen their notices and heard how they open, so only what follows opens by itself.
void KnowsTheEvents(Vestra::UserData& save);

void HearsItOut(Player& player);  // the conversation that is on the screen

}  // namespace Journeys
