#pragma once

#include <set>
#include <string>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/net/web_socket.h"

namespace Vestra {

class LocalBackend;

// The talk of the guilds: every group has a channel of its own name, and its messages are kept.
class GuildChat final : public platform::Counted {
 public:
  explicit GuildChat(LocalBackend& backend) : backend_(&backend) {}

  void Welcome(platform::Ptr<platform::WebSocket> socket);
  void Tell(std::string_view group, int code, const platform::JsonObject& sender, std::string_view content,
            std::string_view secondUser);
  void Notify(std::string_view userId, const platform::JsonObject& notification);

 private:
  struct Visitor : platform::Counted {
    platform::Ptr<platform::WebSocket> socket;
    std::string userId;  // empty until he has shown his token
    std::set<std::string, std::less<>> channels;
  };

  void Take(Visitor& visitor, const std::string& text);
  platform::JsonObject Answer(Visitor& visitor, const platform::JsonObject& question);
  std::string WithHelps(std::string_view group, const std::string& content) const;

  LocalBackend* backend_;  // owns this
  std::vector<platform::Ptr<Visitor>> visitors_;
};

}  // namespace Vestra
