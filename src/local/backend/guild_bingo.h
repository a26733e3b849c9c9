#pragma once

#include "local/backend/backend.h"

namespace Vestra {

// The bingo of the guilds: one card for each guild and week. Who asks must be the user of the device. A path
// that it does not know raises.
platform::JsonObject AnswerGuildBingo(LocalBackend& backend, std::string_view device, std::string_view path,
                                      const platform::JsonObject& question);
// Whether somebody, maybe in another one by now, still waits for what he has earned in this guild.
bool OwesBingo(const LocalBackend& backend, const platform::JsonObject& group);
// A guild that is about to go pays all the same.
void KeepBingoOf(const LocalBackend& backend, const platform::JsonObject& group);

}  // namespace Vestra
