#pragma once

#include <string_view>

namespace Vestra {

// Whether the program itself answers there: the host ends in ".localhost".
bool IsAnsweredInside(std::string_view address);

}  // namespace Vestra
