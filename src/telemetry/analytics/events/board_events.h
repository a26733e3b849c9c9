#pragma once

#include <cstdint>
#include <string_view>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/loop/time.h"
#include "platform/object/ordered_map.h"
#include "telemetry/analytics/button_categories.h"

namespace Vestra {
struct MissionGameObjectData;
struct MissionGameObjectMovedData;
}  // namespace Vestra

// What happens on the merge boards. Merges, moves and products are counted in the save and told later, all of
// a time together.
namespace Vestra::AnalyticsController {

// On which board the player plays, as the boards tell it; None while he sees none.
inline MergeBoardIdent CurrentBoard = MergeBoardIdent::None;

void LogEvent_MissionGame_Merged(ItemType itemType, bool isWeb);  // with an item under a web
void LogEvent_MissionGame_Moved(bool moveToEmpty);
void LogEvent_MissionGame_Product(ItemType type);

// Of one day, when it is over.
void LogEvent_MissionGame_MergedDay(const MissionGameObjectData& mergedData, platform::DateTime day);
void LogEvent_MissionGame_MovedDay(const MissionGameObjectMovedData& movedData, platform::DateTime day);
void LogEvent_MissionGame_ProductDay(const MissionGameObjectData& generatedData, platform::DateTime day);

void LogEvent_MissionGame_Sale(std::string_view itemName);
void LogEvent_MissionGame_UndoSale(std::string_view itemName);
void LogEvent_MissionGame_SaleConform(std::string_view itemName, bool yes);
void LogEvent_OBJ_INVENTORY(MergeBoardIdent board, ItemType itemType, bool isIn);
void LogEvent_OBJ_CHEST_INFO(ItemType itemType, bool isEnd, bool isTutorial);  // of beginners only
void LogEvent_PURCHASED_EVENT_BOARD();

void LogEvent_Missiongame_ButtonClicked(MissiongameButtonCategory category);
void LogEvent_Missiongame_ButtonClickedMin(MissiongameButtonCategory category, int count,
                                           platform::DateTime day);

// Of beginners, by the names of the items' chains.
using ChainCounts = platform::OrderedMap<std::string, int>;
void LogEvent_OBJ_GENERATED_EARLY(const ChainCounts& itemGenerated);
void LogEvent_OBJ_MERGED_EARLY(const ChainCounts& itemMerged, int webCount);

}  // namespace Vestra::AnalyticsController
