/*
 * Puts questions to the backend over one WebSocket and matches each answer to its question by
 * number. Connect makes the socket and asks the first question; JoinGroup and Write need that
 * socket and go through Ask, which leaves a Reply in waiting_ until Take meets its number in an
 * incoming text. Texts with a message or a notification go out as events instead. Close and End
 * release whoever still waits.
 */
#include "platform/net/backend_socket.h"

#include "platform/data/json.h"
#include "platform/data/json_object.h"
#include "platform/net/web_socket.h"

namespace platform {

DESCRIBE(BackendMessage) { FIELDS(id, channel, code, content, senderId, username, createTime, secondUserId); }
DESCRIBE(BackendMessages) { FIELDS(messages, cursor); }

BackendSocket::~BackendSocket() { Close(); }

Task<> BackendSocket::Connect(BackendSession session) {
  if (socket_) Raise("The chat is connected already");
  isConnecting_ = true;
  socket_ = New<WebSocket>(address_);
  // The listeners must be in place before the first question, since its answer comes through Take.
  socket_->Received.Add(this, &BackendSocket::Take);
  socket_->Ended.Add(this, &BackendSocket::End);
  try {
    co_await Ask("connect", JsonObject{{"token", session.authToken}}.ToJson());
  } catch (const Error&) {
    Close();
    throw;
  }
  isConnecting_ = false;
  isConnected_ = true;
  Connected();
}

Task<std::string> BackendSocket::JoinGroup(std::string group) {
  const std::string answer = co_await Ask("join", JsonObject{{"group", group}}.ToJson());
  co_return JsonObject::Parse(answer).GetNonEmptyString("channel");
}

Task<> BackendSocket::Write(std::string channel, std::string content) {
  co_await Ask("write", JsonObject{{"channel", channel}, {"content", content}}.ToJson());
}

void BackendSocket::Close() {
  isConnecting_ = isConnected_ = false;
  // With socket_ already empty, End returns at once if this closing makes the socket report its
  // end.
  if (const auto socket = std::exchange(socket_, nullptr)) socket->Close();
  // No answer is empty, as each is a JSON object, so Ask reads an empty text as the closing and
  // raises.
  for (auto& [number, reply] : std::exchange(waiting_, {})) reply.Set("");
}

// Every question has a number, under which its answer comes.
Task<std::string> BackendSocket::Ask(std::string question, std::string members) {
  if (!socket_) Raise("The chat is not connected");
  const int number = ++lastQuestion_;
  const JsonObject asked = JsonObject::Parse(members);
  asked.Add("number", number);
  asked.Add("ask", question);
  socket_->Send(asked.ToJson());
  const Reply reply = waiting_[number];
  const std::string text = co_await reply;
  if (text.empty()) Raise("The chat was closed before it answered");
  const JsonObject answer = JsonObject::Parse(text);
  if (const auto code = answer.GetInt("code")) throw BackendError(*code, answer.GetText("error"));
  co_return text;
}

void BackendSocket::Take(const std::string& text) {
  JsonObject news;
  try {
    news = JsonObject::Parse(text);
    if (const auto message = news.GetObject("message")) {
      return MessageReceived(FromJson<BackendMessage>(message->ToJson()));
    }
    if (const auto notification = news.GetObject("notification")) {
      return NotificationReceived(FromJson<BackendNotification>(notification->ToJson()));
    }
  } catch (const Error& error) {
    return ErrorReceived(error.what());
  }
  // Numbers begin at 1, so a text without one looks for 0 and finds nobody.
  if (auto reply = waiting_.extract(news.GetInt("number", 0))) reply.mapped().Set(text);
}

void BackendSocket::End(const std::string& error) {
  if (!socket_) return;
  // Close resets the flag, so it is read before. A connection that breaks while still connecting
  // raises no Closed.
  const bool wasConnected = isConnected_;
  Close();
  if (!error.empty()) ErrorReceived(error);
  if (wasConnected) Closed();
}

}  // namespace platform
