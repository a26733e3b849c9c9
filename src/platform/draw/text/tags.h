#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/object/math.h"

namespace platform {

// How many bytes the tag takes that the text begins with, or 0: "<color=red>", "</color>", "<b>". Other words
// in such brackets are none.
std::size_t TagLength(std::string_view text);

// What a person has written, with nothing in it that counts as a tag.
std::string AsTyped(std::string_view text);

// The colour of "<color=X>": a name, or "#" with 6 or 8 digits.
std::optional<Color> TagColor(std::string_view tag);

}  // namespace platform
