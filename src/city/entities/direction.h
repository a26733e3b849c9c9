#pragma once

#include <string_view>

#include "platform/object/enum.h"

namespace Ostrel {

// Where an entity of the map looks. Its size is stored for "se".
ENUM(Direction, none, sw, se, ne, nw);

// Texts for the names of pictures.
namespace DirectionExt {
std::string_view ToStr(Direction direction);   // "se", also for none
std::string_view To_Str(Direction direction);  // "_se", but "none"
}  // namespace DirectionExt

}  // namespace Ostrel
