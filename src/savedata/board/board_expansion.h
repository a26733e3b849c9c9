#pragma once

#include "core/constants/merge_game.h"

namespace Vestra {

class UserData;

// The row that is for sale, on the main board from a certain level on.
bool IsExpansionOffered(const UserData& save, MergeBoardIdent board);
bool HasExpansion(const UserData& save, MergeBoardIdent board);

}  // namespace Vestra
