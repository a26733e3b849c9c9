#include "city/net/network.h"

#include "core/constants/settings.h"
#include "platform/data/cipher.h"
#include "platform/data/encoding.h"
#include "platform/net/http_request.h"

namespace Ostrel {

using namespace platform;

Ptr<HttpRequest> Network::CreateGameRequest(const JsonObject& payload) {
  const auto& settings = Vestra::Settings::Get();
  const std::string text = payload.ToJson();
  const std::string signature = ToHex(Md5(settings.ProductionAppKey + text));
  const auto request = New<HttpRequest>(settings.CityHostUrl + "game.php", HttpMethod::Post);
  request->body = Masked(R"({"sig":")" + signature + R"(","payload":)" + text + "}",
                         static_cast<unsigned char>(settings.requestMask));
  request->resends = 1;
  return request;
}

}  // namespace Ostrel
