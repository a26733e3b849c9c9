/*
 * Posts JSON to a backend and turns its answers into typed values. The methods build a body and
 * hand it to Call, which sends it, waits, and raises when no good answer came; the text is then
 * parsed inside Read, or by Do where nothing is handed back. Errors come in kinds: BackendError
 * for a refusal with a code, UnreadableAnswer for a body that cannot be read, a plain error for
 * the rest. A time-out is remembered in silentUntil and makes later calls fail at once for a
 * while.
 */
#include "platform/net/backend_client.h"

#include <algorithm>

#include "platform/data/encoding.h"
#include "platform/data/json.h"
#include "platform/data/json_object.h"
#include "platform/loop/frame.h"
#include "platform/net/backend_socket.h"
#include "platform/net/http_request.h"

namespace platform {

namespace {

constexpr float answerLimit = 15, silence = 2;  // seconds

// What a token says about itself: {"uid": user, "exp": Unix seconds}. One that nobody can read has expired.
JsonObject ClaimsOf(std::string_view token) {
  try {
    // The claims stand between the first two dots: in ab.cde.f they start at 3 and are 3 long.
    // Without a dot, npos + 1 wraps to 0 and the whole text is tried.
    const std::size_t start = token.find('.') + 1;
    std::string claims(token.substr(start, token.find('.', start) - start));
    // Tokens use the URL form of base64, without padding. Ten characters are filled up to twelve
    // with two equals signs, twelve stay as they are.
    std::ranges::replace(claims, '-', '+');
    std::ranges::replace(claims, '_', '/');
    claims.resize((claims.size() + 3) / 4 * 4, '=');
    return JsonObject::Parse(FromBase64(claims));
  } catch (const Error&) {
    return {};
  }
}

DateTime ExpiryOf(const JsonObject& claims) {
  // Without exp the time is 0, the start of 1970, so the token counts as long expired.
  return DateTime::FromUnixSeconds(static_cast<double>(claims.GetLong("exp", 0)));
}

const char* NameOf(BackendClient::Platform platform) {
  constexpr const char* names[] = {"facebook", "apple", "google"};
  // The enum's value is the index, so names and enumerators must keep the same order.
  return names[static_cast<int>(platform)];
}

const char* NameOf(BackendClient::MemberDeed deed) {
  constexpr const char* names[] = {"add", "kick", "promote", "demote", "ban"};
  return names[static_cast<int>(deed)];
}

[[noreturn]] void RaiseRefusal(const HttpRequest& request) {
  const HttpAnswer& answer = request.Answer();
  std::optional<JsonObject> refusal;
  try {
    refusal = JsonObject::Parse(answer.body);
  } catch (const Error&) {
    // Somebody else answered than the backend.
  }
  // Only a JSON object with a code is taken for the backend's own refusal, and callers can act on
  // that code. Other bodies lead to the error below, with the HTTP status.
  if (refusal && refusal->GetInt("code")) {
    throw BackendError(*refusal->GetInt("code"), refusal->GetText("message", "refused"));
  }
  Raise("The backend answers {} {}", answer.status, answer.message);
}

// Gives the errors of a reading one type, so that a caller can tell an answer that came but makes
// no sense from one that never came.
template <class Reading>
auto Read(Reading reading) {
  try {
    return reading();
  } catch (const Error& error) {
    throw UnreadableAnswer(error.what());
  }
}

}  // namespace

DESCRIBE(BackendUser) {
  FIELDS(id, username, displayName, avatarUrl, metadata, createTime, updateTime, facebookId, appleId,
         googleId);
}
DESCRIBE(BackendFriend) { FIELDS(user, state); }
DESCRIBE(BackendNotification) { FIELDS(id, code, senderId, content, createTime); }
DESCRIBE(BackendNotifications) { FIELDS(notifications, cursor); }
DESCRIBE(BackendGroup) { FIELDS(id, name, description, open, memberCount, metadata); }
DESCRIBE(BackendMembership) { FIELDS(group, state); }
DESCRIBE(BackendMember) { FIELDS(user, state); }

BackendSession BackendSession::FromTokens(std::string authToken, std::string refreshToken) {
  // Read before the tokens are moved into the result, since nothing could be read from them
  // afterwards. The user comes from the first token; the second gives only its expiry.
  const JsonObject claims = ClaimsOf(authToken), refreshClaims = ClaimsOf(refreshToken);
  return {std::move(authToken), std::move(refreshToken), claims.GetText("uid"), ExpiryOf(claims),
          ExpiryOf(refreshClaims)};
}

// The address ends with a slash, so operations are named without one at their start.
BackendClient::BackendClient(std::string_view scheme, std::string_view host, int port, std::string key)
    : address_(Format("{}://{}:{}/", scheme, host, port)), key_(std::move(key)) {}

// Takes its strings by value, because the coroutine still needs them when the caller's are gone.
// The client must last through the wait too, as silentUntil is written after it.
Task<std::string> BackendClient::Call(std::string operation, std::string token, std::string body) {
  // After a time-out at 100 seconds, calls before 102 fail here and no request is made.
  if (UnscaledGameTime() < silentUntil) Raise("The backend does not answer");
  const auto request = New<HttpRequest>(address_ + operation, HttpMethod::Post);
  request->headers = {{"Content-Type", "application/json; charset=utf-8"},
                      {"Authorization", token.empty() ? "Basic " + ToBase64(key_ + ":") : "Bearer " + token}};
  request->body = std::move(body);
  request->limit = answerLimit;
  request->resends = resends;
  request->Send();
  co_await request->Sent();
  if (request->State() == HttpState::TimedOut) silentUntil = UnscaledGameTime() + silence;
  // Finished says only that an answer came; one with an error status passes here and is raised as
  // a refusal below.
  if (request->State() != HttpState::Finished)
    Raise("The backend cannot be reached: {}", request->ErrorText());
  if (!request->HasSucceeded()) RaiseRefusal(*request);
  co_return request->Answer().body;
}

Task<> BackendClient::Do(std::string operation, std::string token, std::string body) {
  const std::string text = co_await Call(std::move(operation), std::move(token), std::move(body));
  Read([&] {
    return JsonObject::Parse(text);
  });  // else somebody on the way has answered, and nothing was done
}

Task<BackendSession> BackendClient::AuthenticateDevice(std::string deviceId) {
  const std::string text = co_await Call("authenticate/device", {}, JsonObject{{"id", deviceId}}.ToJson());
  co_return Read([&] {
    const auto answer = JsonObject::Parse(text);
    return BackendSession::FromTokens(answer.GetNonEmptyString("token"),
                                      answer.GetNonEmptyString("refreshToken"));
  });
}

Task<BackendUser> BackendClient::GetAccount(BackendSession session) {
  const std::string text = co_await Call("account", session.authToken, "{}");
  const auto user = Read([&] { return FromJson<BackendUser>(text); });
  // An account may parse and still lack its id; no caller is given such a user.
  if (user.id.empty()) throw UnreadableAnswer("The account has no id");
  co_return user;
}

Task<std::string> BackendClient::CallFunction(BackendSession session, std::string id,
                                              std::optional<std::string> payload) {
  const JsonObject question{{"id", id}};
  // Without a payload the field is left out, which is not the same as sending an empty text.
  if (payload) question.Add("payload", *payload);
  const std::string text = co_await Call("function", session.authToken, question.ToJson());
  co_return Read([&] { return JsonObject::Parse(text).GetText("payload"); });
}

Task<> BackendClient::Link(BackendSession session, Platform platform, std::string token) {
  // Not a coroutine itself: the strings are made here and given to Do by value, so its task does
  // not refer to these parameters once they are gone.
  return Do(Format("link/{}", NameOf(platform)), session.authToken, JsonObject{{"token", token}}.ToJson());
}

Task<std::vector<BackendFriend>> BackendClient::ListFriends(BackendSession session, int limit) {
  const std::string text =
      co_await Call("friends/list", session.authToken, JsonObject{{"limit", limit}}.ToJson());
  co_return Read([&] { return FromJson<std::vector<BackendFriend>>(text); });
}

Task<> BackendClient::AddFriends(BackendSession session, Names ids) {
  return Do("friends/add", session.authToken, JsonObject{{"ids", JsonArray::From(ids)}}.ToJson());
}

Task<> BackendClient::DeleteFriends(BackendSession session, Names ids, Names usernames) {
  const JsonObject whom{{"ids", JsonArray::From(ids)}, {"usernames", JsonArray::From(usernames)}};
  return Do("friends/delete", session.authToken, whom.ToJson());
}

Task<> BackendClient::BlockFriends(BackendSession session, Names ids, Names usernames) {
  const JsonObject whom{{"ids", JsonArray::From(ids)}, {"usernames", JsonArray::From(usernames)}};
  return Do("friends/block", session.authToken, whom.ToJson());
}

Task<std::vector<BackendUser>> BackendClient::GetUsers(BackendSession session, Names ids) {
  const std::string text =
      co_await Call("users", session.authToken, JsonObject{{"ids", JsonArray::From(ids)}}.ToJson());
  co_return Read([&] { return FromJson<std::vector<BackendUser>>(text); });
}

Task<BackendNotifications> BackendClient::ListNotifications(BackendSession session, int limit,
                                                            std::string cursor) {
  // Fetches one page. The answer holds a cursor beside the list, so it is read as an object and
  // not as a bare list like the friends.
  const std::string text = co_await Call("notifications/list", session.authToken,
                                         JsonObject{{"limit", limit}, {"cursor", cursor}}.ToJson());
  co_return Read([&] { return FromJson<BackendNotifications>(text); });
}

Task<> BackendClient::DeleteNotifications(BackendSession session, Names ids) {
  return Do("notifications/delete", session.authToken, JsonObject{{"ids", JsonArray::From(ids)}}.ToJson());
}

Task<std::vector<BackendMembership>> BackendClient::ListOwnGroups(BackendSession session, int limit) {
  const std::string text =
      co_await Call("groups/own", session.authToken, JsonObject{{"limit", limit}}.ToJson());
  co_return Read([&] { return FromJson<std::vector<BackendMembership>>(text); });
}

Task<std::vector<BackendGroup>> BackendClient::ListGroups(BackendSession session, std::string pattern,
                                                          int limit) {
  const std::string text = co_await Call("groups/list", session.authToken,
                                         JsonObject{{"name", pattern}, {"limit", limit}}.ToJson());
  co_return Read([&] { return FromJson<std::vector<BackendGroup>>(text); });
}

Task<> BackendClient::JoinGroup(BackendSession session, std::string group) {
  return Do("groups/join", session.authToken, JsonObject{{"id", group}}.ToJson());
}

Task<> BackendClient::LeaveGroup(BackendSession session, std::string group) {
  return Do("groups/leave", session.authToken, JsonObject{{"id", group}}.ToJson());
}

Task<> BackendClient::DeleteGroup(BackendSession session, std::string group) {
  return Do("groups/delete", session.authToken, JsonObject{{"id", group}}.ToJson());
}

Task<std::vector<BackendMember>> BackendClient::ListGroupUsers(BackendSession session, std::string group,
                                                               int limit) {
  const std::string text =
      co_await Call("groups/users", session.authToken, JsonObject{{"id", group}, {"limit", limit}}.ToJson());
  co_return Read([&] { return FromJson<std::vector<BackendMember>>(text); });
}

Task<> BackendClient::ChangeGroupUsers(BackendSession session, std::string group, MemberDeed deed,
                                       Names users) {
  // One deed goes for all the users named, sent as its word, such as promote.
  const JsonObject change{{"id", group}, {"deed", NameOf(deed)}, {"users", JsonArray::From(users)}};
  return Do("groups/change", session.authToken, change.ToJson());
}

Ptr<BackendSocket> BackendClient::MakeSocket() const {
  return New<BackendSocket>("ws" + address_.substr(4) + "socket");  // https becomes wss
}

Task<BackendMessages> BackendClient::ListMessages(BackendSession session, std::string channel, int limit,
                                                  bool forward, std::string cursor) {
  // Direction and cursor go along in every call, as the client remembers nothing of an earlier
  // page.
  const JsonObject page{{"channel", channel}, {"limit", limit}, {"forward", forward}, {"cursor", cursor}};
  const std::string text = co_await Call("messages/list", session.authToken, page.ToJson());
  co_return Read([&] { return FromJson<BackendMessages>(text); });
}

}  // namespace platform
