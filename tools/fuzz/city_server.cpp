/*
 * Sends the input to a local city server as two POST requests, first bare and then as the payload
 * of a signed envelope. Both go to the same server and city, so the second meets whatever the
 * first left behind.
 */
#include "local/city/city_server.h"

#include "core/constants/settings.h"
#include "fuzz.h"
#include "platform/data/encoding.h"
#include "platform/files/cipher.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/frame.h"

using namespace platform;

namespace {
// Drops the answer: only how the server copes with the request matters here.
struct Exchange final : HttpExchange {
  using HttpExchange::HttpExchange;
  void Deliver(HttpAnswer) override {}
};
}  // namespace

// Requests as they come, and with a good signature around them: what is behind it is checked as well.
FUZZ(bytes) {
  const auto& settings = Vestra::Settings::Get();
  // The signature covers the key followed by the payload's exact bytes, so the payload goes into
  // the body unchanged and unquoted.
  const std::string payload(bytes), signature = ToHex(Md5(settings.ProductionAppKey + payload));
  const std::string body = R"({"sig":")" + signature + R"(","payload":)" + payload + "}";
  {
    const auto city = New<Vestra::LocalCity>(InFolder(Folders().data, "city.json"));
    const auto server = New<Vestra::LocalCityServer>(city, std::string());
    for (const std::string& text : {payload, body}) {
      server->Serve(
          New<Exchange>(HttpQuestion{HttpMethod::Post, "/game.php", {}, Masked(text, settings.requestMask)}));
    }
  }
  RunFrame(0);
}
