#pragma once

#include "city/config/resource.h"
#include "core/results/callback.h"
#include "core/time/timer_manager.h"
#include "platform/data/json_object.h"
#include "platform/stream/stream.h"

// What the player finds in the mail of his friends' window.
namespace Ostrel {

namespace NetworkRequests {
struct CommunityGift;
enum class CommunityGiftType;
}  // namespace NetworkRequests

ENUM(GiftMessageState, CanReceive, WaitingForResponse, Received, Expired);
ENUM(MailMessageType, CommunityGift, WakeUpGift, Gift, Request);  // in the order of the list

class IMailMessage : public platform::Counted {
 public:
  const MailMessageType MessageType;
  const int Id;                       // among those of its source
  const std::optional<int> PlayerId;  // who has sent it; none: the game
  const platform::DateTime ReceiveDate;

  virtual std::string Text() const = 0;
  virtual Ostrel::Resources Resources() const = 0;  // that it brings, or asks for

 protected:
  IMailMessage(MailMessageType type, int id, std::optional<int> playerId, platform::DateTime receiveDate)
      : MessageType(type), Id(id), PlayerId(playerId), ReceiveDate(receiveDate) {}
};

// Whether it is still the player's is for the server to say.
class IGiftMessage : public IMailMessage {
 public:
  platform::Property<GiftMessageState> State{GiftMessageState::CanReceive};
  bool IsOver() const { return State.Get() >= GiftMessageState::Received; }
  void Receive();  // only while it can be

 protected:
  using IMailMessage::IMailMessage;
  void ExpireAfter(platform::TimeSpan lifetime);
  virtual void Ask(Vestra::Callback<bool> answer) = 0;
  virtual void Grant();

 private:
  platform::Ptr<Vestra::TimerManager::ITimer> timer;
};

// A request between two friends, for an item or to a club's party.
struct Notification {
  // The two forms of the server: as it keeps it, with the friend under that name; and as it pushes it.
  static Notification Stored(int id, const platform::JsonObject& data, std::string_view friendKey);
  static Notification Pushed(const platform::JsonObject& data);

  Ostrel::Resources Item() const;
  static std::string PartyKey(int eventId);  // in the keys of its texts

  int RequestId, PlayerId;
  bool IsItem;
  int ItemId;  // or that of the party
  platform::DateTime ReceiveDate;
};

class RequestNotification final : public IMailMessage {
 public:
  explicit RequestNotification(const Notification& about)
      : IMailMessage(MailMessageType::Request, about.RequestId, about.PlayerId, about.ReceiveDate),
        About(about) {}

  const Notification About;
  bool Accepted = false;
  platform::Event<> OnAccepted;
  void Accept();

  std::string Text() const override;
  Ostrel::Resources Resources() const override { return About.Item(); }
};
using IRequestMessage = RequestNotification;

// A friend's answer.
class GiftNotification final : public IGiftMessage {
 public:
  static constexpr platform::TimeSpan Lifetime = platform::TimeSpan::Days(4);
  static bool HasExpired(const Notification& about) {
    return about.ReceiveDate + Lifetime <= platform::DateTime::Now();
  }

  explicit GiftNotification(const Notification& about);
  const Notification About;

  std::string Text() const override;
  Ostrel::Resources Resources() const override { return About.Item(); }

 private:
  void Ask(Vestra::Callback<bool> answer) override;
  void Grant() override;
};

class WakeUpGiftMessage final : public IGiftMessage {
 public:
  static constexpr int ACTION_ID_REWARD_FOR_WAING_UP = 356;
  static constexpr int OwnId = 0;  // those for waking a friend have his
  static Ostrel::Resources Reward();

  WakeUpGiftMessage(int playerId, std::int64_t serverTime, bool wakeUpByMe);
  const bool WakeUpByMe;

  std::string Text() const override;
  Ostrel::Resources Resources() const override { return Reward(); }

 private:
  void Ask(Vestra::Callback<bool> answer) override;
};

class CommunityGiftMessage final : public IGiftMessage {
 public:
  explicit CommunityGiftMessage(const NetworkRequests::CommunityGift& gift);

  std::string Text() const override;
  Ostrel::Resources Resources() const override { return awards_; }

 private:
  void Ask(Vestra::Callback<bool> answer) override;

  const NetworkRequests::CommunityGiftType type_;
  const Ostrel::Resources awards_;
};

}  // namespace Ostrel
