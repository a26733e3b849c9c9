#pragma once

#include <string>

#include "city/net/net_response.h"

namespace platform {
class HttpRequest;
}

namespace Ostrel {

// None when the text is no JSON object.
std::optional<platform::JsonObject> ParseObject(std::string_view text);

// {"sig": ..., "payload": ...}. The signature covers the very text of the payload.
std::string SignedText(const std::string& payload);

// What a signed answer holds: the server's response or its refusal. What nobody can read, and what somebody
// else has sent, is an error as well.
struct SignedAnswer {
  platform::Ptr<NetworkError> error;
  platform::JsonObject response;
};
SignedAnswer ReadSignedAnswer(const platform::HttpRequest& answered);

}  // namespace Ostrel
