#include "merge/quests/base_on_board_quest_controller.h"

#include "savedata/tables/event_tables.h"

namespace Vestra {

std::vector<TakenItem> BaseOnBoardQuestController::RemoveBoardItem(
    std::span<const std::pair<ItemType, int>> removeItems) {
  std::vector<TakenItem> taken;
  for (const auto& [type, count] : removeItems) TakeUsableItems(_ident, type, count, &taken);
  return taken;
}

int BaseOnBoardQuestController::GetQuestEventPoints(int id) const {
  const auto row = EventQuestData::GetData(_ident, id);
  return row ? QuestNeeds(*row, _ident).EventPoints() : 0;
}

}  // namespace Vestra
