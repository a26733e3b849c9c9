/*
 * Reports what the player does in the lobby and with his profile, each action as a named event
 * with a list of keys and values. Both click counters share one helper and differ only in the
 * event name. Events that need numbers from the save are built inside WithSave, which hands them
 * the UserData; the others go straight to Tell or Track. The profile event also reads the guild
 * controllers.
 */
#include "telemetry/analytics/events/lobby_events.h"

#include "savedata/document/identifiers.h"
#include "savedata/player/profile_data_local.h"
#include "scene/game_time.h"
#include "social/guilds/guild_controller.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

using namespace platform;

namespace {

// The connected days are worked out for the day handed in, not taken from the ConnectedDays
// parameter of the other events, so a count belongs to its own day even when it is told later.
void TellClicks(std::string_view event, LobbyHUDButtonCategory category, int count, DateTime day) {
  Tell(event, {{"CATEGORY", LabelOf(category, "ETC")},
               EverPaid,
               UserLevel,
               {"CONNECTED_DAYS", GetConnectedDays(day)},
               {"COUNT", count}});
}

// The change count matters only if the nickname was changed this time. The result is a view, so
// the text must outlive the call.
std::string_view ResetOf(const ProfileDataLocal& profile, bool isChangedNickname) {
  return isChangedNickname ? NicknameReset(profile.nickNameChangeCount.Get()) : "No Reset";
}

}  // namespace

void LogEvent_Lobby_ButtonClickedMin(LobbyHUDButtonCategory category, int count, DateTime day) {
  TellClicks("BUTTON_CLICKED_MIN", category, count, day);
}
void LogEvent_Lobby_ButtonClickedDay(LobbyHUDButtonCategory category, int count, DateTime day) {
  TellClicks("BUTTON_CLICKED_DAY", category, count, day);
}

void LogEvent_Lobby_ScriptChoiced(int selectableGroup) {
  // The event name goes to Counted as well as to Tell; keep the two alike when renaming.
  WithSave([=](const UserData& save) {
    Tell("SCRIPT_CHOICED",
         {Counted(save, "SCRIPT_CHOICED"), {"DIALOGUE_KEY", selectableGroup}, EverPaid, ConnectedDays});
  });
}
void LogEvent_Lobby_REVIEW_POPUP(std::string_view category, int amount) {
  WithSave([=](const UserData& save) {
    Tell(
        "REVIEW_POPUP",
        {Counted(save, "REVIEW_POPUP"), {"CATEGORY", category}, {"AMOUNT", amount}, EverPaid, ConnectedDays});
  });
}
void LogEvent_Lobby_ATT_POPUP(bool allow) { Tell("ATT_POPUP", {{"CATEGORY", YesOrNo(allow)}}); }

void LogEvent_PROFILE_PICTURE_SET(int profileIndex, ProfilePopupOpenedBy openedBy, bool isChangedNickname) {
  WithSave([=](const UserData& save) {
    const ProfileDataLocal& profile = *save.ProfileData;
    // Without a guild controller a default DataGuild stands in, so the fields below can be read
    // without further checks.
    const DataGuild guild =
        GuildController::Instance ? GuildController::Instance->guildInfoData.guild : DataGuild();
    // An empty UniqueID means no guild. TYPE is then left empty, as the default JoinStatus would
    // read like that of a real guild.
    const bool hasGuild = !guild.UniqueID.empty();
    Tell("PROFILE_PICTURE_SET", {UserLevel,
                                 EverPaid,
                                 ConnectedDays,
                                 {"COUNT", profile.profileChangeCount.Get()},
                                 {"NUMBER", profileIndex},
                                 {"CATEGORY", ResetOf(profile, isChangedNickname)},
                                 {"GUILD_ID", GuildIdController::Instance->Id},
                                 {"NAME", guild.Name},
                                 {"MEMBER_COUNT", guild.MemberCnt},
                                 {"TYPE", hasGuild ? ToText(guild.JoinStatus) : std::string()},
                                 {"REQUIRED_LEVEL", guild.MinimumLevel},
                                 TaskSequence,
                                 {"DATE_KEY", AppUtils::GetGameTime()},
                                 {"WHERE", LabelOf(openedBy, "")}});
  });
}

void LogEvent_ProfileSave_LinkAcount(std::string_view platformType, std::string_view platformId) {
  Track("link_acount", {{"acount_platform", platformType}, {"acount_platformId", platformId}});
}
void LogEvent_ProfileSave_SelectProfile(std::string_view platformType, bool selectLocal) {
  Track("select_profile",
        {{"acount_platform", platformType}, {"acount_selectProfile", selectLocal ? "Local" : "Server"}});
}

}  // namespace Vestra::AnalyticsController
