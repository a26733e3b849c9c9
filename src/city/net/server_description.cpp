#include "city/net/server_description.h"

#include "core/constants/environment.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

namespace {

// The first three numbers of "2.15.3.1042".
std::string_view ShortVersion(std::string_view version) {
  std::size_t end = 0;
  for (int parts = 0; parts < 3 && end != std::string_view::npos; ++parts) {
    end = version.find('.', parts == 0 ? 0 : end + 1);
  }
  return version.substr(0, end);
}

int Chosen(const std::optional<int>& number, std::string_view what) {
  if (!number) Raise("No {} of the development server is chosen", what);
  return *number;
}

}  // namespace

ServerDescription ServerDescription::Production() {
  const auto& settings = Vestra::Settings::Get();
  ServerDescription server;
  server.Name = settings.CityServerName;
  server.HostUrl = settings.CityHostUrl;
  server.MergeEnvironmentData = settings.ProductionEnv;
  return server;
}

std::string ServerDescription::GameUri() const {
  std::string uri = GameUrl() + "?";
  if (CurrentDevelopmentServer) uri += Format("server={}&", *CurrentDevelopmentServer);
  if (!CurrentDevelopmentSnapshot.empty()) {
    uri += Format("snapshot={}&", CurrentDevelopmentSnapshot);
  } else if (CurrentDevelopmentDataFile) {
    uri += Format("data-files={}&", *CurrentDevelopmentDataFile);
  }
  return uri + Format("version={}", ShortVersion(Vestra::GlobalVars::Version()));
}

std::string ServerDescription::ConfigsDataGetUrl() const {
  return ConfigsUrl() + Format("?action=data&server={}&data-files={}",
                               Chosen(CurrentDevelopmentServer, "number"),
                               Chosen(CurrentDevelopmentDataFile, "set of data files"));
}
std::string ServerDescription::ConfigsSnapshotCreateUrl() const {
  return ConfigsUrl() + Format("?action=commit&server={}&data-files={}",
                               Chosen(CurrentDevelopmentServer, "number"),
                               Chosen(CurrentDevelopmentDataFile, "set of data files"));
}
std::string ServerDescription::ConfigsSnapshotGetUrl() const {
  return ConfigsUrl() + Format("?action=snapshot&server={}&snapshot={}",
                               Chosen(CurrentDevelopmentServer, "number"), CurrentDevelopmentSnapshot);
}
std::string ServerDescription::ConfigsSnapshotMergeUrl() const {
  return ConfigsUrl() + Format("?action=merge&server={}&snapshot={}",
                               Chosen(CurrentDevelopmentServer, "number"), CurrentDevelopmentSnapshot);
}
std::string ServerDescription::ConfigsGetUrl() const {
  return CurrentDevelopmentSnapshot.empty() ? ConfigsDataGetUrl() : ConfigsSnapshotGetUrl();
}

}  // namespace Ostrel
