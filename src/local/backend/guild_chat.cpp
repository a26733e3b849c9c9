/*
 * Runs the talk of the guilds inside the local backend. Each socket becomes a visitor, who has to
 * connect, then join a group, and only then write. Take parses a question and has Answer carry it
 * out; a written line goes through Say, which checks requests for energy, helps and shares against
 * the stored messages before it is told. Tell stores and numbers a message, and Deliver sends each
 * visitor what is above the last number he was sent. A timer looks for news as well, so messages
 * also arrive without a question.
 */
#include "local/backend/guild_chat.h"

#include <algorithm>
#include <array>

#include "local/backend/groups.h"
#include "local/backend/guild_residents.h"
#include "local/city/city.h"
#include "platform/device/service_memory.h"
#include "platform/net/backend_client.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

using namespace GroupRules;

namespace {

// Also limits how long a request or a pack can be answered: they are looked up among the kept
// messages, so one that has dropped out is no longer found.
constexpr std::size_t mostKeptMessages = 500;

// Gives the stored list itself and not a copy: Tell adds to what it gets from here.
JsonArray MessagesOf(const LocalBackend& backend, std::string_view group) {
  return ListOf(backend.Section("messages"), group);
}

// Messages are numbered from 1, so 0 stands before them all and serves as "nothing heard yet".
std::int64_t NumberOf(const JsonValue& message) { return message.AsObject().GetLong("number", 0); }

// Who has only asked to join is none yet.
bool IsMember(const LocalBackend& backend, std::string_view group, std::string_view userId) {
  // A group that is gone simply has no members. Deliver relies on this, as a visitor may still
  // have the channel of such a group.
  const auto found = backend.Groups().GetObject(group);
  return found && RankIn(*found, userId) != AsksToJoin;
}

// Pages back from the newest message. A page that goes forward has its oldest first. The cursor is the id of
// the oldest message that was told.
JsonValue ListMessages(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string group = question.GetNonEmptyString("channel");
  if (!IsMember(backend, group, user.GetText("id"))) {
    throw BackendError(BackendError::PermissionDenied, "Only members read what a group says");
  }
  const JsonArray all = MessagesOf(backend, group);
  const std::string cursor = question.GetText("cursor");
  std::size_t end = all.Size();
  if (!cursor.empty()) {
    // Steps back until end is the index of the cursor's message, which leaves that message out of
    // the page. A cursor that is not found, perhaps because its message has been dropped, brings
    // end to 0 and gives an empty page.
    while (end > 0 && all[--end].AsObject().GetText("id") != cursor) {
    }
  }
  // The limit is at least 1, and never more than end, since the subtraction is unsigned and would
  // wrap. Of 5 messages with a limit of 2, the first page is 3 and 4, the next 1 and 2, the last 0
  // alone; its empty cursor says that there is no more.
  const std::size_t first = end - std::min<std::size_t>(end, std::max(1, question.GetInt("limit", 30)));
  std::vector<JsonValue> page(all.begin() + first, all.begin() + end);
  if (!question.GetBool("forward", true)) std::ranges::reverse(page);
  return JsonObject{{"messages", JsonArray::From(page)},
                    {"cursor", first == 0 ? "" : all[first].AsObject().GetText("id")}};
}

const BackendOperations chatOperations{{"messages/list", ListMessages}};

// The payload of a message of the game, when it is of this kind; none for anything else.
std::optional<JsonObject> PayloadOf(const std::string& content, std::string_view kind) {
  // A cheap look at the text spares most lines the parsing. The kind may also occur in what
  // somebody has typed, so the type is compared below.
  if (!content.contains(kind)) return {};
  try {
    const JsonObject envelope = JsonObject::Parse(content);
    if (envelope.GetText("MessageType") != kind) return {};
    // The payload is JSON written as text inside the JSON of the envelope, hence the second parse.
    // A fault in either means that this is no message of the game.
    return JsonObject::Parse(envelope.GetText("MessageContent"));
  } catch (const Error&) {
    return {};
  }
}

// Oldest first, as they are stored, so front() is the earliest. This search takes the place of
// separate counters: who has asked, helped or shared is read from the messages themselves.
std::vector<JsonObject> MessagesAbout(const JsonArray& all, std::string_view kind,
                                      std::string_view requestKey) {
  std::vector<JsonObject> found;
  for (const JsonValue& message : all) {
    const auto payload = PayloadOf(message.AsObject().GetText("content"), kind);
    if (payload && payload->GetText("requestMessageKey") == requestKey) found.push_back(message.AsObject());
  }
  return found;
}

// What else a group says is not for those who have left it, whatever key they have made up.
bool IsAboutRequest(const std::string& content, std::string_view key) {
  return std::ranges::any_of(std::array{"REQ_ENERGY", "HELP_ENERGY"}, [&](const char* kind) {
    const auto payload = PayloadOf(content, kind);
    return payload && payload->GetText("requestMessageKey") == key;
  });
}

void RefuseIf(bool isWrong, const char* why) {
  if (isWrong) throw BackendError(BackendError::PermissionDenied, why);
}

bool HasOneBy(const std::vector<JsonObject>& messages, const JsonObject& user) {
  return std::ranges::any_of(
      messages, [&](const JsonObject& one) { return one.GetText("senderId") == user.GetText("id"); });
}

void NoteRequest(const JsonObject& user, const JsonObject& request) {
  // 86340 seconds: who has asked at second 100000 may ask again from 186340 on.
  constexpr std::int64_t pause = 24 * 3600 - 60;  // the device's clock may be a little ahead
  const JsonObject metadata = SectionOf(user, "metadata");
  // Who has never asked has 0 here, so the whole server time has passed for him. The absolute
  // value lets a clock that was set far back not lock him out until it has caught up.
  const std::int64_t passed = std::abs(ServerSeconds() - user.GetLong("askedForEnergy", 0));  // by any clock
  RefuseIf(passed < pause, "Energy is asked for once a day");
  user.Set("askedForEnergy", ServerSeconds());
  // From now on this key is the one whose helps count for the user, so the count starts again at
  // 0.
  metadata.Set("request_message_key", request.GetText("requestMessageKey"));
  metadata.Set("helped_count", 0);
}

// Tells how many helps the request has had.
void NoteHelp(LocalBackend& backend, const JsonArray& all, const JsonObject& user, const JsonObject& help) {
  constexpr int mostHelps = 5;
  const std::string key = help.GetText("requestMessageKey");
  const auto requests = MessagesAbout(all, "REQ_ENERGY", key), helps = MessagesAbout(all, "HELP_ENERGY", key);
  // All refusals come before the first change, so a refused help leaves the payload and both users
  // as they were.
  RefuseIf(requests.empty(), "There is no such request");
  RefuseIf(HasOneBy(requests, user), "Nobody helps himself");
  RefuseIf(HasOneBy(helps, user), "This member has helped already");
  RefuseIf(std::ssize(helps) >= mostHelps, "This request has had all its helps");
  // The new help is not among the stored ones yet, hence the + 1: with two helps stored, this is
  // the third. After five the check above refuses.
  help.Set("receiveCount", helps.size() + 1);
  const JsonObject helper = SectionOf(user, "metadata");
  helper.Set("assist_count", helper.GetInt("assist_count", 0) + 1);
  const JsonObject asker =
      SectionOf(backend.Users()[requests.front().GetText("senderId")].AsObject(), "metadata");
  // The asker may have made a newer request since. Helps for the old one must not overwrite the
  // count of the new one.
  if (asker.GetText("request_message_key") == key) asker.Set("helped_count", helps.size() + 1);
}

// The game knows a pack by the id of its message.
void NoteShare(const JsonArray& all, const JsonObject& user, const JsonObject& share) {
  // The purchase is found by the key of its payload, but shares are stored with the id of the
  // purchase's message. So the search for an earlier share uses the id, and the key is replaced
  // before the share is told.
  const auto purchases = MessagesAbout(all, "BUY_PACKAGE", share.GetText("requestMessageKey"));
  RefuseIf(purchases.empty() || HasOneBy(purchases, user), "There is no such pack for this member");
  const std::string id = purchases.front().GetText("id");
  RefuseIf(HasOneBy(MessagesAbout(all, "BENEFIT_PACKAGE", id), user), "This member has had his share");
  share.Set("requestMessageKey", id);
}

// A game that was closed before the answer tells of its pack again.
bool IsKnownPack(const JsonArray& all, const JsonObject& user, const std::string& content) {
  // Known means the same key from the same sender. Say then stops without an error, so the game
  // gets its answer and the pack is not told twice.
  const auto pack = PayloadOf(content, "BUY_PACKAGE");
  return pack && HasOneBy(MessagesAbout(all, "BUY_PACKAGE", pack->GetText("requestMessageKey")), user);
}

// Keeps whatever else the envelope holds and puts the changed payload back as text, in the form
// that PayloadOf reads.
std::string WithPayload(const std::string& content, const JsonObject& payload) {
  const JsonObject envelope = JsonObject::Parse(content);
  envelope.Set("MessageContent", payload.ToJson());
  return envelope.ToJson();
}

}  // namespace

