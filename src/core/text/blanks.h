#pragma once

#include <string>
#include <string_view>

namespace Vestra {

// Without what nobody would see at both ends: blanks of any width, and letters that take no room.
std::string WithoutBlanksAround(std::string_view text);

}  // namespace Vestra
