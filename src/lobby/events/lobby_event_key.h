#pragma once

#include <string>

#include "core/constants/merge_game.h"

namespace Vestra {

// Tables and saves name an event by a text, views by its LobbyEvent: "Halloween_0". Either will do.
struct LobbyEventKey : std::string {
  LobbyEventKey(LobbyEvent event) : std::string(platform::NameOf(event)) {}
  LobbyEventKey(std::string key) : std::string(std::move(key)) {}
  LobbyEventKey(std::string_view key) : std::string(key) {}
  LobbyEventKey(const char* key) : std::string(key) {}

  bool Is(LobbyEvent event) const { return platform::NameOf(event) == *this; }
};

}  // namespace Vestra
