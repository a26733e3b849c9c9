/*
 * Records what the player does on the merge board. Merges, moves and generated items only raise
 * counters in the save, while the functions ending in Day turn a count gathered for one day into
 * an event. Sales, inventory moves, chests, buttons and board purchases build their event at once.
 * WithSave hands the save to a callback that reads it, and Tell puts the device and program values
 * before the list.
 */
#include "telemetry/analytics/events/board_events.h"

#include "lobby/story_events/local_event_controller.h"
#include "platform/text/texts.h"
#include "savedata/board/board_expansion.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/items/data_item.h"
#include "telemetry/analytics/events/event.h"
#include "telemetry/analytics/events/purchase_events.h"

namespace Vestra::AnalyticsController {

using namespace platform;

// Counts a merge in two ways: by item name on the current board, and by item type, where isWeb
// goes along. LogEvent_MissionGame_Product does the same for new items without that mark.
void LogEvent_MissionGame_Merged(ItemType itemType, bool isWeb) {
  WithSave([=](const UserData& save) {
    save.AppEventData->AddObjectMerged(DataItem::GetName(itemType), CurrentBoard);
    save.AppEventData->AddItemMergedCount(itemType, 1, isWeb);
  });
}
void LogEvent_MissionGame_Moved(bool moveToEmpty) {
  WithSave([=](const UserData& save) { save.AppEventData->AddObjectMoved(CurrentBoard, moveToEmpty); });
}
void LogEvent_MissionGame_Product(ItemType type) {
  WithSave([=](const UserData& save) {
    save.AppEventData->AddObjectGenerated(DataItem::GetName(type), CurrentBoard);
    save.AppEventData->AddItemGeneratedCount(type, 1);
  });
}

// --- Days

namespace {

// Measures from the first access to the counted day, not to now, so a count told late keeps its
// own day: first access on 1 March and a count of 3 March give 2.
Parameter DaysUntil(DateTime day) { return {"CONNECTED_DAYS", GetConnectedDays(day)}; }

// The common form of the merged and generated counts. Moves are built separately, as they carry
// BOARD_BLANK in place of an item name.
void TellDay(std::string_view event, const MissionGameObjectData& data, DateTime day) {
  Tell(event, {{"OBJ_NAME", data.ObjectName},
               EverPaid,
               UserLevel,
               {"TYPE", data.BoardType},
               DaysUntil(day),
               {"COUNT", data.Count}});
}

}  // namespace

void LogEvent_MissionGame_MergedDay(const MissionGameObjectData& mergedData, DateTime day) {
  TellDay("OBJ_MERGED_DAY", mergedData, day);
}
void LogEvent_MissionGame_ProductDay(const MissionGameObjectData& generatedData, DateTime day) {
  TellDay("OBJ_GENERATED_DAY", generatedData, day);
}
void LogEvent_MissionGame_MovedDay(const MissionGameObjectMovedData& movedData, DateTime day) {
  // BOARD_BLANK is 0 for moves to an empty cell and 1 for the others.
  Tell("OBJ_MOVED_DAY", {{"BOARD_BLANK", movedData.ToEmpty ? 0 : 1},
                         EverPaid,
                         UserLevel,
                         {"TYPE", movedData.BoardType},
                         DaysUntil(day),
                         {"COUNT", movedData.Count}});
}

// --- Items

namespace {

// One string names both the event and what is passed to Counted, so the two cannot drift apart.
void TellSale(const std::string& event, std::string_view itemName) {
  WithSave([&](const UserData& save) {
    Tell(event, {Counted(save, event),
                 {"OBJ_NAME", itemName},
                 EverPaid,
                 UserLevel,
                 Board,
                 EventTime,
                 EventDay,
                 ConnectedDays});
  });
}

Parameter PlayTime(const UserData& save) { return {"TOTAL_PLAY_TIME", save.AppEventData->GetPlayTime()}; }
Parameter EnergyCount(const UserData& save) { return {"ENERGY_COUNT", save.GetEnergy()}; }
// Holds a function and not a number, so it can be a constant although the count changes during
// play. PlayTime and EnergyCount need the save at hand and are therefore functions.
constexpr CommonParameter QuestClearCount{"QUEST_CLEAR_COUNT", &CompletedQuestsValue};

}  // namespace

void LogEvent_MissionGame_Sale(std::string_view itemName) { TellSale("OBJ_SELLED", itemName); }
void LogEvent_MissionGame_UndoSale(std::string_view itemName) { TellSale("OBJ_UNDO_SELLED", itemName); }

void LogEvent_MissionGame_SaleConform(std::string_view itemName, bool yes) {
  WithSave([=](const UserData& save) {
    // The answer travels as CATEGORY: true gives SELL, false gives UNDO.
    Tell("OBJ_SELLED_POPUP", {Counted(save, "OBJ_SELLED_POPUP"),
                              {"OBJ_NAME", itemName},
                              {"CATEGORY", yes ? "SELL" : "UNDO"},
                              EverPaid,
                              UserLevel,
                              Board,
                              EventTime,
                              EventDay,
                              ConnectedDays});
  });
}

void LogEvent_OBJ_INVENTORY(MergeBoardIdent board, ItemType itemType, bool isIn) {
  WithSave([=](const UserData& save) {
    Tell("OBJ_INVENTORY", {{"OBJ_NAME", itemType},
                           UserLevel,
                           PlayTime(save),
                           {"TYPE", board},
                           ConnectedDays,
                           EverPaid,
                           {"CATEGORY", isIn ? "IN" : "OUT"}});
  });
}

void LogEvent_OBJ_CHEST_INFO(ItemType itemType, bool isEnd, bool isTutorial) {
  WithSave([=](const UserData& save) {
    // Either limit alone ends the reports: day 2 with 30 completed quests still passes, day 3 or a
    // 31st quest does not.
    if (GetConnectedDays() > 2 || save.Quest->Completed.Size() > 30) return;
    Tell("OBJ_CHEST_INFO", {{"OBJ_NAME", itemType},
                            UserLevel,
                            PlayTime(save),
                            ConnectedDays,
                            EverPaid,
                            {"CATEGORY", isEnd ? "END" : "START"},
                            {"IS_TUTORIAL", YesOrNo(isTutorial)},
                            EnergyCount(save),
                            QuestClearCount});
  });
}

// --- Beginners

namespace {

// Flattens the counts into two texts of the same order: Gold 3 and Energy 1 become "Gold, Energy"
// and "3, 1". Only the position ties a number to its name, so both must come from the same
// unchanged collection.
struct JoinedCounts {
  explicit JoinedCounts(const ChainCounts& all)
      : names(Joined(all, ", ", [](const auto& chain) { return chain.first; })),
        counts(Joined(all, ", ", [](const auto& chain) { return std::to_string(chain.second); })) {}
  std::string names, counts;
};

}  // namespace

void LogEvent_OBJ_GENERATED_EARLY(const ChainCounts& itemGenerated) {
  // Without this, an empty collection would produce an event with blank names and counts.
  if (itemGenerated.empty()) return;
  // The texts are joined while the capture is built and belong to the lambda, so it keeps no
  // reference to the caller's collection.
  WithSave([joined = JoinedCounts(itemGenerated)](const UserData& save) {
    Tell("OBJ_GENERATED_EARLY", {{"OBJ_NAME", joined.names},
                                 {"COUNT", joined.counts},
                                 UserLevel,
                                 PlayTime(save),
                                 ConnectedDays,
                                 EverPaid,
                                 EnergyCount(save),
                                 QuestClearCount});
  });
}

void LogEvent_OBJ_MERGED_EARLY(const ChainCounts& itemMerged, int webCount) {
  if (itemMerged.empty()) return;
  // The web count goes out as one number beside the joined lists; it is not split by chain.
  WithSave([joined = JoinedCounts(itemMerged), webCount](const UserData& save) {
    Tell("OBJ_MERGED_EARLY", {{"OBJ_NAME", joined.names},
                              {"COUNT", joined.counts},
                              UserLevel,
                              PlayTime(save),
                              ConnectedDays,
                              EverPaid,
                              EnergyCount(save),
                              {"WEB_COUNT", webCount},
                              QuestClearCount});
  });
}

// --- Buttons

void LogEvent_Missiongame_ButtonClicked(MissiongameButtonCategory category) {
  WithSave([=](const UserData& save) {
    Tell("BUTTON_CLICKED", {Counted(save, "BUTTON_CLICKED"),
                            {"CATEGORY", LabelOf(category, "Missiongame - ETCButton")},
                            EverPaid,
                            UserLevel,
                            ConnectedDays});
  });
}
// Takes a finished count for the given day, where the operation above reports a click as it
// happens and uses Counted.
void LogEvent_Missiongame_ButtonClickedMin(MissiongameButtonCategory category, int count, DateTime day) {
  Tell("BUTTON_CLICKED_MIN", {{"CATEGORY", LabelOf(category, "Missiongame - ETCButton")},
                              EverPaid,
                              UserLevel,
                              DaysUntil(day),
                              {"COUNT", count}});
}

// --- The board of an event

namespace {

// Only looked at: the save gets no board by this.
Ptr<MergeBoardLocal> BoardOf(const UserData& save, MergeBoardIdent ident) {
  // A board kept in the save wins. Otherwise the ident yields an event board, and the caller must
  // be ready for null.
  if (const auto* const board = save.DictBoardLocals.Find(ident)) return *board;
  return MergeBoardLocal::EventBoard(ident);
}

}  // namespace

void LogEvent_PURCHASED_EVENT_BOARD() {
  WithSave([](const UserData& save) {
    // Used when BoardOf finds nothing: the field count is then columns times the highest number of
    // rows, as if the whole board were empty.
    constexpr int cellsOfEmptyBoard = Define::BoardCol * Define::BoardRowMax;
    const auto board =
        BoardOf(save, LocalEventController::GetBoardIdent(save.EventDataLocal->EventKey.Get()));
    Tell("PURCHASED_EVENT_BOARD", {Counted(save, "PURCHASED_EVENT_BOARD"),
                                   {"START_EVENT", YesOrNo(save.EventDataLocal->IsProgress())},
                                   {"HAS_MAIN_BOARD", YesOrNo(HasExpansion(save, MergeBoardIdent::Main))},
                                   EverPaid,
                                   {"NUMBER_OF_FIELD", board ? GetRemainCount(*board) : cellsOfEmptyBoard},
                                   EventPast,
                                   EventTime,
                                   EventDay,
                                   ConnectedDays});
  });
}

}  // namespace Vestra::AnalyticsController
