#pragma once

#include "local/backend/backend.h"
#include "local/city/city_server.h"
#include "local/merge_api.h"

namespace Vestra {

// All that the game would find in the network, inside the program. They serve the hosts that the settings
// name, as long as those end in ".localhost".
class LocalServers final : public platform::Counted {
 public:
  // The region has two capitals. The merge game's backend keeps its players in the folder, which several
  // devices can share; without one they are those of this device alone.
  explicit LocalServers(std::string region, const std::string& backendFolder = {});

  void Save();

  const platform::Ptr<LocalCity> city;  // of the first player
  const platform::Ptr<LocalCityServer> cityServer;
  const platform::Ptr<LocalBackend> backend;
  const platform::Ptr<LocalMergeApi> mergeApi;
  const platform::Ptr<LocalCountry> country;
  const platform::Ptr<LocalPromo> promo;
  const platform::Ptr<platform::HttpService> cityPush;
};

}  // namespace Vestra
