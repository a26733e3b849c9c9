/*
 * Turns a direction into the text used in picture names, with and without the leading underscore.
 */
#include "city/entities/direction.h"

#include "core/constants/city_game.h"

namespace Ostrel {

std::string_view DirectionExt::ToStr(Direction direction) {
  // The order must be that of the enum, as its value is the index; none comes first and shares
  // "se".
  constexpr std::string_view texts[] = {"se", "sw", "se", "ne", "nw"};
  return texts[static_cast<int>(direction)];
}

std::string_view DirectionExt::To_Str(Direction direction) {
  constexpr std::string_view texts[] = {"none", "_sw", "_se", "_ne", "_nw"};
  return texts[static_cast<int>(direction)];
}

std::string_view Consts::GetDirection(Direction dir) { return DirectionExt::ToStr(dir); }
std::string_view Consts::GetDirection_(Direction dir) { return DirectionExt::To_Str(dir); }

}  // namespace Ostrel
