/*
 * Declares the events of the lobby and of the player's profile, which callers send with one plain
 * function call each. The click events take the day that their count belongs to, so the caller
 * chooses it.
 */
#pragma once

#include <string_view>

#include "platform/loop/time.h"
#include "telemetry/analytics/button_categories.h"

// The lobby's buttons and popups, the player's picture and accounts.
namespace Vestra::AnalyticsController {

// The opener is reported as WHERE, through LabelOf. XML gives the spellings that cannot be C++
// names, such as "Tutorial-Guild" with its hyphen.
ENUM(ProfilePopupOpenedBy, None XML(""), Friend, Guild, Tutorial_Guild XML("Tutorial-Guild"),
     Tutorial_Friend XML("Tutorial-Friend"), Option, New_Profile XML("New Profile"));

void LogEvent_Lobby_ButtonClickedMin(LobbyHUDButtonCategory category, int count, platform::DateTime day);
void LogEvent_Lobby_ButtonClickedDay(LobbyHUDButtonCategory category, int count, platform::DateTime day);
void LogEvent_Lobby_ScriptChoiced(int selectableGroup);  // an answer in a dialogue
void LogEvent_Lobby_REVIEW_POPUP(std::string_view category, int amount);
void LogEvent_Lobby_ATT_POPUP(bool allow);
void LogEvent_PROFILE_PICTURE_SET(int profileIndex, ProfilePopupOpenedBy openedBy, bool isChangedNickname);

void LogEvent_ProfileSave_LinkAcount(std::string_view platformType, std::string_view platformId);
void LogEvent_ProfileSave_SelectProfile(std::string_view platformType, bool selectLocal);

}  // namespace Vestra::AnalyticsController
