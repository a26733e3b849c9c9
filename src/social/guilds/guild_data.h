#pragma once

#include <string>

#include "social/guilds/guild_types.h"

namespace Vestra {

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

}  // namespace Vestra
