#pragma once

#include <string_view>

#include "savedata/events/quest_pass_rate_data_local.h"

namespace Vestra {
struct RewardData;
}

// Quests of both games, the guide, and passes.
namespace Vestra::AnalyticsController {

// --- Quests of the merge game

inline void ReportProgressQuestFinished(int) {}  // says nothing: the next one tells it
void ReportProgressQuestIdFinished(int questId);
void ReportQuestFinished(int questId);
// A quest is done: its area, how far that is (per cent), and the areas that the player has folded.
void LogEvent_MAIN_TASK(int questID, std::string_view areaKey, std::string_view fold, int progress);
void LogEvent_QUEST_LIST_ACTION(std::string_view type, std::string_view areaKey, std::string_view quests);
void LogEvent_MissionGame_QuestClear(int count);  // so many are done now
void LogEvent_QuestPassRate(int categoryCount, const QuestPassRateDataLocal::Quest& data);
// With what the quest asks for, and the days that it took.
void LogEvent_Ea_QuestPassRate(const QuestPassRateDataLocal::Quest& data);

// --- Quests of the city

void LogEvent_Ea_CityQuest_Trigger(int questId);
void LogEvent_Ea_CityQuest_Completed(int questId);

// --- Guide and tutorials

void LogEvent_COMPLETE_GUIDE();
void LogEvent_Tutorial_Finish(std::string_view tutorialStep);

// --- Passes

void LogEvent_SEASON_PASS_STARTED(std::string_view eventKey);
void LogEvent_SEASON_PASS_PURCHASED(std::string_view shopKey, std::string_view eventKey);
void LogEvent_SEASON_PASS_END(std::string_view eventKey);
void LogEvent_SEASON_PASS_GET_ITEM(std::string_view lobbyEvent, std::string_view rewardItem, int stepCount,
                                   bool isVip, int eventDay);
// These three say nothing of other passes than the periodical event's.
void LogAppEvent_PeriodicalEventPassStep(std::string_view eventKey);
void LogAppEvent_PeriodicalEventPassBuyVIP(std::string_view eventKey);
void LogAppEvent_PeriodicalEventPassGetReward(std::string_view eventKey, int step, bool isVip,
                                              const RewardData& rewardData);
void LogAppEvent_PeriodicalEventPassSettlement(std::string_view smallpassId, int step, bool isVip);

}  // namespace Vestra::AnalyticsController
