#pragma once

#include <string_view>

#include "platform/net/http_service.h"

namespace platform::internal {

// The service inside this program that answers for a host; empty for all other hosts.
Ref<HttpService> ServiceOf(std::string_view host);

}  // namespace platform::internal
