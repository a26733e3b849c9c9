#pragma once

#include <string>

#include "platform/loop/task.h"

namespace Vestra::CountryCodeUtils {

// The country from which the player goes online, "US". It is looked up until an answer comes, and then known
// until the program ends. Empty while it is unknown.
platform::Task<std::string> AsyncCountryCodeUtils();
const std::string& GetCode();

}  // namespace Vestra::CountryCodeUtils
