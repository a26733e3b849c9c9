#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/net/web_socket.h"

namespace Vestra {

class LocalBackend;

// The talk of the guilds: every group has a channel of its own name, and its messages are numbered and kept.
// Whoever is connected is sent those that he has not had, also when another program has written them.
class GuildChat final : public platform::Counted {
 public:
  explicit GuildChat(LocalBackend& backend) : backend_(&backend) {}

  void Welcome(platform::Ptr<platform::WebSocket> socket);
  void Tell(std::string_view group, int code, const platform::JsonObject& sender, std::string_view content,
            std::string_view secondUser);
  void Deliver();

 private:
  struct Visitor : platform::Counted {
    platform::Ptr<platform::WebSocket> socket;
    std::string userId;                            // empty until he has shown his token
    std::map<std::string, std::int64_t> channels;  // the number of the last message that he has had in each
    std::int64_t notified = 0;                     // and that of the last notification
  };

  void Take(Visitor& visitor, const std::string& text);
  platform::JsonObject Answer(Visitor& visitor, const platform::JsonObject& question);
  void TellOfRequest(Visitor& visitor, std::string_view group, std::size_t end);  // there before this message
  void Deliver(Visitor& visitor);
  void LookForNews();

  LocalBackend* backend_;  // owns this
  std::vector<platform::Ptr<Visitor>> visitors_;
};

}  // namespace Vestra
