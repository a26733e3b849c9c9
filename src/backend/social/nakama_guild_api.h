#pragma once

#include "backend/session/nakama_session_api.h"
#include "backend/social/guild_records.h"

namespace Vestra {

// The guilds of the merge game's backend, which are its groups. What fails is logged, and the result says so:
// false, or none.
class NakamaGuildApi final : public MonoSingleton<NakamaGuildApi> {
 public:
  static void Describe(platform::Description<NakamaGuildApi>);

  template <class T>
  using Perhaps = platform::Task<std::optional<T>>;

  Perhaps<CreateGuildResponse> CreateGuildAsync(
      CreateGuildRequest req);  // a taken name has a code of its own
  Perhaps<ModifyGuildResponse> ModifyGuildAsync(std::string guildId, std::string guildDesc,
                                                GuildType guildType, int guildLevel, int logoIndex);

  Perhaps<ListGuildResponse> ListGuildAsync(int limit);  // those of the player, and those he asks to join
  Perhaps<ListGuildResponse> SearchGuildAsync(std::string name, int limit);  // part of the name, or nothing
  Perhaps<GuildInfoResponse> GuildInfoAsync(GuildInfoRequest req);           // with its members
  Perhaps<GuildNotificationsResponse> GetGuildNotifications();

  platform::Task<EnumErrorCode> LeaveGuildAsync(std::string guildId, bool lastUser);  // the last one ends it
  platform::Task<bool> JoinGuildAsync(std::string guildId);

  // --- What leaders do

  platform::Task<bool> GuildAcceptJoinUserAsync(std::string guildId, std::string targetUid);
  platform::Task<bool> GuildRejectJoinUserAsync(std::string guildId, std::string targetUid);
  platform::Task<bool> GuildSetUserCoLeaderAsync(std::string guildId, std::string targetUid);
  platform::Task<bool> GuildSetUserNormalAsync(std::string guildId, std::string targetUid);
  platform::Task<bool> GuildBanUserAsync(std::string guildId, std::string targetUid);

  static GuildData ParseGuildData(const platform::BackendGroup& group);
  static GuildMemberType GetGuildMemberType(int guildState);
};

}  // namespace Vestra
