#pragma once

#include <string>
#include <string_view>

namespace Ostrel {

// Of all alphabets that have both.
std::string InCapitals(std::string_view text);
std::string InSmallLetters(std::string_view text);

}  // namespace Ostrel
