#pragma once

#include <map>
#include <string>

#include "local/answer_table.h"
#include "local/stored_object.h"
#include "platform/net/http_service.h"

namespace Vestra {

class GuildChat;

// The merge game's backend inside the program: accounts, saves, friends and groups, in one file.
class LocalBackend final : public platform::HttpService {
 public:
  // Programs that share the file serve the same players. When it was lost with its copy, the first who signs
  // in is told so, and only then does anything new begin.
  LocalBackend(std::string file, std::string key, bool shared = false);

  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;
  void Welcome(platform::Ptr<platform::WebSocket> visitor, const std::string& target) override;
  void Save() { stored_->Save(); }

  // Nobody with this device gets in any more, or everybody again.
  void SetBanned(const std::string& userId, bool banned);

  // What the operations and functions work on. Users and groups are objects by their ids.
  platform::JsonObject Users() const { return Section("users"); }
  platform::JsonObject Groups() const { return Section("groups"); }
  platform::JsonObject Section(std::string_view name) const;
  void Notify(std::string_view userId, int code, std::string_view senderId,
              const platform::JsonObject& content) const;
  // Tells a group what has become of one of its users, or what somebody has written (code 0).
  void Tell(std::string_view group, int code, const platform::JsonObject& sender, std::string_view content,
            std::string_view secondUser = {}) const;
  // Raises when nobody is signed in with this token.
  std::string UserOfToken(std::string_view token) const;
  void HasChanged() const { stored_->HasChanged(); }
  StoredObject& Stored() const { return *stored_; }

 private:
  std::string Answer(const platform::HttpQuestion& question);
  void TellOfLoss();
  std::string AuthenticateDevice(const std::string& deviceId);
  std::string MakeUser(const std::string& deviceId);
  std::string MakeToken(const std::string& userId, int seconds);

  platform::Ptr<StoredObject> stored_;
  std::string key_;
  struct Pass {
    std::string userId;
    std::int64_t end;  // Unix time
  };
  std::map<std::string, Pass> passes_;  // by token; they last for one run
  platform::Ptr<GuildChat> chat_;
};

// What a function of the server answers: a status of its own, and any payload.
struct FunctionAnswer {
  int status = 0;
  platform::JsonValue payload;
};
using BackendFunction = FunctionAnswer (*)(LocalBackend& backend, const platform::JsonObject& user,
                                           const platform::JsonObject& question);
using BackendFunctions = AnswerTable<BackendFunction>;

// The operations of the backend itself, by their paths.
using BackendOperation = platform::JsonValue (*)(LocalBackend& backend, const platform::JsonObject& user,
                                                 const platform::JsonObject& question);
using BackendOperations = AnswerTable<BackendOperation>;

std::string UtcText();  // now, as the backend writes times

// The user as others may see him.
platform::JsonObject PublicUser(const platform::JsonObject& user);

}  // namespace Vestra
