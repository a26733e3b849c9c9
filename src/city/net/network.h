#pragma once

#include "platform/data/json_object.h"
#include "platform/object/counted.h"

namespace platform {
class HttpRequest;
}

namespace Ostrel {

// The way to the game server of the city.
class Network {
 public:
  // A signed and masked request, to be sent by the caller.
  static platform::Ptr<platform::HttpRequest> CreateGameRequest(const platform::JsonObject& payload);
};

}  // namespace Ostrel
