#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/net/backend_client.h"

namespace platform {

class WebSocket;

// Something said in a channel, or told there by the backend itself.
struct BackendMessage {
  static void Describe(Description<BackendMessage>);
  std::string id, channel;
  int code = 0;  // 0: written by a user
  std::string content;
  std::string senderId, username;
  std::string createTime;
  std::string secondUserId;  // whom a message of the backend is about
};
struct BackendMessages {
  static void Describe(Description<BackendMessages>);
  std::vector<BackendMessage> messages;
  std::string cursor;  // of the next page; empty at the end
};

// The lasting connection to the backend on which the members of a group talk. BackendClient makes it.
class BackendSocket final : public Counted {
 public:
  explicit BackendSocket(std::string address) : address_(std::move(address)) {}
  ~BackendSocket() override;

  // These raise when they fail.
  Task<> Connect(BackendSession session);
  Task<std::string> JoinGroup(std::string group);          // gives the channel
  Task<> Write(std::string channel, std::string content);  // the writer hears it too
  void Close();

  bool IsConnecting() const { return isConnecting_; }
  bool IsConnected() const { return isConnected_; }

  Event<> Connected;
  Event<> Closed;  // by the other side, or by a failure
  Event<BackendMessage> MessageReceived;
  Event<BackendNotification> NotificationReceived;
  Event<std::string> ErrorReceived;

 private:
  using Reply = Completion<std::string>;  // a JSON object

  Task<std::string> Ask(std::string question, std::string members);
  void Take(const std::string& text);
  void End(const std::string& error);

  std::string address_;
  Ptr<WebSocket> socket_;
  std::map<int, Reply> waiting_;
  int lastQuestion_ = 0;
  bool isConnecting_ = false;
  bool isConnected_ = false;
};

}  // namespace platform
