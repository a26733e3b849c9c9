#pragma once

#include <map>
#include <string>

namespace Ostrel {

// The configuration that ships with the program, by the names of its files. Raises when it is not there.
const std::map<std::string, std::string>& ShippedTables();

}  // namespace Ostrel
