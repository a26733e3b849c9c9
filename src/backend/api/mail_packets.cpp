/*
 * Turns the mails of the service into mails as the game has them, and ties the members of the mail
 * packets to their JSON keys. Once a GetMailsResponse has been read through its description,
 * ParseMessageList makes one Message of each entry, in the same order. The texts are chosen by
 * language, the rewards by whether the mail has a payload.
 */
#include "backend/api/mail_packets.h"

#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CRMRedeemPayloadData) { FIELDS(id, amount); }
DESCRIBE(RedeemGiftData) {
  FIELD(ID).Named("id");
  FIELD(Amount).Named("amount");
  FIELD(Duration).Named("duration");
  FIELD(Switch).Named("switch");
  FIELD(TopSwitch).Named("top_switch");
  FIELD(Product).Named("product");
  FIELD(RedeemNotifyType).Named("redeemNotifType");
  FIELD(payloads).Named("payload");
  FIELD(titles).Named("ingame_title");
  FIELD(descriptions).Named("ingame_description");
}
DESCRIBE(MessageReward) { FIELDS(id, cnt); }
DESCRIBE(Message) {
  FIELDS(umid, sender, expire_date, message_type, isRead, mid, subject, message, rewardInfo);
}
DESCRIBE(GetMailsRequest) { DescribeSender(described); }
DESCRIBE(GetMailsResponse) {
  BASE(Recv);
  FIELDS(mails);
}
DESCRIBE(TryGetMailRequest) {
  FIELDS(umid);
  DescribeSender(described);
}
DESCRIBE(TryGetMailResponse) {
  BASE(Recv);
  FIELDS(data);
}
DESCRIBE(TryGetMailResponse::Data) { FIELDS(rewardInfo); }

namespace {

constexpr int detailedItem = 1;  // a MailType

// The current language is tried before English. With texts for "de" and "en", a French player gets
// the English one; with "de" alone he gets an empty text. An entry that is there but empty also
// ends the search.
std::string InThisLanguage(const RedeemGiftData::Translations& texts) {
  for (const std::string_view language : {Terms::LanguageCode(), std::string_view("en")}) {
    if (const auto found = texts.find(language); found != texts.end()) return found->second;
  }
  return {};
}

}  // namespace

void FakeMessage::SetUpdateData() {
  umid = -4;
  mid = 1;
  sender = 1;
  message_type = detailedItem;
  subject = AppUtils::I2Format("MailBox_Firstmail_title");
  message = AppUtils::I2Format("MailBox_Firstmail_desc");
}

std::vector<Message> GetMailsResponse::ParseMessageList() const {
  std::vector<Message> messages;
  for (const RedeemGiftData& mail : mails) {
    // isRead isn't named here, so it keeps its 0 and the mail counts as unread.
    messages.push_back({.umid = mail.ID,
                        .sender = 1,
                        .expire_date = mail.Duration,
                        .message_type = detailedItem,
                        .mid = mail.ID,
                        .subject = InThisLanguage(mail.titles),
                        .message = InThisLanguage(mail.descriptions),
                        .rewardInfo = ParseMessageRewards(mail)});
  }
  return messages;
}

std::vector<MessageReward> GetMailsResponse::ParseMessageRewards(const RedeemGiftData& mail) {
  // Without a payload, Product "gem" and Amount 5 give one reward of 5. With a payload, both
  // members are ignored.
  if (mail.payloads.empty()) return {{mail.Product, mail.Amount}};
  std::vector<MessageReward> rewards;
  for (const CRMRedeemPayloadData& payload : mail.payloads) rewards.push_back({payload.id, payload.amount});
  return rewards;
}

}  // namespace Vestra
