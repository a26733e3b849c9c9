#pragma once

#include "core/constants/items.h"
#include "journeys/player.h"
#include "merge/board/coord.h"

// For journeys on the merge board.
namespace Journeys {

void GoesToBoard(Player& player);

Target At(Vestra::Coord cell);
Vestra::ItemType TypeAt(Vestra::Coord cell);                         // None on a free cell
Vestra::Coord CellOf(Vestra::ItemType type, bool isLocked = false);  // of the first one that can be seen

// For a beginning: the main board holds just these, from its upper left corner on.
void LayOut(Vestra::UserData& save, std::initializer_list<Vestra::ItemType> items);

}  // namespace Journeys
