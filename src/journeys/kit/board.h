#pragma once

#include "core/constants/items.h"
#include "journeys/player.h"
#include "merge/board/coord.h"
#include "savedata/tables/items/data_item.h"

// For journeys on the merge board.
namespace Journeys {

void GoesToBoard(Player& player);

Target At(Vestra::Coord cell);
Vestra::ItemType TypeAt(Vestra::Coord cell);                         // None on a free cell
Vestra::Coord CellOf(Vestra::ItemType type, bool isLocked = false);  // of the first one that can be seen

// He takes them from his stack, on which they are put when they are not there yet.
void Fetches(Player& player, Vestra::ItemType type, int count = 1);
template <class Row>
void FetchesNeedsOf(Player& player, const Row& row) {
  for (const auto& [type, count] : Vestra::DataItem::Parser(row.NeedItem, row.NeedItemCount))
    Fetches(player, type, count);
}

// For a beginning: the main board holds just these, from its upper left corner on.
void LayOut(Vestra::UserData& save, std::initializer_list<Vestra::ItemType> items);

}  // namespace Journeys
