#pragma once

#include <set>

#include "city/social/mail/mail_messages.h"
#include "core/results/request_result.h"

// Where the mail comes from, and where it is gathered.
namespace Ostrel {

class Friend;

// The messages of one source, each id once.
template <class T>
class MessageProvider {
 public:
  using List = std::vector<platform::Ptr<T>>;
  const List& Messages() const { return messages_; }
  platform::Event<T&> OnNewMessage, OnMessageRemoved;

  bool Contains(int id) const {
    for (const auto& message : messages_)
      if (message->Id == id) return true;
    return false;
  }
  void Add(T& message) {
    messages_.push_back(message);
    OnNewMessage(message);
  }
  template <class Test>
  void RemoveIf(Test test) {
    for (const auto& message : List(messages_))
      if (test(*message) && std::erase(messages_, message) > 0) OnMessageRemoved(*message);
  }

 private:
  List messages_;
};

template <class T>
class MessageManager : public platform::Counted {
 public:
  // It lives as long as the profile does.
  void RegisterProvider(MessageProvider<T>& provider) {
    providers.push_back(&provider);
    for (const auto& message : provider.Messages()) Watch(*message);
    provider.OnNewMessage.Add(this, [this](T& message) {
      Watch(message);
      OnNewMessage(message);
    });
    provider.OnMessageRemoved.Add(this, [this](T& message) { OnMessageRemoved(message); });
  }
  std::vector<platform::Ptr<T>> Messages() const {
    std::vector<platform::Ptr<T>> all;
    for (const auto* provider : providers)
      all.insert(all.end(), provider->Messages().begin(), provider->Messages().end());
    return all;
  }
  int MessagesCount() const { return static_cast<int>(Messages().size()); }
  platform::Event<T&> OnNewMessage, OnMessageRemoved;

 private:
  virtual void Watch(T& message) = 0;

  std::vector<const MessageProvider<T>*> providers;
};

class RequestMessagesManager final : public MessageManager<IRequestMessage> {
 public:
  platform::Event<IRequestMessage&> OnRequestAccepted;

 private:
  void Watch(IRequestMessage& message) override;
};

class GiftMessagesManager final : public MessageManager<IGiftMessage> {
 public:
  platform::Event<IGiftMessage&> OnGiftStateChanged;

 private:
  void Watch(IGiftMessage& message) override;
};

int WaitingMailCount();  // of both: what the player can still act on
void OnMailChanged(platform::Counted& owner, Vestra::Callback<> handler);

// A gift leaves when it has been taken, or has run out.
class GiftSource : public platform::Counted {
 public:
  MessageProvider<IGiftMessage> Gifts;

 protected:
  void AddGift(IGiftMessage& gift);  // unless it is there, or over
  void OnFriendLeft(Vestra::Callback<int> handler);
};

class CommunityGiftManager final : public GiftSource {
 public:
  platform::Ptr<Vestra::RequestResult<>> Init();
  void UseCode(std::string_view code);  // of a link
};

// Whom the player has called back, and the gifts for coming back.
class WakeUpData final : public GiftSource {
 public:
  void Init(const platform::JsonObject& profile);
  void WakeUp(int playerId);
  bool IsWakeUpRequested(int playerId) const { return playersRequestedWakeUp.contains(playerId); }

 private:
  void AddOwnGift(const platform::JsonObject& wakeUp);
  void OnReturned(int playerId, std::int64_t time);

  std::set<int> playersRequestedWakeUp;
};

// What friends ask of the player, and their answers to what he has asked.
class RequestsManager final : public GiftSource {
 public:
  void Init(const platform::JsonObject& profile);
  void SendRequests(const std::vector<platform::Ptr<Friend>>& friends, int itemId, bool isItem);
  const std::set<int>& AskedToday();  // each friend may be asked once a day

  MessageProvider<IRequestMessage> Requests;

 private:
  void Take(const platform::JsonObject& lists);
  bool IsWelcome(const Notification& about) const;
  void AddRequest(const Notification& about);
  void AddAnswer(const Notification& about);
  void OnLootEvent(int eventId);

  std::set<int> removed;  // they never come again
  std::set<int> AskedFriends;
  platform::DateTime askedOn_;
};

}  // namespace Ostrel
