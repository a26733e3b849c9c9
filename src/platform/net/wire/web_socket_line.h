#pragma once

#include <cstdint>
#include <string>

#include "platform/net/wire/connection.h"

namespace platform::internal {

// On the network's thread: somebody who wants a WebSocket from a server of ours, and what he sent already.
void TakeVisitor(std::uint64_t number, Connection& visitor, const HttpQuestion& question, std::string rest);

}  // namespace platform::internal
