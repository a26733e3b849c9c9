/*
 * Reports what the player does with friends and guilds. The friend events list their parameters
 * and call Tell, with small helpers that read the size and the state of the friend list from the
 * save. The guild events go through TellGuild, which fills the shared parameters buffer with the
 * player, the guild and the caller's extras; the Groups flags choose the blocks that go in.
 */
#include "telemetry/analytics/events/social_events.h"

#include "savedata/shop/purchase_data_local.h"
#include "savedata/social/friends_data_local.h"
#include "scene/game_time.h"
#include "social/friends/friends_controller.h"
#include "social/guilds/guild_data.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

using namespace platform;

// --- Friends

namespace {

// Gives 0 when there is no save, so the list is not touched then. The key is left to the caller,
// because the same count goes out as NUMBER in some events and as TOTAL_NUMBER in another.
Parameter FriendCount(std::string_view key) {
  const auto save = UserData::Instance;
  return {key, save ? static_cast<int>(save->FriendsData->MyList.Size()) : 0};
}
// Whether the list of friends has ever been full.
Parameter WasFull() {
  // Without a save the answer is no, and the test stops before it reaches FriendsData.
  const auto save = UserData::Instance;
  return {"TYPE", YesOrNo(save && save->FriendsData->AppEventData.FullOfFriendsType != 0)};
}

// CATEGORY repeats the count as yes or no: 3 gifts give yes and 3, none gives no and 0.
void TellGifts(std::string_view event, int count) {
  Tell(event,
       {UserLevel, EverPaid, ConnectedDays, WasFull(), {"CATEGORY", YesOrNo(count > 0)}, {"NUMBER", count}});
}

}  // namespace

void LogEvent_FRIENDS_SEND_REQUEST(bool fromSearch) {
  Tell("FRIENDS_SEND_REQUEST",
       {UserLevel, {"CATEGORY", fromSearch ? "Search" : "Recommendation"}, EverPaid, ConnectedDays});
}
void LogEvent_FRIENDS_RESPOND(bool isAccept) {
  Tell("FRIENDS_RESPOND", {UserLevel,
                           FriendCount("NUMBER"),
                           EverPaid,
                           ConnectedDays,
                           {"CATEGORY", isAccept ? "Agree" : "Reject"}});
}
// The difference in ticks makes a span, and its whole days are sent: a friend last seen 49 hours
// ago gives 2.
void LogEvent_FRIENDS_DELETE(std::int64_t date) {
  const TimeSpan away(AppUtils::GetGameTime().Ticks() - date);
  Tell("FRIENDS_DELETE",
       {UserLevel, FriendCount("NUMBER"), EverPaid, ConnectedDays, {"LAST_DAYS", away.DaysPart()}});
}
// NUMBER is how many were sent and TOTAL_NUMBER how many friends there are, so the two can be
// compared.
void LogEvent_FRIENDS_GIFT_EVERYONE(int sendCount) {
  Tell("FRIENDS_GIFT_EVERYONE",
       {UserLevel, EverPaid, ConnectedDays, {"NUMBER", sendCount}, FriendCount("TOTAL_NUMBER")});
}
// Counts of 0 and 1 are told as free. From 2 on AMOUNT is the fixed NicknameChangeCost, which does
// not grow with the count.
void LogEvent_FRIENDS_RESET_NAME(int changeCount) {
  Tell("FRIENDS_RESET_NAME", {UserLevel,
                              EverPaid,
                              ConnectedDays,
                              {"CATEGORY", NicknameReset(changeCount)},
                              {"AMOUNT", changeCount < 2 ? 0 : FriendsController::NicknameChangeCost}});
}
void LogEvent_FRIENDS_FIRST_20_PEOPLE() {
  Tell("FRIENDS_FIRST_20_PEOPLE", {UserLevel, EverPaid, ConnectedDays});
}
void LogEvent_FRIENDS_REPEAT_POPUP(int count) {
  Tell("FRIENDS_REPEAT_POPUP", {UserLevel, EverPaid, ConnectedDays, {"NUMBER", count}, WasFull()});
}
void LogEvent_FRIENDS_SEND_GIFT(int sendCount) { TellGifts("FRIENDS_SEND_GIFT", sendCount); }
void LogEvent_FRIENDS_GET_GIFT(int getCount) { TellGifts("FRIENDS_GET_GIFT", getCount); }
void LogEvent_FRIENDS_GET_REWARD(std::string_view rewardKey, int rewardCount) {
  Tell("FRIENDS_GET_REWARD",
       {UserLevel, EverPaid, ConnectedDays, WasFull(), {"CATEGORY", rewardKey}, {"NUMBER", rewardCount}});
}

// --- Guilds

namespace {

// What an event tells beside the player and the name of the guild.
enum Groups { Payer = 1, Profile = 2, Members = 4 };

// The order is fixed: player, payments, guild id and name, profile, members, and the caller's
// extras last. The lambda holds references to guild and more, so it relies on WithSave running it
// before this function returns.
void TellGuild(std::string_view event, const DataGuild& guild, int groups, ParameterList more = {}) {
  WithSave([&](const UserData& save) {
    ClearParameters(parameters);
    AddParameters(parameters, {UserLevel, EverPaid, ConnectedDays});
    // The groups are single bits that are joined with |. Payer | Members is 5, which lacks the 2
    // of Profile, so payments and member count go in and the profile block is skipped.
    if (groups & Payer) {
      AddParameters(parameters, {{"PAY_COUNT", save.PurchaseData->TotalPayCount()},
                                 {"PAY_PRICE", save.PurchaseData->TotalUSD()}});
    }
    AddParameters(parameters, {{"GUILD_ID", guild.UniqueID}, {"NAME", guild.Name}});
    if (groups & Profile) {
      AddParameters(parameters, {{"LOGO", guild.Logo},
                                 {"INTRODUCTION", guild.Comment},
                                 {"TYPE", guild.Type},
                                 {"REQUIRED_LEVEL", guild.MinimumLevel}});
    }
    if (groups & Members) AddParameters(parameters, {{"MEMBER_COUNT", guild.MemberCnt}});
    AddParameters(parameters, more);
    LogEvent(event, parameters);
  });
}

}  // namespace

