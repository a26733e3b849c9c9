#pragma once

#include "platform/loop/time.h"
#include "platform/net/backend_socket.h"
#include "social/guilds/guild_types.h"

namespace Vestra {

// The content of every message in a guild's talk.
struct ChatMessageData {
  static void Describe(platform::Description<ChatMessageData>);
  ChatMessageType MessageType = ChatMessageType::CHAT_MESSAGE;
  std::string MessageContent;  // what was written; JSON of its own for all other kinds
  int ProfileImage = 0;        // of the sender
};

// What messages and notifications of the backend say. Texts that say something else raise.
namespace ChatExtensions {

const std::string& GetKey(const platform::BackendMessage& message);
platform::DateTime GetCreateTime(const platform::BackendMessage& message);
ChatMessageData GetChatMessageData(const platform::BackendMessage& message);
std::int64_t GetKey(const platform::BackendNotification& notification);  // Unix milliseconds of its time
std::int64_t MillisecondsOf(std::string_view time);

}  // namespace ChatExtensions

}  // namespace Vestra
