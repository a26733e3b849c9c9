#pragma once

#include <string>
#include <string_view>

namespace Ostrel {

// Of all alphabets that have both. Keys and names of files need only platform::InSmallAscii.
std::string InCapitals(std::string_view text);
std::string InSmallLetters(std::string_view text);

}  // namespace Ostrel
