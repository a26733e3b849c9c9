#include "local/local_servers.h"

#include <algorithm>

#include "core/constants/own_servers.h"
#include "core/constants/settings.h"
#include "local/city/city_clock.h"
#include "local/city_answers/social/city_push.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/scenes/application.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

namespace {

// Beside the game's own files: those are deleted when a player begins anew, and a server keeps what it knows.
std::string ServerFile(std::string_view name) { return InFolder(Folders().home, Format("servers/{}", name)); }

std::string NetworkKey() {
  const Settings& settings = Settings::Get();
  std::string key = settings.SHARED_SECRET.substr(static_cast<std::size_t>(settings.networkKeyStart), 16);
  std::ranges::reverse(key);
  return key;
}

Ptr<LocalBackend> MakeBackend(const std::string& folder) {
  const std::string key = Settings::Get().ProductionEnv.ServerKey;
  if (folder.empty()) return New<LocalBackend>(ServerFile("backend.json"), key);
  CreateFolder(folder);
  return New<LocalBackend>(InFolder(folder, "backend.json"), key, true);
}

void ServeAddress(const std::string& address, HttpService& service) {
  if (IsAnsweredInside(address)) ServeHost(HttpAddress::Parse(address)->host, service);
}

}  // namespace

LocalServers::LocalServers(std::string region, const std::string& backendFolder)
    : city(New<LocalCity>(ServerFile("city.json"))),
      cityServer(New<LocalCityServer>(city, Folders().streaming)),
      backend(MakeBackend(backendFolder)),
      mergeApi(New<LocalMergeApi>(NetworkKey(), cityServer->cities, backend)),
      country(New<LocalCountry>(std::move(region))),
      promo(New<LocalPromo>()),
      cityPush(New<LocalCityPush>(cityServer->cities)) {
  cityServer->pushHost = LocalCityPush::Host;
  ServeHost(cityServer->pushHost, *cityPush);
  cityServer->answersOnceSaved = true;
  const Settings& settings = Settings::Get();
  ServeAddress(settings.CityHostUrl, *cityServer);
  ServeAddress("https://" + settings.ProductionEnv.ServerHost + "/", *backend);
  ServeAddress(settings.ProductionEnv.CommandUrl, *mergeApi);
  ServeAddress(settings.CountryCodeUrl, *country);
  ServeAddress(settings.TOLLWICK_URL, *promo);

  // When the device's clock is put back, only the time since the last look at it is lost.
  Every(1, 1, Clock::Unscaled).Subscribe(this, [this] { NoteClockIn(cityServer->cities->Current()); });

  // The system may stop a program in the background.
  Application::OnPause().Add(this, [this](bool paused) {
    if (paused) Save();
  });
  Application::OnQuit().Add(this, &LocalServers::Save);
}

void LocalServers::Save() {
  cityServer->cities->Save();
  backend->Save();
}

}  // namespace Vestra
