#pragma once

#include <map>
#include <set>

#include "platform/container/need.h"
#include "platform/data/json.h"
#include "platform/stream/property.h"
#include "social/guilds/chat/chat_records.h"

namespace Vestra {

class GuildController;
class UserData;

// The connection to the talk of the player's guild. What arrives there becomes a record of the guild
// controller, and pays for help and for packs that others have bought.
class ChatController final : public platform::Counted {
 public:
  static inline platform::Ref<ChatController> Instance;
  static constexpr int mostBytes = 100;  // of a line

  ChatController() { Instance = *this; }

  platform::Property<bool> JoinGuildChat;

  bool IsConnected() const { return _chat && _chat->IsConnected(); }
  platform::Task<> ReConnect(bool forced);
  void Disconnect();  // and forgets what was said
  void Logout() { Disconnect(); }
  platform::Task<> TellOfPacks();
  platform::Task<> LeaveGuild();  // the guild and with it its talk; the guild screen shows others then
  platform::Task<> RequestHistory(int limit);  // the page before what is known

  // False: there is no connection. A message that the backend refuses raises.
  platform::Task<bool> Send(std::string message);
  template <class Payload>
  platform::Task<bool> SendCustomMessage(ChatMessageType kind, const Payload& payload) {
    return Write(kind, platform::ToJson(payload));
  }

  bool AddMessage(
      const platform::BackendMessage& message);  // false: the player's own line, which he wants to see
  bool AddRequestJoinMessage(const GuildNotificationData& notification);  // false: that is not his business

 private:
  bool IsUnderWay() const { return _chat && (_chat->IsConnecting() || _chat->IsConnected()); }
  platform::Task<bool> Connect();
  platform::Task<bool> JoinChannel(std::string guildID);
  platform::Task<bool> Write(ChatMessageType kind, std::string content);
  platform::Task<> CheckNotifications();
  platform::Task<> LoadMembers();
  platform::Task<> LoadMembersAndApplicants();
  void ForgetTalk();
  void OnClose();
  void TryAgain();

  // --- Reading, in chat_reading.cpp
  void OnMessage(const platform::BackendMessage& message);
  bool ParseChatMessage(const platform::BackendMessage& message);
  void AddNotice(const platform::BackendMessage& message);
  void HearOfMembers(const platform::BackendMessage& notice);
  bool KnowsMember(const std::string& uid, int notice) const;
  void DropRequestBefore(const platform::BackendMessage& farewell);
  void TakeOwnBan();
  void AddEnergyRequest(const platform::BackendMessage& message, const ChatMessageData& envelope);
  void TakeShare(const platform::BackendMessage& message, const SendExtraArgs& share);
  void ReadEarlyOnes();
  platform::Ref<GuildChatEnergyData> FindRequest(const SendExtraArgs& help) const;
  void PayForHelp(const SendExtraArgs& help);
  void CountHelp(const platform::BackendMessage& message, const SendExtraArgs& help);

  platform::Need<UserData> _userData;
  platform::Need<GuildController> guilds_;
  platform::Ptr<platform::BackendSocket> _chat;
  platform::Ptr<platform::Counted> listening_;  // owns the ties to the socket
  platform::Ptr<platform::Tie> nextTry_, nextLook_;
  std::string _channel;
  std::set<std::string> heard_;                  // also those that left no record
  std::vector<platform::BackendMessage> early_;  // about requests and packs that older pages may tell of
  std::map<std::string, platform::Ptr<GuildChatEnergyData>> ownRequests_;  // by what helps name them by
  std::map<std::string, int> memberNews_;  // the code of the last notice about each
  bool _firstRequestHistory = true, isPaging_ = false;
  std::string _historyNextCursor;
};

}  // namespace Vestra
