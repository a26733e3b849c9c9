/*
 * Judges by the parsed host alone, so text that fails to parse gives false.
 */
#include "core/constants/own_servers.h"

#include "platform/net/http_message.h"

namespace Vestra {

bool IsAnsweredInside(std::string_view address) {
  const auto parsed = platform::HttpAddress::Parse(address);
  return parsed && parsed->host.ends_with(".localhost");
}

}  // namespace Vestra
