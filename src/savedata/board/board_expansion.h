#pragma once

#include "core/constants/merge_game.h"

namespace Vestra {

class UserData;

// The row that is for sale.
bool HasExpansion(const UserData& save, MergeBoardIdent board);

}  // namespace Vestra