// The content must be text already; for a payload that PayloadOf can read, that is the JSON of the
// payload.
std::string GroupRules::Envelope(std::string_view kind, std::string_view content) {
  return JsonObject{{"MessageType", kind}, {"MessageContent", content}}.ToJson();
}

// Each kind of message is checked and noted first and told last, so a refusal, which is raised,
// leaves the group without the message. Residents hear of a request whoever makes it, but of an
// ordinary line only when a player has said it.
void GroupRules::Say(LocalBackend& backend, const JsonObject& group, const JsonObject& user,
                     const std::string& content) {
  constexpr std::size_t mostBytes = 4000;  // the game's own are much shorter; and all are read at each line
  RefuseIf(content.size() > mostBytes, "The message is too long");
  const std::string channel = group.GetText("id");
  const JsonArray all = MessagesOf(backend, channel);
  const bool isPlayer = !GuildResidents::IsOne(user.GetText("id"));
  std::string passedOn = content;
  if (const auto request = PayloadOf(content, "REQ_ENERGY")) {
    NoteRequest(user, *request);
    GuildResidents::Hear(group, "request", request->GetText("requestMessageKey"));
  } else if (const auto help = PayloadOf(content, "HELP_ENERGY")) {
    NoteHelp(backend, all, user, *help);
    // The help was given its receiveCount just now, so the text from the sender is out of date and
    // is written anew.
    passedOn = WithPayload(content, *help);
    const JsonObject metadata = SectionOf(group, "metadata");
    metadata.Set("guild_score", metadata.GetInt("guild_score", 0) + 1);
  } else if (const auto share = PayloadOf(content, "BENEFIT_PACKAGE")) {
    NoteShare(all, user, *share);
    passedOn = WithPayload(content, *share);
  } else if (IsKnownPack(all, user, content)) {
    return;
  } else if (isPlayer) {
    GuildResidents::Hear(group, "line");
  }
  backend.Tell(channel, 0, user, passedOn);
}