// Creating and deleting tell no member count, while leaving and joining below pass Members too.
void LogEvent_GUILD_CREATE(const DataGuild& data) { TellGuild("GUILD_CREATE", data, Payer | Profile); }
void LogEvent_GUILD_DELETE(const DataGuild& data) { TellGuild("GUILD_DELETE", data, Payer | Profile); }
void LogEvent_GUILD_EXIT(const DataGuild& data) { TellGuild("GUILD_EXIT", data, Payer | Profile | Members); }
void LogEvent_GUILD_JOIN(const DataGuild& data) { TellGuild("GUILD_JOIN", data, Payer | Profile | Members); }
// JOIN_UID and JOIN_USER_LEVEL are about the one who asked to join; UserLevel in the common part
// is that of the player who answers.
void LogEvent_GUILD_JOIN_ACCEPT(const DataGuild& data, std::string_view userID, int userLevel) {
  TellGuild("GUILD_JOIN_ACCEPT", data, Payer | Profile | Members,
            {{"JOIN_UID", userID}, {"JOIN_USER_LEVEL", userLevel}});
}
void LogEvent_GUILD_JOIN_REJECT(const DataGuild& data, std::string_view userID, int userLevel) {
  TellGuild("GUILD_JOIN_REJECT", data, Payer | Profile | Members,
            {{"JOIN_UID", userID}, {"JOIN_USER_LEVEL", userLevel}});
}
void LogEvent_GUILD_FORCED_OUT(const DataGuild& data, std::string_view, int) {
  TellGuild("GUILD_FORCED_OUT", data, Payer | Profile | Members);
}
void LogEvent_GUILD_CHANGE_PROFILE(const DataGuild& data) {
  TellGuild("GUILD_CHANGE_PROFILE", data, Payer | Profile);
}
void LogEvent_GUILD_CHAT_DAY(const DataGuild& data) { TellGuild("GUILD_CHAT_DAY", data, Payer | Profile); }
// The message goes out whole as DETAIL, and the guild's profile and member count are left out.
void LogEvent_GUILD_CHAT(const DataGuild& data, std::string_view message) {
  TellGuild("GUILD_CHAT", data, Payer, {{"DETAIL", message}});
}
// The chosen member has keys of his own, MEMBER_UID and MEMBER_LEVEL, apart from the JOIN ones of
// the answers to a request.
void LogEvent_GUILD_SELECT_SUB_LEADER(const DataGuild& data, std::string_view targetID, int targetLevel) {
  TellGuild("GUILD_SELECT_SUB_LEADER", data, Payer | Profile | Members,
            {{"MEMBER_UID", targetID}, {"MEMBER_LEVEL", targetLevel}});
}
void LogEvent_GUILD_CANCEL_SUB_LEADER(const DataGuild& data, std::string_view targetID, int targetLevel) {
  TellGuild("GUILD_CANCEL_SUB_LEADER", data, Payer | Profile | Members,
            {{"MEMBER_UID", targetID}, {"MEMBER_LEVEL", targetLevel}});
}
// The energy events tell how many members the guild has, but not its profile.
void LogEvent_GUILD_ENERGY_REQUEST(const DataGuild& data) {
  TellGuild("GUILD_ENERGY_REQUEST", data, Payer | Members);
}
void LogEvent_GUILD_ENERGY_GIVE(const DataGuild& data) {
  TellGuild("GUILD_ENERGY_GIVE", data, Payer | Members);
}
void LogEvent_GUILD_ENERGY_PRODUCT_BONUS(const DataGuild& data) {
  TellGuild("GUILD_ENERGY_PRODUCT_BONUS", data, Payer | Members);
}
// The bingo events leave out the payments. The cell is one text with x before y, so 2 and 3 give
// 2X3.
void LogEvent_GUILD_MISSION_BINGO(const DataGuild& data, int bingoKey, float cellX, float cellY,
                                  ItemType itemType) {
  TellGuild("GUILD_MISSION_BINGO", data, Members,
            {{"SEQUENCE", bingoKey}, {"OBJ_NAME", itemType}, {"CELL", Format("{}X{}", cellX, cellY)}});
}
// CELL is a single index here, not the text of x and y that GUILD_MISSION_BINGO sends under the
// same key.
void LogEvent_GUILD_MISSION_BINGO_REWARD(const DataGuild& data, int bingoKey, int cellIndex,
                                         ItemType itemType) {
  TellGuild("GUILD_MISSION_BINGO_REWARD", data, Members,
            {{"SEQUENCE", bingoKey}, {"OBJ_NAME", itemType}, {"CELL", cellIndex}});
}
// OBJ_NAME is the caller's text for the reward here, where the other two bingo events send an
// ItemType.
void LogEvent_GUILD_MISSION_BINGO_RANK_REWARD(const DataGuild& data, int bingoKey, std::string_view reward,
                                              int rank, int bingoPoint) {
  TellGuild("GUILD_MISSION_BINGO_RANK_REWARD", data, Members,
            {{"SEQUENCE", bingoKey}, {"OBJ_NAME", reward}, {"RANK", rank}, {"POINT", bingoPoint}});
}

}  // namespace Vestra::AnalyticsController
