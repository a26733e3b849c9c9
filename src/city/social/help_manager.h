#pragma once

#include <map>
#include <set>

#include "platform/data/json_object.h"
#include "platform/stream/stream.h"

namespace Ostrel {

// What one friend has done for the player's buildings, until the player takes it or turns it down.
class HelpInfo final : public platform::Counted {
 public:
  explicit HelpInfo(int playerId) : PlayerId(playerId) {}
  void Init();

  struct Help {
    std::string key;
    int sceneId;
  };
  const int PlayerId;
  const std::vector<Help>& Helps() const { return helps; }
  bool HaveHelpsOnLocation(std::string_view location) const;

  void AddHelp(int sceneId, const std::string& key);
  std::optional<std::string> UseHelp(int sceneId);  // its key, with which the building accepts it
  void DeleteHelp(std::string key);
  void DeclineHelp();

  platform::Event<> OnDeclineHelp;
  platform::Event<int> OnHelpDeleted;

 private:
  std::vector<Help> helps;
  std::set<std::string> known_;  // the open ones and the used ones: none comes twice
};

class HelpManager final : public platform::Counted {
 public:
  void Init(const std::optional<platform::JsonObject>& assistance);

  std::map<int, platform::Ptr<HelpInfo>> Helpers;  // by their ids
  platform::Event<HelpInfo&> OnHelpRemoved;        // he is no friend any more
  platform::Event<> OnHelpUpdated;

 private:
  void Parse(const platform::JsonObject& assistance);
  void Refresh();
  void AddHelp(int friendId, int sceneId, const std::string& key);
};

}  // namespace Ostrel
