#pragma once

#include "journeys/player.h"

namespace Journeys {

void ClosesAllWindows(Player& player);  // of the city, with the X, also those that wait

}  // namespace Journeys
