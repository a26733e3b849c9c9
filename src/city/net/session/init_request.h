#pragma once

#include "city/config/languages/language.h"
#include "city/net/base_request.h"

namespace Ostrel {

// Opens a session. The answer is the whole city.
class InitRequest final : public BaseRequest {
 public:
  // Developers can play on another day. A super session also carries what the city has been told of the
  // player.
  InitRequest(const std::optional<platform::DateTime>& testDate, bool superSession,
              Vestra::Callback<NetResponse> callback);

  static std::string_view MapClientLanguageToServer(Language language);
};

}  // namespace Ostrel
