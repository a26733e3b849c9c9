/*
 * Turns the records that the backend sends about guilds into the structs that the game's screens
 * show. The overloads build on one another: the answer about one guild is made from the conversion
 * of a guild and that of its members, and a list of guilds goes through the former one by one.
 * Results keep the order of the input, and an empty list gives an empty one.
 */
#include "social/guilds/guild_data.h"

#include "backend/social/guild_records.h"
#include "platform/draw/text/tags.h"

namespace Vestra {

using namespace platform;

DataGuild GameGuildUtils::ConvertData(const GuildData& guild) {
  // MaxMember is not set here, so it keeps its default of 30. The designators have to follow the
  // order of the fields in DataGuild.
  return {.Name = AsTyped(guild.name),
          .UniqueID = guild.guild_id,
          .Logo = guild.meta.logo,
          .MemberCnt = guild.user_count,
          .MinimumLevel = guild.meta.min_level,
          .GuildScore = guild.meta.guild_score,
          .Comment = AsTyped(guild.desc),
          .Type = guild.type,
          .JoinStatus = guild.join_status};
}

std::vector<DataGuild> GameGuildUtils::ConvertData(const std::vector<GuildData>& guilds) {
  std::vector<DataGuild> all;
  for (const GuildData& guild : guilds) all.push_back(ConvertData(guild));
  return all;
}

std::vector<GuildMemberData> GameGuildUtils::ConvertData(
    const std::vector<GuildInfoMemberListData>& members) {
  std::vector<GuildMemberData> all;
  for (const GuildInfoMemberListData& member : members) {
    all.push_back({.Name = AsTyped(member.nickname),
                   .UID = member.uid,
                   .Level = member.level,
                   .ProfileImage = member.user_pic,
                   .Help = member.assist_count,
                   .HelpedCount = member.helped_count,
                   .RequestMessageKey = member.request_message_key,
                   .Type = member.type});
  }
  return all;
}

GuildInfoData GameGuildUtils::ConvertData(const GuildInfoResponse& answer) {
  return {ConvertData(answer.data), ConvertData(answer.member_list)};
}

std::vector<GuildEnergyData> GameGuildUtils::ConvertData(const std::vector<GetHelpMembers>& helps) {
  // The pair of iterators builds each element through the explicit constructor of GuildEnergyData,
  // which sets Able and leaves Level at 0.
  return {helps.begin(), helps.end()};
}

}  // namespace Vestra