void GuildChat::Welcome(Ptr<WebSocket> socket) {
  constexpr float period = 0.5f;
  const auto visitor = New<Visitor>();
  visitor->socket = socket;
  visitors_.push_back(visitor);
  // The handlers hold only a reference that does not keep the visitor alive; visitors_ owns him.
  // An owning pointer here would tie socket and visitor to each other, and neither would go.
  socket->Received.Add(this, [this, visitor = Ref(*visitor)](const std::string& text) {
    if (visitor) Take(*visitor, text);
  });
  socket->Ended.Add(this, [this, visitor = Ref(*visitor)] {
    std::erase_if(visitors_, [&](const Ptr<Visitor>& one) { return visitor == one; });
  });
  // Each visitor brings a timer of his own, and each look serves all visitors: with two of them
  // there are four looks a second.
  Every(period, period).Subscribe(visitor, [chat = Ref(*this)] { chat->LookForNews(); });
}

void GuildChat::LookForNews() {
  // The turn may be held elsewhere. Only that is passed over here; other errors go on to the
  // caller.
  try {
    const StoredObject::Turn turn(backend_->Stored());
    GuildResidents::Live(*backend_);
    Deliver();
  } catch (const StoredObject::Busy&) {
    // The next look is soon.
  }
}

void GuildChat::Take(Visitor& visitor, const std::string& text) {
  JsonObject answer;
  int number = 0;
  try {
    const JsonObject question = JsonObject::Parse(text);
    // Read before anything can be refused, so that the game can match a refusal to its question
    // too. Text that cannot be parsed is answered with number 0.
    number = question.GetInt("number", 0);
    StoredObject::Turn turn(backend_->Stored());
    answer = Answer(visitor, question);
    // Reached only when Answer has not raised; what a refused question has begun is not kept.
    turn.Keep();
  } catch (const BackendError& refusal) {
    answer = {{"code", refusal.code}, {"error", refusal.what()}};
  } catch (const StoredObject::Busy& busy) {
    answer = {{"code", int{BackendError::Unavailable}}, {"error", busy.what()}};
  } catch (const Error& error) {
    answer = {{"code", 3}, {"error", error.what()}};
  }
  answer.Add("number", number);
  visitor.socket->Send(answer.ToJson());
  // After the answer, and outside the turn. This is what sends the recent messages to somebody who
  // has just joined, as joining itself only sets where to begin.
  Deliver();
}

