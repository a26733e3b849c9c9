#pragma once

#include <string_view>

namespace Vestra {

// Whether the city's server knows this method, and rightly has nothing to keep or to say.
bool NeedsNoAnswer(std::string_view method);

}  // namespace Vestra
