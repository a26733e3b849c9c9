#pragma once

#include <string_view>

namespace platform {

// How long a text stands that goes by itself.
float SecondsToRead(std::string_view text, float least);

}  // namespace platform