JsonObject GuildChat::Answer(Visitor& visitor, const JsonObject& question) {
  constexpr std::size_t toldOnJoining = 50;
  const std::string asked = question.GetText("ask");
  if (asked == "connect") {
    visitor.userId = backend_->UserOfToken(question.GetText("token"));
    // Begins at the last number given so far, so notifications from before this connection are not
    // sent.
    visitor.notified = backend_->Stored().content.GetLong("lastNotification", 0);
    return {};
  }
  if (visitor.userId.empty()) throw BackendError(BackendError::Unauthenticated, "Nobody is signed in");
  if (asked == "join") {
    const std::string group = question.GetNonEmptyString("group");
    RefuseIf(!IsMember(*backend_, group, visitor.userId), "Only members join the talk of a group");
    const JsonArray all = MessagesOf(*backend_, group);
    // Of 120 messages, first is 70 and the mark is the number of message 69, so Deliver sends the
    // last 50. With 50 or fewer, the mark is 0 and all are sent. Joining again sets the mark anew
    // and repeats them.
    const std::size_t first = all.Size() - std::min(all.Size(), toldOnJoining);
    visitor.channels[group] = first == 0 ? 0 : NumberOf(all[first - 1]);
    TellOfRequest(visitor, group, first);
    return {{"channel", group}};
  }
  const std::string channel = question.GetNonEmptyString("channel");
  // Joining once is not enough: membership is checked again at each line, since the visitor may
  // have left in the meantime. A question of an unknown kind ends here too.
  if (asked != "write" || !visitor.channels.contains(channel) ||
      !IsMember(*backend_, channel, visitor.userId)) {
    throw BackendError(BackendError::NotFound, "There is no such channel");
  }
  Say(*backend_, backend_->Groups()[channel].AsObject(), backend_->Users()[visitor.userId].AsObject(),
      question.GetText("content"));
  return {};
}

// Whoever has asked for energy hears what came of it, however much was said since, and also in his next
// guild.
void GuildChat::TellOfRequest(Visitor& visitor, std::string_view group, std::size_t end) {
  const JsonObject user = backend_->Users()[visitor.userId].AsObject();
  const std::string key = SectionOf(user, "metadata").GetText("request_message_key");
  if (key.empty()) return;
  // Goes through the messages of all groups, because the request may have been made in a guild
  // that the user has left.
  for (const auto& [id, messages] : backend_->Section("messages")) {
    const JsonArray all = messages.AsArray();
    // In the group being joined it stops where Deliver will begin, so that no message there is
    // sent twice.
    const std::size_t told = id == group ? end : all.Size();
    for (std::size_t i = 0; i < told; ++i) {
      if (IsAboutRequest(all[i].AsObject().GetText("content"), key))
        visitor.socket->Send(JsonObject{{"message", all[i]}}.ToJson());
    }
  }
}

void GuildChat::Tell(std::string_view group, int code, const JsonObject& sender, std::string_view content,
                     std::string_view secondUser) {
  const JsonArray all = MessagesOf(*backend_, group);
  all.Add(JsonObject{{"id", NewGuid()},
                     {"number", all.IsEmpty() ? 1 : NumberOf(all[all.Size() - 1]) + 1},
                     {"channel", group},
                     {"code", code},
                     {"content", content},
                     {"senderId", sender.GetText("id")},
                     {"username", sender.GetText("username")},
                     {"createTime", UtcText()},
                     {"secondUserId", secondUser}});
  // One message is added at a time, so dropping one is enough to keep the limit.
  if (all.Size() > mostKeptMessages) all.RemoveAt(0);
  backend_->HasChanged();
  Deliver();
}

void GuildChat::Deliver() {
  // Goes through a copy, because a socket that ends takes its visitor out of visitors_, which
  // would upset the loop if it happened during a Send. The copy also keeps the visitor alive until
  // his turn is over.
  for (const Ptr<Visitor>& visitor : std::vector(visitors_)) {
    if (!visitor->userId.empty()) Deliver(*visitor);
  }
}

void GuildChat::Deliver(Visitor& visitor) {
  for (auto& [group, last] : visitor.channels) {
    const bool isMember = IsMember(*backend_, group, visitor.userId);
    for (const JsonValue& message : MessagesOf(*backend_, group)) {
      if (NumberOf(message) <= last) continue;
      // Moves on before the check and the sending, so messages that he may not see are passed over
      // for good and do not come later should he be a member again without a new join.
      last = NumberOf(message);
      // Whoever has to go is told so, and nothing after that.
      if (isMember || message.AsObject().GetText("secondUserId") == visitor.userId)
        visitor.socket->Send(JsonObject{{"message", message}}.ToJson());
    }
  }
  for (const JsonValue& notification : ListOf(backend_->Section("notifications"), visitor.userId)) {
    if (NumberOf(notification) <= visitor.notified) continue;
    // Set before the sending, like the mark of a channel, so the same notification does not go out
    // twice on this connection.
    visitor.notified = NumberOf(notification);
    visitor.socket->Send(JsonObject{{"notification", notification}}.ToJson());
  }
}

}  // namespace Vestra
