#pragma once

#include <optional>
#include <string>
#include <vector>

#include "social/guilds/guild_types.h"
#include "social/guilds/help_records.h"

namespace Vestra {

struct GuildData;
struct GuildInfoMemberListData;
struct GuildInfoResponse;

// A guild as lists show it.
struct DataGuild {
  std::string Name;
  std::string UniqueID;
  int Logo = 0;  // 1 to 42; 0: none
  int MaxMember = 30;
  int MemberCnt = 0;
  int MinimumLevel = 0;  // of players who may join
  int GuildScore = 0;
  std::string Comment;
  GuildType Type = GuildType::Type_Public;
  GuildJoinStatus JoinStatus = GuildJoinStatus::NONE;  // what the player is to it
};

struct GuildMemberData {
  std::string Name;
  std::string UID;
  int Level = 0;
  int ProfileImage = 0;
  int Help = 0;         // how often he has helped others
  int HelpedCount = 0;  // how often his present request has been answered
  std::string RequestMessageKey;
  GuildMemberType Type = GuildMemberType::Member;
};

// The guild that the player looks at.
struct GuildInfoData {
  DataGuild guild;  // without an id until one has been loaded
  std::vector<GuildMemberData> listGuildMember;
};

inline const std::string& IdOf(const DataGuild& guild) { return guild.UniqueID; }
inline const std::string& IdOf(const GuildMemberData& member) { return member.UID; }

namespace GameGuildUtils {

DataGuild ConvertData(const GuildData& guild);
std::vector<DataGuild> ConvertData(const std::vector<GuildData>& guilds);
std::vector<GuildMemberData> ConvertData(const std::vector<GuildInfoMemberListData>& members);
GuildInfoData ConvertData(const GuildInfoResponse& answer);
std::vector<GuildEnergyData> ConvertData(const std::vector<GetHelpMembers>& helps);

}  // namespace GameGuildUtils

}  // namespace Vestra
