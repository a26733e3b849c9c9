#pragma once

#include <optional>
#include <vector>

#include "platform/data/json_object.h"

// The bot and the twelve residents of content/local/population.json: the friends, helpers and rivals of
// whoever plays on this machine.
namespace Vestra::Residents {

std::vector<platform::JsonObject> All();  // the bot first
std::optional<platform::JsonObject> Find(int playerId);
platform::JsonObject PlayerRecord(const platform::JsonObject& resident);  // as the city's server tells of him

}  // namespace Vestra::Residents
