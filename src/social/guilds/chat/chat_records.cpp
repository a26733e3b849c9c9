#include "social/guilds/chat/chat_records.h"

#include "platform/data/json.h"
#include "platform/data/json_object.h"
#include "platform/draw/text/tags.h"
#include "scene/localized_text.h"
#include "scene/strings.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/guild_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(HelpVerifyor) { FIELDS(sender_uid, target_uid, requestMessageKey); }
DESCRIBE(PackageGetVerifyor) { FIELDS(key, target_uid, requestMessageKey); }
DESCRIBE(SendExtraArgs) { FIELDS(requestMessageKey, receiveCount); }

static ChatType TypeOfLineBy(const std::string& uid) {
  if (uid == PlayerUid()) return ChatType::Right;
  switch (GuildController::Instance->FindMemberType(uid)) {
    case GuildMemberType::Leader:
      return ChatType::LeftLeader;
    case GuildMemberType::SubLeader:
      return ChatType::LeftSubLeader;
    default:
      return ChatType::Left;
  }
}

IGuildChatData::IGuildChatData(const BackendMessage& message, ChatType type)
    : Key(message.id), Sender(message.username), SenderUID(message.senderId), Type(type) {
  if (DateTime sent; sent.Unspell(message.createTime)) SentAt = sent.ToUtc();
}

// Others may run a program that doesn't cut its lines.
GuildChatData::GuildChatData(const BackendMessage& message, const ChatMessageData& envelope)
    : IGuildChatData(message, TypeOfLineBy(message.senderId)),
      Chat(AsTyped(AppUtils::ByteSubstring(envelope.MessageContent, 0, ChatController::mostBytes))) {
  CreateTime = ChatExtensions::GetCreateTime(message).ToUtc();
}

std::string GuildChatData::GetChatTime() const {
  const TimeSpan age = DateTime::UtcNow() - CreateTime;
  const int days = age.DaysPart(), hours = age.HoursPart(), minutes = age.MinutesPart();
  if (days >= 1) return AppUtils::I2Format("UIGuildChat_TIme_Day_Hour", days, hours);
  if (hours >= 1) return AppUtils::I2Format("UIGuildChat_TIme_Hour_Min", hours, minutes);
  if (minutes >= 1) return AppUtils::I2Format("UIGuildChat_TIme_Min", minutes);
  return AppUtils::I2Format("UIGuildChat_TIme_Sec");
}

GuildChatEnergyData::GuildChatEnergyData(const BackendMessage& message, const ChatMessageData& envelope)
    : IGuildChatData(message, message.senderId == PlayerUid() ? ChatType::Energy : ChatType::EnergyRequest),
      AskedAt(ChatExtensions::GetCreateTime(message).ToLocal()) {
  RequestMessageKey = FromJson<HelpVerifyor>(envelope.MessageContent).requestMessageKey;
  HelpCnt = GuildController::Instance->FindMemberHelpedCount(SenderUID, RequestMessageKey);
}

GuildChatJoinRequestData::GuildChatJoinRequestData(const GuildNotificationData& notification)
    : IGuildChatData(ChatType::JoinRequest), ProfileImage(notification.Sender_Profile_Image) {
  Key = notification.Id;
  Sender = notification.Sender_Name;
  SenderUID = notification.Sender_Id;
  if (DateTime sent; sent.Unspell(notification.Send_Time)) SentAt = sent.ToUtc();
}

GuildChatPackageData::GuildChatPackageData(const BackendMessage& message, const ChatMessageData& envelope,
                                           bool recieve)
    : IGuildChatData(message, ChatType::Package), Recieve(recieve) {
  const auto purchase = FromJson<PackageReqVerifyor>(envelope.MessageContent);
  DataKey = purchase.packageKey.empty() ? "Guild_Offer_1" : purchase.packageKey;
  RequestMessageKey = purchase.requestMessageKey;
}

GuildChatBingoNoticeData::GuildChatBingoNoticeData(const BackendMessage& message)
    : IGuildChatData(message, ChatType::BingoNotice) {
  const JsonObject content = JsonObject::Parse(message.content);
  Sender.clear();
  Bid = content.GetInt("bid", 0);
  RewardItemType = content.GetText("reward_id");
  RewardItemCount = content.GetInt("reward_cnt", 0);
  RewardType = content.GetInt("reward_color", 0);
}

}  // namespace Vestra
