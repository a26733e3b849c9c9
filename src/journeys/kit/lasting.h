#pragma once

#include <map>
#include <string>

namespace Journeys {

// What the player would miss after a restart, by name. A feature adds its line to the table in lasting.cpp;
// what moves with the clock, as a running timer does, stays out.
using LastingState = std::map<std::string, std::string>;
LastingState TakeLastingState();

}  // namespace Journeys
