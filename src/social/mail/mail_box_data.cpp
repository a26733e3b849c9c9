#include "social/mail/mail_box_data.h"

#include "platform/loop/time.h"

namespace Vestra {

using namespace platform;

namespace {

// The mail service has numbers for currencies.
std::string KeyOf(const std::string& reward) {
  if (reward == "1000") return "Coins";
  if (reward == "1001") return "Diamonds";
  return reward == "1002" ? "Energy" : reward;
}

}  // namespace

MailBoxData::MailBoxData(const Vestra::Message& message)
    : UniqueID(message.umid),
      UniqueServerID(message.mid),
      SenderID(message.sender),
      Title(message.subject),
      Message(message.message),
      IsReceived(message.isRead == 1),
      MailType(static_cast<Vestra::MailType>(message.message_type)) {
  if (message.expire_date != 0) {
    ExpiredDateTicks = (DateTime::Now() + TimeSpan::Seconds(message.expire_date)).Ticks();
  }
  SetRewardInfos(message.rewardInfo);
}

MailBoxData::MailBoxData(const FakeMessage& message)
    : MailBoxData(static_cast<const Vestra::Message&>(message)) {
  DummyType = Vestra::DummyType::Dummy;
}

void MailBoxData::SetRewardInfos(const std::vector<MessageReward>& rewards) {
  for (const MessageReward& reward : rewards) {
    if (reward.id.empty()) continue;
    ItemKeyList.push_back(KeyOf(reward.id));
    ItemCountList.push_back(reward.cnt);
  }
}

}  // namespace Vestra
