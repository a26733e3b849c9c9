/*
 * Tells from a save whether a board's extra row is offered and whether the player has it; the two
 * answers do not depend on each other.
 */
#include "savedata/board/board_expansion.h"

#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"

namespace Vestra {

bool IsExpansionOffered(const UserData& save, MergeBoardIdent board) {
  return board == MergeBoardIdent::Main ? save.Level.Get() >= Define::BoardExpandShowLevel
                                        : board == MergeBoardIdent::LemonTree;
}

bool HasExpansion(const UserData& save, MergeBoardIdent board) {
  switch (board) {
    case MergeBoardIdent::Main:
      // A purchase is enough, and so is the save's own mark of exactly 1.
      return save.Shop->CheckBoardExpand() || save.MainBoardForceExpand.Get() == 1;
    case MergeBoardIdent::LemonTree:
      return save.Shop->CheckEventBoardExpand();
    default:
      return false;
  }
}

}  // namespace Vestra
