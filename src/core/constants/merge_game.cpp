/*
 * Sorts boards into event boards and others with a switch that lists each enumerator of
 * MergeBoardIdent.
 */
#include "core/constants/merge_game.h"

#include "platform/object/errors.h"

namespace Vestra {

// There is no default case, so a number such as 7 reaches the raise; None is listed and gives
// false.
bool EnumAssistant::IsEventBoard(MergeBoardIdent value) {
  switch (value) {
    case MergeBoardIdent::LemonTree:
    case MergeBoardIdent::CityMan:
    case MergeBoardIdent::Fortress:
      return true;
    case MergeBoardIdent::None:
    case MergeBoardIdent::Main:
    case MergeBoardIdent::FlowerGarden:
    case MergeBoardIdent::Season:
    case MergeBoardIdent::Test:
    case MergeBoardIdent::Editor1:
      return false;
  }
  platform::Raise("value is out of range: {} is no board", value);
}

}  // namespace Vestra
