#include "local/backend/backend.h"

#include "local/backend/guild_chat.h"
#include "local/city/city.h"
#include "platform/data/encoding.h"
#include "platform/device/service_memory.h"
#include "platform/net/backend_client.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::string_view playersWereLost = "playersWereLost";
constexpr int secondsOfToken = 3600, secondsOfRefreshToken = 7 * 86400;

JsonValue CallFunction(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string id = question.GetText("id");
  const BackendFunction function = BackendFunctions::Find(id);
  if (!function) throw BackendError(BackendError::NotFound, "There is no function " + id);
  const std::string payload = question.GetText("payload");
  const FunctionAnswer answer =
      function(backend, user, payload.empty() ? JsonObject() : JsonObject::Parse(payload));
  return JsonObject{
      {"payload", JsonObject{{"status_code", answer.status}, {"payload", answer.payload}}.ToJson()}};
}

const BackendOperations backendOperations{{"function", CallFunction}};

}  // namespace

std::string UtcText() { return ToText(DateTime::UtcNow()); }

JsonObject PublicUser(const JsonObject& user) {
  return {{"id", user.GetText("id")},
          {"username", user.GetText("username")},
          {"displayName", user.GetText("displayName")},
          {"avatarUrl", user.GetText("avatarUrl")},
          {"metadata", SectionOf(user, "metadata").ToJson()},
          {"createTime", user.GetText("createTime")},
          {"updateTime", user.GetText("updateTime")}};
}

LocalBackend::LocalBackend(std::string file, std::string key, bool shared)
    : stored_(New<StoredObject>(std::move(file), "users", JsonObject{{"users", JsonObject()}}, shared)),
      key_(std::move(key)),
      chat_(New<GuildChat>(*this)) {
  if (!stored_->WasLost()) return;
  const StoredObject::Turn turn(*stored_);
  stored_->content.Set(playersWereLost, true);
  stored_->HasChanged();
  if (!shared) stored_->Save();  // the damaged files are put aside, so the next run would not know
}

void LocalBackend::TellOfLoss() {
  if (!stored_->content.Remove(playersWereLost)) return;
  stored_->HasChanged();
  throw BackendError(BackendError::DataLoss, "The players' file and its copy could not be read");
}

void LocalBackend::Welcome(Ptr<WebSocket> visitor, const std::string&) { chat_->Welcome(std::move(visitor)); }

void LocalBackend::Tell(std::string_view group, int code, const JsonObject& sender, std::string_view content,
                        std::string_view secondUser) const {
  chat_->Tell(group, code, sender, content, secondUser);
}

JsonObject LocalBackend::Section(std::string_view name) const { return SectionOf(stored_->content, name); }

void LocalBackend::Serve(Ptr<HttpExchange> exchange) {
  constexpr int invalidArgument = 3;
  const auto refuse = [&](int code, std::string_view message) {
    const JsonObject answer{{"code", code}, {"message", message}};
    exchange->Answer({.status = 400, .message = "Bad Request", .body = answer.ToJson()});
  };
  try {
    StoredObject::Turn turn(*stored_);
    std::string answer = Answer(exchange->question);
    turn.Keep();
    exchange->AnswerText(std::move(answer));
  } catch (const BackendError& refusal) {
    refuse(refusal.code, refusal.what());
  } catch (const StoredObject::Busy&) {
    exchange->Answer({.status = 503, .message = "Service Unavailable"});
  } catch (const Error& error) {
    LogWarning("The backend cannot answer {}: {}", exchange->question.target, error.what());
    refuse(invalidArgument, error.what());
  }
}

std::string LocalBackend::Answer(const HttpQuestion& question) {
  const std::string_view path = std::string_view(question.target).substr(1);
  const JsonObject asked = JsonObject::Parse(question.body);
  if (path == "authenticate/device") {
    if (FindHeader(question.headers, "Authorization") != "Basic " + ToBase64(key_ + ":")) {
      throw BackendError(BackendError::Unauthenticated, "The server key is wrong");
    }
    TellOfLoss();
    return AuthenticateDevice(asked.GetNonEmptyString("id"));
  }
  std::string_view token = FindHeader(question.headers, "Authorization");
  if (token.starts_with("Bearer ")) token.remove_prefix(7);
  const std::string userId = UserOfToken(token);
  const BackendOperation operation = BackendOperations::Find(path);
  if (!operation) throw BackendError(BackendError::NotFound, "There is no operation " + std::string(path));
  const JsonValue answer = operation(*this, Users()[userId].AsObject(), asked);
  stored_->HasChanged();
  return answer.ToJson();
}

std::string LocalBackend::AuthenticateDevice(const std::string& deviceId) {
  const JsonObject devices = Section("devices");
  const std::string userId = devices.Contains(deviceId) ? devices.GetText(deviceId) : MakeUser(deviceId);
  if (Users()[userId].AsObject().GetBool("banned", false)) {
    throw BackendError(BackendError::PermissionDenied, "This account is banned");
  }
  return JsonObject{{"token", MakeToken(userId, secondsOfToken)},
                    {"refreshToken", MakeToken(userId, secondsOfRefreshToken)}}
      .ToJson();
}

std::string LocalBackend::MakeUser(const std::string& deviceId) {
  const std::string id = NewGuid(), now = UtcText();
  Users().Add(id, JsonObject{{"id", id},
                             {"username", "player" + id.substr(0, 8)},
                             {"createTime", now},
                             {"updateTime", now},
                             {"metadata", JsonObject()}});
  Section("devices").Set(deviceId, id);
  stored_->HasChanged();
  return id;
}

std::string LocalBackend::MakeToken(const std::string& userId, int seconds) {
  const std::int64_t end = ServerSeconds() + seconds;
  const std::string token =
      "local." + ToBase64(JsonObject{{"uid", userId}, {"exp", end}}.ToJson()) + "." + NewGuid();
  passes_[token] = {userId, end};
  return token;
}

std::string LocalBackend::UserOfToken(std::string_view token) const {
  const auto found = passes_.find(std::string(token));
  if (found == passes_.end() || found->second.end <= ServerSeconds()) {
    throw BackendError(BackendError::Unauthenticated, "Nobody is signed in with this token");
  }
  return found->second.userId;
}

void LocalBackend::SetBanned(const std::string& userId, bool banned) {
  const StoredObject::Turn turn(*stored_);
  Users()[userId].AsObject().Set("banned", banned);
  stored_->HasChanged();
}

void LocalBackend::Notify(std::string_view userId, int code, std::string_view senderId,
                          const JsonObject& content) const {
  const std::int64_t number = stored_->content.GetLong("lastNotification", 0) + 1;
  stored_->content.Set("lastNotification", number);
  const JsonArray inbox = ListOf(Section("notifications"), userId);
  const JsonObject notification{{"id", NewGuid()},
                                {"number", number},
                                {"code", code},
                                {"senderId", senderId},
                                {"content", content.ToJson()},
                                {"createTime", UtcText()}};
  inbox.Add(notification);
  chat_->Deliver();
}

}  // namespace Vestra
