#pragma once

#include <optional>
#include <string_view>

#include "platform/object/math.h"

namespace platform {

// How many bytes the tag takes that the text begins with, or 0: "<color=red>", "</color>", "<b>". A plain
// "<3" or "a < b" is none.
std::size_t TagLength(std::string_view text);

// The colour of "<color=X>": a name, or "#" with 6 or 8 digits.
std::optional<Color> TagColor(std::string_view tag);

}  // namespace platform
