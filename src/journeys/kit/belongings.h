#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace Journeys {

// How much of what, by name: "coins", "Gold_03", "done order 1010", "thing 21 #103 in the storage" ...
using Belongings = std::map<std::string, std::int64_t>;

// "coins +50, energy -1"; empty when nothing has changed.
std::string ChangesBetween(const Belongings& before, const Belongings& after);

// "game: 120 coins, server: 115", and a line for each further difference; empty when there is none.
std::string DifferencesBetween(std::string_view first, const Belongings& ofFirst, std::string_view second,
                               const Belongings& ofSecond);

}  // namespace Journeys
