#include "local/local_servers.h"

#include "core/constants/settings.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"
#include "platform/net/http_request.h"

namespace Vestra {

using namespace platform;

// Whatever the game asks for while it starts is there without a network.
TEST_CASE_FIXTURE(World, "every address of the settings is answered inside the program") {
  StartWithEmptyFolders();
  const auto servers = New<LocalServers>("DE");
  const Settings& settings = Settings::Get();
  const auto ping = New<HttpRequest>(settings.CityHostUrl + "ping.php");
  const auto country = New<HttpRequest>(settings.CountryCodeUrl + settings.CountryCodeKey);
  const auto version = New<HttpRequest>(settings.ProductionEnv.CommandUrl + "version", HttpMethod::Post);
  const auto backend = New<HttpRequest>(Format("{}/account", EnvironmentData::ProductionEnv().ToString()));
  for (const auto& request : {ping, country, version, backend}) request->Send();
  Frame();
  Frame();
  CHECK(ping->Answer().body == "pong");
  CHECK(country->Answer().body == R"({"countryCode":"DE"})");
  CHECK(version->Answer().status == 400);  // it was not enciphered
  CHECK(backend->Answer().status == 400);  // nobody is signed in
}

}  // namespace Vestra
