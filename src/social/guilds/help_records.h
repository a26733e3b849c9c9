#pragma once

#include <string>

#include "platform/object/enum.h"

// What the guild's chat tells about helps and packages.
namespace Vestra {

// A request for energy that the player has answered.
struct SetHelpMembers {
  static void Describe(platform::Description<SetHelpMembers>);
  std::string key;  // of the request's message
  std::int64_t request_timestamp = 0;
};

// A member has answered the player's own request: energy that he has not taken yet.
struct GetHelpMembers {
  static void Describe(platform::Description<GetHelpMembers>);
  std::string message_id;              // of the request
  std::int64_t request_timestamp = 0;  // when it was made, in Unix milliseconds
  std::string sender_uid;
  std::string nickname;
  int user_pic = 0;
};

// The same as the guild's energy popup shows it.
struct GuildEnergyData {
  GuildEnergyData() = default;
  explicit GuildEnergyData(const GetHelpMembers& help)
      : MessageId(help.message_id),
        Name(help.nickname),
        Uid(help.sender_uid),
        TimeStamp(help.request_timestamp),
        UserPic(help.user_pic),
        Able(true) {}

  std::string MessageId;
  std::string Name;
  std::string Uid;
  std::int64_t TimeStamp = 0;
  int UserPic = 0;
  int Level = 0;  // only of somebody who has left the guild
  bool Able = false;
};
inline std::string IdOf(const GuildEnergyData& help) { return help.MessageId + "#" + help.Uid; }

// A package of which the player has taken his share.
struct GetRewardPacks {
  static void Describe(platform::Description<GetRewardPacks>);
  std::string key;  // of the purchase's message
};

// A package that the player has bought, as the guild is told of it.
struct PackageReqVerifyor {
  static void Describe(platform::Description<PackageReqVerifyor>);
  std::string packageKey, requestMessageKey;
};

}  // namespace Vestra
