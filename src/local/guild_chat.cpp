/*
 * Carries the talk of groups between web sockets and the messages that the backend stores. A text
 * from a socket goes to Take, which lets Answer act on it and sends the result back under the
 * question's number. A visitor has to connect with a token, then join a group, and can write there
 * only after that; Tell stores the message and passes it to those who have joined. Older messages
 * are read by another way, the paged "messages/list" operation, from the same stored lists.
 */
#include "local/guild_chat.h"

#include "local/backend.h"
#include "local/city.h"
#include "platform/device/service_memory.h"
#include "platform/net/backend_client.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::size_t mostKeptMessages = 500;

// The array shares its contents with the stored section: Tell keeps a message by adding it to what
// this returns.
JsonArray MessagesOf(const LocalBackend& backend, std::string_view group) {
  return ListOf(backend.Section("messages"), group);
}

// Who has only asked to join is none yet.
bool IsMember(const LocalBackend& backend, std::string_view group, std::string_view userId) {
  // It is also the default, so a user missing from the list counts the same as one who is still
  // waiting.
  constexpr int asksToJoin = 3;
  const auto found = backend.Groups().GetObject(group);
  return found && SectionOf(*found, "members").GetInt(userId, asksToJoin) != asksToJoin;
}

// Pages through what was said. The cursor is the id of the last message that was told.
JsonValue ListMessages(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string group = question.GetNonEmptyString("channel");
  if (!IsMember(backend, group, user.GetText("id"))) {
    throw BackendError(BackendError::PermissionDenied, "Only members read what a group says");
  }
  const JsonArray all = MessagesOf(backend, group);
  const bool forward = question.GetBool("forward", true);
  const auto at = [&](std::size_t i) { return all[forward ? i : all.Size() - 1 - i].AsObject(); };
  const std::string cursor = question.GetText("cursor");
  std::size_t next = 0;
  // Steps one past the message that the cursor names. With messages a, b, c and a limit of 2, the
  // first page is a, b with cursor b, and the next is c with an empty cursor. An id that is not
  // found leaves the position beyond the end, which gives an empty last page.
  if (!cursor.empty()) {
    while (next < all.Size() && at(next).GetText("id") != cursor) ++next;
    ++next;
  }
  const JsonArray page;
  // At least 1, because a negative limit would become a huge number in the unsigned type.
  const auto limit = static_cast<std::size_t>(std::max(1, question.GetInt("limit", 30)));
  for (; next < all.Size() && page.Size() < limit; ++next) page.Add(at(next));
  const bool isLast = next >= all.Size() || page.IsEmpty();
  return JsonObject{{"messages", page},
                    {"cursor", isLast ? "" : page[page.Size() - 1].AsObject().GetText("id")}};
}

const BackendOperations operations{{"messages/list", ListMessages}};

// The payload of a message of the game, when it is of this kind; none for anything else.
std::optional<JsonObject> PayloadOf(const std::string& content, std::string_view kind) {
  // The content is JSON written as text inside JSON, hence two parses. Ordinary talk fails the
  // first one and simply counts as another kind.
  try {
    const JsonObject envelope = JsonObject::Parse(content);
    if (envelope.GetText("MessageType") != kind) return {};
    return JsonObject::Parse(envelope.GetText("MessageContent"));
  } catch (const Error&) {
    return {};
  }
}

constexpr std::string_view helpKind = "HELP_ENERGY";

}  // namespace

void GuildChat::Welcome(Ptr<WebSocket> socket) {
  const auto visitor = New<Visitor>();
  visitor->socket = socket;
  visitors_.push_back(visitor);
  // The handler holds a Ref, not a Ptr: the list owns the visitor, who owns the socket, and an
  // owning handler would close that circle and keep both alive.
  socket->Received.Add(this, [this, visitor = Ref(*visitor)](const std::string& text) {
    if (visitor) Take(*visitor, text);
  });
  socket->Ended.Add(this, [this, visitor = Ref(*visitor)] {
    std::erase_if(visitors_, [&](const Ptr<Visitor>& one) { return visitor == one; });
  });
}

