#pragma once

#include <string_view>

#include "platform/object/enum.h"

// The start of the merge game, the first steps of a player, the time that he spends.
namespace Vestra::AnalyticsController {

ENUM(FirstProgress, App_Launched, Title_Screen, Loading_Resources_Finished, First_Cutscene_Started,
     First_Choice_Started, First_Choice_Ended, Intro_Cutscene_Ended, First_Tutorial_Started,
     First_Merge_Finished, Second_Merge_Finished, Third_Merge_Finished, First_Generate_Finished,
     First_Unlock_Finished, Second_Unlock_Finished, First_Tutorial_Finished, First_Quest_Tapped,
     First_Quest_Finished, Second_Choice_Started, Second_Choice_Ended, Second_Tutorial_Started,
     Second_Generate_Finished, Second_Tutorial_Merge, Second_Quest_Tapped, Second_Quest_Finished,
     Third_Generate_Finished, Third_Quest_Finished, Quest_Cleared_4, Quest_Cleared_5);
inline void ReportProgress(FirstProgress) {}  // says nothing: ReportProgressV2 tells the steps

// Each is told once for a save.
ENUM(FirstProgress_V2, App_Launched, Loading_Resources_Finished, First_Load_MissionGame, First_Merge_Finished,
     Quest_Finished_1000, Quest_Finished_1040, Receive_Reward_Level2, Quest_Finished_1060,
     Quest_Finished_1070, Quest_Finished_1150, Quest_Finished_2040, Quest_Finished_2070, Quest_Finished_3000);
void ReportProgressV2(FirstProgress_V2 step);

void LogEvent_AppLaunched();
void LogAppEvent_Ea_FirstLaunch();
void LogEvent_SessionTime(std::string_view session, int time);  // seconds on a screen
void LogEvent_STATE_INFO(int nextGroup);                        // the shop's group of prices; 0: as it is
void LogEvent_SEQUENCE_CONNECT();

// Counts of the days before go out, as soon as there is a save.
void Initialize();

}  // namespace Vestra::AnalyticsController
