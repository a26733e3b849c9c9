#include "backend/social/nakama_guild_api.h"

#include <algorithm>

#include "backend/social/attempts.h"

namespace Vestra {

using namespace platform;
using namespace internal;

DESCRIBE(NakamaGuildApi) { BASE(Component); }

namespace {

constexpr int success = 1;
constexpr int asksToJoin = 3;  // among the states of a member

using Deed = BackendClient::MemberDeed;

Task<> Change(std::string group, Deed deed, std::string user) {
  const auto connection = co_await Connected();
  co_await connection.client->ChangeGroupUsers(connection.session, group, deed, {user});
}
Task<bool> TryChange(std::string group, Deed deed, std::string user) {
  return Attempt(Done(Change(std::move(group), deed, std::move(user))), false);
}

GuildInfoMemberListData MemberData(const BackendMember& member) {
  const auto known =
      NakamaSessionApi::GetUserMetadata(member.user.metadata).value_or(NakamaSessionApi::UserMetadata());
  return {.nickname = member.user.username,
          .level = known.Level,
          .assist_count = known.Assist_Count,
          .helped_count = known.Helped_Count,
          .request_message_key = known.Request_Message_Key,
          .uid = member.user.id,
          .type = NakamaGuildApi::GetGuildMemberType(member.state),
          .user_pic = known.Profile_Image};
}

}  // namespace

NakamaGuildApi::Perhaps<CreateGuildResponse> NakamaGuildApi::CreateGuildAsync(CreateGuildRequest req) {
  try {
    co_return co_await AskFor<CreateGuildResponse>("create_group", ToJson(req), success,
                                                   "create_group returned error: ");
  } catch (const BackendError& refusal) {
    Debug::LogException();
    if (refusal.code == BackendError::Internal) {
      CreateGuildResponse taken;
      taken.error_code = EnumErrorCode::GUILD_NAME_IN_USE;
      co_return taken;
    }
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return std::nullopt;
}

NakamaGuildApi::Perhaps<ModifyGuildResponse> NakamaGuildApi::ModifyGuildAsync(std::string guildId,
                                                                              std::string guildDesc,
                                                                              GuildType guildType,
                                                                              int guildLevel, int logoIndex) {
  constexpr auto modify = [](std::string question) -> Perhaps<ModifyGuildResponse> {
    try {
      co_return co_await AskFor<ModifyGuildResponse>("update_group", question, success, "");
    } catch (const BackendError& refusal) {
      if (refusal.code != BackendError::PermissionDenied) throw;
    }
    ModifyGuildResponse refused;
    refused.error_code = EnumErrorCode::UNAUTHORIZED_GUILD_ACTION;
    co_return refused;
  };
  const JsonObject question{{"id", guildId},
                            {"desc", guildDesc},
                            {"open", guildType == GuildType::Type_Public},
                            {"logo", logoIndex},
                            {"min_level", guildLevel}};
  return Attempt(modify(question.ToJson()), std::optional<ModifyGuildResponse>());
}

GuildData NakamaGuildApi::ParseGuildData(const BackendGroup& group) {
  return {.guild_id = group.id,
          .name = group.name,
          .type = group.open ? GuildType::Type_Public : GuildType::Type_Private,
          .user_count = group.memberCount,
          .desc = group.description,
          .meta = group.metadata.empty() ? GuildMetadata() : FromJson<GuildMetadata>(group.metadata)};
}

NakamaGuildApi::Perhaps<ListGuildResponse> NakamaGuildApi::ListGuildAsync(int limit) {
  constexpr auto list = [](int limit) -> Perhaps<ListGuildResponse> {
    const auto connection = co_await Connected();
    ListGuildResponse own;
    for (const auto& [group, state] : co_await connection.client->ListOwnGroups(connection.session, limit)) {
      own.data.push_back(ParseGuildData(group));
      own.data.back().join_status = state == asksToJoin ? GuildJoinStatus::REQUEST : GuildJoinStatus::ACCEPT;
    }
    co_return own;
  };
  if (!co_await SignedIn()) co_return std::nullopt;
  co_return co_await Attempt(list(limit), std::optional<ListGuildResponse>());
}

NakamaGuildApi::Perhaps<ListGuildResponse> NakamaGuildApi::SearchGuildAsync(std::string name, int limit) {
  constexpr auto search = [](std::string name, int limit,
                             std::vector<GuildData> own) -> Perhaps<ListGuildResponse> {
    const auto connection = co_await Connected();
    ListGuildResponse found;
    for (const BackendGroup& group :
         co_await connection.client->ListGroups(connection.session, "%" + name + "%", limit)) {
      const auto known = std::ranges::find(own, group.id, &GuildData::guild_id);
      found.data.push_back(known == own.end() ? ParseGuildData(group) : *known);
    }
    co_return found;
  };
  // Without the player's own guilds a search would offer him to join them.
  const auto own = co_await ListGuildAsync(limit);
  if (!own) co_return std::nullopt;
  co_return co_await Attempt(search(name, limit, own->data), std::optional<ListGuildResponse>());
}

NakamaGuildApi::Perhaps<GuildInfoResponse> NakamaGuildApi::GuildInfoAsync(GuildInfoRequest req) {
  constexpr int mostMembers = 30;
  if (!co_await SignedIn()) co_return std::nullopt;
  try {
    const auto connection = co_await Connected();
    GuildInfoResponse info =
        co_await AskFor<GuildInfoResponse>("group_info", ToJson(req), success, "group_info returned error: ");
    info.member_list.clear();
    for (const BackendMember& member :
         co_await connection.client->ListGroupUsers(connection.session, req.guild_id, mostMembers)) {
      if (member.state != asksToJoin) info.member_list.push_back(MemberData(member));
    }
    co_return info;
  } catch (const BackendError& refusal) {
    NakamaSessionApi::Instance->TakeRefusal(refusal);
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return std::nullopt;
}

GuildMemberType NakamaGuildApi::GetGuildMemberType(int guildState) {
  if (guildState == 0) return GuildMemberType::Leader;
  return guildState == 1 ? GuildMemberType::SubLeader : GuildMemberType::Member;
}

Task<EnumErrorCode> NakamaGuildApi::LeaveGuildAsync(std::string guildId, bool lastUser) {
  constexpr auto leave = [](std::string guild, bool lastUser) -> Task<EnumErrorCode> {
    const auto [client, session] = co_await Connected();
    co_await (lastUser ? client->DeleteGroup(session, guild) : client->LeaveGroup(session, guild));
    co_return EnumErrorCode::SUCCESS;
  };
  return Attempt(leave(guildId, lastUser), EnumErrorCode::UNKNOWN);
}

Task<bool> NakamaGuildApi::JoinGuildAsync(std::string guildId) {
  constexpr auto join = [](std::string guild) -> Task<> {
    const auto connection = co_await Connected();
    co_await connection.client->JoinGroup(connection.session, guild);
  };
  return Attempt(Done(join(guildId)), false);
}

Task<bool> NakamaGuildApi::GuildAcceptJoinUserAsync(std::string guildId, std::string targetUid) {
  return TryChange(std::move(guildId), Deed::Add, std::move(targetUid));
}
Task<bool> NakamaGuildApi::GuildRejectJoinUserAsync(std::string guildId, std::string targetUid) {
  return TryChange(std::move(guildId), Deed::Kick, std::move(targetUid));
}
Task<bool> NakamaGuildApi::GuildSetUserCoLeaderAsync(std::string guildId, std::string targetUid) {
  return TryChange(std::move(guildId), Deed::Promote, std::move(targetUid));
}
Task<bool> NakamaGuildApi::GuildSetUserNormalAsync(std::string guildId, std::string targetUid) {
  return TryChange(std::move(guildId), Deed::Demote, std::move(targetUid));
}
Task<bool> NakamaGuildApi::GuildBanUserAsync(std::string guildId, std::string targetUid) {
  return TryChange(std::move(guildId), Deed::Ban, std::move(targetUid));
}

NakamaGuildApi::Perhaps<GuildNotificationsResponse> NakamaGuildApi::GetGuildNotifications() {
  constexpr auto get = []() -> Perhaps<GuildNotificationsResponse> {
    co_return co_await AskFor<GuildNotificationsResponse>("group_notifications", "{}", success,
                                                          "group_notifications returned error: ");
  };
  if (!co_await SignedIn()) co_return std::nullopt;
  co_return co_await Attempt(get(), std::optional<GuildNotificationsResponse>());
}

}  // namespace Vestra
