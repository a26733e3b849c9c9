#pragma once

#include <functional>
#include <set>
#include <string>

namespace platform {

// The content that was read since the program's start, for whoever looks for files that nothing uses.
const std::set<std::string, std::less<>>& ReadContentNames();

}  // namespace platform
