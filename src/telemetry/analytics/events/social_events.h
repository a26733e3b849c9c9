/*
 * Declares the functions that tell telemetry about friends and guilds, one for each event. The
 * caller hands over what belongs to the action itself, and the implementation adds the facts about
 * the player, such as his level and whether he has paid. The guild functions take the guild by
 * reference and read its fields for the event.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "core/constants/items.h"

namespace Vestra {
// This is enough here because guilds are passed by reference; code that reads or builds one needs
// the full definition.
struct DataGuild;
}

// Friends and guilds.
namespace Vestra::AnalyticsController {

// True is told as Search and false as Recommendation.
void LogEvent_FRIENDS_SEND_REQUEST(bool fromSearch);
void LogEvent_FRIENDS_RESPOND(bool isAccept);
void LogEvent_FRIENDS_DELETE(std::int64_t date);  // ticks of the friend's last visit
void LogEvent_FRIENDS_GIFT_EVERYONE(int sendCount);
void LogEvent_FRIENDS_RESET_NAME(int changeCount);  // so often before
void LogEvent_FRIENDS_FIRST_20_PEOPLE();
void LogEvent_FRIENDS_REPEAT_POPUP(int count);
// A count of 0 is told too, with a no beside the number.
void LogEvent_FRIENDS_SEND_GIFT(int sendCount);
void LogEvent_FRIENDS_GET_GIFT(int getCount);
void LogEvent_FRIENDS_GET_REWARD(std::string_view rewardKey, int rewardCount);

void LogEvent_GUILD_CREATE(const DataGuild& data);
void LogEvent_GUILD_DELETE(const DataGuild& data);
void LogEvent_GUILD_EXIT(const DataGuild& data);
void LogEvent_GUILD_JOIN(const DataGuild& data);
void LogEvent_GUILD_JOIN_ACCEPT(const DataGuild& data, std::string_view userID, int userLevel);
void LogEvent_GUILD_JOIN_REJECT(const DataGuild& data, std::string_view userID, int userLevel);
void LogEvent_GUILD_FORCED_OUT(const DataGuild& data, std::string_view targetUid, int targetLevel);
void LogEvent_GUILD_CHANGE_PROFILE(const DataGuild& data);
void LogEvent_GUILD_CHAT_DAY(const DataGuild& data);
void LogEvent_GUILD_CHAT(const DataGuild& data, std::string_view message);
void LogEvent_GUILD_SELECT_SUB_LEADER(const DataGuild& data, std::string_view targetID, int targetLevel);
void LogEvent_GUILD_CANCEL_SUB_LEADER(const DataGuild& data, std::string_view targetID, int targetLevel);
void LogEvent_GUILD_ENERGY_REQUEST(const DataGuild& data);
void LogEvent_GUILD_ENERGY_GIVE(const DataGuild& data);
void LogEvent_GUILD_ENERGY_PRODUCT_BONUS(const DataGuild& data);
void LogEvent_GUILD_MISSION_BINGO(const DataGuild& data, int bingoKey, float cellX, float cellY,
                                  ItemType itemType);
// cellIndex is one number for the cell, where the function above takes two coordinates.
void LogEvent_GUILD_MISSION_BINGO_REWARD(const DataGuild& data, int bingoKey, int cellIndex,
                                         ItemType itemType);
void LogEvent_GUILD_MISSION_BINGO_RANK_REWARD(const DataGuild& data, int bingoKey, std::string_view reward,
                                              int rank, int bingoPoint);

}  // namespace Vestra::AnalyticsController
