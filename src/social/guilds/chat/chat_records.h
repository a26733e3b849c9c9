#pragma once

#include "backend/social/chat_extensions.h"
#include "backend/social/guild_records.h"
#include "social/guilds/help_records.h"

namespace Vestra {

// --- What messages carry, as JSON of its own

struct HelpVerifyor {  // asks for energy, or answers such a request
  static void Describe(platform::Description<HelpVerifyor>);
  std::string sender_uid, target_uid, requestMessageKey;
};
struct PackageGetVerifyor {  // takes a share of it
  static void Describe(platform::Description<PackageGetVerifyor>);
  std::string key, target_uid, requestMessageKey;
};
struct SendExtraArgs {  // a help or a share, as the backend passes it on
  static void Describe(platform::Description<SendExtraArgs>);
  std::string requestMessageKey;
  int receiveCount = 0;
};

// --- What is kept of them

ENUM(ChatType, Notice = 1, Energy, JoinRequest, Left, Right, EnergyRequest, Package, LeftLeader,
     LeftSubLeader, BingoNotice);

struct IGuildChatData : platform::Counted {
  std::string Key;                // the id of its message
  platform::DateTime CreateTime;  // only of what was written
  platform::DateTime SentAt;      // its place among the others, in UTC
  std::string Sender, SenderUID;
  ChatType Type;
  std::string RequestMessageKey;

 protected:
  explicit IGuildChatData(ChatType type) : Type(type) {}
  IGuildChatData(const platform::BackendMessage& message, ChatType type);
};

inline const std::string& IdOf(const platform::Ptr<IGuildChatData>& record) { return record->Key; }

// A line, or an emoticon.
struct GuildChatData final : IGuildChatData {
  GuildChatData(const platform::BackendMessage& message, const ChatMessageData& envelope);
  std::string GetChatTime() const;  // "5 min ago"

  std::string Chat;
};

struct GuildChatEnergyData final : IGuildChatData {
  static constexpr int MAX_HELP = 5;
  GuildChatEnergyData(const platform::BackendMessage& message, const ChatMessageData& envelope);

  platform::DateTime AskedAt;
  int HelpCnt = 0;
  bool AbleHelp = false;
};

// Its key is that of the notification.
struct GuildChatJoinRequestData final : IGuildChatData {
  explicit GuildChatJoinRequestData(const GuildNotificationData& notification);

  int ProfileImage;
};

// Somebody has come or gone.
struct GuildChatNoticeData final : IGuildChatData {
  explicit GuildChatNoticeData(const platform::BackendMessage& message)
      : IGuildChatData(message, ChatType::Notice), NoticeType(static_cast<ChatMessageType>(message.code)) {}

  ChatMessageType NoticeType;
};

struct GuildChatPackageData final : IGuildChatData {
  GuildChatPackageData(const platform::BackendMessage& message, const ChatMessageData& envelope,
                       bool recieve);

  std::string DataKey;  // in the shop
  bool Recieve;         // there is nothing in it for the player any more
  bool Reward = false;  // he has just got his share, and has not seen it yet
};

// The guild has cleared a line of the bingo.
struct GuildChatBingoNoticeData final : IGuildChatData {
  explicit GuildChatBingoNoticeData(const platform::BackendMessage& message);

  int Bid = 0;
  std::string RewardItemType;
  int RewardItemCount = 0;
  int RewardType = 0;  // 1: for the whole card
};

}  // namespace Vestra