void GuildChat::Take(Visitor& visitor, const std::string& text) {
  // Held until the answer is sent, so that the check of membership and the storing of a message
  // fall into one turn.
  const StoredObject::Turn turn(backend_->Stored());
  JsonObject answer;
  // Stays 0 when the text cannot even be parsed, and the error is then sent under that number.
  int number = 0;
  try {
    const JsonObject question = JsonObject::Parse(text);
    number = question.GetInt("number", 0);
    answer = Answer(visitor, question);
  } catch (const BackendError& refusal) {
    answer = {{"code", refusal.code}, {"error", refusal.what()}};
  } catch (const Error& error) {
    answer = {{"code", 3}, {"error", error.what()}};
  }
  answer.Add("number", number);
  visitor.socket->Send(answer.ToJson());
}

JsonObject GuildChat::Answer(Visitor& visitor, const JsonObject& question) {
  const std::string asked = question.GetText("ask");
  if (asked == "connect") {
    visitor.userId = backend_->UserOfToken(question.GetText("token"));
    return {};
  }
  if (visitor.userId.empty()) throw BackendError(BackendError::Unauthenticated, "Nobody is signed in");
  if (asked == "join") {
    const std::string group = question.GetNonEmptyString("group");
    if (!IsMember(*backend_, group, visitor.userId)) {
      throw BackendError(BackendError::PermissionDenied, "Only members join the talk of a group");
    }
    visitor.channels.insert(group);
    return {{"channel", group}};
  }
  const std::string channel = question.GetNonEmptyString("channel");
  // Membership is asked again at each write, since a channel once joined stays in the visitor's
  // set even after he has left the group.
  if (asked != "write" || !visitor.channels.contains(channel) ||
      !IsMember(*backend_, channel, visitor.userId)) {
    throw BackendError(BackendError::NotFound, "There is no such channel");
  }
  const JsonObject sender = backend_->Users()[visitor.userId].AsObject();
  Tell(channel, 0, sender, WithHelps(channel, question.GetText("content")), "");
  return {};
}

// Whoever helps somebody with energy tells the group; the backend counts the helps that the request has had.
std::string GuildChat::WithHelps(std::string_view group, const std::string& content) const {
  const auto help = PayloadOf(content, helpKind);
  if (!help) return content;
  const std::string request = help->GetText("requestMessageKey");
  // Starts at 1 for this help, which is not stored yet: two earlier ones for the same request make
  // it 3.
  int count = 1;
  for (const JsonValue& before : MessagesOf(*backend_, group)) {
    const auto other = PayloadOf(before.AsObject().GetText("content"), helpKind);
    if (other && other->GetText("requestMessageKey") == request) ++count;
  }
  help->Set("receiveCount", count);
  const JsonObject envelope = JsonObject::Parse(content);
  envelope.Set("MessageContent", help->ToJson());
  return envelope.ToJson();
}

void GuildChat::Tell(std::string_view group, int code, const JsonObject& sender, std::string_view content,
                     std::string_view secondUser) {
  const JsonObject message{{"id", NewGuid()},
                           {"channel", group},
                           {"code", code},
                           {"content", content},
                           {"senderId", sender.GetText("id")},
                           {"username", sender.GetText("username")},
                           {"createTime", UtcText()},
                           {"secondUserId", secondUser}};
  const JsonArray all = MessagesOf(*backend_, group);
  all.Add(message);
  if (all.Size() > mostKeptMessages) all.RemoveAt(0);
  backend_->HasChanged();
  const std::string text = JsonObject{{"message", message}}.ToJson();
  // Goes through a copy: if a send ends a socket, its handler erases from the real list, which
  // would upset the loop.
  for (const Ptr<Visitor>& visitor : std::vector(visitors_)) {
    // Whoever has to go is told so, and nothing after that.
    const bool mayHear = visitor->userId == secondUser || IsMember(*backend_, group, visitor->userId);
    // An empty second user equals a visitor who has not connected, but he has joined no channel
    // and so hears nothing.
    if (mayHear && visitor->channels.contains(group)) visitor->socket->Send(text);
  }
}

void GuildChat::Notify(std::string_view userId, const JsonObject& notification) {
  const std::string text = JsonObject{{"notification", notification}}.ToJson();
  for (const Ptr<Visitor>& visitor : std::vector(visitors_)) {
    if (visitor->userId == userId) visitor->socket->Send(text);
  }
}

}  // namespace Vestra
