#pragma once

#include <string>
#include <string_view>

namespace Vestra {

// The names of players and cities travel to the server and back with their special letters as entities.
std::string HtmlEncode(std::string_view text);
std::string HtmlDecode(std::string_view text);  // what is no entity stays as it is

}  // namespace Vestra
