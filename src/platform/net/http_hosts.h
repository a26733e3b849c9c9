#pragma once

#include <string_view>

#include "platform/net/http_service.h"

namespace platform::internal {

// The service inside this program that answers for a host; empty for all other hosts.
Ref<HttpService> ServiceOf(std::string_view host);

// Puts the questions of this frame to such services. Each goes by itself in the next frame, but a program
// that ends has none, and one in the background has it only when the player is back.
void AskServicesInside();

}  // namespace platform::internal
