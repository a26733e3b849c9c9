#pragma once

#include "local/backend/backend.h"

namespace Vestra {

// The residents in the guilds of content/local/guilds.json, and in those of players. They act when somebody
// looks: then all happens that the clock has made due.
namespace GuildResidents {

void Live(LocalBackend& backend);
// A player has said or done something in the group: "line", "request" with its key, or "arrival".
void Hear(const platform::JsonObject& group, std::string_view what, std::string_view key = {});
bool IsOne(std::string_view userId);
std::vector<std::string> In(const platform::JsonObject& group);  // the ids of those who are its members
// Its "name" or "description". What residents have written is told in the game's language.
std::string Told(const platform::JsonObject& group, std::string_view member);

}  // namespace GuildResidents

}  // namespace Vestra
