#pragma once

#include "journeys/kit/belongings.h"

namespace Journeys {

// What the player would miss after a restart. A feature adds its line to the table in lasting.cpp, or in
// mirror.cpp when the city's server keeps it; what moves with the clock, as a running timer does, stays out.
Belongings TakeLastingState();

}  // namespace Journeys
