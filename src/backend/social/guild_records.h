#pragma once

#include <vector>

#include "social/guilds/guild_types.h"

// Guilds as the backend tells them.
namespace Vestra {

struct GuildMetadata {
  static void Describe(platform::Description<GuildMetadata>);
  int logo = 0;
  int min_level = 0;  // to join
  int guild_score = 0;
};

struct GuildData {
  static void Describe(platform::Description<GuildData>);
  std::string guild_id;
  std::string name;
  GuildType type = GuildType::Type_Public;
  int user_count = 0;
  std::string desc;
  GuildJoinStatus join_status = GuildJoinStatus::NONE;
  GuildMetadata meta;
};

struct GuildInfoMemberListData {
  static void Describe(platform::Description<GuildInfoMemberListData>);
  std::string nickname;
  int level = 0;
  int assist_count = 0;
  int helped_count = 0;
  std::string request_message_key;
  std::string uid;
  GuildMemberType type = GuildMemberType::Member;
  int user_pic = 0;
};

// Somebody asks to join.
struct GuildNotificationData {
  static void Describe(platform::Description<GuildNotificationData>);
  std::string Id;
  int Code = 0;
  std::string Sender_Id;
  std::string Sender_Name;
  std::string Send_Time;
  std::string Content;
  int Sender_Profile_Image = 0;

  std::int64_t Key() const;  // Unix milliseconds of the time; what is no time raises
};

// The outcome of a guild function, beside the status of its answer.
ENUM(EnumErrorCode, NONE, UNKNOWN, SUCCESS = 200, NOT_EXIST_USER = 9001, NOT_EXIST_GUILD = 9002,
     NOT_GUILD_USER = 9003, UNAUTHORIZED_GUILD_ACTION = 9004, MAX_GUILD_USER_COUNT = 9005,
     MAX_FREE_LIFE_COUNT = 9006, REQUEST_LIFE_COOL_TIME = 9007, NOT_EXIST_MESSAGE = 9008,
     MAX_RECEIVE_COUNT = 9009, ALREADY_SEND_HELP = 9010, NOT_EXIST_MESSAGE_TYPE = 9011,
     ALREADY_REQUEST_MESSAGE = 9012, BAN_GUILD_USER = 9013, ALREADY_JOINED_GUILD_USER = 9014,
     GUILD_NAME_IN_USE = 9015);

struct AbstractResponse {
  static void Describe(platform::Description<AbstractResponse>);
  EnumErrorCode error_code = EnumErrorCode::SUCCESS;
  std::string msg;
};
struct CreateGuildResponse : AbstractResponse {
  static void Describe(platform::Description<CreateGuildResponse>);
  std::string guild_id;
};
struct ModifyGuildResponse : AbstractResponse {
  static void Describe(platform::Description<ModifyGuildResponse>);
  GuildData data;
};
struct ListGuildResponse : AbstractResponse {
  std::vector<GuildData> data;
};
struct GuildInfoResponse : AbstractResponse {
  static void Describe(platform::Description<GuildInfoResponse>);
  GuildData data;
  std::vector<GuildInfoMemberListData> member_list;
};
struct GuildNotificationsResponse : AbstractResponse {
  static void Describe(platform::Description<GuildNotificationsResponse>);
  std::vector<GuildNotificationData> Data;
};

struct CreateGuildRequest {
  static void Describe(platform::Description<CreateGuildRequest>);
  std::string name;
  std::string desc;
  bool open = true;
  GuildMetadata meta;
};
struct GuildInfoRequest {
  static void Describe(platform::Description<GuildInfoRequest>);
  std::string guild_id;
};

}  // namespace Vestra
