/*
 * Turns the texts inside chat messages and notifications into times, keys and message data. Both
 * kinds of time go through TimeOf, which raises on text it can't read, so callers must expect
 * exceptions.
 */
#include "backend/social/chat_extensions.h"

#include "core/time/time_util.h"
#include "platform/data/json.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ChatMessageData) { FIELDS(MessageType, MessageContent, ProfileImage); }

namespace {

DateTime TimeOf(std::string_view text) {
  DateTime time;
  if (!time.Unspell(text)) Raise("\"{}\" is no time", text);
  return time;
}

}  // namespace

const std::string& ChatExtensions::GetKey(const BackendMessage& message) { return message.id; }
DateTime ChatExtensions::GetCreateTime(const BackendMessage& message) { return TimeOf(message.createTime); }

ChatMessageData ChatExtensions::GetChatMessageData(const BackendMessage& message) {
  // Read as an optional so that the JSON text null arrives as no value and raises here.
  const auto data = FromJson<std::optional<ChatMessageData>>(message.content);
  if (!data) Raise("The message has no content");
  return *data;
}

// Taken from the time, unlike a message's key, which is its id.
std::int64_t ChatExtensions::GetKey(const BackendNotification& notification) {
  return MillisecondsOf(notification.createTime);
}
std::int64_t ChatExtensions::MillisecondsOf(std::string_view time) {
  return DateTimeAssistant::ToUnixTimeMilliseconds(TimeOf(time));
}

}  // namespace Vestra
