#include "local/backend/backend.h"
#include "local/backend/friendships.h"
#include "local/city/city.h"
#include "local/city/residents.h"
#include "platform/device/accounts.h"
#include "platform/net/backend_client.h"

// Accounts, and the ties between them.
namespace Vestra {

using namespace platform;

namespace {

// The users that a question names by their ids or their tags. Unknown ones are left out. Whoever declines an
// invitation knows only the id, and gives it as the tag.
std::vector<JsonObject> NamedUsers(const LocalBackend& backend, const JsonObject& question) {
  std::vector<JsonObject> users;
  const JsonArray none;
  for (const JsonValue& id : question.GetArray("ids").value_or(none)) {
    if (const auto user = backend.Users().GetObject(id.AsText())) users.push_back(*user);
  }
  for (const JsonValue& name : question.GetArray("usernames").value_or(none)) {
    for (const auto& [id, user] : backend.Users()) {
      if (id == name.AsText() || SectionOf(user.AsObject(), "metadata").GetText("tag", id) == name.AsText())
        users.push_back(user.AsObject());
    }
  }
  return users;
}

JsonValue GetAccount(LocalBackend&, const JsonObject& user, const JsonObject&) {
  const JsonObject account = PublicUser(user);
  for (const char* name : {"facebookId", "appleId", "googleId"}) account.Add(name, user.GetText(name));
  return account;
}

JsonValue GetUsers(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  const JsonArray users;
  for (const JsonObject& user : NamedUsers(backend, question)) users.Add(PublicUser(user));
  return users;
}

// An account of a platform belongs to one user at a time.
JsonValue Link(LocalBackend& backend, const JsonObject& user, const JsonObject& question,
               std::string_view member) {
  const std::string account = OwnerOfLogIn(question.GetText("token"));
  if (account.empty()) throw BackendError(BackendError::Unauthenticated, "The platform knows no such log-in");
  for (const auto& [id, other] : backend.Users()) {
    if (other.AsObject().GetText(member) == account && id != user.GetText("id")) {
      throw BackendError(BackendError::AlreadyExists, "This account belongs to another player");
    }
  }
  user.Set(member, account);
  return JsonObject();
}
JsonValue LinkFacebook(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  return Link(backend, user, question, "facebookId");
}
JsonValue LinkApple(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  return Link(backend, user, question, "appleId");
}
JsonValue LinkGoogle(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  return Link(backend, user, question, "googleId");
}

JsonValue ListFriends(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  LetResidentsAnswer(backend, user);
  const JsonArray friends;
  for (const auto& [id, state] : FriendsOf(backend, user.GetText("id"))) {
    if (static_cast<int>(friends.Size()) >= question.GetInt("limit", 20)) break;
    friends.Add(JsonObject{{"user", PublicUser(backend.Users()[id].AsObject())}, {"state", state}});
  }
  return friends;
}

// Inviting somebody who has invited us makes friends.
JsonValue AddFriends(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string me = user.GetText("id");
  for (const JsonObject& other : NamedUsers(backend, question)) {
    const std::string him = other.GetText("id");
    const JsonObject mine = FriendsOf(backend, me), his = FriendsOf(backend, him);
    if (him == me || his.GetInt(me) == Blocked) continue;
    if (mine.GetInt(him) == Friends || mine.GetInt(him) == Invited) continue;
    const bool isAnswer = mine.GetInt(him) == InvitesUs;
    mine.Set(him, static_cast<int>(isAnswer ? Friends : Invited));
    his.Set(me, static_cast<int>(isAnswer ? Friends : InvitesUs));
    SectionOf(user, "invited").Set(him, ServerSeconds());
    ForgetNotifications(backend, me, him, {invitationCode});
    backend.Notify(him, isAnswer ? acceptedCode : invitationCode, me,
                   {{"username", user.GetText("username")}});
  }
  return JsonObject();
}

JsonValue DeleteFriends(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string me = user.GetText("id");
  for (const JsonObject& other : NamedUsers(backend, question)) {
    FriendsOf(backend, me).Remove(other.GetText("id"));
    const JsonObject his = FriendsOf(backend, other.GetText("id"));
    if (his.GetInt(me) != Blocked) his.Remove(me);
    // The gifts that each has been sent are his.
    ForgetNotifications(backend, me, other.GetText("id"), {invitationCode, acceptedCode});
    ForgetNotifications(backend, other.GetText("id"), me, {invitationCode, acceptedCode});
  }
  return JsonObject();
}

JsonValue BlockFriends(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  DeleteFriends(backend, user, question);
  for (const JsonObject& other : NamedUsers(backend, question)) {
    FriendsOf(backend, user.GetText("id")).Set(other.GetText("id"), static_cast<int>(Blocked));
  }
  return JsonObject();
}

// The cursor is the number of the last one that was told: it holds when that one has been deleted since.
JsonValue ListNotifications(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  LetResidentsAnswer(backend, user);
  const JsonValue asked(question.GetText("cursor", "0"));
  std::int64_t last = question.GetText("cursor").empty() ? 0 : asked.ToLong();
  const JsonArray page;
  for (const JsonValue& one : ListOf(backend.Section("notifications"), user.GetText("id"))) {
    if (static_cast<int>(page.Size()) >= question.GetInt("limit", 100)) break;
    const std::int64_t number = one.AsObject().GetLong("number", 0);
    if (number <= last) continue;
    page.Add(one);
    last = number;
  }
  return JsonObject{{"notifications", page}, {"cursor", std::to_string(last)}};
}

JsonValue DeleteNotifications(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const JsonArray inbox = ListOf(backend.Section("notifications"), user.GetText("id"));
  for (const JsonValue& id : question.GetArray("ids").value_or(JsonArray())) {
    for (std::size_t i = inbox.Size(); i-- > 0;) {
      if (inbox[i].AsObject().GetText("id") == id.AsText()) inbox.RemoveAt(i);
    }
  }
  return JsonObject();
}

const BackendOperations accountOperations{
    {"account", GetAccount},
    {"users", GetUsers},
    {"link/facebook", LinkFacebook},
    {"link/apple", LinkApple},
    {"link/google", LinkGoogle},
    {"friends/list", ListFriends},
    {"friends/add", AddFriends},
    {"friends/delete", DeleteFriends},
    {"friends/block", BlockFriends},
    {"notifications/list", ListNotifications},
    {"notifications/delete", DeleteNotifications},
};

}  // namespace
}  // namespace Vestra
