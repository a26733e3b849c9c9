#pragma once

#include <optional>
#include <string>

#include "core/constants/settings.h"

namespace Ostrel {

// Where the city's game server is, and what developers ask of it.
class ServerDescription {
 public:
  static ServerDescription Production();

  std::string Name;
  bool IsLocal = false;
  std::string HostUrl;  // ends with "/"; the first server that answers a ping takes its place
  std::string GameEntryName = "game.php";
  std::string ConfigsEntryName = "mobile_xmls.php";
  Vestra::EnvironmentData MergeEnvironmentData;

  // Developers choose among several servers, sets of data files and snapshots of the configuration.
  std::optional<int> CurrentDevelopmentServer = -1;
  std::optional<int> CurrentDevelopmentDataFile;
  std::string CurrentDevelopmentSnapshot;

  std::string GameUrl() const { return HostUrl + GameEntryName; }
  std::string ConfigsUrl() const { return HostUrl + ConfigsEntryName; }
  std::string GameUri() const;  // with what the server must know about every request

  std::string ConfigsDataGetUrl() const;
  std::string ConfigsSnapshotCreateUrl() const;
  std::string ConfigsSnapshotGetUrl() const;
  std::string ConfigsSnapshotMergeUrl() const;
  std::string ConfigsGetUrl() const;
};

}  // namespace Ostrel
