#pragma once

#include <map>
#include <vector>

#include "backend/api/request.h"

namespace Vestra {

ENUM(RedeemNotifyType, AUTO, MANUAL);

struct CRMRedeemPayloadData {
  static void Describe(platform::Description<CRMRedeemPayloadData>);
  std::string id;
  int amount = 0;

  void SetAmount(int val) { amount = val; }
  std::string ToString() const { return platform::Format("id: {}, amount: {}", id, amount); }
};

// A mail as the mail service has it.
struct RedeemGiftData {
  static void Describe(platform::Description<RedeemGiftData>);
  using Translations = std::map<std::string, std::string, std::less<>>;  // by the code of the language

  int ID = 0;
  int Amount = 0;
  int Duration = 0;  // seconds until it expires; 0: never
  bool Switch = false;
  bool TopSwitch = false;
  std::string Product;  // the reward, when there is no payload
  Vestra::RedeemNotifyType RedeemNotifyType = Vestra::RedeemNotifyType::AUTO;
  std::vector<CRMRedeemPayloadData> payloads;
  Translations titles;
  Translations descriptions;
};

struct MessageReward {
  static void Describe(platform::Description<MessageReward>);
  std::string id;
  int cnt = 0;
};

// A mail as the game has it.
struct Message {
  static void Describe(platform::Description<Message>);
  int umid = 0;
  int sender = 0;
  int expire_date = 0;   // seconds from now
  int message_type = 0;  // a MailType
  int isRead = 0;        // 1: yes
  int mid = 0;
  std::string subject;
  std::string message;
  std::vector<MessageReward> rewardInfo;
};

// A mail that the game writes itself.
struct FakeMessage : Message {
  void SetUpdateData();  // the one that greets new players
};

class GetMailsRequest final : public Request<GetMailsRequest> {
 public:
  static void Describe(platform::Description<GetMailsRequest>);
  GetMailsRequest() : Request(Command("redeem/mail")) {}
};
struct GetMailsResponse : Recv {
  static void Describe(platform::Description<GetMailsResponse>);
  std::vector<RedeemGiftData> mails;

  std::vector<Message> ParseMessageList() const;
  static std::vector<MessageReward> ParseMessageRewards(const RedeemGiftData& mail);
};

class TryGetMailRequest final : public Request<TryGetMailRequest> {
 public:
  static void Describe(platform::Description<TryGetMailRequest>);
  explicit TryGetMailRequest(int _umid) : Request(Command("message/reward")), umid(_umid) {}

  int umid;
};
struct TryGetMailResponse : Recv {
  static void Describe(platform::Description<TryGetMailResponse>);
  struct Data {
    static void Describe(platform::Description<Data>);
    std::vector<MessageReward> rewardInfo;
  };
  std::optional<Data> data;
};

}  // namespace Vestra
