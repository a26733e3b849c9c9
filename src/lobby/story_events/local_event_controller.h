#pragma once

#include <string_view>

#include "core/constants/merge_game.h"

namespace Vestra {

class GDEQuestData;

// The story events of the merge game and their boards.
class LocalEventController {
 public:
  // False for an order that would open an event which is not on offer.
  static bool IsOpenedEventOpenQuest(const GDEQuestData& row);

  static MergeBoardIdent GetBoardIdent(std::string_view type);  // the main board for what is no event
  static std::string_view GetEventKey(MergeBoardIdent board);   // empty for a board without an event
};

}  // namespace Vestra
